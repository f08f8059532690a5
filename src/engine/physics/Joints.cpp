#include "engine/physics/World.h"
#include "engine/scene/Resources.h"

// ----------------------------------------------------------------------------------------------- components

DEFINE_FIELDS(Joint)
REGISTER(HingeJoint)
REGISTER(SpringJoint)

void Joint::Connect(const Ref<RigidBody>& other) {
    connected = other;
    Reconnect();
}

void Joint::OnEnable() {
    PhysicsWorld::Get().Add(*this);
}

void Joint::OnDisable() {
    PhysicsWorld::Get().Remove(*this);
}

void Joint::Break() {
    SetEnabled(false);
    Scene::Destroy(Ref<Component>(this));
}

// Connects the bodies again at once, not in the next step, because a default anchor depends on where the
// bodies are at this moment.
void Joint::Reconnect() {
    if (!IsRunning()) return;
    PhysicsWorld& world = PhysicsWorld::Get();
    world.Rebuild(*this);
    world.Update();
    world.UpdateJoints();
}

void Joint::SetAnchors(Vector2 own, std::optional<Vector2> others) {
    anchor = own;
    connectedAnchor = others;
    Reconnect();
}

void HingeJoint::SetLimits(float newLower, float newUpper, std::optional<float> newZeroAngle) {
    hasLimits = true;
    lower = std::min(newLower, newUpper);
    upper = std::max(newLower, newUpper);
    zeroAngle = newZeroAngle;
    Reconnect();
}

void SpringJoint::Set(float newSpring, float newDamping, Vector2 ownAnchor, Vector2 otherAnchor) {
    spring = newSpring;
    damping = newDamping;
    SetAnchors(ownAnchor, otherAnchor);
}

// ----------------------------------------------------------------------------------------------- simulation

void PhysicsWorld::Add(Joint& joint) {
    joints.push_back(&joint);
    areJointsOutdated = true;
}

void PhysicsWorld::Remove(Joint& joint) {
    Release(joint);
    std::erase(joints, &joint);
}

void PhysicsWorld::Rebuild(Joint& joint) {
    Release(joint);
    areJointsOutdated = true;
}

void PhysicsWorld::UpdateJoints() {
    if (std::exchange(areJointsOutdated, false))
        for (Joint* joint : joints)
            if (!joint->state) Build(*joint);
    if (std::exchange(areJointAnglesOutdated, false)) RemoveFullTurns();
    PullSprings();
}

void PhysicsWorld::Build(Joint& joint) {
    Ref<RigidBody> ownBody = joint.Body();
    if ((!ownBody && joint.wasConnected) || (!joint.connected && joint.connected.GetObjectId() != 0))
        return Scene::Destroy(Ref<Component>(&joint));
    BodyState *own = StateOf(ownBody), *other = StateOf(joint.connected);
    if (!own || (joint.connected && !other) || own == other) return;  // waits until both bodies are running

    auto* state = joint.state = new JointState{own, other};
    joint.wasConnected = true;
    own->joints.push_back(&joint);
    if (other) other->joints.push_back(&joint);

    b2Body* otherBox = other ? other->box : ground;
    state->anchor = Place::Of(*own->object).ToBodySpace(joint.anchor);
    b2Vec2 anchor = own->box->GetWorldPoint(state->anchor);
    if (!joint.connectedAnchor)
        state->otherAnchor = otherBox->GetLocalPoint(anchor);
    else if (other)
        state->otherAnchor = Place::Of(*other->object).ToBodySpace(*joint.connectedAnchor);
    else
        state->otherAnchor = ToMetres(*joint.connectedAnchor);

    if (auto* hinge = dynamic_cast<HingeJoint*>(&joint)) {
        BuildHinge(*hinge, *state);
    } else {
        state->isSpring = true;
        // Recreates the fixtures, which ends contacts between the connected bodies. For hinges, Box2D does
        // that itself.
        for (ColliderState* collider : own->colliders) collider->isOutdated = true;
        auto pull = [&](b2Body* body, b2Vec2 local) -> b2Joint* {
            if (body->GetType() != b2_dynamicBody) return nullptr;
            b2MouseJointDef def;
            def.bodyA = ground;
            def.bodyB = body;
            def.target = body->GetWorldPoint(local);
            def.maxForce = 1e15f;
            def.stiffness = 1;  // a placeholder: PullSprings sets the real value
            return box->CreateJoint(&def);
        };
        state->joint = pull(own->box, state->anchor);
        if (other) state->second = pull(other->box, state->otherAnchor);
    }
    own->box->SetAwake(true);
    otherBox->SetAwake(true);
}

