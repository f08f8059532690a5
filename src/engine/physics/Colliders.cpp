/*
 * Holds the settings of colliders and works out where their shapes are in the world. Changes end
 * in ShapeChanged(), which has PhysicsWorld rebuild the collider. Each kind of collider supplies
 * LocalShape(); InWorld() scales and places it, and the outline, bounds and closest point are
 * derived from that, whether or not the collider is enabled.
 */
#include "engine/physics/World.h"

DEFINE_FIELDS(Collider)

void Collider::OnEnable() {
    PhysicsWorld::Get().Add(*this);
}

void Collider::OnDisable() {
    PhysicsWorld::Get().Remove(*this);
}

void Collider::ShapeChanged() {
    PhysicsWorld::Get().Rebuild(*this);
}

void Collider::SetTrigger(bool trigger) {
    if (isTrigger == trigger) return;
    isTrigger = trigger;
    ShapeChanged();
}

void Collider::SetBounciness(float value) {
    if (bounciness == value) return;
    bounciness = value;
    ShapeChanged();
}

void Collider::SetFriction(float value) {
    if (friction == value) return;
    friction = value;
    ShapeChanged();
}

Ref<RigidBody> Collider::Body() const {
    return PhysicsWorld::BodyAbove(Object());
}

void Collider::Ignore(const Ref<Collider>& other, bool ignore) {
    if (!other || other == this) return;
    // Both colliders must list each other, because PhysicsWorld::MayTouch() looks only at the list
    // of its first argument.
    for (auto [one, another] : {std::pair(this, other.Get()), std::pair(other.Get(), this)}) {
        // Removing the old entry first prevents duplicates, and is all that is needed to end the
        // ignoring. References to destroyed colliders go with it.
        std::erase_if(one->ignored, [&](const Ref<Collider>& old) { return !old || old == another; });
        if (ignore) one->ignored.push_back(another);
        one->ShapeChanged();
    }
}

FlatShape Collider::InWorld() const {
    Place place = Place::Of(Object());
    // The stored shape is used only while it is up to date; otherwise the shape is computed from
    // the current fields.
    FlatShape localShape = state && !state->isOutdated ? state->localShape : LocalShape();
    return localShape.Scaled(place.scale).Moved(b2Transform(place.position, b2Rot(place.angle)));
}

std::vector<Vector2> Collider::Outline() const {
    FlatShape shape = InWorld();
    std::vector<Vector2> outline;
    constexpr int CIRCLE_CORNERS = 16;
    for (int i = 0; i < shape.count; ++i) outline.push_back(ToUnits(shape.points[i]));
    // Without a radius, the points are the corners. With one, the first point is the centre of a
    // circle, which is replaced by 16 corners, 22.5 degrees apart.
    if (shape.radius == 0 || outline.empty()) return outline;
    Vector2 center = outline[0];
    outline.clear();
    for (int i = 0; i < CIRCLE_CORNERS; ++i)
        outline.push_back(center +
                          shape.radius / METRES_PER_UNIT * Direction(360.f * float(i) / CIRCLE_CORNERS));
    return outline;
}

Rect Collider::Bounds() const {
    FlatShape shape = InWorld();
    // A shape without points gives an empty rectangle at the object's position.
    if (shape.count == 0) return {Flat(Position()), Flat(Position())};
    b2AABB bounds = shape.Bounds(b2Transform({0, 0}, b2Rot(0)));
    return {ToUnits(bounds.lowerBound), ToUnits(bounds.upperBound)};
}

Vector3 Collider::ClosestPoint(Vector3 to) const {
    FlatShape shape = InWorld(), point;
    if (shape.count == 0) return Vector3(Flat(Position()), to.z);
    point.Add(ToMetres(Flat(to)));
    b2Transform here({0, 0}, b2Rot(0));
    b2Vec2 closest;
    // A gap of 0 means that the point is inside or on the edge, so it is its own closest point.
    return Gap(point, here, shape, here, &closest) == 0 ? to : Vector3(ToUnits(closest), to.z);
}

Vector3 Collider::ClosestPointOnBounds(Vector3 to) const {
    return Vector3(Bounds().ClosestPoint(Flat(to)), to.z);
}

// ----------------------------------------------------------------------------------------------- the shapes

REGISTER(BoxCollider)

void BoxCollider::Set(Vector2 newSize, Vector2 newCenter) {
    size = newSize;
    center = newCenter;
    ShapeChanged();
}

FlatShape BoxCollider::LocalShape() const {
    return FlatShape::Box(size, center);
}

REGISTER(CircleCollider)

void CircleCollider::Set(float newRadius, Vector2 newCenter) {
    radius = newRadius;
    center = newCenter;
    ShapeChanged();
}

FlatShape CircleCollider::LocalShape() const {
    return FlatShape::Circle(radius, center);
}

REGISTER(PolygonCollider)

void PolygonCollider::Set(std::vector<Vector2> newPoints) {
    points = std::move(newPoints);
    ShapeChanged();
}

FlatShape PolygonCollider::LocalShape() const {
    std::vector<b2Vec2> corners;
    corners.reserve(points.size());
    // Hull() takes metres, whereas Box() and Circle() are given world units.
    for (Vector2 point : points) corners.push_back(ToMetres(point));
    return FlatShape::Hull(std::move(corners));
}
