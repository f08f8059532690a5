#pragma once
// Bodies, colliders and joints in 2D. Lengths are in world units (1 cm), speeds in units per second, spins in
// radians per second, masses in kilograms.
//
// Contacts are reported after the physics step, so handlers may create, destroy and change anything. Two
// colliders that code moves (without a body, or with a kinematic one) have contacts, too, even if one jumps
// over the other in a single step. Moving more than 400 units in a step counts as a teleport, which touches
// nothing on the way.

#include <functional>
#include <span>
#include <vector>

#include "engine/scene/Scene.h"

class Collider;
class RigidBody;
struct BodyState;  // used by the simulation: see engine/physics/World.h
struct ColliderState;
struct JointState;
struct FlatShape;

ENUM(ForceMode, Force = 0, Impulse = 1, VelocityChange = 2, Acceleration = 5)
FLAGS(FreezeAxes, None = 0, X = 2, Y = 4, Rotation = 64)

struct Contact {
    Ref<Collider> own;
    Ref<Collider> other;
    Vector3 point{0};             // the first point of contact
    Vector3 normal{0};            // from the other collider to the own one
    Vector3 relativeVelocity{0};  // of the own collider relative to the other, before the collision
    Ref<RigidBody> OwnBody() const;
    Ref<RigidBody> OtherBody() const;
};

// Base class of collision shapes. A collider has the layer of its object. It belongs to the RigidBody on its
// object or, if there is none, on the nearest parent that has one. Without a body it is static, or moved by
// code. It follows the position, angle, mirroring and scale of its object, but never shrinks to nothing.
// Everything may be changed at any time, even in a contact handler. If a contact changes between solid and
// trigger, it ends and a new one begins.
class Collider : public Component {
public:
    FIELDS(Collider, Component, isTrigger, bounciness, friction)

    bool IsTrigger() const { return isTrigger; }  // reports contacts, but blocks nothing
    void SetTrigger(bool trigger);
    float Bounciness() const { return bounciness; }
    void SetBounciness(float value);
    void SetFriction(float value);
    Ref<RigidBody> Body() const;
    Rect Bounds() const;                             // world-space bounding box, always up to date
    Vector3 ClosestPoint(Vector3 to) const;          // on the shape; `to` itself if it is inside
    Vector3 ClosestPointOnBounds(Vector3 to) const;  // the same for the bounding box
    // The outline in world space: convex, counter-clockwise. A circle becomes a polygon.
    std::vector<Vector2> Outline() const;
    // Prevents contacts between this collider and `other`. If `ignore` is false, allows them again.
    void Ignore(const Ref<Collider>& other, bool ignore = true);

    void OnEnable() override;
    void OnDisable() override;

protected:
    void ShapeChanged();                       // call it after any change of the shape
    virtual FlatShape LocalShape() const = 0;  // in the object's own space

private:
    friend class PhysicsWorld;
    FlatShape InWorld() const;
    bool isTrigger = false;
    float bounciness = 0, friction = 0.6f;
    std::vector<Ref<Collider>> ignored;
    ColliderState* state = nullptr;
};

class BoxCollider : public Collider {
public:
    FIELDS(BoxCollider, Collider, size, center)
    Vector2 Size() const { return size; }
    Vector2 Center() const { return center; }
    void Set(Vector2 newSize, Vector2 newCenter = {0, 0});

protected:
    FlatShape LocalShape() const override;

private:
    Vector2 size{100}, center{0};
};

class CircleCollider : public Collider {
public:
    FIELDS(CircleCollider, Collider, radius, center)
    float Radius() const { return radius; }
    Vector2 Center() const { return center; }
    void Set(float newRadius, Vector2 newCenter = {0, 0});

protected:
    FlatShape LocalShape() const override;

private:
    float radius = 50;
    Vector2 center{0};
};

// The convex hull of the points, reduced to at most eight corners.
class PolygonCollider : public Collider {
public:
    FIELDS(PolygonCollider, Collider, points)
    const std::vector<Vector2>& Points() const { return points; }
    void Set(std::vector<Vector2> newPoints);

protected:
    FlatShape LocalShape() const override;

private:
    std::vector<Vector2> points;
};

// Lets the physics move its object, together with the colliders on the object and its descendants. A
// kinematic body is moved only by code, and its velocity is 0. Code may also move a dynamic body, which keeps
// its velocity. Velocities are those of the centre of mass. A body that isn't running has velocity 0 and
// can't be pushed.
class RigidBody : public Component {
public:
    FIELDS(RigidBody, Component, isKinematic, useGravity, mass, maxSpin, drag, angularDrag, frozen)

    void SetKinematic(bool kinematic);
    bool IsKinematic() const { return isKinematic; }
    void SetUseGravity(bool use);
    float Mass() const { return mass; }
    void SetMass(float newMass);

    Vector3 Velocity() const;
    void SetVelocity(Vector3 velocity);
    float Spin() const;  // radians per second, counter-clockwise
    void SetSpin(float radiansPerSecond);
    void SetMaxSpin(float radiansPerSecond);
    void SetDrag(float linear, float angular);
    void SetFrozen(FreezeAxes axes);
    FreezeAxes Frozen() const { return frozen; }

