#include "game/fatalities/LastWord.h"

// He has something to say to that. He had.
class FatalityLongSword : public FatalityLastWord {
    FIELDS(FatalityLongSword, FatalityLastWord, answerBlueprint)
protected:
    Routine LastWord(CollisionInfo blow) override {
        constexpr float PICTURE = 430, SPEAKS = 0.9f, SILENCE = 0.6f, DARES = 0.45f, WHISPER = 0.5f,
                        BREATH = 0.3f, LEAN = 14, LEANS = 0.25f, HUSH = 0.12f;
        Ref<SceneObject> sword = Thing(blow);
        if (!sword || !answerBlueprint) co_return;
        place = FloorAt(Head()->Position().x);  // wherever his head is by now
        Frame(PICTURE, place);
        Light(&Head()->Object());
        Pose("face_default");
        Ref<SceneObject> answer = Say(1);
        AudioManager::PlayAudioWithKey("character_man_normal_gasp");
        co_await Seconds(SPEAKS);
        co_await CutShort(sword, answer);
        co_await Seconds(SILENCE);
        // One word more, perhaps? It only needs to lean that way.
        Ref<SceneObject> whisper = Say(WHISPER, ASIDE);
        co_await Seconds(DARES);
        co_await Point(sword, -90 - away * LEAN, LEANS, Ease::OutQuad);
        whisper->SetActive(false);
        Pose("face_ko");
        co_await Point(sword, -90, HUSH);
        co_await Seconds(DARES);
        Say(BREATH, ASIDE);
        co_await Seconds(DARES);
    }

private:
    static constexpr float ASIDE = 30;

    Vector3 Mouth() const {
        constexpr float ABOVE = 60, FACE = 34;  // which stays in sight
        return place + Vector3(away * FACE, ABOVE, 0);
    }
    Ref<SceneObject> Say(float loud, float aside = 0) {
        Ref<SceneObject> bubble = Leave(answerBlueprint, Mouth() + Vector3(away * aside, 0, 0));
        bubble->SetLocalScale(bubble->LocalScale() * loud);
        Unfold(bubble);
        return bubble;
    }
    // From above, through every word of it, and into the ground.
    Routine CutShort(Ref<SceneObject> sword, Ref<SceneObject> answer) {
        constexpr float HIGH = 560, RISES = 0.5f, STRIKES = 0.12f, SIZE = 1.9f, BLADE = 215, CHEST = 16;
        constexpr int BEFORE_WORDS = 62;
        Renderer::SetOrderBelow(*sword, BEFORE_WORDS);
        sword->SetLocalScale(sword->LocalScale() * SIZE);
        StartRoutine(Point(sword, -90, RISES));
        co_await MoveTo(sword, place + Vector3(-away * CHEST, HIGH, 0), RISES);
        AudioManager::PlayAudioWithKey("weapon_whoosh_heavy");
        co_await MoveTo(sword, place + Vector3(-away * CHEST, BLADE, 0), STRIKES, Ease::Linear);
        answer->SetActive(false);
        Effect("effects/Pop", Mouth() + Vector3(0, ASIDE, 0));
        AudioManager::PlayAudioWithKey("fatality_pop");
        AudioManager::PlayAudioWithKey("weapon_ground_pierce");
        Shake(0.3f, 12);
        Pose("face_scream");
    }

    Ref<SceneObject> answerBlueprint;
    Vector3 place{0};  // below his head
};
REGISTER(FatalityLongSword)
