/*
 * Turns rings into triangles or into cleaned contours with the GLU tessellator. Fill, Subtract and
 * Contours follow the same path: they set the targets in `work` and the winding rule, pass rings
 * through AddRing, and get the results from callbacks while gluTessEndPolygon runs. Whether
 * `edges` is set decides if the callbacks collect contours or triangles. Combinations of shapes
 * are expressed as winding numbers: a ring counts +1 or -1 depending on its direction, and the
 * rule picks the sums that are inside. Since one tessellator and one `work` serve all of this,
 * each operation must finish and restore its settings before the next begins.
 */
#include "engine/render/Tessellator.h"

#include <GL/glu.h>

#include <deque>
#include <span>
#include <utility>

// The data that GLU's callbacks fill.
struct Tessellator::Work {
    struct Corner {
        double place[3];
        int index = -1;  // in `points`; -1 until a triangle uses it
    };
    // GLU keeps pointers to corners until the polygon ends. A deque doesn't move its elements when
    // it grows at the end; a vector would leave those pointers dangling.
    std::deque<Corner> corners;
    std::vector<Vector2>* points = nullptr;
    std::vector<std::uint32_t>* indices = nullptr;
    std::vector<Ring>* edges = nullptr;  // if set, collects edges instead of triangles

    Corner& Add(double x, double y) { return corners.emplace_back(Corner{{x, y, 0}}); }
};

namespace {

using Callback = void (*)();

// True if the ring turns in one direction only, and only once around.
bool IsConvex(const Ring& ring) {
    // `turn` is the direction of the first real bend, and `changes` counts how often the ring
    // switches between going left and going right. The ring must have at least one point.
    int turn = 0, changes = 0, heading = 0;
    Vector2 before = ring[0] - ring.back();
    for (std::size_t i = 0; i < ring.size(); ++i) {
        Vector2 edge = ring[i + 1 == ring.size() ? 0 : i + 1] - ring[i];
        float cross = before.x * edge.y - before.y * edge.x;
        if (cross != 0) {
            int way = cross > 0 ? 1 : -1;
            if (turn && way != turn) return false;
            turn = way;
        } else if (glm::dot(before, edge) < 0) {
            return false;  // goes back on itself
        }
        // Vertical edges keep the previous heading. A ring that goes around once switches at most
        // twice. A five-pointed star drawn in one line also bends in one direction only, but goes
        // around twice and switches at least three times here, so it is rejected.
        int now = edge.x > 0 ? 1 : edge.x < 0 ? -1 : heading;
        if (heading && now != heading) ++changes;
        heading = now;
        before = edge;
    }
    return changes <= 2;
}

// Flips the edge between two triangles if the other diagonal of their quadrilateral is shorter. The shape
// stays the same, but has fewer slivers, which graphics chips draw far more slowly than their area suggests.
void AvoidSlivers(const std::vector<Vector2>& points, std::span<std::uint32_t> corners) {
    // Side i runs from corner i to the next corner of its triangle. Its twin is the same side of the
    // neighbouring triangle, and runs the other way.
    constexpr std::uint32_t NONE = ~0u;
    // Sides 3, 4 and 5 form one triangle: next(5) is 3, and last(3) is 5.
    auto next = [](std::uint32_t side) { return side % 3 == 2 ? side - 2 : side + 1; };
    auto last = [](std::uint32_t side) { return side % 3 == 0 ? side + 2 : side - 1; };
    static thread_local std::vector<std::pair<std::uint64_t, std::uint32_t>> sides;
    static thread_local std::vector<std::uint32_t> twins;
    sides.clear();
    twins.assign(corners.size(), NONE);
    // The smaller corner goes into the upper half of the key, so a side from 7 to 2 gets the same
    // key as one from 2 to 7, and sorting puts twins next to each other.
    for (std::uint32_t side = 0; side < corners.size(); ++side) {
        auto [low, high] = std::minmax(corners[side], corners[next(side)]);
        sides.emplace_back(std::uint64_t(low) << 32 | high, side);
    }
    std::sort(sides.begin(), sides.end());
    for (std::size_t i = 1; i < sides.size(); ++i) {
        auto [one, other] = std::pair(sides[i - 1].second, sides[i].second);
        // Sides with the same start run the same way, so they aren't twins. If more than two sides
        // share a key, one that already has a twin keeps it.
        if (sides[i].first != sides[i - 1].first || corners[one] == corners[other]) continue;
        if (twins[one] == NONE) twins[one] = other, twins[other] = one;
    }
    auto join = [&](std::uint32_t side, std::uint32_t twin) {
        twins[side] = twin;
        if (twin != NONE) twins[twin] = side;
    };
    // Strict, so three points on a line don't count as a turn.
    auto isLeftTurn = [](Vector2 a, Vector2 b, Vector2 c) {
        return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x) > 0;
    };
    // Repeats until a whole pass flips nothing. This ends because each flip makes a diagonal at
    // least 0.1% shorter. Without that margin, the equal diagonals of a square could flip back and
    // forth through rounding.
    for (bool isTidy = false; !std::exchange(isTidy, true);)
        for (std::uint32_t side = 0; side < corners.size(); ++side) {
            const std::uint32_t twin = twins[side];
            if (twin == NONE) continue;
            // The quadrilateral is from, right, to, left, and its present diagonal runs between
            // `from` and `to`. Both new triangles must turn left; otherwise the quadrilateral
            // isn't convex and the new diagonal would run outside it.
            const std::uint32_t from = corners[side], to = corners[twin], left = corners[last(side)],
                                right = corners[last(twin)];
            if (Distance(points[left], points[right]) > 0.999f * Distance(points[from], points[to]) ||
                !isLeftTurn(points[right], points[to], points[left]) ||
                !isLeftTurn(points[left], points[from], points[right]))
                continue;
            // The triangle (from, to, left) becomes (right, to, left), and (to, from, right)
            // becomes (left, from, right).
            corners[side] = right;
            corners[twin] = left;
            // Now `side` runs from right to `to` and `twin` from left to `from`, so they inherit
            // the neighbours of the sides that ran there. The sides before them become the new
            // diagonal, and are joined last because that overwrites the old neighbours.
            const std::uint32_t besideLeft = twins[last(side)];
            join(side, twins[last(twin)]);
            join(twin, besideLeft);
            join(last(side), last(twin));
            isTidy = false;
        }
}

