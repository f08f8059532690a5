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

    static float SignedArea(const Ring& ring);  // above 0: counter-clockwise
    static Rect BoundsOf(const std::vector<Ring>& rings);
    // 1: the box lies completely inside the edges; -1: completely outside; 0: it may cross an edge.
    static int ClassifyBox(const Rect& box, std::span<const Ring> edges);

    // Adds the triangles of the area inside the rings, by the nonzero winding rule.
    void Fill(const std::vector<Ring>& rings, std::vector<Vector2>& points,
              std::vector<std::uint32_t>& indices);
    // Adds the triangles of the union of several shapes, so that none overlap.
    void Unite(const std::vector<const std::vector<Ring>*>& shapes, std::vector<Vector2>& points,
               std::vector<std::uint32_t>& indices);

    // Adds the triangles of the area inside the rings, minus the covers. The covers must be
    // counter-clockwise.
    void Subtract(const std::vector<Ring>& rings, const std::vector<const Ring*>& covers,
                  std::vector<Vector2>& points, std::vector<std::uint32_t>& indices);
    // Adds the triangles of the intersection of a convex ring and a shape. `edges` are the contours of the
    // shape, as returned by Outline.
    void Intersect(const Ring& convex, std::span<const Ring> edges, std::vector<Vector2>& points,
                   std::vector<std::uint32_t>& indices);
    // Returns the contours of the union of several shapes: outer ones counter-clockwise, holes clockwise.
    std::vector<Ring> Outline(const std::vector<const std::vector<Ring>*>& shapes);
    // Returns the contours of the area inside the rings, minus the area inside the others.
    std::vector<Ring> Difference(const std::vector<Ring>& rings, const std::vector<Ring>& others);
    // Returns contours whose area by the nonzero winding rule is that of the rings by the even-odd rule.
    std::vector<Ring> FromEvenOdd(const std::vector<Ring>& rings);

private:
    struct Work;
    std::vector<Ring> Contours(const std::vector<const std::vector<Ring>*>& shapes, unsigned windingRule);
    void AddRing(const Ring& ring, bool backwards);

    void* handle;
    Work* work;
};
