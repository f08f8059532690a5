#include "game/fatalities/LastWord.h"

// He has something to say to that. He had.
class FatalityLongSword : public FatalityLastWord {
    FIELDS(FatalityLongSword, FatalityLastWord, answerBlueprint)
protected:
    Routine LastWord(CollisionInfo blow) override {
        constexpr float ABOVE = 120, SPEAKS = 0.8f, HIGH = 230, RISES = 0.45f, STRIKES = 0.1f, POINT = 140,
                        SILENCE = 0.8f, DARES = 0.3f;
        Ref<SceneObject> sword = Thing(blow);
        const Vector3 mouth(Remains().x, TopOfRemains(), 0), answer = mouth + Vector3(0, ABOVE, 0);
        Pose("face_default");
        Ref<SceneObject> bubble = Bring(answerBlueprint, mouth, away < 0);
        if (!sword || !bubble) co_return;
        Unfold(bubble);
        AudioManager::PlayAudioWithKey("character_man_normal_gasp");
        co_await Seconds(SPEAKS);
        // It stands up, point down, and ends the argument.
        StartRoutine(Point(sword, -90, RISES));
        co_await MoveTo(sword, answer + Vector3(0, HIGH, 0), RISES);
        AudioManager::PlayAudioWithKey("weapon_whoosh_heavy");
        co_await MoveTo(sword, mouth + Vector3(0, POINT, 0), STRIKES, Ease::Linear);
        bubble->SetActive(false);
        Effect(AssetLink("effects/Pop"), nullptr, answer);
        AudioManager::PlayAudioWithKey("weapon_ground_pierce");
        Shake(0.3f, 10);
        Pose("face_ko");
        co_await Seconds(SILENCE);
        // One word more, perhaps? It only needs to move.
        Ref<SceneObject> whisper = Bring(answerBlueprint, mouth + Vector3(away * 60, 0, 0), away < 0);
        whisper->SetLocalScale(whisper->LocalScale() * 0.4f);
        Unfold(whisper);
        co_await Seconds(DARES);
        co_await MoveTo(sword, mouth + Vector3(0, POINT + 50, 0), 0.15f, Ease::OutQuad);
        whisper->SetActive(false);
    }

private:
    Ref<SceneObject> answerBlueprint;
};
REGISTER(FatalityLongSword)
