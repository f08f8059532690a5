#include "engine/core/Clock.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/LastWord.h"

// It rings. It is for him, and he nearly gets there. It rings again when he is dead, and on his way. So he
// turns back.
class FatalityPhone : public FatalityLastWord {
    FIELDS(FatalityPhone, FatalityLastWord, phoneBlueprint, ghostBlueprint)
protected:
    Routine LastWord(CollisionInfo blow) override {
        constexpr float ASIDE = 320, HEIGHT = 320, RINGS = 0.3f, HOPES = 0.25f, GIVES_UP = 0.35f;
        Ref<SceneObject> phone = Leave(phoneBlueprint, Remains() - Vector3(away * ASIDE, 0, 0), away < 0);
        if (!phone) co_return;
        PutAway(blow);
        Frame(HEIGHT, (phone->Position() + Remains()) * 0.5f);
        Unfold(phone);
        Ring(phone);
        co_await Seconds(RINGS);
        Pose("face_default");
        co_await Seconds(HOPES);
        co_await PullNearer();
        HangUp(phone);
        co_await Seconds(GIVES_UP);
        Pose("face_ko");
        AudioManager::PlayAudioWithKey("character_hit_body");
        co_await Answer(phone);
    }

private:
    Routine Answer(Ref<SceneObject> phone) {
        constexpr float LOW = 30, HIGH = 170, RISES = 0.5f, LISTENS = 0.4f, COMES = 0.4f, OVER = 76,
                        NODS = 0.18f, LEAN = 9;
        Ref<SceneObject> ghost = Leave(ghostBlueprint, Remains() + Vector3(0, LOW, 0), away > 0);
        if (!ghost) co_return;
        Light(ghost);
        AudioManager::PlayAudioWithKey("magic_skull_fatality_ghost");
        co_await MoveTo(ghost, Remains() + Vector3(0, HIGH, 0), RISES, Ease::OutSine);
        Ring(phone);
        co_await Seconds(LISTENS);
        co_await MoveTo(ghost, phone->Position() + Vector3(0, OVER, 0), COMES);
        HangUp(phone);
        Curtain();
        for (float lean : {LEAN, 0.f, LEAN, 0.f}) co_await Turn(ghost, lean, NODS);  // yes. Yes
    }
    void Ring(const Ref<SceneObject>& phone) {
        phone->GetBelow<Skeleton>()->Play(0, "ring", true);
        AudioManager::PlayAudioWithKey("finish_him_appear");
        isRinging = true;
        StartRoutine(Rattle(phone));
    }
    void HangUp(const Ref<SceneObject>& phone) {
        isRinging = false;
        phone->GetBelow<Skeleton>()->ClearTrack(0);
        AudioManager::PlayAudioWithKey("button");
    }
    Routine Rattle(Ref<SceneObject> phone) {
        constexpr float ANGLE = 9, SECONDS = 0.06f, TOP = 90;
        const Vector3 top = phone->Position() + Vector3(0, TOP, 0);
        Ref<SceneObject> notes = Own(Effect("effects/HighNotes", top));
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
    Ref<SceneObject> phoneBlueprint, ghostBlueprint;
    bool isRinging = false;
};
REGISTER(FatalityPhone)
