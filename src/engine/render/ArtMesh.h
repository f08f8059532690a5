#pragma once
// Triangles that are clipped to a shape, such as a wound that ends at the edge of a body part. Once clipped,
// they can be drawn with DrawList::Triangles.

#include "engine/render/Art.h"

// The barycentric coordinates of a point in the triangle a, b, c.
Vector3 Barycentric(Vector2 a, Vector2 b, Vector2 c, Vector2 place);

struct ArtMesh {
    std::vector<ArtVertex> corners;
    std::vector<std::uint32_t> indices;  // three per triangle

    void Add(const Art& art, int part, const Matrix4& place);  // with its nested parts, except hidden ones
    // Keeps only what lies inside the edges (from Art::ContoursOf or Tessellator::Outline). Returns the
    // fraction of the area that is left.
    float ClipTo(std::span<const std::vector<Vector2>> edges);
};
