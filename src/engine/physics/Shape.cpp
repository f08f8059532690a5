/*
 * Builds convex outlines in metres, converts them for Box2D, and computes how far apart two of
 * them are and when they first touch. A shape is a set of corners with a radius around them, so a
 * circle is a single corner. Gap and FirstImpact let b2Distance compare the bare corners and
 * subtract the radii themselves. ToBox2D relies on counter-clockwise corners, an order that Box,
 * Hull and Scaled maintain.
 */
#include "engine/physics/Shape.h"

Place Place::Of(const SceneObject& object) {
    constexpr float LEAST_SCALE = 0.1f;
    Vector3 right = object.Right(), up = object.Up(), scale = object.Scale();
    // True if the two axes appear as a mirror image. After half a turn about the vertical axis,
    // right is (-1, 0) and up is (0, 1): the angle becomes 180 degrees and scale.y negative, which
    // together flip only x.
    bool isMirrored = right.x * up.y < right.y * up.x;

    Place place;
    place.position = ToMetres(Flat(object.Position()));
    if (Flat(right) == Vector2(0))  // turned edge-on to the viewer
        place.angle = std::atan2(-up.x, up.y);
    else
        place.angle = std::atan2(right.y, right.x);
    place.scale.x = std::max(std::abs(scale.x), LEAST_SCALE);
    place.scale.y = std::max(std::abs(scale.y), LEAST_SCALE) * (isMirrored ? -1.f : 1.f);
    return place;
}

b2Vec2 FlatShape::Center() const {
    b2Vec2 sum(0, 0);
    for (int i = 0; i < count; ++i) sum += points[i];
    return (1.f / float(std::max(count, 1))) * sum;
}

FlatShape FlatShape::Moved(const b2Transform& by) const {
    FlatShape moved = *this;
    for (int i = 0; i < count; ++i) moved.points[i] = b2Mul(by, points[i]);
    return moved;
}

FlatShape FlatShape::Scaled(b2Vec2 by) const {
    FlatShape scaled = *this;
    for (int i = 0; i < count; ++i) scaled.points[i] = {points[i].x * by.x, points[i].y * by.y};
    // One negative factor mirrors the shape, which makes its corners run clockwise; reversing them
    // restores the order. Two negative factors are half a turn and need no change.
    if (by.x * by.y < 0) std::reverse(scaled.points, scaled.points + count);
    scaled.radius = radius * std::max(std::abs(by.x), std::abs(by.y));
    return scaled;
}

b2AABB FlatShape::Bounds(const b2Transform& at) const {
    b2AABB bounds{{b2_maxFloat, b2_maxFloat}, {-b2_maxFloat, -b2_maxFloat}};
    for (int i = 0; i < count; ++i) {
        b2Vec2 point = b2Mul(at, points[i]);
        bounds.lowerBound = b2Min(bounds.lowerBound, point);
        bounds.upperBound = b2Max(bounds.upperBound, point);
    }
    bounds.lowerBound -= b2Vec2(radius, radius);
    bounds.upperBound += b2Vec2(radius, radius);
    return bounds;
}

bool FlatShape::IsAlmostEqual(const FlatShape& other) const {
    constexpr float TOLERANCE = 0.05f * METRES_PER_UNIT;
    if (count != other.count || std::abs(radius - other.radius) > TOLERANCE) return false;
    for (int i = 0; i < count; ++i)
        if (b2DistanceSquared(points[i], other.points[i]) > TOLERANCE * TOLERANCE) return false;
    return true;
}

