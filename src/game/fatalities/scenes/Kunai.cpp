#include "engine/tween/Tween.h"
#include "game/fatalities/LastWord.h"

// The tail is so glad to have caught somebody that it takes off with him. For as long as its breath lasts. It
// soon has enough for another round.
class FatalityKunai : public FatalityLastWord {
    FIELDS(FatalityKunai, FatalityLastWord)
protected:
    Routine LastWord(CollisionInfo blow) override {
        constexpr float SLOW = 0.2f, FAST = 0.07f, WAGS = 0.4f, SIZE = 1.9f, LENGTH = 85, PICTURE = 480,
                        HIGH = 290, RISES = 1.3f, HANGS = 0.5f, SEEN = 0.6f, LIES = 0.7f, CLOSER = 320;
        Ref<SceneObject> tail = Thing(blow);
        Ref<RigidBody> trunk = BodyOf(Body());
        if (!tail || !trunk) co_return;
        // All of it turns about its point.
        Ref<SceneObject> point = Scene::Create("Point", tail->Parent());
        Ref<BoneFollower> stuck = point->Add<BoneFollower>();
        stuck->followAngle = stuck->followMirror = false;
        stuck->Follow(Manager().CharacterAnimation(), "body");
        Wear(point, tail, {-LENGTH, 0, 0}, SIZE);
        for (float tempo : {SLOW, FAST}) {
            TweenHandle wagging = Wag(point, tempo);
            co_await Seconds(WAGS);
            wagging.Kill();
        }
        co_await Turn(point, -90, FAST);
        Ref<Skeleton> rotor = tail->GetBelow<Skeleton>();
        if (rotor) rotor->Play(0, "spin", true);
        Hum("spinner_fatality_idle");
        Pose("face_scream");
        Cheer();
        Effect("effects/Dust", Remains());
        trunk->SetKinematic(true);
        Frame(PICTURE, trunk->Position());
        co_await MoveTo(&trunk->Object(), trunk->Position() + Vector3(0, HIGH, 0), RISES);
        // That was all.
        AudioManager::StopAudioWithKey("spinner_fatality_idle", 0.1f);
        AudioManager::PlayAudioWithKey("balloon_puff");
        if (rotor) rotor->speed = 0;
        Pose("face_default");
        co_await Seconds(HANGS);
        Pose("face_scream");
        trunk->SetKinematic(false);
        trunk->SetDrag(0, 0);
        co_await Seconds(FallTime(HIGH, 0));
        Thud(Remains());
        Pose("face_ko");
        Frame(CLOSER, trunk->Position());
        co_await Seconds(LIES);
        // Again!
        Wag(point, FAST);
        if (rotor) rotor->speed = 1;
        AudioManager::PlayAudioWithKey("button");
        Pose("face_scream");
        co_await Seconds(SEEN);
    }

private:
    TweenHandle Wag(const Ref<SceneObject>& point, float seconds) {
        constexpr float STUCK = 62, WIDE = 22;
        const float middle = away > 0 ? -STUCK : STUCK - 180;
        return Tween::To(
                   point, seconds, [point](float angle) { point->SetAngle(angle); }, middle - WIDE,
                   middle + WIDE)
            .SetEase(Ease::InOutSine)
            .Loops(-1, true);
    }
};
REGISTER(FatalityKunai)
