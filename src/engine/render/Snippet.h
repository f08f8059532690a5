#pragma once
// Paper that is cut to the shape of other paper, and so seen only where that is. Once cut, it is drawn like
// any loose triangles.

#include "engine/render/Art.h"

// How much a place in a triangle has of each of its corners.
Vector3 SharesAt(Vector2 a, Vector2 b, Vector2 c, Vector2 place);

struct Snippet {
    std::vector<ArtVertex> corners;
    std::vector<std::uint32_t> indices;  // of triangles

    void Add(const Art& art, int part, const Matrix4& place);  // with what is inside it, but for hidden parts
    // Leaves what lies within the edges, as Art::EdgesOf and Tessellator::Outline give them. Returns how much
    // of its area that is.
    float CutTo(std::span<const std::vector<Vector2>> edges);
};
