#pragma once
// Sprites that are seen only where others lie.

#include "asleep/kit/Mesh.h"
#include "engine/render/Tessellator.h"

// On a sprite that masks others; it may be hidden itself.
class Mask : public Component {
public:
    FIELDS(Mask, Component)
    const std::vector<Ring>& Edges();  // of its mesh as it was when they were first asked for

private:
    std::vector<Ring> edges;
};

// On a sprite that is masked. It is cut anew in frames in which it or one of its masks has moved.
class MaskedMaterial : public Component {
public:
    static constexpr std::size_t MASK_MAX_COUNT = 3;  // further ones do nothing
    FIELDS(MaskedMaterial, Component, masks)

    const std::vector<Ref<Mask>>& Masks() const { return masks; }
    void SetMasks(std::vector<Ref<Mask>> newMasks);  // none: it is seen whole
    void UpdateSprite();                             // after its mesh has changed
    void UpdateMasks();

    void OnEnable() override { UpdateSprite(); }
    void OnDisable() override;
    void OnAfterFrame() override;

private:
    std::vector<unsigned> Places() const;

    std::vector<Ref<Mask>> masks;
    std::vector<unsigned> places;  // when it was last cut
    Ref<Mesh> whole;               // none: its sprite's own
    Mesh cut;
};
