#pragma once
// Body parts that can be opened: there one sees their bones.

#include "engine/skeleton/Skeleton.h"

// A drawing that is seen only on a body part, where its object lies.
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

// Beside the MaskBase of a body part.
class MaskArmature : public Component {
public:
    static constexpr std::size_t MAX_MASKED = 2;  // of each kind; further ones aren't seen
    FIELDS(MaskArmature, Component, skeletonArt, blueprintsCutDecal, additionalCutSlots)

    void AddMaskedFill(const Ref<MaskedArmature>& picture) { Add(fills, picture); }  // is printed on the part
    void AddMaskedCut(const Ref<MaskedArmature>& shape) { Add(cuts, shape); }        // opens it
    void RemoveMaskedFill(const Ref<MaskedArmature>& picture) { Remove(fills, picture); }
    void RemoveMaskedCut(const Ref<MaskedArmature>& shape) { Remove(cuts, shape); }

    // Opens the part over the middle of its bone, and a piece of meat drops. One that is open already goes.
    void AddCutDecal(float directionX);
    bool CanAddCutDecal() const { return !cutDecal; }

    void OnEnable() override;
    void OnDisable() override;

private:
    using Masked = std::vector<Ref<MaskedArmature>>;
    void Add(Masked& to, const Ref<MaskedArmature>& one);
    void Remove(Masked& from, const Ref<MaskedArmature>& one);
    void UpdateMask();
    Snippet Opening(const MaskedArmature& shape) const;
    Ref<Skeleton> Puppet() const { return Get<BoneFollower>() ? Get<BoneFollower>()->Puppet() : nullptr; }

    std::string skeletonArt;  // bare bones, in parts that are named like those of a figure
    std::vector<Ref<CutDecal>> blueprintsCutDecal;
    std::vector<std::string> additionalCutSlots;  // go when it is opened
    Masked fills, cuts;
    Ref<CutDecal> cutDecal;
};
