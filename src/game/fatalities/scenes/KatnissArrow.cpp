#include "engine/core/Clock.h"
#include "game/fatalities/Bricks.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// Arrows come down all around the victim, and not one hits him. He wipes his brow. One was late.
class FatalityBurningArrows : public FatalityBase {
    FIELDS(FatalityBurningArrows, FatalityBase, fatalityArrowsBlueprint, fatalityExplosiveArrowsBlueprint,
           startFatalityDelay, lastArrowDelay, explodeEffectBlueprint)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float LATEST = 3, RELIEF = 0.9f;
        Announce();
        Frame(520);
        co_await Seconds(startFatalityDelay);
        Pose("scare");
        Shower(fatalityArrowsBlueprint);
        co_await Seconds(lastArrowDelay - RELIEF);
        DeathClip("relief");
        co_await Seconds(RELIEF);
        Ref<FatalityBricks> last = Shower(fatalityExplosiveArrowsBlueprint);
        if (!last) co_return;
        bool hasStruck = false;
        for (float waited = 0; !hasStruck && waited < LATEST; waited += Clock::STEP) {
            co_await NextStep();
            for (const Ref<FatalityBrick>& arrow : last->Bricks()) {
                LookAt(&arrow->Object());
                hasStruck |= arrow->HasStruckVictim();
            }
        }
        Effect(explodeEffectBlueprint, nullptr, Body()->Position());
        AudioManager::PlayAudioWithKey("arrow_firework_main_explosion");
        BurstOpen(Vector3(0), Remnant::Boots);
        Shake(0.5f, 14);
    }

private:
    Ref<FatalityBricks> fatalityArrowsBlueprint, fatalityExplosiveArrowsBlueprint;
    float startFatalityDelay = 2, lastArrowDelay = 2;
    AssetLink explodeEffectBlueprint;
};
REGISTER(FatalityBurningArrows)