// Clips a ring to the left side of a line. If that leaves several pieces, edges along the line keep them
// joined.
Ring LeftOf(const Ring& ring, Vector2 start, Vector2 way) {
    Ring left;
    auto side = [&](Vector2 p) { return way.x * (p.y - start.y) - way.y * (p.x - start.x); };
    for (std::size_t i = 0, last = ring.size() - 1; i < ring.size(); last = i++) {
        const float from = side(ring[last]), to = side(ring[i]);
        // With 3 on one side and -1 on the other, the crossing is 3 / 4 of the way along the edge.
        // The divisor can't be 0, because just one of the two values is above 0. Points on the
        // line itself don't count as left, but are added as crossings.
        if ((from > 0) != (to > 0)) left.push_back(glm::mix(ring[last], ring[i], from / (from - to)));
        if (to > 0) left.push_back(ring[i]);
    }
    return left;
}

}  // namespace

float Tessellator::SignedArea(const Ring& ring) {
    // Sums in double, because large products of coordinates nearly cancel each other. A clockwise
    // ring gives a negative area, and an empty one gives 0.
    double area = 0;
    for (std::size_t i = 0, last = ring.size() - 1; i < ring.size(); last = i++)
        area += double(ring[last].x) * ring[i].y - double(ring[i].x) * ring[last].y;
    return float(area / 2);
}

Rect Tessellator::BoundsOf(const std::vector<Ring>& rings) {
    Rect bounds = Rect::Nothing();
    for (const Ring& ring : rings)
        for (Vector2 p : ring) bounds.Add(p);
    return bounds;
}

