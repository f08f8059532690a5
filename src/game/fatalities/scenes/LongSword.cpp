#include "engine/tween/Tween.h"
#include "game/fatalities/LastWord.h"

// He has something to say to that. But what he says is full of air.
class FatalityLongSword : public FatalityLastWord {
    FIELDS(FatalityLongSword, FatalityLastWord, answerBlueprint)
protected:
    Routine LastWord(CollisionInfo blow) override {
        constexpr float PICTURE = 430, SPEAKS = 0.5f, BRAKE = 3, ROLLS = 0.8f;
        Ref<SceneObject> sword = Thing(blow);
        if (!sword || !answerBlueprint) co_return;
        if (Ref<RigidBody> rolling = BodyOf(Head())) rolling->SetDrag(BRAKE, BRAKE);
        co_await ComeToRest(ROLLS, Head());
        place = FloorAt(Head()->Position().x);  // wherever his head is by now
        Frame(PICTURE, place);
        Light(&Head()->Object());
        Pose("face_default");
        Ref<SceneObject> answer = Leave(answerBlueprint, Mouth());
        Unfold(answer);
        AudioManager::PlayAudioWithKey("character_man_normal_gasp");
        co_await Seconds(SPEAKS);
        co_await Prick(sword, answer);
        co_await Leak(answer);
        AudioManager::PlayAudioWithKey("balloon_puff");
        Pose("face_ko");
    }

private:
    Vector3 Mouth() const {
        constexpr float ABOVE = 38, FACE = 34;  // which stays in sight
        return {place.x + away * FACE, Head()->Position().y + ABOVE, 0};
    }
    // Level, and touches nothing but the words. Then it has done its work, and lies down.
    Routine Prick(Ref<SceneObject> sword, Ref<SceneObject> answer) {
        constexpr float FAR = 430, NEAR = 190, WORDS = 75, RISES = 0.3f, AIMS = 0.15f, STRIKES = 0.1f,
                        SIZE = 1.9f, DOWN = 0.35f, LIES = 8;
        constexpr int BEFORE_WORDS = 62, BEHIND_HIM = -1;
        const Vector3 middle = answer->Position() + Vector3(0, WORDS, 0);
        Renderer::SetOrderBelow(*sword, BEFORE_WORDS);
        sword->SetLocalScale(sword->LocalScale() * SIZE);
        StartRoutine(Point(sword, away > 0 ? 0 : 180, RISES));
        co_await MoveTo(sword, middle - Vector3(away * FAR, 0, 0), RISES);
        co_await Seconds(AIMS);
        AudioManager::PlayAudioWithKey("weapon_whoosh_heavy");
        co_await MoveTo(sword, middle - Vector3(away * NEAR, 0, 0), STRIKES, Ease::Linear);
        AudioManager::PlayAudioWithKey("fatality_pop");
        Effect("effects/Pop", middle);
        Shake(0.3f, 12);
        Pose("face_scream");
        Renderer::SetOrderBelow(*sword, BEHIND_HIM);
        StartRoutine(MoveTo(sword, FloorAt(sword->Position().x) + Vector3(0, LIES, 0), DOWN, Ease::InQuad));
    }
    // It whizzes about as balloons do, until next to nothing is left of it.
    Routine Leak(Ref<SceneObject> answer) {
        constexpr float SECONDS = 1.1f, LEFT = 0.42f, WIDE = 260, HIGH = 150, ROUNDS = 2.5f, NEARLY = 0.6f;
        const Vector3 from = answer->Position(), size = answer->LocalScale();
        AudioManager::PlayAudioWithKey("balloon_leak");
        After(NEARLY, [this] { Curtain(); });
        Tween::Run(answer, SECONDS, [=, away = away](float t) {
            const float round = 2 * PI * ROUNDS * t, far = std::sin(PI * t);
            answer->SetPosition(from + Vector3(away * WIDE * std::sin(round) * far,
                                               HIGH * (1 - std::cos(round * 0.8f)) * far, 0));
            answer->SetAngle(t < 1 ? 40 * std::sin(3 * round) : 0);
            answer->SetLocalScale(size * Lerp(1, LEFT, t));
        }).SetEase(Ease::Linear);
        co_await Seconds(SECONDS);
    }

    Ref<SceneObject> answerBlueprint;
    Vector3 place{0};  // below his head
};
REGISTER(FatalityLongSword)
