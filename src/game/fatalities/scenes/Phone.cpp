#include "engine/core/Clock.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/LastWord.h"

// It rings. It is for him, and he nearly gets there. It rings again as soon as he is dead.
class FatalityPhone : public FatalityLastWord {
    FIELDS(FatalityPhone, FatalityLastWord, phoneBlueprint)
protected:
    Routine LastWord(CollisionInfo blow) override {
        constexpr float ASIDE = 290, HEIGHT = 300, RINGS = 0.5f, HOPES = 0.4f, GIVES_UP = 0.7f, QUIET = 0.8f;
        Ref<SceneObject> phone = Leave(phoneBlueprint, Remains() - Vector3(away * ASIDE, 0, 0), away < 0);
        if (!phone) co_return;
        PutAway(blow);
        Frame(HEIGHT, (phone->Position().x + Remains().x) / 2 - Victim().Position().x);
        Unfold(phone);
        Ring(phone);
        co_await Seconds(RINGS);
        Pose("face_default");
        co_await Seconds(HOPES);
        for (int pull = 0; pull < 2; ++pull) co_await PullNearer();
        isRinging = false;  // they have hung up
        phone->GetBelow<Skeleton>()->ClearTrack(0);
        AudioManager::PlayAudioWithKey("button");
        co_await Seconds(GIVES_UP);
        Pose("face_ko");
        AudioManager::PlayAudioWithKey("character_hit_body");
        co_await Seconds(QUIET);
        Ring(phone);
        co_await Seconds(HOPES);
        Pose("face_default");
        co_await Seconds(HOPES);
    }

private:
    void Ring(const Ref<SceneObject>& phone) {
        phone->GetBelow<Skeleton>()->Play(0, "ring", true);
        AudioManager::PlayAudioWithKey("finish_him_appear");
        isRinging = true;
        StartRoutine(Rattle(phone));
    }
    Routine Rattle(Ref<SceneObject> phone) {
        constexpr float ANGLE = 9, SECONDS = 0.06f, TOP = 90;
        const Vector3 top = phone->Position() + Vector3(0, TOP, 0);
        Ref<SceneObject> notes = Own(Effect(AssetLink("effects/HighNotes"), nullptr, top));
        while (isRinging) {
            co_await Turn(phone, ANGLE, SECONDS);
            co_await Turn(phone, -ANGLE, SECONDS);
        }
        FoldUp(notes);
        co_await Turn(phone, 0, SECONDS);
    }
    Routine PullNearer() {
        constexpr float SPEED = 240, SECONDS = 0.28f, REST = 0.15f;
        AudioManager::PlayAudioWithKey("character_ground_drag");
        for (float time = 0; time < SECONDS; time += Clock::STEP) {
            Manager().CharacterRagdoll()->ApplyOffset({-away * SPEED * Clock::STEP, 0, 0});
            co_await NextStep();
        }
        co_await Seconds(REST);
    }
    Ref<SceneObject> phoneBlueprint;
    bool isRinging = false;
};
REGISTER(FatalityPhone)
