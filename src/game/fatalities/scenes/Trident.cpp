// A geyser lifts the victim up. He has just got used to it when it dries up, and he looks down. A last small
// jet plays with his hat.

#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

class FatalityTrident : public FatalityBase {
    FIELDS(FatalityTrident, FatalityBase, explodeDelay, fountainEffectBlueprint, jetBlueprint, liftHeight)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float LIFT_SECONDS = 0.4f, CAMERA_HEIGHT = 500, BOBBING = 14, FALL = 0.25f, LIES = 0.1f,
                        QUIET = 0.3f;
        Present(CAMERA_HEIGHT);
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
        AudioManager::PlayAudioWithKey("character_man_normal_gasp");
        co_await Seconds(DeathClip("look_down"));
        TweenHandle fall = Tween::To(this, FALL, lift, liftHeight, 0.f).SetEase(Ease::InQuad);
        co_await Until([fall] { return !fall.IsPlaying(); });
        Effect("effects/Slam", floor);
        AudioManager::PlayAudioWithKey("character_hit_bones");
        AudioManager::PlayAudioWithKey("water_splash");
        co_await Seconds(LIES);
        Ref<SceneObject> hat = TakeFace();
        BurstOpen();
        HideBody();
        ComeCloser();
        Shake(0.4f, 12);
        co_await Seconds(QUIET);
        co_await Juggle(hat);
    }

private:
    // For as long as somebody looks.
    Routine Juggle(Ref<SceneObject> hat) {
        constexpr float HIGH = 130, UP = 0.25f, TURN = 0.5f, BOBS = 12, SEEN = 0.7f;
        if (!hat) co_return;
        AudioManager::PlayAudioWithKey("trident_fountain_start");
        Unfold(Leave(jetBlueprint, Floor()));
        const float brim = hat->Position().y - hat->Get<Picture>()->Bounds().min.y;
        const Vector3 ground = Floor() + Vector3(0, brim, 0), top = ground + Vector3(0, HIGH, 0);
        hat->SetPosition(ground);
        co_await MoveTo(hat, top, UP, Ease::OutQuad);
        Tween::Run(hat, TURN,
                   [hat, top](float t) {
                       hat->SetPosition(top + Vector3(0, BOBS * std::sin(2 * PI * t), 0));
                       hat->SetLocalScale({std::cos(2 * PI * t), 1, 1});
                   })
            .SetEase(Ease::Linear)
            .Loops(-1);
        co_await Seconds(SEEN);
        Curtain();
    }

    float explodeDelay = 0;  // seconds
    AssetLink fountainEffectBlueprint;
    Ref<SceneObject> jetBlueprint;
    float liftHeight = 0;
};
REGISTER(FatalityTrident)
