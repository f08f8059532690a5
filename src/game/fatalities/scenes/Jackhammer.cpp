// A drill comes up under the victim, and its driver asks the way. The head finds a new one.

#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

class FatalityJackhammer : public FatalityBase {
    FIELDS(FatalityJackhammer, FatalityBase, boerBlueprint, headBlueprint, boerDelay, bloodEffectBlueprint,
           groundEffectBlueprint)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float CAMERA_HEIGHT = 480;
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
                           {"Character_Explode", [this] { LoseHead(); }}};
        co_await Act(puppet, "boer", cues);
    }

private:
    void Bleed() {
        Hum("blood_fountain_loop");
        Own(Effect(bloodEffectBlueprint, &Object(), Body()->Position()));
    }
    // It gets another one, on the tip of the drill.
    void LoseHead() {
        constexpr float TIP = 235;
        Victim().SkeletonAnimation()->DrawBy(nullptr);
        BurstOpen();
        Shake(0.5f, 12);
        AudioManager::StopAudioWithKey("fatality_jackhammer_boer", 0.2f);
        AudioManager::StopAudioWithKey("blood_fountain_loop", 0.3f);
        Ref<Skeleton> puppet = Manager().CharacterAnimation();
        puppet->SetBoneScale(puppet->Bone("head"), Vector2(0));
        Bring(headBlueprint, Floor() + Vector3(0, TIP, 0), Victim().IsFlipped());
    }

    Ref<SceneObject> boerBlueprint, headBlueprint;
    float boerDelay = 0;
    AssetLink bloodEffectBlueprint, groundEffectBlueprint;
};
REGISTER(FatalityJackhammer)
