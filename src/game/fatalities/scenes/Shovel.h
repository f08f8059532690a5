#pragma once
// Knocks the head off; a body only bleeds. Burial is included.

#include "engine/core/Clock.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/Breaking.h"
#include "sound/AudioManager.h"

class FatalityShovel : public FatalityBreak {
    FIELDS(FatalityShovel, FatalityBreak, decal, tombstoneBlueprint, shovelBlueprint, groundEffectBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float LIES_DOWN = 0.9f, SINKING = 0.4f, DEPTH = 130, SIZE = 1.25f;
        static constexpr Vector3 FACE{-6, 62, 0};
        co_await FatalityBreak::Play(blow);
        co_await Seconds(LIES_DOWN);
        if (IsOldJoke()) co_return co_await StagehandsWord(blow);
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
        Ref<SceneObject> stone = Leave(tombstoneBlueprint, grave);
        Disguise(stone, FACE, SIZE);  // so that one knows who it is
        Unfold(stone);
        AudioManager::PlayAudioWithKey("crate_ground_collision");
        PutAway(blow);
        co_await PatFlat(grave);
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
    // Neatly done.
    Routine PatFlat(Vector3 grave) {
        constexpr float WAITS = 0.4f, BESIDE = 190, RISE = 0.25f, UP = 100, DOWN = 172, PAT = 0.1f;
        co_await Seconds(WAITS);
        Ref<SceneObject> shovel = Bring(shovelBlueprint, grave + Vector3(BESIDE, 0, 0));
        if (!shovel) co_return;
        shovel->SetAngle(UP);
        Unfold(shovel);
        co_await Seconds(RISE + WAITS);
        for (int pat = 0; pat < 2; ++pat) {
            if (pat == 1) Curtain();
            co_await Turn(shovel, DOWN, PAT, Ease::InQuad);
            AudioManager::PlayAudioWithKey("weapon_ground_metal");
            Effect(AssetLink("effects/Dust"), nullptr, grave + Vector3(BESIDE / 3, 0, 0));
            Shake(PAT, 4);
            co_await Turn(shovel, UP, 2 * PAT);
        }
        FoldUp(shovel);
    }
    Ref<FatalityMask> decal;
    Ref<SceneObject> tombstoneBlueprint, shovelBlueprint;
    AssetLink groundEffectBlueprint;
};
