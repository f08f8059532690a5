#pragma once
// Convex 2D shapes and collision tests for them. Lengths are in metres, as in Box2D; angles are in radians.

#include <box2d/b2_distance.h>
#include <box2d/box2d.h>

#include <optional>

#include "engine/scene/SceneObject.h"

inline constexpr float METRES_PER_UNIT = 0.01f;  // a world unit is 1 cm

inline b2Vec2 ToMetres(Vector2 units) {
    return {units.x * METRES_PER_UNIT, units.y * METRES_PER_UNIT};
}
inline Vector2 ToUnits(b2Vec2 metres) {
    return {metres.x / METRES_PER_UNIT, metres.y / METRES_PER_UNIT};
}

// Position, angle and scale of an object in 2D.
struct Place {
    b2Vec2 position{0, 0};
    float angle = 0;
    b2Vec2 scale{1, 1};  // y is negative where it is mirrored

    static Place Of(const SceneObject& object);
    // Converts a point from the object's space (world units) to the space of its Box2D body (metres), which
    // has the object's position and angle, but no scale.
    b2Vec2 ToBodySpace(Vector2 local) const {
        return {local.x * scale.x * METRES_PER_UNIT, local.y * scale.y * METRES_PER_UNIT};
    }
};

// A convex polygon with up to eight corners, counter-clockwise, enlarged by `radius` on all sides. A circle
// has one corner.
struct FlatShape {
    b2Vec2 points[b2_maxPolygonVertices];
    int count = 0;
    float radius = 0;

    void Add(b2Vec2 point) { points[count++] = point; }
    b2Vec2 Center() const;
    FlatShape Moved(const b2Transform& by) const;
    FlatShape Scaled(b2Vec2 by) const;
    b2AABB Bounds(const b2Transform& at) const;
    bool IsAlmostEqual(const FlatShape& other) const;

    // The polygon for Box2D, which adds a skin of 1 cm to it. `isInset` shrinks it by as much, so that no gap
    // is seen between touching bodies. Pieces of ground aren't shrunk: that would open notches between them.
    b2PolygonShape ToBox2D(bool isInset) const;
    static FlatShape Box(Vector2 size, Vector2 center = {0, 0});  // world units
    static FlatShape Circle(float radius, Vector2 center = {0, 0});
    // The convex hull of the points, reduced to at most eight corners.
    static FlatShape Hull(std::vector<b2Vec2> points);
};

// The movement of a body or shape during a step.
struct Motion {
    b2Vec2 from{0, 0}, to{0, 0};
    float fromAngle = 0, toAngle = 0;

    b2Transform At(float time) const;
    static Motion Still(const b2Transform& at) { return {at.p, at.p, at.q.GetAngle(), at.q.GetAngle()}; }
};

struct Impact {
    float time;     // 0 to 1: fraction of the movement
    b2Vec2 point;   // on the second shape
    b2Vec2 normal;  // from the second to the first
};

// When and where two moving shapes first touch; time is 0 if they already do. Returns nullopt if they don't
// meet.
std::optional<Impact> FirstImpact(const FlatShape& a, const Motion& motionA, const FlatShape& b,
                                  const Motion& motionB);
// The gap between two shapes, 0 when they overlap.
float Gap(const FlatShape& a, const b2Transform& atA, const FlatShape& b, const b2Transform& atB,
          b2Vec2* closestOnB = nullptr);
// Shapes that are closer than this count as touching.
inline constexpr float TOUCH_DISTANCE = 0.05f * METRES_PER_UNIT;
