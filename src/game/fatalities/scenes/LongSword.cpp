#include "game/fatalities/LastWord.h"

// He has something to say to that. He had.
class FatalityLongSword : public FatalityLastWord {
    FIELDS(FatalityLongSword, FatalityLastWord, answerBlueprint)
protected:
    Routine LastWord(CollisionInfo blow) override {
        constexpr float SPEAKS = 0.9f, HIGH = 560, RISES = 0.5f, STRIKES = 0.12f, SIZE = 1.9f, BLADE = 215,
                        SILENCE = 0.6f, DARES = 0.45f, LEAN = 14, LEANS = 0.25f, SMALL = 0.5f, TINY = 0.3f,
                        HUSH = 0.12f, ASIDE = 30;
        Ref<SceneObject> sword = Thing(blow);
        constexpr float PICTURE = 430, ABOVE = 60, CHEST = 16, FACE = 34;  // his face stays in sight
        constexpr int BEFORE_WORDS = 62;
        const Vector3 place = FloorAt(Head()->Position().x);  // wherever his head is by now
        const Vector3 mouth = place + Vector3(away * FACE, ABOVE, 0);
        Frame(PICTURE, place);
        Light(&Head()->Object());
        Pose("face_default");
        Ref<SceneObject> bubble = Bring(answerBlueprint, mouth);
        if (!sword || !bubble) co_return;
        Renderer::SetOrderBelow(*sword, BEFORE_WORDS);
        Unfold(bubble);
        AudioManager::PlayAudioWithKey("character_man_normal_gasp");
        co_await Seconds(SPEAKS);
        // From above, through every word of it, and into the ground.
        sword->SetLocalScale(sword->LocalScale() * SIZE);
        StartRoutine(Point(sword, -90, RISES));
        co_await MoveTo(sword, place + Vector3(-away * CHEST, HIGH, 0), RISES);
        AudioManager::PlayAudioWithKey("weapon_whoosh_heavy");
        co_await MoveTo(sword, place + Vector3(-away * CHEST, BLADE, 0), STRIKES, Ease::Linear);
        bubble->SetActive(false);
        Effect("effects/Pop", mouth + Vector3(0, ASIDE, 0));
        AudioManager::PlayAudioWithKey("fatality_pop");
        AudioManager::PlayAudioWithKey("weapon_ground_pierce");
        Shake(0.3f, 12);
        Pose("face_scream");
        co_await Seconds(SILENCE);
        // One word more, perhaps? It only needs to lean that way.
        Ref<SceneObject> whisper = Bring(answerBlueprint, mouth + Vector3(away * ASIDE, 0, 0));
        whisper->SetLocalScale(whisper->LocalScale() * SMALL);
        Unfold(whisper);
        co_await Seconds(DARES);
        co_await Point(sword, -90 - away * LEAN, LEANS, Ease::OutQuad);
        whisper->SetActive(false);
        Pose("face_ko");
        co_await Point(sword, -90, HUSH);
        co_await Seconds(DARES);
        Ref<SceneObject> breath = Leave(answerBlueprint, mouth + Vector3(away * ASIDE, 0, 0));
        breath->SetLocalScale(breath->LocalScale() * TINY);
        Unfold(breath);
        co_await Seconds(DARES);
    }

private:
    Ref<SceneObject> answerBlueprint;
};
REGISTER(FatalityLongSword)
