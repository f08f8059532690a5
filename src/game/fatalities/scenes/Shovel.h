#pragma once
// Knocks the head off; a body only bleeds. Burial is included.

#include "engine/core/Clock.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/Breaking.h"
#include "sound/AudioManager.h"

class FatalityShovel : public FatalityBreak {
    FIELDS(FatalityShovel, FatalityBreak, decal, tombstoneBlueprint, groundEffectBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float LIES_DOWN = 0.9f, SINKING = 0.4f, DEPTH = 130;
        co_await FatalityBreak::Play(blow);
        co_await Seconds(LIES_DOWN);
        const Vector3 grave = Floor(Body()->Position().x - Victim().Position().x);
        Ref<SkeletonRagdoll> ragdoll = Manager().CharacterRagdoll();
        for (const Ref<RigidBody>& part : ragdoll->GetRigidbodyArray())
            if (part) part->SetKinematic(true);
        Effect(groundEffectBlueprint, nullptr, grave);
        Shake(SINKING, 4);
        for (float time = 0; time < SINKING; time += Clock::STEP) {
            ragdoll->ApplyOffset({0, -DEPTH * Clock::STEP / SINKING, 0});
            co_await NextStep();
        }
        Unfold(Bring(tombstoneBlueprint, grave));
        AudioManager::PlayAudioWithKey("crate_ground_collision");
    }
    void BreakFirst(const CollisionInfo& blow) override {
        Ref<BoneFollower> bone = HitBone(blow);
        if (bone && bone == Head()) {
            Break(bone);
            Gore(bone);
        } else if (bone && bone == Body()) {
            Blood(bone, blow.position, AngleOf(Flat(blow.direction)) - 180);
        }
        if (decal) decal->Activate({}, bone);
    }

private:
    Ref<FatalityMask> decal;
    Ref<SceneObject> tombstoneBlueprint;
    AssetLink groundEffectBlueprint;
};
