#include "engine/core/Clock.h"
#include "engine/tween/Tween.h"
#include "game/fatalities/Bricks.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// Arrows come down all around the victim, and not one hits him. He wipes his brow. One was late,
// and one was later.
class FatalityBurningArrows : public FatalityBase {
    FIELDS(FatalityBurningArrows, FatalityBase, fatalityArrowsBlueprint, fatalityExplosiveArrowsBlueprint,
           startFatalityDelay, lastArrowDelay, explodeEffectBlueprint, lastArrowBlueprint)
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
        Ref<SceneObject> hat = TakeFace();
        BurstOpen(Vector3(0), Remnant::Nothing);
        Shake(0.5f, 14);
        co_await Pin(hat);
    }

private:
    Routine Pin(Ref<SceneObject> hat) {
        constexpr float SKY = 300, SINKS = 1.3f, SWAYS = 3, WIDE = 40, LIES = 0.3f, FALLS = 0.22f, TAIL = 70,
                        CLOSER = 330;
        if (!hat) co_return Curtain();
        const Vector3 ground =
            Floor() + Vector3(0, hat->Position().y - hat->Get<Picture>()->Bounds().min.y, 0);
        const float crown = hat->Get<Picture>()->Bounds().Size().y / 2;
        Frame(CLOSER);
        hat->SetAngle(0);
        Tween::Run(hat, SINKS, [=](float t) {
            const float sway = WIDE * std::sin(SWAYS * PI * t) * (1 - t);
            hat->SetPosition(ground + Vector3(sway, SKY * (1 - t), 0));
        }).SetEase(Ease::Linear);
        co_await Seconds(SINKS + LIES);
        Ref<SceneObject> last = Leave(lastArrowBlueprint, ground + Vector3(0, 3 * SKY, 0));
        if (last) last->SetAngle(-90);
        Curtain();
        co_await MoveTo(last, ground + Vector3(0, crown + TAIL, 0), FALLS, Ease::Linear);
        AudioManager::PlayAudioWithKey("bullseye");
        Shake(0.2f, 8);
    }
    Ref<FatalityBricks> fatalityArrowsBlueprint, fatalityExplosiveArrowsBlueprint;
    float startFatalityDelay = 2, lastArrowDelay = 2;
    AssetLink explodeEffectBlueprint;
    Ref<SceneObject> lastArrowBlueprint;
};
REGISTER(FatalityBurningArrows)