int Tessellator::ClassifyBox(const Rect& box, std::span<const Ring> edges) {
    // Counts the edges to the right of the corner box.min: an odd number means inside. One corner
    // is enough, because a box that no edge touches lies entirely on one side. Overlapping rings
    // would cancel each other out, so the edges should be contours without overlaps.
    bool isInside = false;
    for (const Ring& ring : edges)
        for (std::size_t i = 0, last = ring.size() - 1; i < ring.size(); last = i++) {
            Vector2 a = ring[last], b = ring[i];
            // An edge can only touch the box if their bounds overlap and the box has corners on both sides of
            // the edge's line.
            if (std::max(a.x, b.x) >= box.min.x && std::min(a.x, b.x) <= box.max.x &&
                std::max(a.y, b.y) >= box.min.y && std::min(a.y, b.y) <= box.max.y) {
                Vector2 middle = box.Center() - a, half = box.Size() * 0.5f, edge = b - a;
                if (std::abs(edge.x * middle.y - edge.y * middle.x) <=
                    std::abs(edge.x) * half.y + std::abs(edge.y) * half.x)
                    return 0;
            }
            // With > on both ends, a corner shared by two edges is counted once when the line
            // passes through it, and horizontal edges are skipped, which also rules out a division
            // by 0.
            if ((a.y > box.min.y) != (b.y > box.min.y) &&
                box.min.x < a.x + (b.x - a.x) * (box.min.y - a.y) / (b.y - a.y))
                isInside = !isInside;
        }
    return isInside ? 1 : -1;
}

Tessellator::Tessellator() : handle(gluNewTess()), work(new Work) {
    auto* tess = static_cast<GLUtesselator*>(handle);
    // With a fixed normal, counter-clockwise rings count as positive. Otherwise GLU would derive
    // the normal from the points, and the direction could vary.
    gluTessNormal(tess, 0, 0, 1);
    // GLU passes the pointer given to gluTessBeginPolygon to each of these callbacks. In boundary
    // mode, each begin starts a new contour.
    gluTessCallback(tess, GLU_TESS_BEGIN_DATA, Callback(+[](GLenum, Work* w) {
                        if (w->edges) w->edges->emplace_back();
                    }));
    gluTessCallback(tess, GLU_TESS_EDGE_FLAG_DATA,
                    Callback(+[](GLboolean, Work*) {}));  // makes GLU emit separate triangles, not strips
    gluTessCallback(tess, GLU_TESS_VERTEX_DATA, Callback(+[](Work::Corner* corner, Work* w) {
                        Vector2 place(corner->place[0], corner->place[1]);
                        if (w->edges) return w->edges->back().push_back(place);
                        // A corner gets its place in `points` when a triangle first uses it, so
                        // triangles share points and unused corners leave none behind.
                        if (corner->index < 0) {
                            corner->index = int(w->points->size());
                            w->points->push_back(place);
                        }
                        w->indices->push_back(std::uint32_t(corner->index));
                    }));
    // Called where edges cross or corners merge. GLU needs a corner there that lives as long as
    // the others.
    gluTessCallback(tess, GLU_TESS_COMBINE_DATA,
                    Callback(+[](GLdouble place[3], void* [4], GLfloat[4], void** made, Work* w) {
                        *made = &w->Add(place[0], place[1]);
                    }));
}

Tessellator::~Tessellator() {
    gluDeleteTess(static_cast<GLUtesselator*>(handle));
    delete work;
}

void Tessellator::AddRing(const Ring& ring, bool backwards) {
    auto* tess = static_cast<GLUtesselator*>(handle);
    auto point = [&](std::size_t i) { return ring[backwards ? ring.size() - 1 - i : i]; };
    auto add = [&](Vector2 place) {
        Work::Corner& corner = work->Add(place.x, place.y);
        gluTessVertex(tess, corner.place, &corner);
    };
    // A long side opposite many short ones would make slivers, so it is divided.
    float longest = INFINITE;
    // The limit is four times the average side. For 10 points with a perimeter of 100 it is 40, so
    // a side of 45 is cut into two pieces. Contours are left alone, as are rings of up to 8
    // points: their limit stays infinite, which gives one piece per side.
    if (!work->edges && ring.size() > 8) {
        longest = 0;
        for (std::size_t i = 0, last = ring.size() - 1; i < ring.size(); last = i++)
            longest += Distance(ring[last], ring[i]) * 4 / float(ring.size());
    }
    gluTessBeginContour(tess);
    for (std::size_t i = 0; i < ring.size(); ++i) {
        const Vector2 from = point(i), to = point(i + 1 == ring.size() ? 0 : i + 1);
        const float pieces = std::max(1.f, std::ceil(Distance(from, to) / longest));
        // Stops before the end of the side, which the next side adds as its start.
        for (float piece = 0; piece < pieces; ++piece) add(from + (to - from) * (piece / pieces));
    }
    gluTessEndContour(tess);
}

