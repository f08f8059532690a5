// The ground consists of several colliders. A body that slides over it would stumble at each seam (a "ghost
// collision"): it hits the edge of the next piece, although that is hidden behind the current one. Such
// contacts are disabled.

#include "engine/physics/World.h"

void PhysicsWorld::FindNeighbours() {
    areNeighboursOutdated = false;
    constexpr float SEAM = 1 * METRES_PER_UNIT;  // wider gaps are real steps and cracks
    for (ColliderState* piece : colliders) piece->neighbours.clear();
    for (ColliderState* piece : colliders) {
        if (!piece->bodyState->IsScenery() || piece->shape.count < 3 || piece->collider->isTrigger) continue;
        const b2Transform& at = piece->bodyState->box->GetTransform();
        Query(piece->shape.Bounds(at), [&](ColliderState& other) {
            if (&other == piece || !other.bodyState->IsScenery() || other.shape.count < 3) return;
            if (other.collider->isTrigger) return;
            if (Gap(piece->shape, at, other.shape, other.bodyState->box->GetTransform()) < SEAM)
                piece->neighbours.push_back(&other);
        });
    }
}

namespace {

// A side of a shape: its normal, and its distance from the origin along the normal. SideTowards returns the
// side that faces a point: the one for which Beyond() is largest.
struct Side {
    b2Vec2 normal{0, 0};
    float offset = 0;
    float Beyond(b2Vec2 point) const { return b2Dot(normal, point) - offset; }
};
Side SideTowards(const FlatShape& shape, b2Vec2 point) {
    Side nearest;
    for (int i = 0; i < shape.count; ++i) {
        b2Vec2 along = shape.points[(i + 1) % shape.count] - shape.points[i];
        along.Normalize();
        Side side;
        side.normal = b2Cross(along, 1);
        side.offset = b2Dot(side.normal, shape.points[i]);
        if (i == 0 || side.Beyond(point) > nearest.Beyond(point)) nearest = side;
    }
    return nearest;
}

}  // namespace

void PhysicsWorld::PreSolve(b2Contact* contact, const b2Manifold*) {
    ColliderState *piece = &StateOf(contact->GetFixtureA()), *mover = &StateOf(contact->GetFixtureB());
    if (piece->neighbours.empty()) std::swap(piece, mover);
    if (piece->neighbours.empty()) return;

    constexpr float LOOK_AHEAD = 4 * METRES_PER_UNIT, SAME_HEIGHT = 1 * METRES_PER_UNIT;
    b2WorldManifold manifold;
    contact->GetWorldManifold(&manifold);
    b2Vec2 out = contact->GetFixtureA() == piece->fixture ? manifold.normal : -manifold.normal;
    // A point LOOK_AHEAD away from the outline of the piece, which doesn't include Box2D's skin.
    FlatShape ahead;
    ahead.Add(manifold.points[0] + (LOOK_AHEAD - b2_polygonRadius - manifold.separations[0] / 2) * out);
    b2Transform here({0, 0}, b2Rot(0));
    for (ColliderState* neighbour : piece->neighbours) {
        if (!MayTouch(*mover, *neighbour)) continue;
        const b2AABB& area = neighbour->fixture->GetAABB(0);
        b2Vec2 away = ahead.points[0] - b2Clamp(ahead.points[0], area.lowerBound, area.upperBound);
        if (away.LengthSquared() > LOOK_AHEAD * LOOK_AHEAD) continue;

        // The edge is hidden if the normal points along the neighbour or into it, and the piece doesn't rise
        // above the neighbour.
        const b2Transform& at = neighbour->bodyState->box->GetTransform();
        if (Gap(ahead, here, neighbour->shape, at) > 0.9998f * LOOK_AHEAD) continue;
        Side side = SideTowards(neighbour->shape.Moved(at), ahead.points[0]);
        FlatShape shape = piece->shape.Moved(piece->bodyState->box->GetTransform());
        if (std::none_of(shape.points, shape.points + shape.count,
                         [&](b2Vec2 corner) { return side.Beyond(corner) > SAME_HEIGHT; }))
            return contact->SetEnabled(false);
    }
}
