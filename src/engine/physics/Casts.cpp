/*
 * Finds the colliders that a shape hits on a straight path, or that it overlaps where it is. The
 * public functions first bring the world up to date, then describe the question as a FlatShape,
 * with a Motion for casts. PhysicsWorld::Query() picks candidates by bounding box, and the filter
 * and an exact test decide. Cast hits are sorted by distance, so the functions with a single
 * result just take the first.
 */
#include "engine/physics/World.h"

namespace {

constexpr float FARTHEST = 200'000;  // world units; beyond that, floats aren't precise enough

bool Accepts(const CastFilter& filter, ColliderState& state) {
    Collider& collider = *state.collider;
    // As unsigned, a negative layer becomes a huge number, so one comparison rejects both ends;
    // shifting by 32 or more would be undefined. With layers = 4, only layer 2 passes: 4 >> 2 & 1
    // is 1.
    if (unsigned(state.layer) >= 32 || !(filter.layers >> state.layer & 1)) return false;
    if (!filter.triggers && collider.IsTrigger()) return false;
    if (filter.asLayer >= 0 && !Physics::LayersCollide(filter.asLayer, state.layer)) return false;
    if (filter.ignoreBelow && state.object->IsBelow(*filter.ignoreBelow)) return false;
    // The caller's own test runs last, only for colliders that have passed the others. Without
    // one, they are accepted.
    return !filter.accept || filter.accept(collider);
}

std::optional<CastHit> First(const std::vector<CastHit>& hits) {
    return hits.empty() ? std::nullopt : std::optional(hits.front());
}

std::vector<CastHit> Cast(const FlatShape& shape, Vector3 from, float angle, Vector2 direction,
                          float distance, const CastFilter& filter) {
    // The limit also makes an infinite distance usable: 0 * infinity would put NaN into the path.
    Vector2 way = Normalized(direction) * std::min(distance, FARTHEST);
    std::vector<CastHit> hits;
    Motion motion{ToMetres(Flat(from)), ToMetres(Flat(from) + way), ToRadians(angle), ToRadians(angle)};
    PhysicsWorld::Get().Update();
    PhysicsWorld::Get().Cast(shape, motion, filter, hits);
    return hits;
}

}  // namespace

void PhysicsWorld::Cast(const FlatShape& shape, const Motion& way, const CastFilter& filter,
                        std::vector<CastHit>& hits) {
    b2AABB area = shape.Bounds(way.At(0));
    // The shape doesn't turn on its way, so the boxes at its start and end, combined, enclose the
    // whole path.
    area.Combine(shape.Bounds(way.At(1)));
    float distance = b2Distance(way.from, way.to) / METRES_PER_UNIT;
    Query(area, [&](ColliderState& state) {
        if (!Accepts(filter, state)) return;
        auto impact =
            FirstImpact(shape, way, state.shape, Motion::Still(state.bodyState->box->GetTransform()));
        if (!impact) return;
        // The time is a fraction of the path: 0.25 on a path of 10 units gives a distance of 2.5.
        hits.push_back({state.collider, Vector3(ToUnits(impact->point), 0),
                        Vector3(impact->normal.x, impact->normal.y, 0), impact->time * distance});
    });
    // Sorts the whole list, including hits from earlier calls. Sweep() needs this, as it gathers
    // the hits of several colliders in one list. Hits at equal distance keep their order.
    std::stable_sort(hits.begin(), hits.end(),
                     [](const CastHit& a, const CastHit& b) { return a.distance < b.distance; });
}

std::optional<CastHit> PhysicsWorld::Sweep(const BodyState& body, b2Vec2 way) {
    Motion motion = Motion::Still(body.box->GetTransform());
    motion.to += way;
    std::vector<CastHit> hits;
    for (ColliderState* collider : body.colliders) {
        if (collider->collider->IsTrigger()) continue;
        CastFilter filter;
        filter.triggers = false;
        // MayTouch() leaves out the body's own colliders, ignored ones, bodies joined to it, and
        // layers that don't collide.
        filter.accept = [&](Collider& other) { return MayTouch(*collider, *other.state); };
        Cast(collider->shape, motion, filter, hits);
    }
    return First(hits);
}

std::vector<Ref<Collider>> PhysicsWorld::Within(const FlatShape& shape, const CastFilter& filter) {
    std::vector<ColliderState*> found;
    // The shape is given in world coordinates already, so its transform changes nothing.
    b2Transform here({0, 0}, b2Rot(0));
    Query(shape.Bounds(here), [&](ColliderState& state) {
        if (Gap(shape, here, state.shape, state.bodyState->box->GetTransform()) == 0 &&
            Accepts(filter, state))
            found.push_back(&state);
    });
    // Makes the order of the result independent of the order in which Query() visits the
    // colliders.
    std::sort(found.begin(), found.end(),
              [](ColliderState* a, ColliderState* b) { return a->number < b->number; });
    std::vector<Ref<Collider>> result;
    for (ColliderState* state : found) result.push_back(state->collider);
    return result;
}

std::optional<CastHit> Physics::Ray(Vector3 from, Vector2 direction, float distance,
                                    const CastFilter& filter) {
    return First(RayAll(from, direction, distance, filter));
}

std::vector<CastHit> Physics::RayAll(Vector3 from, Vector2 direction, float distance,
                                     const CastFilter& filter) {
    // A ray is a circle without radius, so it takes the same path through the code as the other
    // casts.
    return Cast(FlatShape::Circle(0), from, 0, direction, distance, filter);
}

std::optional<CastHit> Physics::CircleCast(Vector3 from, float radius, Vector2 direction, float distance,
                                           const CastFilter& filter) {
    return First(Cast(FlatShape::Circle(radius), from, 0, direction, distance, filter));
}

std::optional<CastHit> Physics::BoxCast(Vector3 center, Vector2 size, float angle, Vector2 direction,
                                        float distance, const CastFilter& filter) {
    return First(Cast(FlatShape::Box(size), center, angle, direction, distance, filter));
}

std::vector<Ref<Collider>> Physics::Within(const Rect& area, const CastFilter& filter) {
    // PhysicsWorld::Within() doesn't update the world itself, so this has to come first.
    PhysicsWorld::Get().Update();
    return PhysicsWorld::Get().Within(FlatShape::Box(area.Size(), area.Center()), filter);
}

std::vector<Ref<Collider>> Physics::WithinCircle(Vector3 center, float radius, const CastFilter& filter) {
    PhysicsWorld::Get().Update();
    return PhysicsWorld::Get().Within(FlatShape::Circle(radius, Flat(center)), filter);
}

std::optional<CastHit> RigidBody::Sweep(Vector2 direction, float distance) const {
    if (!state) return {};
    PhysicsWorld::Get().Update();
    return PhysicsWorld::Get().Sweep(*state, ToMetres(Normalized(direction) * std::min(distance, FARTHEST)));
}
