#pragma once
// Wounds: what sticks on a body part, hides it, or cuts it to the bone.

#include "engine/physics/Physics.h"
#include "engine/skeleton/Skeleton.h"
#include "game/HitRecords.h"

// Blueprint of a wound.
class Decal : public Component {
public:
    FIELDS(Decal, Component, decalType, art)
    ::DecalType DecalType() const { return decalType; }
    Ref<Art> Drawing() const { return Art::Load(art); }

private:
    ::DecalType decalType = ::DecalType::None;
    std::string art;
};

// One body part that shows wounds. It stands on the follower of its bone, beside the collider of that part.
class MaskBase : public Component {
public:
    static constexpr int MAX_DECALS = 3;
    FIELDS(MaskBase, Component, blueprintsDecal, fxMeatDrop, additionalFadeSlots)

    // At that place of the world, cut off at the part's edge. Every wound in the list of the part appears
    // once; the oldest makes room.
    void AddDecal(DecalType type, float x, float y);
    void RemoveDecals();
    void FadeOut();  // hides the part and what belongs to it; bare bones stay
    void FadeIn();
    // A piece of meat drops; directionX says from which side the blow came.
    void CreateMeat(float directionX);

    const std::string& SlotName() const { return Name(); }
    Ref<Collider> CachedMaskCollider() const { return Get<Collider>(); }
    Ref<BoneFollower> CachedUtilityBone() const { return Get<BoneFollower>(); }

private:
    friend class MaskManager;
    void TintSlots(Color color);

    std::vector<Ref<Decal>> blueprintsDecal, unusedDecals, currentDecals;
    Ref<SceneObject> fxMeatDrop;
    std::vector<std::string> additionalFadeSlots;  // go with the part
    Ref<Skeleton> skeleton;
};

class MaskManager : public Component {
public:
    FIELDS(MaskManager, Component, characterAnimation, skeletonArt, collisionForceCut)

    // Leaves its mark on the part that it hits, and cuts it when it is strong enough.
    void ApplyDamage(const CollisionInfo& info);
    const std::vector<Ref<MaskBase>>& CurrentMasks() const { return currentMasks; }
    Ref<MaskBase> GetMask(std::string_view slotName) const;
    Ref<MaskBase> FindMaskWithCollider(const Ref<Collider>& collider) const;
    void AddDecal(const Ref<MaskBase>& mask, DecalType type, float x, float y);
    void SetAttachmentToDamaged(const std::string& slotName);        // from now on it is bare bones
    void CutToTheBone(const Ref<MaskBase>& mask, float directionX);  // the same, and a piece of meat drops

    void OnStart() override;

private:
    Ref<Skeleton> characterAnimation;
    std::string skeletonArt;      // bare bones, in parts that are named like those of a figure
    float collisionForceCut = 0;  // units a second; only stronger blows cut
    std::vector<Ref<MaskBase>> currentMasks;
};