b2PolygonShape FlatShape::ToBox2D(bool isInset) const {
    // The thickness: the smallest width, measured at right angles to a side.
    float width = count < 3 ? 0 : b2_maxFloat;
    for (int i = 0; i < count && count > 2; ++i) {
        b2Vec2 side = points[(i + 1) % count] - points[i];
        side.Normalize();
        float across = 0;
        // As the shape lies to the left of each side, the cross product is a corner's distance
        // from that side. The sides of a 4 by 1 box give 1, 4, 1 and 4, so its width is 1.
        for (int j = 0; j < count; ++j) across = std::max(across, b2Cross(side, points[j] - points[i]));
        width = std::min(width, across);
    }
    b2PolygonShape polygon;
    constexpr float THINNEST = 1 * METRES_PER_UNIT;
    if (width < THINNEST) {  // too thin for Box2D: use a bar between the two corners that are farthest apart
        b2Vec2 from = Center(), to = from;
        for (int i = 0; i < count; ++i)
            for (int j = 0; j < i; ++j)
                if (b2DistanceSquared(points[i], points[j]) > b2DistanceSquared(from, to)) {
                    from = points[i];
                    to = points[j];
                }
        b2Vec2 along = to - from;
        polygon.SetAsBox(std::max(along.Length() / 2, THINNEST), THINNEST / 2, 0.5f * (from + to),
                         std::atan2(along.y, along.x));
        return polygon;
    }

    // Box2D surrounds polygons with a skin of b2_polygonRadius. The inset makes room for it, and
    // the limit of a quarter of the width keeps thin shapes from collapsing.
    float inset = isInset ? std::min(b2_polygonRadius, width / 4) : 0;
    b2Vec2 corners[b2_maxPolygonVertices];
    for (int i = 0; i < count; ++i) {
        b2Vec2 in = points[i] - points[(i + count - 1) % count], out = points[(i + 1) % count] - points[i];
        in.Normalize();
        out.Normalize();
        // Moves both sides at this corner inwards. At a sharp corner the movement is limited, as it would
        // become very long.
        b2Vec2 inwards = b2Cross(1.f, in) + b2Cross(1.f, out);
        // At a right angle, in (1, 0) and out (0, 1) give inwards (-1, 1) and the divisor 1, so
        // each side moves by exactly `inset`. The minimum of 0.5 takes effect where the outline
        // turns by more than 120 degrees.
        corners[i] = points[i] + (inset / std::max(1 + b2Dot(in, out), 0.5f)) * inwards;
    }
    polygon.Set(corners, count);
    return polygon;
}

FlatShape FlatShape::Box(Vector2 size, Vector2 center) {
    Vector2 half = glm::abs(size) * 0.5f;
    FlatShape box;
    for (Vector2 corner : {Vector2(-1, -1), Vector2(1, -1), Vector2(1, 1), Vector2(-1, 1)})
        box.Add(ToMetres(center + half * corner));
    return box;
}

FlatShape FlatShape::Circle(float radius, Vector2 center) {
    FlatShape circle;
    circle.Add(ToMetres(center));
    circle.radius = std::abs(radius) * METRES_PER_UNIT;
    return circle;
}

FlatShape FlatShape::Hull(std::vector<b2Vec2> points) {
    std::sort(points.begin(), points.end(),
              [](b2Vec2 a, b2Vec2 b) { return a.x != b.x ? a.x < b.x : a.y < b.y; });
    auto turnsLeft = [](b2Vec2 a, b2Vec2 b, b2Vec2 c) { return b2Cross(b - a, c - b) > 1e-9f; };

    // Monotone chain algorithm: first along the lower side, then back along the upper one.
    std::vector<b2Vec2> hull;
    hull.reserve(points.size() + 1);
    for (int side = 0; side < 2; ++side) {
        std::size_t start = hull.size();
        for (b2Vec2 point : points) {
            while (hull.size() >= start + 2 && !turnsLeft(hull[hull.size() - 2], hull.back(), point))
                hull.pop_back();
            hull.push_back(point);
        }
        // The last point of the first pass starts the second, and the last point of the second
        // started the first. Without this, both would appear twice.
        hull.pop_back();
        std::reverse(points.begin(), points.end());
    }
    // Removes the corners that change the area least.
    while (hull.size() > b2_maxPolygonVertices) {
        std::size_t least = 0;
        float leastArea = b2_maxFloat;
        for (std::size_t i = 0; i < hull.size(); ++i) {
            b2Vec2 before = hull[(i + hull.size() - 1) % hull.size()], after = hull[(i + 1) % hull.size()];
            // Twice the area of the triangle that is lost with this corner; the factor doesn't
            // matter for the comparison.
            float area = b2Cross(hull[i] - before, after - hull[i]);
            if (area < leastArea) {
                leastArea = area;
                least = i;
            }
        }
        hull.erase(hull.begin() + std::ptrdiff_t(least));
    }
    FlatShape shape;
    for (b2Vec2 corner : hull) shape.Add(corner);
    return shape;
}

