#include "game/fatalities/Bricks.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// Dynamite rains on the victim. Nothing happens. He looks down. Then it does.
class FatalityPickaxe : public FatalityBase {
    FIELDS(FatalityPickaxe, FatalityBase, delayBeforeStart, fatalityDynamitsBlueprint, gutsMultiplier)
protected:
    Routine Play(CollisionInfo) override {
        Announce();
        Frame(420);
        Ref<FatalityBricks> dynamite = Shower(fatalityDynamitsBlueprint);
        co_await Seconds(delayBeforeStart);
        co_await Seconds(DeathClip("look_down"));
        if (dynamite) dynamite->ExplodeAll();
        AudioManager::PlayAudioWithKey("pickaxe_fatality_explode");
        Limp();
        HideBody();
        Gore(Head());
        Gore(Body());
        if (Ref<FatalityEffect> effects = Effects())
            for (int i = 1; i < gutsMultiplier; ++i)
                effects->EmitGutsEffect(Victim().CharacterType(), &Object(), Body()->Position(), 0);
        Shake(1, 12);
    }

private:
    float delayBeforeStart = 0;  // seconds until it goes off
    Ref<FatalityBricks> fatalityDynamitsBlueprint;
    int gutsMultiplier = 3;
};
REGISTER(FatalityPickaxe)
