#pragma once
// Wounds: decals on a body part, a hidden part, or one cut to the bone.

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

// One body part that can show wounds. On the same object as the part's BoneFollower and collider.
class MaskBase : public Component {
public:
    static constexpr int MAX_DECALS = 3;
    FIELDS(MaskBase, Component, blueprintsDecal, fxMeatDrop, additionalFadeSlots)

    // Adds a wound at that world position, clipped to the part's outline. Each wound in the part's list is
    // used once; if there are too many, the oldest is removed.
    void AddDecal(DecalType type, float x, float y);
    void RemoveDecals();
    void FadeOut();  // hides the part and additionalFadeSlots; bare bones stay
    void FadeIn();
    // Drops a piece of meat. directionX is the direction of the hit.
    void CreateMeat(float directionX);

    const std::string& SlotName() const { return Name(); }
    Ref<Collider> CachedMaskCollider() const { return Get<Collider>(); }
    Ref<BoneFollower> CachedUtilityBone() const { return Get<BoneFollower>(); }

private:
    friend class MaskManager;
    void TintSlots(Color color);

    std::vector<Ref<Decal>> blueprintsDecal, unusedDecals, currentDecals;
    Ref<SceneObject> fxMeatDrop;
    std::vector<std::string> additionalFadeSlots;  // hidden together with the part
    Ref<Skeleton> skeleton;
};

class MaskManager : public Component {
public:
    FIELDS(MaskManager, Component, characterAnimation, skeletonArt, collisionForceCut)

    // Adds a wound to the part that was hit, and cuts it to the bone if the hit is strong enough.
    void ApplyDamage(const CollisionInfo& info);
    const std::vector<Ref<MaskBase>>& CurrentMasks() const { return currentMasks; }
    Ref<MaskBase> GetMask(std::string_view slotName) const;
    Ref<MaskBase> FindMaskWithCollider(const Ref<Collider>& collider) const;
    void AddDecal(const Ref<MaskBase>& mask, DecalType type, float x, float y);
    void SetAttachmentToDamaged(const std::string& slotName);        // shows bare bones instead of the part
    void CutToTheBone(const Ref<MaskBase>& mask, float directionX);  // the same, and a piece of meat drops

    void OnStart() override;

private:
    Ref<Skeleton> characterAnimation;
    std::string skeletonArt;      // drawing of bare bones; its parts have the names of the slots
    float collisionForceCut = 0;  // units per second; only stronger hits cut
    std::vector<Ref<MaskBase>> currentMasks;
};
