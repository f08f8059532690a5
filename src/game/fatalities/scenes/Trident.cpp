// A geyser lifts the victim up. He has just got used to it when it dries up, and he looks down.

#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

class FatalityTrident : public FatalityBase {
    FIELDS(FatalityTrident, FatalityBase, explodeDelay, fountainEffectBlueprint, liftHeight)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float LIFT_SECONDS = 0.5f, CAMERA_HEIGHT = 500, BOBBING = 14;
        constexpr float FALL = 0.25f;
        Announce();
        Frame(CAMERA_HEIGHT);
        Pose("scare");
        AudioManager::PlayAudioWithKey("trident_fatality_fountain_increase");
        Own(Effect(fountainEffectBlueprint, nullptr, Floor()));
        const Vector3 floor = Victim().Position();
        auto lift = [this, floor](float height) {
            Victim().Object().SetPosition(floor + Vector3(0, height, 0));
        };
        Tween::To(this, LIFT_SECONDS, lift, 0.f, liftHeight).SetEase(Ease::OutBack);
        co_await Seconds(LIFT_SECONDS);
        Pose("idle");
        TweenHandle bobbing = Tween::To(this, 0.3f, lift, liftHeight, liftHeight + BOBBING)
                                  .SetEase(Ease::InOutSine)
                                  .Loops(-1, true);
        co_await Seconds(explodeDelay - LIFT_SECONDS);
        bobbing.Kill();
        co_await Seconds(DeathClip("look_down"));
        Tween::To(this, FALL, lift, liftHeight, 0.f).SetEase(Ease::InQuad);
        co_await Seconds(FALL);
        BurstOpen();
        Shake(0.4f, 12);
    }

private:
    float explodeDelay = 0;  // seconds
    AssetLink fountainEffectBlueprint;
    float liftHeight = 0;
};
REGISTER(FatalityTrident)
