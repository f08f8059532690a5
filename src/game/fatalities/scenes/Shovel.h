/*
 * Lets the base class break the victim, then hands over to a stagehand or buries him: the ragdoll
 * sinks, a tombstone rises, and PatFlat beats the earth. BreakFirst picks the damage by the bone
 * that was hit. Once the shovel is there, PatFlat loops without end, so Play doesn't return by
 * itself.
 */
#pragma once
// The shovel knocks the victim's head off, or makes his body bleed. Burial is included.

#include "engine/core/Clock.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/Breaking.h"
#include "sound/Sounds.h"

class FatalityShovel : public FatalityBreak {
    FIELDS(FatalityShovel, FatalityBreak, decal, tombstoneBlueprint, shovelBlueprint, groundEffectBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float LIES_DOWN = 0.5f, SINKING = 0.3f, DEPTH = 130, SIZE = 1.25f, VIEW_HEIGHT = 330;
        static constexpr Vector3 FACE{-6, 62, 0};
        co_await FatalityBreak::Play(hit);
        co_await Seconds(LIES_DOWN);
        if (TryCallStagehand()) co_return co_await PlayStagehand(hit);
        const Vector3 grave = FloorAt(Body()->Position().x);
        Frame(VIEW_HEIGHT, grave);
        // Kinematic bodies ignore forces and contacts, so the ground can't hold the parts up while
        // they are moved down.
        for (const Ref<RigidBody>& part : Bodies()) part->SetKinematic(true);
        Effect(groundEffectBlueprint, nullptr, grave);
        Sounds::PlayAudioWithKey("character_ground_drag");
        Shake(SINKING, 4);
        // Spreads DEPTH evenly over SINKING, one physics step at a time. If STEP were 0.02, each
        // step would move 130 * 0.02 / 0.3, about 8.7 units.
        for (float time = 0; time < SINKING; time += Clock::STEP) {
            Manager().CharacterRagdoll()->ApplyOffset({0, -DEPTH * Clock::STEP / SINKING, 0});
            co_await NextPhysicsStep();
        }
        Ref<SceneObject> stone = LeaveProp(tombstoneBlueprint, grave);
        Disguise(stone, FACE, SIZE);  // the stone wears his hat: one knows whose grave it is
        Unfold(stone);
        Sounds::PlayAudioWithKey("crate_ground_collision");
        HideWeapon(hit);
        co_await PatFlat(grave);
    }
    void BreakFirst(const CollisionInfo& hit) override {
        Ref<BoneFollower> bone = HitBone(hit);
        // The null test matters: without it, a hit on no bone would equal a missing head.
        if (bone && bone == Head()) {
            Break(bone);
            Gore(bone);
        } else if (bone && bone == Body()) {
            // Half a turn from the flight of the hit, so the blood sprays back to where it came
            // from: 30 degrees becomes -150.
            Blood(bone, hit.position, AngleOf(Flat(hit.direction)) - 180);
        }
        if (decal) decal->Activate({}, bone);
    }

private:
    // The shovel pats the grave flat. An arm comes out and waves, and is patted down, too.
    Routine PatFlat(Vector3 grave) {
        constexpr float WAITS = 0.15f, BESIDE = 190, RISE = 0.25f, UP = 100, ASIDE = 92, DEEP = 140, OUT = 8,
                        SIZE = 1.5f, WAVES = 0.11f, LEAN = 16, BACK = 50, STRIKES = 0.08f;
        co_await Seconds(WAITS);
        Ref<SceneObject> shovel = LeaveProp(shovelBlueprint, grave + Vector3(BESIDE, 0, 0));
        if (!shovel) co_return;
        shovel->SetAngle(UP);
        Unfold(shovel);
        co_await Seconds(RISE);
        co_await Pat(shovel, grave);
        Ref<SceneObject> arm = CutOut("arm_r");
        // The arm waits 140 units under the ground; the later move by DEEP + OUT leaves it 8 units
        // above.
        const Vector3 earth = grave + Vector3(ASIDE, -DEEP, 0);
        if (arm) {
            arm->SetLocalScale(arm->LocalScale() * SIZE);
            arm->SetAngle(90);
            arm->SetPosition(earth);
        }
        co_await MoveTo(arm, earth + Vector3(0, DEEP + OUT, 0), RISE);
        // Angles 106, 74, 106 and 90: two waves, then upright again.
        for (float lean : {LEAN, -LEAN, LEAN, 0.f}) co_await PointTipTo(arm, 90 + lean, WAVES);
        // Swings back from 100 to 50 degrees, away from the ground, to make the next blow longer.
        co_await Turn(shovel, BACK, RISE, Ease::OutQuad);
        // Has to be set up before the awaited Pat. The arm starts down 0.08 s into a stroke of
        // 0.14 s, so it seems driven in by the blade.
        After(STRIKES, [=, this] { StartRoutine(MoveTo(arm, earth, STRIKES, Ease::Linear)); });
        co_await Pat(shovel, grave);
        EndSoon();
        // Keeps patting until the scene is over. Nothing after it would run, so EndSoon comes
        // first.
        for (;;) co_await Pat(shovel, grave);
    }
    // One blow takes 0.42 s: 0.14 down, 0.28 back up. It starts from whatever angle the shovel
    // has, but leaves it at 100, ready for the next.
    Routine Pat(Ref<SceneObject> shovel, Vector3 grave) {
        constexpr float UP = 100, DOWN = 172, SECONDS = 0.14f, MIDDLE = 64;
        co_await Turn(shovel, DOWN, SECONDS, Ease::InQuad);
        Sounds::PlayAudioWithKey("weapon_ground_metal");
        Effect("effects/Dust", grave + Vector3(MIDDLE, 0, 0));
        Shake(SECONDS, 4);
        co_await Turn(shovel, UP, 2 * SECONDS);
    }
    Ref<FatalityMask> decal;
    Ref<SceneObject> tombstoneBlueprint, shovelBlueprint;
    AssetLink groundEffectBlueprint;
};
