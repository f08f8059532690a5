/*
 * Copies parts of drawings into one list of triangles and cuts that list to a shape. Add appends a
 * part with its corners already transformed, so parts of several drawings can share a mesh. ClipTo
 * then sorts the triangles into those outside, inside and across the edges, and has a Tessellator
 * cut just the last kind. New corners that arise from a cut get their colour from the triangle
 * they lie in, by way of Barycentric.
 */
#include "engine/render/ArtMesh.h"

#include "engine/render/Tessellator.h"

// The shares of the three corners at a place, as ratios of areas; they add up to 1. For a (0, 0),
// b (4, 0), c (0, 4) and place (1, 1), `all` is 16 and the result is 0.5, 0.25, 0.25. The triangle
// must have an area, as `all` is a divisor.
Vector3 Barycentric(Vector2 a, Vector2 b, Vector2 c, Vector2 place) {
    auto cross = [](Vector2 v, Vector2 w) { return v.x * w.y - v.y * w.x; };
    const Vector2 ab = b - a, ac = c - a, way = place - a;
    const float all = cross(ab, ac), toB = cross(way, ac) / all, toC = cross(ab, way) / all;
    return {1 - toB - toC, toB, toC};
}

// The interpolated colour at a point in a triangle.
static std::uint32_t ColorAt(const ArtVertex& a, const ArtVertex& b, const ArtVertex& c, Vector2 place) {
    if (a.color == b.color && a.color == c.color) return a.color;
    const Vector3 shares = Barycentric(a.position, b.position, c.position, place);
    std::uint32_t mixed = 0;
    for (int shift = 0; shift < 32; shift += 8) {
        auto part = [shift](const ArtVertex& corner) { return float(corner.color >> shift & 255); };
        const float channel = glm::dot(Vector3(part(a), part(b), part(c)), shares);
        // The sum can end up slightly outside the range of a byte. Adding 0.5 rounds to the
        // nearest value, and 255.5 still becomes 255, so nothing spills into the next channel.
        mixed |= std::uint32_t(std::clamp(channel, 0.f, 255.f) + 0.5f) << shift;
    }
    return mixed;
}

static float AreaOf(const ArtMesh& snippet) {
    float area = 0;
    for (std::size_t i = 0; i < snippet.indices.size(); i += 3) {
        auto corner = [&](std::size_t k) { return snippet.corners[snippet.indices[i + k]].position; };
        const Vector2 one = corner(1) - corner(0), other = corner(2) - corner(0);
        // The absolute value makes the winding irrelevant, which a mirroring `place` reverses.
        area += std::abs(one.x * other.y - one.y * other.x) / 2;
    }
    return area;
}

void ArtMesh::Add(const Art& art, int part, const Matrix4& place) {
    const ArtPart& group = art.Parts()[std::size_t(part)];
    for (int i = group.firstRun; i < group.endRun; ++i) {
        const Art::Run& run = art.Runs()[std::size_t(i)];
        if (art.Parts()[std::size_t(run.part)].hiddenBy > part) continue;
        // This may wrap around, which unsigned arithmetic evens out: with 10 corners here and
        // firstVertex 50, index 52 becomes 12.
        const auto shift = std::uint32_t(corners.size()) - run.firstVertex;
        for (const ArtVertex& from : std::span(art.Vertices()).subspan(run.firstVertex, run.vertexCount))
            corners.push_back({Vector2(place * Vector4(from.position, 0, 1)), from.color});
        for (std::uint32_t index : std::span(art.Indices()).subspan(run.first, run.count))
            indices.push_back(index + shift);
    }
}

float ArtMesh::ClipTo(std::span<const Ring> edges) {
    const float whole = AreaOf(*this);
    // Written as a negation so that NaN, which fails both comparisons, ends up here too. So does
    // an empty mesh.
    if (!(whole > 0 && whole < INFINITE)) {  // something is scaled to 0
        *this = {};
        return 0;
    }
    static thread_local Tessellator cutter;
    constexpr std::uint32_t NONE = ~0u;
    std::vector<std::uint32_t> kept(corners.size(), NONE);  // new indices of vertices in unclipped triangles
    std::vector<Vector2> points;
    ArtMesh cut;
    for (std::size_t i = 0; i < indices.size(); i += 3) {
        const ArtVertex &a = corners[indices[i]], &b = corners[indices[i + 1]], &c = corners[indices[i + 2]];
        const Ring triangle = {a.position, b.position, c.position};
        // The test of the bounding box is cheap and spares most triangles away from the edges the
        // real cut.
        const int side = Tessellator::ClassifyBox(Tessellator::BoundsOf({triangle}), edges);
        if (side < 0) continue;
        if (side > 0) {
            for (std::uint32_t corner : std::span(indices).subspan(i, 3)) {
                if (kept[corner] == NONE) {
                    kept[corner] = std::uint32_t(cut.corners.size());
                    cut.corners.push_back(corners[corner]);
                }
                cut.indices.push_back(kept[corner]);
            }
            continue;
        }
        const std::size_t first = cut.indices.size();
        points.clear();
        cutter.Intersect(triangle, edges, points, cut.indices);
        // Intersect numbers its points from 0. The shift has to be added before the points are
        // appended, while the size of cut.corners is still the index of the first one.
        for (std::uint32_t& index : std::span(cut.indices).subspan(first))
            index += std::uint32_t(cut.corners.size());
        for (Vector2 point : points) cut.corners.push_back({point, ColorAt(a, b, c, point)});
    }
    *this = std::move(cut);
    return AreaOf(*this) / whole;
}
