#pragma once
// Triangles that can be clipped to a shape, so that a wound, for example, ends at the edge of a body part.
// They are drawn with DrawList::Triangles.

#include "engine/render/Art.h"

Vector3 Barycentric(Vector2 a, Vector2 b, Vector2 c, Vector2 place);

struct ArtMesh {
    std::vector<ArtVertex> corners;
    std::vector<std::uint32_t> indices;  // three per triangle

    void Add(const Art& art, int part, const Matrix4& place);  // with its nested parts, except hidden ones
    // Keeps only the area inside the edges (from Art::ContoursOf or Tessellator::Outline). Returns the
    // fraction of the area that is left.
    float ClipTo(std::span<const std::vector<Vector2>> edges);
};
