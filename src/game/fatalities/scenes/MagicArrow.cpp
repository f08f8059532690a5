#include "game/fatalities/Hole.h"

// The hole has chewed, and spat out what it didn't like. The hat it keeps.
class FatalityMagicArrow : public FatalityHole {
    FIELDS(FatalityMagicArrow, FatalityHole, holeBlueprint)
protected:
    Routine CrashCharacter() override {
        constexpr float HEIGHT = -40, WAITS = 0.5f, OPENS = 0.8f, FACE = 1.5f, PROUD = 0.4f;
        co_await FatalityHole::CrashCharacter();
        co_await Seconds(WAITS);
        Ref<SceneObject> hole = Leave(holeBlueprint, Floor() + Vector3(0, HEIGHT, 0));
        if (!hole) co_return;
        Ref<Skeleton> mouth = hole->GetBelow<Skeleton>();
        AudioManager::PlayAudioWithKey("magic_arrow_activation_1");
        co_await Seconds(OPENS);
        Disguise(hole, {0, 84, 0}, FACE);
        mouth->Play(0, "idle", true);
        co_await Seconds(WAITS);
        AudioManager::PlayAudioWithKey("joker_grenade_fatality_eat_finished");
        Effect(AssetLink("effects/BurstBones"), nullptr, hole->Position());
        Shake(0.3f, 6);
        co_await Seconds(PROUD);
        Curtain();
    }

private:
    Ref<SceneObject> holeBlueprint;
};
REGISTER(FatalityMagicArrow)
