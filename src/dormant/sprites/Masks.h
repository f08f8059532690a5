#pragma once
// Masks for sprites: a masked sprite is visible only where its masks are.

#include "dormant/sprites/Mesh.h"
#include "engine/render/Tessellator.h"

// Makes the sprite on its object a mask for others. The sprite itself may be hidden.
class Mask : public Component {
public:
    FIELDS(Mask, Component)
    const std::vector<Ring>& Contours();  // outline of its mesh; computed once

private:
    std::vector<Ring> contours;
};

// Clips the sprite on its object to its masks, and again whenever one of them has moved.
class MaskedMaterial : public Component {
public:
    static constexpr std::size_t MASK_MAX_COUNT = 3;  // further masks are ignored
    FIELDS(MaskedMaterial, Component, masks)

    const std::vector<Ref<Mask>>& Masks() const { return masks; }
    void SetMasks(std::vector<Ref<Mask>> newMasks);  // empty: the sprite isn't clipped
    void UpdateSprite();                             // call it when the sprite's mesh has changed
    void UpdateMasks();

    void OnEnable() override { UpdateSprite(); }
    void OnDisable() override;
    void OnAfterFrame() override;

private:
    std::vector<unsigned> TransformVersions() const;

    std::vector<Ref<Mask>> masks;
    std::vector<unsigned> places;  // versions of all transforms when it was last clipped
    Ref<Mesh> whole;               // unclipped mesh; null: the sprite's ownMesh
    Mesh clippedMesh;
};