b2Transform Motion::At(float time) const {
    // Angles are plain numbers here: from 170 to -170 degrees the shape turns back by 340 degrees,
    // not on by 20.
    return {(1 - time) * from + time * to, b2Rot((1 - time) * fromAngle + time * toAngle)};
}

namespace {

b2DistanceInput InputFor(const FlatShape& a, const FlatShape& b) {
    b2DistanceInput input;
    // The proxies keep pointers to the corners, so both shapes must outlive the input.
    input.proxyA.Set(a.points, a.count, 0);
    input.proxyB.Set(b.points, b.count, 0);
    input.useRadii = false;
    return input;
}

// The farthest extent from the origin, around which a Motion turns the shape. Multiplied by the
// angle in radians, it limits how far rotation can carry a point: 2 metres and 0.5 radians give at
// most 1 metre.
float Reach(const FlatShape& shape) {
    float reach = 0;
    for (int i = 0; i < shape.count; ++i) reach = std::max(reach, shape.points[i].Length());
    return reach + shape.radius;
}

}  // namespace

// Conservative advancement: moves forward in time by steps too short to close the gap, until the shapes
// touch. The gap shrinks at most by the relative movement along the line between the closest points, plus
// what rotation can add (`turning`).
std::optional<Impact> FirstImpact(const FlatShape& a, const Motion& motionA, const FlatShape& b,
                                  const Motion& motionB) {
    if (a.count == 0 || b.count == 0) return {};
    b2Vec2 way = (motionA.to - motionA.from) - (motionB.to - motionB.from);
    float turning = 0;
    if (motionA.fromAngle != motionA.toAngle)
        turning += std::abs(motionA.toAngle - motionA.fromAngle) * Reach(a);
    if (motionB.fromAngle != motionB.toAngle)
        turning += std::abs(motionB.toAngle - motionB.fromAngle) * Reach(b);

    b2DistanceInput input = InputFor(a, b);
    b2SimplexCache cache;
    cache.count = 0;
    b2DistanceOutput closest;
    float time = 0;
    for (int round = 0; round < 50; ++round) {
        input.transformA = motionA.At(time);
        input.transformB = motionB.At(time);
        b2Distance(&closest, &cache, &input);
        b2Vec2 toB = closest.pointB - closest.pointA;
        if (toB.Normalize() == 0)
            toB = b2Mul(input.transformB, b.Center()) - b2Mul(input.transformA, a.Center());
        float gap = closest.distance - a.radius - b.radius;
        if (gap < TOUCH_DISTANCE) {
            // An overlap has no direction of its own, so the normal is set against the movement of
            // `a` relative to `b`.
            if (closest.distance == 0 && way.LengthSquared() > 0) toB = way;  // they overlap
            toB.Normalize();
            return Impact{time, closest.pointB - b.radius * toB, -toB};
        }
        float approach = b2Dot(way, toB) + turning;
        // The left side is the most that the gap can still shrink. This also ends the search when
        // the shapes move apart, so `approach` is positive in the division below.
        if (approach * (1 - time) <= gap - TOUCH_DISTANCE) return {};
        // With a gap of 2 metres and an approach of 8 over the whole motion, the shapes can't meet
        // before another 0.25 has passed.
        time += gap / approach;
        // The step covers the full gap, although TOUCH_DISTANCE is enough for an impact, so it can
        // pass the end. The next round then decides at the final positions.
        if (time > 1) time = 1;
    }
    return {};
}

float Gap(const FlatShape& a, const b2Transform& atA, const FlatShape& b, const b2Transform& atB,
          b2Vec2* closestOnB) {
    if (a.count == 0 || b.count == 0) return b2_maxFloat;
    b2DistanceInput input = InputFor(a, b);
    input.transformA = atA;
    input.transformB = atB;
    b2SimplexCache cache;
    cache.count = 0;
    b2DistanceOutput closest;
    b2Distance(&closest, &cache, &input);
    // Goes from the core of `b` towards `a` by the radius, but not past the closest point of `a`:
    // with radius 5 and distance 3 it moves by 3 and ends on that point.
    if (closestOnB) {
        b2Vec2 toB = closest.pointB - closest.pointA;
        float distance = toB.Normalize();
        *closestOnB = closest.pointB - std::min(b.radius, distance) * toB;
    }
    // Overlapping shapes have a gap of 0, whatever their depth.
    return std::max(0.f, closest.distance - a.radius - b.radius);
}