    // ForceMode::Force and Acceleration push for one physics step; the others change the velocity at once.
    void AddForce(Vector3 force, ForceMode mode = ForceMode::Force);
    void AddForceAt(Vector3 force, Vector3 point, ForceMode mode = ForceMode::Force);
    void AddTorque(float torque, ForceMode mode = ForceMode::Force);
    void Sleep();
    Vector3 CenterOfMass() const;  // in world space; if the body isn't running, its object's position
    // Moves the body's colliders along a line, without moving the body itself. Returns the first solid
    // collider that they hit, if any.
    std::optional<struct CastHit> Sweep(Vector2 direction, float distance) const;
    std::vector<Ref<class Joint>> Joints() const;  // including joints on other objects
    std::vector<Ref<Collider>> Colliders() const;

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class PhysicsWorld;
    class b2Body* DynamicBody() const;
    bool isKinematic = false, useGravity = true;
    float mass = 1, maxSpin = 7, drag = 0, angularDrag = 0.05f;
    FreezeAxes frozen = FreezeAxes::None;
    BodyState* state = nullptr;
};

// Connects the body on its own object to another one, or to a fixed point in the world. There are no contacts
// between connected bodies. While one of them isn't running, the joint is inactive; afterwards it connects
// them again. It is destroyed with either body.
class Joint : public Component {
public:
    FIELDS(Joint, Component, connected, anchor, connectedAnchor)
    Ref<RigidBody> Body() const { return Get<RigidBody>(); }
    Ref<RigidBody> Connected() const { return connected; }
    void Connect(const Ref<RigidBody>& other);
    // The points that the joint holds together: `own` is local to this object, `others` to the connected one
    // (if there is none, it is in world space). By default, `others` is where `own` lies at the moment.
    void SetAnchors(Vector2 own, std::optional<Vector2> others);
    // Releases the bodies at once, and destroys the joint. With Scene::Destroy alone, it would hold until the
    // end of the frame.
    void Break();
    void OnEnable() override;
    void OnDisable() override;

protected:
    friend class PhysicsWorld;
    void Reconnect();
    Ref<RigidBody> connected;
    Vector2 anchor{0};                       // local to the own object
    std::optional<Vector2> connectedAnchor;  // local to the other object; see SetAnchors
    bool wasConnected = false;
    JointState* state = nullptr;
};

class HingeJoint : public Joint {
public:
    FIELDS(HingeJoint, Joint, hasLimits, lower, upper, zeroAngle)
    void SetAnchor(Vector2 local) { SetAnchors(local, connectedAnchor); }
    // Limits the angle between the bodies, in degrees. The angle counts as 0 when this body is rotated by
    // `zeroAngle` relative to the other one; without `zeroAngle`, the current angle counts as 0. If the
    // bodies are mirrored, so are the limits.
    void SetLimits(float lower, float upper, std::optional<float> zeroAngle = {});

private:
    friend class PhysicsWorld;
    bool hasLimits = false;
    float lower = 0, upper = 0;
    std::optional<float> zeroAngle;
};

// Pulls the two anchors together with the force spring * distance. Stable at any strength.
class SpringJoint : public Joint {
public:
    FIELDS(SpringJoint, Joint, spring, damping)
    void Set(float spring, float damping, Vector2 ownAnchor = {0, 0}, Vector2 otherAnchor = {0, 0});

private:
    friend class PhysicsWorld;
    float spring = 1000, damping = 10;
};

struct CastHit {
    Ref<Collider> collider;
    Vector3 point{0};
    Vector3 normal{0};
    float distance = 0;  // travelled until the contact
};

// Limits what a cast can hit.
struct CastFilter {
    unsigned layers = ~0u;  // bit mask, such as Physics::LayerMask({"Ground"})
    bool triggers = true;
    Ref<SceneObject> ignoreBelow{};  // ignores colliders on this object and its descendants
    int asLayer = -1;                // only colliders on layers that collide with this one; -1: all
    std::function<bool(Collider&)> accept{};
};

namespace Physics {

inline constexpr float GRAVITY = -981;

int Layer(std::string_view name);  // logs an error and returns 0 for an unknown name
std::string LayerName(int layer);
unsigned LayerMask(std::initializer_list<std::string_view> names);
bool LayersCollide(int a, int b);  // from assets/settings/PhysicsLayers.json

std::optional<CastHit> Ray(Vector3 from, Vector2 direction, float distance, const CastFilter& filter = {});
std::vector<CastHit> RayAll(Vector3 from, Vector2 direction, float distance, const CastFilter& filter = {});
std::optional<CastHit> CircleCast(Vector3 from, float radius, Vector2 direction, float distance,
                                  const CastFilter& filter = {});
std::optional<CastHit> BoxCast(Vector3 center, Vector2 size, float angle, Vector2 direction, float distance,
                               const CastFilter& filter = {});
std::vector<Ref<Collider>> Within(const Rect& area, const CastFilter& filter = {});
std::vector<Ref<Collider>> WithinCircle(Vector3 center, float radius, const CastFilter& filter = {});

int BodyCount();
int ContactCount();

}  // namespace Physics
