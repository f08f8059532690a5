#include "engine/core/Clock.h"
#include "engine/tween/Tween.h"
#include "game/fatalities/LastWord.h"

// The tail goes on wagging, and takes its catch home.
class FatalityKunai : public FatalityLastWord {
    FIELDS(FatalityKunai, FatalityLastWord)
protected:
    Routine LastWord(CollisionInfo blow) override {
        constexpr float SLOW = 0.2f, FAST = 0.06f, WONDERS = 0.9f, SPEED = 640, SECONDS = 1.8f, SIZE = 2;
        Ref<SceneObject> tail = Thing(blow);
        Ref<RigidBody> trunk = BodyOf(Body());
        if (!tail || !trunk) co_return;
        tail->SetLocalScale(tail->LocalScale() * SIZE);
        Ref<BoneFollower> stuck = tail->Add<BoneFollower>();
        stuck->followAngle = stuck->followMirror = false;  // it wags
        stuck->Follow(Manager().CharacterAnimation(), "body");
        TweenHandle wagging = Wag(tail, SLOW);
        co_await Seconds(WONDERS);
        wagging.Kill();
        Wag(tail, FAST);
        Pose("face_scream");
        Hum("character_ground_drag");
        for (float time = 0; time < SECONDS; time += Clock::STEP) {
            trunk->SetVelocity({-away * SPEED * std::min(1.f, 2 * time), trunk->Velocity().y, 0});
            co_await NextStep();
        }
    }

private:
    // Its point is in him.
    TweenHandle Wag(const Ref<SceneObject>& tail, float seconds) {
        constexpr float STUCK = 62, WIDE = 22;
        const float middle = away > 0 ? -STUCK : STUCK - 180;
        return Tween::To(
                   tail, seconds, [tail](float angle) { tail->SetAngle(angle); }, middle - WIDE,
                   middle + WIDE)
            .SetEase(Ease::InOutSine)
            .Loops(-1, true);
    }
};
REGISTER(FatalityKunai)