void PhysicsWorld::BuildHinge(HingeJoint& hinge, JointState& state) {
    b2RevoluteJointDef def;
    def.bodyA = state.other ? state.other->box : ground;
    def.bodyB = state.own->box;
    def.localAnchorA = state.otherAnchor;
    def.localAnchorB = state.anchor;
    def.referenceAngle = def.bodyB->GetAngle() - def.bodyA->GetAngle();
    // If the bodies are mirrored, so are their angles.
    float side = Place::Of(state.other ? *state.other->object : *state.own->object).scale.y < 0 ? -1.f : 1.f;
    if (hinge.zeroAngle) def.referenceAngle = side * ToRadians(*hinge.zeroAngle);
    def.enableLimit = hinge.hasLimits;
    def.lowerAngle = ToRadians(side > 0 ? hinge.lower : -hinge.upper);
    def.upperAngle = ToRadians(side > 0 ? hinge.upper : -hinge.lower);
    state.joint = box->CreateJoint(&def);
    areJointAnglesOutdated = true;
}

void PhysicsWorld::Release(Joint& joint) {
    JointState* state = std::exchange(joint.state, nullptr);
    if (!state) return;
    auto isThis = [&](const Ref<Joint>& one) { return one.GetObjectId() == joint.GetObjectId() || !one; };
    for (BodyState* body : {state->own, state->other}) {
        if (!body) continue;
        std::erase_if(body->joints, isThis);
        body->box->SetAwake(true);
    }
    if (state->isSpring)
        for (ColliderState* collider : state->own->colliders) collider->isOutdated = true;
    if (state->joint) box->DestroyJoint(state->joint);
    if (state->second) box->DestroyJoint(state->second);
    delete state;
}

// Angles in Box2D don't wrap: a body at 175 degrees with a hinge to one at -170 would spin round to get
// within its limits. Removes such full turns, for all bodies of a chain.
void PhysicsWorld::RemoveFullTurns() {
    bool isDone = false;
    for (std::size_t round = 0; !isDone && round < joints.size(); ++round) {
        isDone = true;
        for (Joint* joint : joints) {
            auto* hinge = dynamic_cast<HingeJoint*>(joint);
            if (!hinge || !hinge->state || !hinge->hasLimits) continue;
            auto* box2d = static_cast<b2RevoluteJoint*>(hinge->state->joint);
            float middle = (box2d->GetLowerLimit() + box2d->GetUpperLimit()) / 2;
            float turns = std::round((box2d->GetJointAngle() - middle) / (2 * b2_pi));
            if (turns == 0) continue;
            b2Body* body = hinge->state->own->box;
            body->SetTransform(body->GetPosition(), body->GetAngle() - turns * 2 * b2_pi);
            hinge->state->own->motion.fromAngle -= turns * 2 * b2_pi;
            hinge->state->own->motion.toAngle -= turns * 2 * b2_pi;
            isDone = false;
        }
    }
}

// A spring between two bodies pulls both anchors towards a point between them, which is nearer to the heavier
// body. As each anchor has only a part of the way to go, its stiffness is raised to give the same force.
void PhysicsWorld::PullSprings() {
    for (Joint* joint : joints) {
        if (!joint->state || !joint->state->isSpring) continue;
        auto* spring = static_cast<SpringJoint*>(joint);
        JointState& state = *joint->state;
        b2Vec2 own = state.own->box->GetWorldPoint(state.anchor);
        b2Vec2 other = state.other ? state.other->box->GetWorldPoint(state.otherAnchor) : state.otherAnchor;
        float ownShare = 1, otherShare = 1;  // the part of the distance that each anchor has to go
        if (state.joint && state.second) {
            float ownMass = state.own->box->GetMass(), otherMass = state.other->box->GetMass();
            ownShare = otherMass / (ownMass + otherMass);
            otherShare = 1 - ownShare;
        }
        auto pull = [&](b2Joint* box2d, b2Vec2 target, float share) {
            if (!box2d) return;
            auto* mouse = static_cast<b2MouseJoint*>(box2d);
            mouse->SetStiffness(spring->spring / std::max(share, 0.001f));
            mouse->SetDamping(spring->damping);
            if (b2DistanceSquared(mouse->GetTarget(), target) > 1e-10f) mouse->SetTarget(target);
        };
        pull(state.joint, own + ownShare * (other - own), ownShare);
        pull(state.second, other + otherShare * (own - other), otherShare);
    }
}
