#include "game/fatalities/LastWord.h"

// The tail is so glad to have caught somebody that it takes off with him. For as long as its breath lasts. It
// soon has enough for another round.
class FatalityKunai : public FatalityLastWord {
    FIELDS(FatalityKunai, FatalityLastWord)
protected:
    Routine LastWord(CollisionInfo blow) override {
        constexpr float FAST = 0.07f, WAGS = 0.35f, SIZE = 1.9f, LENGTH = 85, PICTURE = 480, HIGH = 290,
                        RISES = 0.8f, HANGS = 0.35f, LIES = 0.4f, STUCK = 62, WIDE = 22;
        Ref<SceneObject> tail = Thing(blow);
        Ref<RigidBody> trunk = BodyOf(Body());
        if (!tail || !trunk) co_return;
        // All of it turns about its point.
        Ref<SceneObject> point = Scene::Create("Point", tail->Parent());
        Ref<BoneFollower> stuck = point->Add<BoneFollower>();
        stuck->followAngle = stuck->followMirror = false;
        stuck->Follow(Manager().CharacterAnimation(), "body");
        Wear(point, tail, {-LENGTH, 0, 0}, SIZE);
        TweenHandle wagging = Wag(point, away > 0 ? -STUCK : STUCK - 180, WIDE, FAST);
        Frame(PICTURE, trunk->Position());
        co_await Seconds(WAGS);
        wagging.Kill();
        co_await Turn(point, -90, FAST);
        Ref<Skeleton> rotor = tail->GetBelow<Skeleton>();
        if (rotor) rotor->Play(0, "spin", true);
        Cheer();
        trunk->SetKinematic(true);
        TakeOff(trunk, HIGH, RISES, Ease::InOutSine);
        co_await Seconds(RISES);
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
        co_await Seconds(LIES);
        // Again!
        if (rotor) rotor->speed = 1;
        trunk->SetKinematic(true);
        TakeOff(trunk, 3 * HIGH, 1.5f * RISES, Ease::InQuad).OnComplete([trunk, place = BeforeStar(BESIDE)] {
            ComeDown(trunk, place);
        });
    }

private:
    static constexpr float BESIDE = 220;

    // Tweens, no routines: he is still on his way when the scene is over.
    TweenHandle TakeOff(const Ref<RigidBody>& trunk, float height, float seconds, Ease ease) {
        Hum("spinner_fatality_idle");
        Pose("face_scream");
        Effect("effects/Dust", Remains());
        Ref<SceneObject> him = &trunk->Object();
        return Tween::Run(him, seconds,
                          [him, from = him->Position(), height](float t) {
                              him->SetPosition(from + Vector3(0, height * t, 0));
                          })
            .SetEase(ease);
    }
    // Look what I have caught!
    static void ComeDown(const Ref<RigidBody>& trunk, Vector3 place) {
        constexpr float SKY = 700, LIES = 45, SECONDS = 0.7f;
        Ref<SceneObject> him = &trunk->Object();
        Tween::Run(him, SECONDS,
                   [him, place](float t) { him->SetPosition(place + Vector3(0, Lerp(SKY, LIES, t), 0)); })
            .SetEase(Ease::OutSine)
            .OnComplete([] { AudioManager::PlayAudioWithKey("weapon_ground_soft"); });
    }
};
REGISTER(FatalityKunai)
