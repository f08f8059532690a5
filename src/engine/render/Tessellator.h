#pragma once
// Cuts flat shapes into triangles.

#include <span>
#include <vector>

#include "engine/core/Math.h"

using Ring = std::vector<Vector2>;  // a closed line; the last point joins the first

class Tessellator {
public:
    Tessellator();
    ~Tessellator();
    Tessellator(const Tessellator&) = delete;

    static float Area(const Ring& ring);  // above 0: counter-clockwise
    static Rect BoundsOf(const std::vector<Ring>& rings);
    // Above 0: the box lies wholly in what the edges enclose; below: wholly beside it; 0: maybe across one.
    static int SideOf(const Rect& box, std::span<const Ring> edges);

    // Adds the triangles of what the rings enclose, holes left open (winding number not zero).
    void Fill(const std::vector<Ring>& rings, std::vector<Vector2>& points,
              std::vector<std::uint32_t>& indices);
    // Adds the triangles of several shapes as one, nothing covered twice.
    void Unite(const std::vector<const std::vector<Ring>*>& shapes, std::vector<Vector2>& points,
               std::vector<std::uint32_t>& indices);

    // Adds the triangles of what the rings enclose and none of the covers does.
    void Subtract(const std::vector<Ring>& rings, const std::vector<const Ring*>& covers,
                  std::vector<Vector2>& points, std::vector<std::uint32_t>& indices);
    // Adds the triangles of what lies in a convex ring and in a shape, of which it takes the edges that
    // Outline makes.
    void Intersect(const Ring& convex, std::span<const Ring> edges, std::vector<Vector2>& points,
                   std::vector<std::uint32_t>& indices);
    // The edges of several shapes as one: outer ones counter-clockwise, those of holes clockwise.
    std::vector<Ring> Outline(const std::vector<const std::vector<Ring>*>& shapes);

private:
    struct Work;
    std::vector<Ring> Edges(const std::vector<const std::vector<Ring>*>& shapes, bool areTurned);
    void AddRing(const Ring& ring, bool backwards);

    void* handle;
    Work* work;
};
