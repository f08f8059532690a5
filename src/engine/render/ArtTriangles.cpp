// Cuts the shapes of a drawing into triangles.
//
// Large shapes lie on top of each other: a sky has a dozen, each as large as the screen. To reduce overdraw,
// the area that an opaque shape covers is cut out of the large shapes below it.

#include "engine/render/Art.h"
#include "engine/render/Tessellator.h"

namespace {

struct Cover {
    std::size_t outline;  // index of the shape
    Rect bounds;
    Ring ring;  // slightly smaller than the shape, so that no gaps show
};

constexpr float LARGE = 120, MARGIN = 1.5f;

bool IsLarge(const std::vector<Ring>& rings, const Rect& bounds) {
    const Vector2 size = bounds.Size();
    if (std::min(size.x, size.y) < LARGE) return false;
    float area = 0;
    for (const Ring& ring : rings) area += Tessellator::SignedArea(ring);
    return std::abs(area) > size.x * size.y / 4;  // false for scattered dots
}

// Shrinks a star-shaped ring, whose whole edge is visible from the middle. Returns false for other rings.
bool ShrinkToMiddle(Ring& ring, Vector2 middle) {
    float nearest = INFINITE;
    for (std::size_t i = 0; i < ring.size(); ++i) {
        Vector2 a = ring[i] - middle, b = ring[i + 1 == ring.size() ? 0 : i + 1] - middle;
        nearest = std::min(nearest, (a.x * b.y - a.y * b.x) / Distance(a, b));
    }
    if (nearest < 10 * MARGIN) return false;
    for (Vector2& p : ring) p = middle + (p - middle) * (1 - MARGIN / nearest);
    return true;
}

// Shrinks a hill: a line from left to right above a level bottom. Returns false for other rings.
bool ShrinkDownwards(Ring& ring, const Rect& bounds) {
    auto isLow = [&](Vector2 p) { return p.y <= bounds.min.y + 0.01f; };
    for (std::size_t i = 0; i < ring.size(); ++i) {
        Vector2 p = ring[i], q = ring[i + 1 == ring.size() ? 0 : i + 1];
        bool isBottom = isLow(p) && isLow(q) && p.x < q.x;
        // As the ring is counter-clockwise, the upper line must run to the left.
        if (!isBottom && q.x > p.x) return false;
    }
    for (Vector2& p : ring)
        if (!isLow(p)) p.y = std::max(p.y - MARGIN, bounds.min.y);
    return true;
}

// Returns nothing if the shape is too small or too complex to cover others.
std::optional<Cover> CoverOf(const std::vector<Ring>& shape, std::size_t outline) {
    if (shape.size() != 1) return {};
    const Rect bounds = Tessellator::BoundsOf(shape);
    if (!IsLarge(shape, bounds)) return {};
    Ring ring = shape[0];
    if (Tessellator::SignedArea(ring) < 0) std::reverse(ring.begin(), ring.end());
    if (!ShrinkToMiddle(ring, bounds.Center()) && !ShrinkDownwards(ring, bounds)) return {};
    return Cover{outline, bounds, std::move(ring)};
}

}  // namespace

void Art::MakeTriangles() {
    std::vector<Cover> covers;
    for (std::size_t i = 0; i < outlines.size(); ++i)
        if (outlines[i].color >> 24 == 255)
            if (std::optional<Cover> cover = CoverOf(outlines[i].rings, i))
                covers.push_back(std::move(*cover));

    Tessellator tessellator;
    std::vector<Vector2> points;
    auto next = covers.begin();
    for (std::size_t i = 0, end; i < outlines.size(); i = end) {
        const Outline& outline = outlines[i];
        std::vector<const std::vector<Ring>*> shapes;
        for (end = i; end == i || (end < outlines.size() && outline.IsUnitedWith(outlines[end])); ++end)
            shapes.push_back(&outlines[end].rings);
        while (next != covers.end() && next->outline < end) ++next;

        std::vector<const Ring*> above;
        if (const Rect box = Tessellator::BoundsOf(outline.rings);
            shapes.size() == 1 && IsLarge(outline.rings, box))
            for (auto cover = next; cover != covers.end(); ++cover)
                if (outlines[cover->outline].part == outline.part && cover->bounds.Overlaps(box))
                    above.push_back(&cover->ring);

        points.clear();
        const auto firstIndex = std::uint32_t(indices.size()), firstVertex = std::uint32_t(vertices.size());
        if (above.empty())
            tessellator.Unite(shapes, points, indices);
        else
            tessellator.Subtract(outline.rings, above, points, indices);
        for (std::size_t k = firstIndex; k < indices.size(); ++k) indices[k] += firstVertex;
        for (Vector2 p : points) {
            vertices.push_back({p, outline.color});
            parts[std::size_t(outline.part)].bounds.Add(p);
        }
        if (runs.empty() || runs.back().part != outline.part)
            runs.push_back({outline.part, firstIndex, 0, firstVertex, 0});
        runs.back().count += std::uint32_t(indices.size()) - firstIndex;
        runs.back().vertexCount += std::uint32_t(points.size());
    }

    for (int i = 0; i < int(runs.size()); ++i) {
        for (int part = runs[std::size_t(i)].part; part >= 0; part = parts[std::size_t(part)].parent) {
            ArtPart& around = parts[std::size_t(part)];
            if (!around.endRun) around.firstRun = i;
            around.endRun = i + 1;
        }
    }
}
