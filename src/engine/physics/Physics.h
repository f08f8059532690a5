#pragma once
// Bodies, colliders and joints in the plane. Lengths are world units (1 cm), speeds units a second, spins
// radians a second, masses kilograms. Gravity is -981.
//
// Contacts are collected while a step is solved and delivered after it, so handlers may create, destroy and
// change anything. Colliders that code moves (no body, or a kinematic one) touch each other too, even when
// they jump over thin ones in a single step; more than 400 units in a step is a new place, not a way.

#include <functional>
#include <span>
#include <vector>

#include "engine/scene/Scene.h"

class Collider;
class RigidBody;
struct BodyState;  // what stands for them in the simulation: engine/physics/World.h
struct ColliderState;
struct JointState;
struct FlatShape;

ENUM(ForceMode, Force = 0, Impulse = 1, VelocityChange = 2, Acceleration = 5)
FLAGS(FreezeAxes, None = 0, X = 2, Y = 4, Rotation = 64)

struct Contact {
    Ref<Collider> own;
    Ref<Collider> other;
    Vector3 point{0};             // the first point of contact
    Vector3 normal{0};            // from the other one to the own
    Vector3 relativeVelocity{0};  // of the own one, before the solve
    Ref<RigidBody> OwnBody() const;
    Ref<RigidBody> OtherBody() const;
};

// Shape of a thing that touches. Its layer is its object's. It belongs to the nearest RigidBody on its own
// object or above; without one it stands still or is moved by code. It follows the place, heading, mirror and
// scale of its object, but is never scaled to nothing. Everything may be changed at any time, also inside a
// contact: a touching pair that changes between solid and trigger ends and begins anew.
class Collider : public Component {
public:
    FIELDS(Collider, Component, isTrigger, bounciness, friction)

    bool IsTrigger() const { return isTrigger; }  // felt, but lets pass
    void SetTrigger(bool trigger);
    float Bounciness() const { return bounciness; }
    void SetBounciness(float value);
    void SetFriction(float value);
    Ref<RigidBody> Body() const;
    Rect Bounds() const;                             // around it in the world; also without a physics step
    Vector3 ClosestPoint(Vector3 to) const;          // of the shape itself
    Vector3 ClosestPointOnBounds(Vector3 to) const;  // of the box around it
    // Convex, counter-clockwise, in the world; a circle as a polygon.
    std::vector<Vector2> Outline() const;
    // These two colliders don't touch each other.
    void Ignore(const Ref<Collider>& other, bool ignore = true);

    void OnEnable() override;
    void OnDisable() override;

protected:
    void ShapeChanged();                    // after any change of measures
    virtual FlatShape Measure() const = 0;  // in the object's own space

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
    FlatShape Measure() const override;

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
    FlatShape Measure() const override;

private:
    float radius = 50;
    Vector2 center{0};
};

// Convex; more than eight corners are thinned out, hollows are filled.
class PolygonCollider : public Collider {
public:
    FIELDS(PolygonCollider, Collider, points)
    const std::vector<Vector2>& Points() const { return points; }
    void Set(std::vector<Vector2> newPoints);

protected:
    FlatShape Measure() const override;

private:
    std::vector<Vector2> points;
};

// Gives its object, and the colliders on it and below it, to the physics. Kinematic: moved by code alone, and
// at rest as soon as it is. A dynamic one can be moved by code too: it goes on from there with its velocity.
// Velocities are those of the centre of mass; a body that isn't live has none.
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
    float Spin() const;  // radians a second about z, counter-clockwise
    void SetSpin(float radiansPerSecond);
    void SetMaxSpin(float radiansPerSecond);
    void SetDrag(float linear, float angular);
    void SetFrozen(FreezeAxes axes);
    FreezeAxes Frozen() const { return frozen; }

    void AddForce(Vector3 force, ForceMode mode = ForceMode::Force);  // Force acts for one step
    void AddForceAt(Vector3 force, Vector3 point, ForceMode mode = ForceMode::Force);
    void AddTorque(float torque, ForceMode mode = ForceMode::Force);
    void Sleep();
    Vector3 CenterOfMass() const;  // in the world; of a body that isn't live: where its object is
    // Sweeps the body's colliders along; the first solid thing in the way, or none.
    std::optional<struct CastHit> Sweep(Vector2 direction, float distance) const;
    std::vector<Ref<class Joint>> Joints() const;  // all that hold this body, its own and others'
    std::vector<Ref<Collider>> Colliders() const;

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class PhysicsWorld;
    class b2Body* Pushable() const;
    bool isKinematic = false, useGravity = true;
    float mass = 1, maxSpin = 7, drag = 0, angularDrag = 0.05f;
    FreezeAxes frozen = FreezeAxes::None;
    BodyState* state = nullptr;
};

// Holds the body on its own object to another one, or to the world. Linked bodies don't touch. While one of
// them isn't live it rests, and takes hold anew afterwards; when one of them is gone it is destroyed.
class Joint : public Component {
public:
    FIELDS(Joint, Component, connected, anchor, connectedAnchor)
    Ref<RigidBody> Body() const { return Get<RigidBody>(); }
    Ref<RigidBody> Connected() const { return connected; }
    void Connect(const Ref<RigidBody>& other);
    // Where they hold together: on the own object, and on the other one; without the latter where both are
    // now.
    void SetAnchors(Vector2 own, std::optional<Vector2> others);
    // Lets go at once, and is destroyed. Scene::Destroy alone lets it hold until the end of the frame.
    void Break();
    void OnEnable() override;
    void OnDisable() override;

protected:
    friend class PhysicsWorld;
    void Changed();
    Ref<RigidBody> connected;
    Vector2 anchor{0};                       // on the own object, local
    std::optional<Vector2> connectedAnchor;  // on the other one, local; otherwise where the anchor lies now
    bool hasHeld = false;
    JointState* state = nullptr;
};

class HingeJoint : public Joint {
public:
    FIELDS(HingeJoint, Joint, hasLimits, lower, upper, zeroAngle)
    void SetAnchor(Vector2 local) { SetAnchors(local, connectedAnchor); }
    // Degrees around the angle that counts as 0: the one at which the other body sees this one's x axis, by
    // default that of the moment. In a mirrored pair all turns the other way round, so that the same numbers
    // hold.
    void SetLimits(float lower, float upper, std::optional<float> zeroAngle = {});

private:
    friend class PhysicsWorld;
    bool hasLimits = false;
    float lower = 0, upper = 0;
    std::optional<float> zeroAngle;
};

// Pulls its anchor to the other's with spring * distance, softly and stably at any strength.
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

// What a cast may hit.
struct CastFilter {
    unsigned layers = ~0u;  // bits; Physics::LayerMask({"Ground", ...})
    bool triggers = true;
    Ref<SceneObject> ignoreBelow{};  // no colliders on or below this object
    int asLayer = -1;                // only what a collider of this layer would touch
    std::function<bool(Collider&)> accept{};
};

namespace Physics {

inline constexpr float GRAVITY = -981;

int Layer(std::string_view name);  // a complaint and layer 0 for an unknown name
std::string LayerName(int layer);
unsigned LayerMask(std::initializer_list<std::string_view> names);
bool LayersTouch(int a, int b);  // the matrix of assets/settings/PhysicsLayers.json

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
