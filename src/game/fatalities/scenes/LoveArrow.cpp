#include "game/fatalities/LastWord.h"

// He has waited for an answer for years. Here it comes.
class FatalityLoveArrow : public FatalityLastWord {
    FIELDS(FatalityLoveArrow, FatalityLastWord, postmanBlueprint, answerBlueprint)
protected:
    Routine LastWord(CollisionInfo blow) override {
        constexpr float WINGS = 620, HEIGHT = 195, ARRIVES = 0.9f, SINKS = 0.6f, LEAVES = 1, HOPES = 0.2f;
        const Vector3 heart(Remains().x, TopOfRemains() + 40, 0);
        const Vector3 above = heart + Vector3(0, HEIGHT - 60, 0);
        Ref<SceneObject> postman = Bring(postmanBlueprint, above + Vector3(away * WINGS, 60, 0), away > 0);
        Effect(AssetLink("effects/SmallHearts"), nullptr, blow.position);
        PutAway(blow);  // sent
        Pose("face_default");
        LookAt(postman);
        co_await MoveTo(postman, above, ARRIVES);
        Ref<SceneObject> answer = Bring(answerBlueprint, above);
        if (postman && answer)
            StartRoutine(MoveTo(postman, above + Vector3(-away * WINGS, 90, 0), LEAVES, Ease::InSine));
        co_await MoveTo(answer, heart, SINKS, Ease::InOutSine);
        co_await Seconds(HOPES);
        AudioManager::PlayAudioWithKey("weapon_hit_glass");
        Pose("face_scream");
        if (answer) co_await Act(answer->GetBelow<Skeleton>(), "break");
        Pose("face_ko");
        if (answer) co_await MendWithoutHim(answer);
    }

private:
    // It gets over it, and leaves.
    Routine MendWithoutHim(Ref<SceneObject> heart) {
        constexpr float WINGS = 800, GETS_UP = 0.25f;
        const Vector3 ground(heart->Position().x, Floor().y, 0);
        heart->GetBelow<Skeleton>()->Play(0, "whole", true);
        AudioManager::PlayAudioWithKey("buy_character");
        Effect(AssetLink("effects/SmallHearts"), nullptr, heart->Position() + Vector3(0, 40, 0));
        Curtain();
        co_await Seconds(GETS_UP);
        if (away > 0) TurnRound(heart);
        co_await MoveTo(heart, ground - Vector3(away * WINGS / 8, 0, 0), GETS_UP);
        co_await Hop(heart, WINGS);
    }

    Ref<SceneObject> postmanBlueprint, answerBlueprint;
};
REGISTER(FatalityLoveArrow)
