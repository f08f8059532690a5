#pragma once
// Body parts that can be cut open, so that their bones show.

#include "engine/skeleton/Skeleton.h"

// A drawing that is clipped to a body part. The position of its object says where on the part it lies.
class MaskedArmature : public Component {
public:
    FIELDS(MaskedArmature, Component, art)
    Ref<Art> Drawing() const { return Art::Load(art); }
    std::string art;
};

// Blueprint of a wound with an opening in it.
class CutDecal : public Component {
public:
    FIELDS(CutDecal, Component, maskedFill, maskedCut)
    Ref<MaskedArmature> maskedFill, maskedCut;
};

// Must be on the same object as the body part's MaskBase.
class MaskArmature : public Component {
public:
    static constexpr std::size_t MAX_MASKED = 2;  // for fills and cuts each; further ones are ignored
    FIELDS(MaskArmature, Component, skeletonArt, blueprintsCutDecal, additionalCutSlots)

    void AddMaskedFill(const Ref<MaskedArmature>& picture) { Add(fills, picture); }  // drawn on the part
    void AddMaskedCut(const Ref<MaskedArmature>& shape) { Add(cuts, shape); }        // shape of an opening
    void RemoveMaskedFill(const Ref<MaskedArmature>& picture) { Remove(fills, picture); }
    void RemoveMaskedCut(const Ref<MaskedArmature>& shape) { Remove(cuts, shape); }

    // Adds an opening over the middle of the part's bone, and drops a piece of meat. If the part is already
    // open, hides it instead.
    void AddCutDecal(float directionX);
    bool CanAddCutDecal() const { return !cutDecal; }

    void OnEnable() override;
    void OnDisable() override;

private:
    using Masked = std::vector<Ref<MaskedArmature>>;
    void Add(Masked& to, const Ref<MaskedArmature>& one);
    void Remove(Masked& from, const Ref<MaskedArmature>& one);
    void UpdateMask();
    ArtMesh MakeOpening(const MaskedArmature& shape) const;
    Ref<Skeleton> Puppet() const { return Get<BoneFollower>() ? Get<BoneFollower>()->Puppet() : nullptr; }

    std::string skeletonArt;  // drawing of bare bones; its parts have the names of the slots
    std::vector<Ref<CutDecal>> blueprintsCutDecal;
    std::vector<std::string> additionalCutSlots;  // hidden when the part is opened
    Masked fills, cuts;
    Ref<CutDecal> cutDecal;
};
