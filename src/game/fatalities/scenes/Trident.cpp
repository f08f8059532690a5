// A geyser lifts the victim up. When it dries up, he looks down, falls and bursts. Only his head stays in the
// air, on a small jet of water.

#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

class FatalityTrident : public FatalityBase {
    FIELDS(FatalityTrident, FatalityBase, explodeDelay, fountainEffectBlueprint, jetBlueprint, liftHeight)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float LIFT_SECONDS = 0.4f, VIEW_HEIGHT = 500, BOBBING = 14, FALL = 0.25f, LIES = 0.1f,
                        QUIET = 0.15f;
        BeginScene(VIEW_HEIGHT);
        Pose("scare");
        Sounds::PlayAudioWithKey("trident_fatality_fountain_increase");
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
        Victim().PlayVoice("gasp");
        co_await Seconds(PlayDeath("look_down"));
        TweenHandle fall = Tween::To(this, FALL, lift, liftHeight, 0.f).SetEase(Ease::InQuad);
        co_await Until([fall] { return !fall.IsPlaying(); });
        Pose("idle");  // the victim lands on his feet
        Effect("effects/Slam", floor);
        Sounds::PlayAudioWithKey("character_hit_bones");
        Sounds::PlayAudioWithKey("water_splash");
        co_await Seconds(LIES);
        Ref<SceneObject> head = TakeHead();
        BurstOpen();
        HideBody();
        ZoomToVictim();
        Shake(0.4f, 12);
        co_await Seconds(QUIET);
        co_await Juggle(head);
    }

private:
    // A jet of water keeps his head in the air, for ever.
    Routine Juggle(Ref<SceneObject> head) {
        constexpr float HIGH = 120, UP = 0.25f, TURN = 0.8f, BOB = 14, SEEN = 0.2f, SIZE = 1.3f;
        if (!head) co_return;
        Sounds::PlayAudioWithKey("trident_fountain_start");
        Unfold(LeaveProp(jetBlueprint, Floor()));
        head->SetLocalScale(SIZE);
        const Vector3 ground = Floor() + Vector3(0, ChinHeight(head), 0), top = ground + Vector3(0, HIGH, 0);
        head->SetPosition(ground);
        co_await MoveTo(head, top, UP, Ease::OutQuad);
        // The head turns about its middle, like a ball at a shooting gallery.
        const Vector3 toMiddle = Vector3(head->Get<Picture>()->Bounds().Center(), 0) - top;
        Tween::Run(head, TURN,
                   [=](float t) {
                       const Vector3 turned = FromEuler({0, 0, -360 * t}) * toMiddle;
                       head->SetAngle(-360 * t);
                       head->SetPosition(top + toMiddle - turned + Vector3(0, BOB * std::sin(2 * PI * t), 0));
                   })
            .SetEase(Ease::Linear)
            .Loops(-1);
        co_await Seconds(SEEN);
        EndSoon();
    }

    float explodeDelay = 0;  // seconds until the geyser dries up
    AssetLink fountainEffectBlueprint;
    Ref<SceneObject> jetBlueprint;
    float liftHeight = 0;
};
REGISTER(FatalityTrident)
