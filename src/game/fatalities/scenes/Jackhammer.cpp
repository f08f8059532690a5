// A drill comes up under the victim, and its driver asks the way. He gets a new head: an alarm clock, which
// oversleeps.

#include "engine/tween/Tween.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

class FatalityJackhammer : public FatalityBase {
    FIELDS(FatalityJackhammer, FatalityBase, boerBlueprint, headBlueprint, boerDelay, bloodEffectBlueprint,
           groundEffectBlueprint)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float CAMERA_HEIGHT = 480;
        constexpr int BEFORE_GUTS = 90;
        Present(CAMERA_HEIGHT);
        Shake(boerDelay, 4);  // something is coming
        co_await Seconds(boerDelay);
        Ref<SceneObject> boer = Bring(boerBlueprint, Floor());
        if (!boer) co_return BurstOpen();
        Hum("fatality_jackhammer_boer");
        Effect(groundEffectBlueprint, nullptr, Floor());
        Ref<Skeleton> puppet = boer->GetBelow<Skeleton>();
        puppet->DrawWith(puppet->Slot("seat"), Victim().SkeletonAnimation());
        DeathClip("death_by_bur");
        const Cues cues = {{"FX_Blood", [this] { Bleed(); }},
                           {"Get_Up", [this] { Shake(2, 6); }},
                           {"Character_Explode", [this, boer] {
                                LoseHead();
                                Renderer::SetOrderBelow(*boer, BEFORE_GUTS);  // he wants to be seen
                            }}};
        co_await Act(puppet, "boer", cues);
    }

private:
    Routine Oversleep() {
        constexpr float NOD = 26, DROWSY = 0.5f, SLEEPS = 0.6f, LOW = 0.75f, UP = 0.16f, HIGH = 1.3f,
                        STARES = 0.7f;
        if (!newHead) co_return;
        co_await Seconds(DROWSY);
        Tween::Run(newHead, DROWSY, [this](float t) { newHead->SetLocalScale({1, Lerp(1, LOW, t), 1}); });
        co_await Turn(newHead, Victim().IsFlipped() ? NOD : -NOD, DROWSY);
        co_await Seconds(SLEEPS);
        AudioManager::PlayAudioWithKey("finish_him_appear");
        newHead->GetBelow<Skeleton>()->Play(0, "ring", true);
        StartRoutine(Turn(newHead, 0, UP));
        Tween::Run(newHead, UP, [this](float t) {
            newHead->SetLocalScale({1, Lerp(LOW, HIGH, t), 1});
        }).SetEase(Ease::OutBack);
        co_await Seconds(STARES);
        Curtain();
    }
    void Bleed() {
        Hum("blood_fountain_loop");
        Own(Effect(bloodEffectBlueprint, &Object(), Body()->Position()));
    }
    // The victim's head bursts; a new one sits on the tip of the drill.
    void LoseHead() {
        constexpr float TIP = 285;
        static constexpr Vector3 HAT{0, 34, 0};
        Victim().SkeletonAnimation()->DrawBy(nullptr);
        BurstOpen({}, Remnant::Nothing);  // or it would lie before the window
        Shake(0.5f, 12);
        AudioManager::StopAudioWithKey("fatality_jackhammer_boer", 0.2f);
        AudioManager::StopAudioWithKey("blood_fountain_loop", 0.3f);
        Ref<Skeleton> puppet = Manager().CharacterAnimation();
        puppet->SetBoneScale(puppet->Bone("head"), Vector2(0));
        newHead = Leave(headBlueprint, Floor() + Vector3(0, TIP, 0), Victim().IsFlipped());
        Ref<SceneObject> brow = Scene::Create("Brow", newHead->Parent());
        brow->Add<BoneFollower>()->Follow(newHead->GetBelow<Skeleton>(), "head");
        Disguise(brow, HAT, 0.75f);
        StartRoutine(Oversleep());
    }

    Ref<SceneObject> boerBlueprint, headBlueprint, newHead;
    float boerDelay = 0;
    AssetLink bloodEffectBlueprint, groundEffectBlueprint;
};
REGISTER(FatalityJackhammer)
