#pragma once
// Wounds: what sticks on a body part, hides it, or cuts it to the bone.

#include "engine/physics/Physics.h"
#include "engine/skeleton/Skeleton.h"
#include "game/weapons/HitRecords.h"

class MaskManager;

// Blueprint of a wound: its picture lies on or below the same object.
class Decal : public Component {
public:
    static void Describe(Class<Decal>& c);
    ::DecalType DecalType() const { return decalType; }
    bool IsCut() const { return isCut; }

private:
    ::DecalType decalType = ::DecalType::None;
    bool isCut = false;
};

// One body part that shows wounds. It sits on the follower of its bone, beside the collider of that part.
class MaskBase : public Component {
public:
    static constexpr int MAX_DECALS = 3;
    static void Describe(Class<MaskBase>& c);

    // At that place of the world, moved so that it lies on the part. Each kind of wound appears once.
    void AddDecal(DecalType type, float x, float y);
    void AddCutDecal(float x, float y, float directionX, const Ref<SceneObject>& effectParent = nullptr);
    void CreateMeat(float x, float y, float directionX, const Ref<SceneObject>& effectParent = nullptr);
    void RemoveDecals();
    void FadeOut();  // hides the part and what belongs to it; bare bones stay
    void FadeIn();

    const std::string& SlotName() const { return Name(); }
    const std::vector<std::string>& SlotsToCutWith() const { return additionalFadeSlots; }
    Ref<Collider> CachedMaskCollider() const { return Get<Collider>(); }
    Ref<BoneFollower> CachedUtilityBone() const { return Get<BoneFollower>(); }

private:
    friend class MaskManager;
    Ref<Decal> RandomDecal(const std::function<bool(const Decal&)>& fits);
    void Place(const Ref<Decal>& blueprint, Vector2 place);
    void SetSlotsVisible(const std::vector<std::string>& names, bool visible);

    std::vector<Ref<Decal>> blueprintsDecal, usedBlueprints, currentDecals;
    Ref<SceneObject> fxMeatDrop;
    std::vector<std::string> additionalCutSlots, additionalFadeSlots;
    std::vector<int> hiddenSlots;
    Ref<MaskManager> manager;
};

class MaskManager : public Component {
public:
    static void Describe(Class<MaskManager>& c);

    // A blow that is strong enough cuts the part that it hits.
    virtual void ApplyDamage(const CollisionInfo& info);
    const std::vector<Ref<MaskBase>>& CurrentMasks() const { return currentMasks; }
    Ref<MaskBase> GetMask(std::string_view slotName) const;
    Ref<MaskBase> FindMaskWithCollider(const Ref<Collider>& collider) const;
    void AddDecal(const Ref<MaskBase>& mask, DecalType type, float x, float y);
    // From now on the part is bare bones.
    void SetAttachmentToDamaged(const std::string& slotName);
    Ref<Skeleton> CharacterAnimation() const { return characterAnimation; }

    void OnStart() override;
    void OnDestroy() override;

private:
    Ref<Skeleton> characterAnimation;
    float collisionForceCut = 0;
    std::vector<Ref<MaskBase>> currentMasks;
};