void Tessellator::Fill(const std::vector<Ring>& rings, std::vector<Vector2>& points,
                       std::vector<std::uint32_t>& indices) {
    if (rings.size() == 1 && IsConvex(rings[0])) {
        // Cuts off every second corner, then again, until nothing is left.
        const auto first = std::uint32_t(points.size()), count = std::uint32_t(rings[0].size());
        points.insert(points.end(), rings[0].begin(), rings[0].end());
        // For six points, step 1 gives the triangles 012, 234 and 450, and step 2 gives 024: four
        // triangles, as always count - 2. They are less thin than a fan around one corner. An
        // index past the end wraps to the first point.
        for (std::uint32_t step = 1; 2 * step < count; step *= 2)
            for (std::uint32_t i = 0; i + step < count; i += 2 * step)
                indices.insert(indices.end(), {first + i, first + i + step,
                                               i + 2 * step < count ? first + i + 2 * step : first});
        return;
    }
    auto* tess = static_cast<GLUtesselator*>(handle);
    work->points = &points;
    work->indices = &indices;
    gluTessProperty(tess, GLU_TESS_WINDING_RULE, GLU_TESS_WINDING_NONZERO);
    gluTessBeginPolygon(tess, work);
    for (const Ring& ring : rings) AddRing(ring, false);
    // Triangles arrive during gluTessEndPolygon. Those already in the list belong to earlier
    // shapes and must not be flipped.
    const std::size_t firstIndex = indices.size();
    gluTessEndPolygon(tess);
    AvoidSlivers(points, std::span(indices).subspan(firstIndex));
    work->corners.clear();
}

std::vector<Ring> Tessellator::Contours(const std::vector<const std::vector<Ring>*>& shapes,
                                        unsigned windingRule) {
    auto* tess = static_cast<GLUtesselator*>(handle);
    std::vector<Ring> edges;
    work->edges = &edges;
    gluTessProperty(tess, GLU_TESS_BOUNDARY_ONLY, GL_TRUE);
    gluTessProperty(tess, GLU_TESS_WINDING_RULE, windingRule);
    gluTessBeginPolygon(tess, work);
    // A lone clockwise ring is reversed, so that it counts as positive. With several rings, the
    // direction may mark a hole, so it is kept.
    for (const auto* shape : shapes)
        for (const Ring& ring : *shape) AddRing(ring, shape->size() == 1 && SignedArea(ring) < 0);
    gluTessEndPolygon(tess);
    // Boundary mode and `edges` must be reset, or the next Fill would collect contours instead of
    // triangles.
    gluTessProperty(tess, GLU_TESS_BOUNDARY_ONLY, GL_FALSE);
    work->corners.clear();
    work->edges = nullptr;
    return edges;
}

std::vector<Ring> Tessellator::Outline(const std::vector<const std::vector<Ring>*>& shapes) {
    // Shapes of several rings can have holes, or be drawn in both directions. Before they can be united with
    // others, their contours have to run in the right direction.
    std::deque<std::vector<Ring>> turned;
    std::vector<const std::vector<Ring>*> all;
    for (const auto* shape : shapes) {
        if (shape->size() > 1) shape = &turned.emplace_back(Contours({shape}, GLU_TESS_WINDING_NONZERO));
        all.push_back(shape);
    }
    // Each shape now counts 1 inside and 0 in its holes, so the sum is positive wherever at least
    // one of them covers a point.
    return Contours(all, GLU_TESS_WINDING_POSITIVE);
}

