/*
 * Passes the settings of a RigidBody on to its Box2D body, and applies velocities and forces to
 * it. Setters store the value in the component first and go on to the physics world only if there
 * is a `state`, so they also work while the body isn't running. Whatever moves the body goes
 * through DynamicBody(), which makes these calls do nothing on a kinematic body. Lengths are
 * converted between world units and metres on the way, and z takes no part in the motion.
 */
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/physics/World.h"

REGISTER(RigidBody)

void RigidBody::OnEnable() {
    PhysicsWorld::Get().Add(*this);
}

void RigidBody::OnDisable() {
    PhysicsWorld::Get().Remove(*this);
}

// ----------------------------------------------------------------------------------------------------- type

void RigidBody::SetKinematic(bool kinematic) {
    if (isKinematic == kinematic) return;
    isKinematic = kinematic;
    if (state) PhysicsWorld::Get().ApplySettings(*state);
}

void RigidBody::SetUseGravity(bool use) {
    if (useGravity == use) return;
    useGravity = use;
    if (!state) return;
    state->box->SetGravityScale(use ? 1 : 0);
    // Box2D doesn't simulate sleeping bodies: without this, a resting body would stay where it is
    // after gravity is switched on.
    state->box->SetAwake(true);
}

void RigidBody::SetMass(float newMass) {
    if (mass == newMass) return;
    mass = newMass;
    if (state) PhysicsWorld::Get().MarkMassOutdated(*state);
}

void RigidBody::SetDrag(float linear, float angular) {
    drag = linear;
    angularDrag = angular;
    if (!state) return;
    state->box->SetLinearDamping(linear);
    state->box->SetAngularDamping(angular);
}

void RigidBody::SetFrozen(FreezeAxes axes) {
    if (frozen == axes) return;
    frozen = axes;
    if (state) PhysicsWorld::Get().ApplySettings(*state);
}

// --------------------------------------------------------------------------------------------------- motion

// Returns the Box2D body, with mass and shape up to date. Null if forces can't move the body, because it is
// kinematic or isn't running.
b2Body* RigidBody::DynamicBody() const {
    if (!state || isKinematic) return nullptr;
    PhysicsWorld::Get().UpdateTouchable();
    return state->box;
}

// A position or velocity that isn't finite would spread to all bodies that this one touches.
static bool IsFinite(float sum, const RigidBody& body) {
    // One test covers several components, because a sum with an infinity or NaN in it is never
    // finite, even if two infinities cancel out.
    if (std::isfinite(sum)) return true;
    Log::Error("{}: ignored a force or velocity that isn't a finite number", body.Object().Path());
    return false;
}

Vector3 RigidBody::Velocity() const {
    b2Body* box = DynamicBody();
    return box ? Vector3(ToUnits(box->GetLinearVelocity()), 0) : Vector3(0);
}

void RigidBody::SetVelocity(Vector3 velocity) {
    b2Body* box = DynamicBody();
    if (box && IsFinite(velocity.x + velocity.y, *this)) box->SetLinearVelocity(ToMetres(Flat(velocity)));
}

float RigidBody::Spin() const {
    b2Body* box = DynamicBody();
    return box ? box->GetAngularVelocity() : 0;
}

void RigidBody::SetSpin(float radiansPerSecond) {
    b2Body* box = DynamicBody();
    // The limit applies to both directions: with a maxSpin of 7, -10 becomes -7.
    if (box && !box->IsFixedRotation() && IsFinite(radiansPerSecond, *this))
        box->SetAngularVelocity(std::clamp(radiansPerSecond, -maxSpin, maxSpin));
}

void RigidBody::SetMaxSpin(float radiansPerSecond) {
    // std::clamp in SetSpin() needs a lower bound that isn't above the upper one, so the limit
    // must not be negative.
    maxSpin = std::abs(radiansPerSecond);
    // Sets the present spin again, so that a lower limit takes effect at once.
    SetSpin(Spin());
}

Vector3 RigidBody::CenterOfMass() const {
    // Uses `state` rather than DynamicBody(), so that kinematic bodies have a centre of mass, too.
    if (!state) return Position();
    PhysicsWorld::Get().Update();
    return Vector3(ToUnits(state->box->GetWorldCenter()), Position().z);
}

void RigidBody::AddForce(Vector3 force, ForceMode mode) {
    // A push through the centre of mass causes no spin.
    if (b2Body* box = DynamicBody()) AddForceAt(force, Vector3(ToUnits(box->GetWorldCenter()), 0), mode);
}

void RigidBody::AddForceAt(Vector3 force, Vector3 point, ForceMode mode) {
    b2Body* box = DynamicBody();
    if (!box || !IsFinite(force.x + force.y + point.x + point.y, *this)) return;
    b2Vec2 push = ToMetres(Flat(force)), at = ToMetres(Flat(point));
    // Box2D divides by the mass, so multiplying by it first makes the result independent of it: an
    // acceleration of 10 on a mass of 3 is a force of 30.
    if (mode == ForceMode::VelocityChange || mode == ForceMode::Acceleration) push *= box->GetMass();
    if (mode == ForceMode::Force || mode == ForceMode::Acceleration)
        box->ApplyForce(push, at, true);
    else
        box->ApplyLinearImpulse(push, at, true);
}

void RigidBody::AddTorque(float torque, ForceMode mode) {
    b2Body* box = DynamicBody();
    if (!box || !IsFinite(torque, *this)) return;
    // Torque is force times lever arm, and both contain a length, so the factor applies twice.
    constexpr float SQUARE_METRES = METRES_PER_UNIT * METRES_PER_UNIT;
    switch (mode) {
        case ForceMode::Force:
            box->ApplyTorque(torque * SQUARE_METRES, true);
            break;
        case ForceMode::Impulse:
            box->ApplyAngularImpulse(torque * SQUARE_METRES, true);
            break;
        case ForceMode::VelocityChange:
            SetSpin(Spin() + torque);
            break;
        case ForceMode::Acceleration:
            // Adds the gain of one step at once: with a step of 0.02 s, 5 adds 0.1 radians per
            // second. Radians contain no length, so nothing is converted.
            SetSpin(Spin() + torque * Clock::STEP);
            break;
    }
}

void RigidBody::Sleep() {
    // Box2D also sets the velocity and spin to zero when it puts a body to sleep.
    if (b2Body* box = DynamicBody()) box->SetAwake(false);
}

// ------------------------------------------------------------------------------------------------ relations

std::vector<Ref<Joint>> RigidBody::Joints() const {
    if (!state) return {};
    PhysicsWorld::Get().Update();
    PhysicsWorld::Get().UpdateJoints();
    return state->joints;
}

std::vector<Ref<Collider>> RigidBody::Colliders() const {
    std::vector<Ref<Collider>> own;
    for (const Ref<Collider>& collider : Object().GetAllBelow<Collider>(true))
        if (collider->Body() == this) own.push_back(collider);
    return own;
}