std::vector<Ring> Tessellator::Difference(const std::vector<Ring>& rings, const std::vector<Ring>& others) {
    // Both sides are reduced to simple contours first. If two of the rings overlapped, they would
    // count 2 there, and subtracting 1 would leave the area filled.
    std::vector<Ring> edges = Contours({&rings}, GLU_TESS_WINDING_NONZERO);
    // Needed because Contours turns a lone clockwise ring around: without this, subtracting a
    // single ring from nothing would return that ring.
    if (edges.empty()) return edges;
    for (const Ring& ring : Contours({&others}, GLU_TESS_WINDING_NONZERO))
        edges.emplace_back(ring.rbegin(), ring.rend());
    return Contours({&edges}, GLU_TESS_WINDING_POSITIVE);
}

std::vector<Ring> Tessellator::FromEvenOdd(const std::vector<Ring>& rings) {
    return Contours({&rings}, GLU_TESS_WINDING_ODD);
}

void Tessellator::Unite(const std::vector<const std::vector<Ring>*>& shapes, std::vector<Vector2>& points,
                        std::vector<std::uint32_t>& indices) {
    // The union is slow, so shapes that touch no others are filled directly: halftone light, for example,
    // consists of hundreds of separate dots.
    std::vector<std::pair<Rect, std::size_t>> fromLeft;
    for (std::size_t i = 0; i < shapes.size(); ++i) fromLeft.emplace_back(BoundsOf(*shapes[i]), i);
    // Sorted by left edge, so the inner loop can stop at the first box that begins to the right of
    // the current one.
    std::sort(fromLeft.begin(), fromLeft.end(),
              [](const auto& a, const auto& b) { return a.first.min.x < b.first.min.x; });
    // Indexed by the order in `shapes`, not by the sorted order.
    std::vector<bool> touches(shapes.size());
    for (auto one = fromLeft.begin(); one != fromLeft.end(); ++one)
        for (auto other = one + 1; other != fromLeft.end() && other->first.min.x <= one->first.max.x; ++other)
            if (one->first.Overlaps(other->first)) touches[one->second] = touches[other->second] = true;

    std::vector<const std::vector<Ring>*> together;
    for (std::size_t i = 0; i < shapes.size(); ++i) {
        if (touches[i])
            together.push_back(shapes[i]);
        else
            Fill(*shapes[i], points, indices);
    }
    if (!together.empty()) Fill(Outline(together), points, indices);
}

void Tessellator::Subtract(const std::vector<Ring>& rings, const std::vector<const Ring*>& covers,
                           std::vector<Vector2>& points, std::vector<std::uint32_t>& indices) {
    // Outline makes the area count exactly 1, however often the rings overlap. Each reversed cover
    // subtracts 1, so where covers overlap the sum is just further below 0. A clockwise cover
    // would add area instead.
    const std::vector<Ring> edges = Outline({&rings});
    auto* tess = static_cast<GLUtesselator*>(handle);
    work->points = &points;
    work->indices = &indices;
    gluTessProperty(tess, GLU_TESS_WINDING_RULE, GLU_TESS_WINDING_POSITIVE);
    gluTessBeginPolygon(tess, work);
    for (const Ring& ring : edges) AddRing(ring, false);
    for (const Ring* cover : covers) AddRing(*cover, true);
    const std::size_t firstIndex = indices.size();
    gluTessEndPolygon(tess);
    AvoidSlivers(points, std::span(indices).subspan(firstIndex));
    work->corners.clear();
}

void Tessellator::Intersect(const Ring& convex, std::span<const Ring> edges, std::vector<Vector2>& points,
                            std::vector<std::uint32_t>& indices) {
    // Keeps the inside on the left of each side, even if the convex ring runs clockwise.
    const float turn = SignedArea(convex) < 0 ? -1 : 1;
    std::vector<Ring> inside;
    for (Ring ring : edges) {
        // Each side clips with its whole line, not just its own length, which is correct only for
        // a convex ring.
        for (std::size_t i = 0, last = convex.size() - 1; i < convex.size() && !ring.empty(); last = i++)
            ring = LeftOf(ring, convex[last], (convex[i] - convex[last]) * turn);
        if (ring.size() > 2) inside.push_back(std::move(ring));
    }
    if (!inside.empty()) Fill(inside, points, indices);
}
