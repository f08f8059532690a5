#include "engine/physics/World.h"

#include "engine/core/Clock.h"
#include "engine/scene/Hierarchy.h"

namespace {

constexpr int VELOCITY_ITERATIONS = 10, POSITION_ITERATIONS = 6;
constexpr float TELEPORT_DISTANCE = 400 * METRES_PER_UNIT;  // moving further in one step counts as a teleport
constexpr float MIN_SWEPT_DISTANCE = 8 * METRES_PER_UNIT;   // moving less in one step can't skip a collider
constexpr float SAME_PLACE = 0.01f * METRES_PER_UNIT, SAME_ANGLE = 0.0002f;
constexpr float SUBSTEP_DISTANCE = 4 * METRES_PER_UNIT;  // substeps are added if jointed bodies move further
constexpr int MAX_SUBSTEPS = 8;
constexpr float MIN_BOUNCE_SPEED = 30 * METRES_PER_UNIT;  // per second; slower bodies come to rest instead

// Returns the speed below which a collider doesn't bounce. Gravity adds a little speed in each step. If a
// bounce takes away less than that, the collider would hop for ever, so a bouncy one needs a higher limit.
// Box2D uses the lower limit of two colliders: those that don't bounce return the maximum, which has no
// effect.
float MinBounceSpeed(float bounciness) {
    if (bounciness <= 0) return b2_maxFloat;
    const float gained = -Physics::GRAVITY * METRES_PER_UNIT * Clock::STEP;
    return bounciness < 0.95f ? std::max(MIN_BOUNCE_SPEED, 1.2f * gained / (1 - bounciness))
                              : MIN_BOUNCE_SPEED;
}

int DepthOf(const SceneObject& object) {
    int depth = 0;
    for (SceneObject* at = object.Parent().Get(); at; at = at->Parent().Get()) ++depth;
    return depth;
}

// Returns the same angle, plus or minus full turns, as near as possible to `to`. Otherwise a small rotation
// past 180 degrees would count as almost a full turn back.
float UnwrapAngle(float angle, float to) {
    return to + std::remainder(angle - to, 2 * b2_pi);
}

}  // namespace

PhysicsWorld& PhysicsWorld::Get() {
    static auto* world = new PhysicsWorld;  // never deleted: static objects may use it until the very end
    return *world;
}

PhysicsWorld::PhysicsWorld() {
    RecreateWorld();
}

// Replaces the Box2D world. The order in which Box2D solves contacts depends on what was in its world before;
// in a new one, the same scene always runs the same way.
void PhysicsWorld::RecreateWorld() {
    box = std::make_unique<b2World>(b2Vec2(0, Physics::GRAVITY * METRES_PER_UNIT));
    box->SetContactListener(this);
    box->SetContactFilter(this);
    box->SetAutoClearForces(false);
    b2BodyDef def;
    ground = box->CreateBody(&def);
    touches.clear();
    movers.clear();
    nextNumber = 0;
}

void PhysicsWorld::Step() {
    UpdateTouchable();
    UpdateJoints();
    if (areNeighboursOutdated) FindNeighbours();
    if (Solve()) WriteBack();
    SweepMovers();
    CollectEvents();
    EndMoves();
    ++step;
    DispatchEvents();
}

int PhysicsWorld::BodyCount() const {
    return int(std::count_if(bodies.begin(), bodies.end(), [](BodyState* body) { return body->owner; }));
}

// --------------------------------------------------------------------------------------- adding and removing

BodyState* PhysicsWorld::NewBody(RigidBody* owner, SceneObject& object) {
    Place place = Place::Of(object);
    b2BodyDef def;
    def.position = place.position;
    def.angle = place.angle;
    auto* body = new BodyState{owner, &object, box->CreateBody(&def)};
    body->seenTransformVersion = object.TransformVersion();
    body->scale = place.scale;
    body->depth = DepthOf(object);
    body->motion = {def.position, def.position, def.angle, def.angle};
    body->addedInStep = step;
    bodies.push_back(body);
    isOrderOutdated = true;
    return body;
}

void PhysicsWorld::DeleteBody(BodyState* body) {
    if (body->isMover) std::erase(movers, body);
    std::erase(bodies, body);
    WakeTouching(*body);
    box->DestroyBody(body->box);
    delete body;
}

void PhysicsWorld::Add(RigidBody& body) {
    if (bodies.empty() && colliders.empty() && nextNumber > 0) RecreateWorld();
    ++nextNumber;
    body.state = NewBody(&body, body.Object());
    ApplySettings(*body.state);
    areColliderBodiesOutdated = areJointsOutdated = true;
}

void PhysicsWorld::Remove(RigidBody& body) {
    BodyState* state = std::exchange(body.state, nullptr);
    if (!state) return;
    while (!state->joints.empty()) Release(*state->joints.back());
    for (ColliderState* collider : state->colliders) {
        collider->bodyState = nullptr;
        collider->fixture = nullptr;
        collider->isOutdated = true;
    }
    DeleteBody(state);
    areColliderBodiesOutdated = areJointsOutdated = true;
}

void PhysicsWorld::Add(Collider& collider) {
    if (bodies.empty() && colliders.empty() && nextNumber > 0) RecreateWorld();
    collider.state = new ColliderState{&collider, &collider.Object(), ++nextNumber};
    collider.state->addedInStep = step;
    colliders.push_back(collider.state);
}

void PhysicsWorld::Remove(Collider& collider) {
    ColliderState* state = std::exchange(collider.state, nullptr);
    if (!state) return;
    SetBodyState(*state, nullptr);
    Forget(*state);
    std::erase(colliders, state);
    delete state;
}

void PhysicsWorld::Rebuild(Collider& collider) {
    if (collider.state) collider.state->isOutdated = true;
}

// ------------------------------------------------------------------------------------- changes in the scene

void PhysicsWorld::SyncWithScene(bool onlyTouchable) {
    if (seenHierarchyVersion != Scene::HierarchyVersion()) SyncWithHierarchy();

    // Limbs and held weapons move with every pose, but most of the time nothing is in the air that could hit
    // them. Their bodies aren't updated then, so that the solver can sleep.
    const bool mayWait = onlyTouchable && !areColliderBodiesOutdated && !areJointsOutdated;
    unsigned layers = 0;
    for (const ColliderState* collider : colliders) layers |= 1u << collider->object->Layer();
    for (BodyState* body : bodies) {
        const bool waits = mayWait && !CouldTouch(*body, layers);
        if (!waits && body->object->TransformVersion() != body->seenTransformVersion) SyncWithObject(*body);
        body->isSyncSkipped = waits;
    }

    old.clear();
    for (ColliderState* collider : colliders) {
        const BodyState* bodyState = collider->bodyState;
        if (bodyState && bodyState->isSyncSkipped) continue;
        const SceneObject* object = collider->object;
        if (collider->isOutdated || areColliderBodiesOutdated || object->Layer() != collider->layer ||
            (object == bodyState->object ? bodyState->seenTransformVersion : object->TransformVersion()) !=
                collider->seenTransformVersion)
            old.push_back(collider);
    }
    for (ColliderState* collider : old) UpdateCollider(*collider);
    areColliderBodiesOutdated = false;

    if (isMassOutdated)
        for (BodyState* body : bodies)
            if (body->isMassOutdated) UpdateMass(*body);
    isMassOutdated = false;
    if (isOrderOutdated)
        std::stable_sort(bodies.begin(), bodies.end(),
                         [](BodyState* a, BodyState* b) { return a->depth < b->depth; });
    isOrderOutdated = false;
}

// True if the body could touch a collider on one of these layers. Also true if its own colliders have
// changed: they must be updated first.
bool PhysicsWorld::CouldTouch(const BodyState& body, unsigned layers) {
    if (body.IsDynamic() || !body.joints.empty()) return true;
    return std::any_of(body.colliders.begin(), body.colliders.end(), [layers](const ColliderState* own) {
        return own->isOutdated || own->layer != own->object->Layer() ||
               (CollisionMaskOf(own->layer) & layers);
    });
}

// A collider whose object got another parent may belong to another body.
void PhysicsWorld::SyncWithHierarchy() {
    seenHierarchyVersion = Scene::HierarchyVersion();
    for (BodyState* body : bodies) body->depth = DepthOf(*body->object);
    isOrderOutdated = areColliderBodiesOutdated = true;
}

void PhysicsWorld::SyncWithObject(BodyState& body) {
    body.seenTransformVersion = body.object->TransformVersion();
    Place place = Place::Of(*body.object);
    body.scale = place.scale;
    float angle = UnwrapAngle(place.angle, body.box->GetAngle());
    if (b2Distance(place.position, body.box->GetPosition()) < SAME_PLACE &&
        std::abs(angle - body.box->GetAngle()) < SAME_ANGLE)
        return;

    WakeTouching(body);
    body.box->SetTransform(place.position, angle);
    body.box->SetAwake(true);
    if (body.IsScenery()) areNeighboursOutdated = true;
    Motion& motion = body.motion;
    motion.to = place.position;
    motion.toAngle = angle;
    if (body.addedInStep == step || body.isSyncSkipped ||
        b2Distance(motion.from, motion.to) > TELEPORT_DISTANCE) {
        motion.from = motion.to;
        motion.fromAngle = motion.toAngle;
    }
    body.isMobile = body.isMovedByCode = true;
    MarkMover(body);
    if (!body.joints.empty()) areJointAnglesOutdated = true;
    if (body.freezeJoint) Freeze(body);
}

RigidBody* PhysicsWorld::BodyAbove(const SceneObject& object) {
    for (const SceneObject* at = &object; at; at = at->Parent().Get())
        for (Component* component : at->Components())
            if (component->IsEnabled() && &component->Type() == &ClassOf<RigidBody>())
                return static_cast<RigidBody*>(component);
    return nullptr;
}

void PhysicsWorld::UpdateCollider(ColliderState& collider) {
    SceneObject& object = *collider.object;
    collider.seenTransformVersion = object.TransformVersion();

    if (collider.isOutdated || areColliderBodiesOutdated) {
        RigidBody* above = BodyAbove(object);
        BodyState* bodyState = above ? above->state : nullptr;
        if (!bodyState)
            bodyState = collider.bodyState && !collider.bodyState->owner ? collider.bodyState
                                                                         : NewBody(nullptr, object);
        if (bodyState != collider.bodyState) SetBodyState(collider, bodyState);
    }
    if (collider.isOutdated) collider.localShape = collider.collider->LocalShape();
    FlatShape shape;
    if (const BodyState& bodyState = *collider.bodyState; bodyState.object == &object) {
        shape = collider.localShape.Scaled(bodyState.scale);
    } else {
        Place own = Place::Of(object), at = Place::Of(*bodyState.object);
        shape = collider.localShape.Scaled(own.scale).Moved(
            b2MulT(b2Transform(at.position, b2Rot(at.angle)), b2Transform(own.position, b2Rot(own.angle))));
    }
    if (!collider.isOutdated && collider.layer == object.Layer() && shape.IsAlmostEqual(collider.shape))
        return;
    collider.shape = shape;
    collider.layer = object.Layer();
    MakeFixture(collider);
}

void PhysicsWorld::SetBodyState(ColliderState& collider, BodyState* bodyState) {
    DropFixture(collider);
    if (BodyState* left = std::exchange(collider.bodyState, bodyState)) {
        std::erase(left->colliders, &collider);
        MarkMassOutdated(*left);
        if (!left->owner) DeleteBody(left);
    }
    if (bodyState) bodyState->colliders.push_back(&collider);
    collider.isOutdated = true;
}

// When the centre of mass of a spinning body changes, Box2D changes its velocity, too. This restores it.
template <class F>
static void KeepSpeed(b2Body& body, F change) {
    const b2Vec2 velocity = body.GetLinearVelocity();
    change();
    body.SetLinearVelocity(velocity);
}

void PhysicsWorld::DropFixture(ColliderState& collider) {
    if (!collider.fixture) return;
    if (collider.bodyState->IsScenery()) areNeighboursOutdated = true;
    WakeTouching(*collider.bodyState);
    b2Body& box2d = *collider.bodyState->box;
    KeepSpeed(box2d, [&] { box2d.DestroyFixture(std::exchange(collider.fixture, nullptr)); });
}

void PhysicsWorld::MakeFixture(ColliderState& collider) {
    DropFixture(collider);
    collider.isOutdated = false;
    BodyState& bodyState = *collider.bodyState;
    MarkMassOutdated(bodyState);
    MarkMover(bodyState);
    if (bodyState.IsScenery()) areNeighboursOutdated = true;
    if (collider.shape.count == 0) return;

    b2CircleShape circle;
    b2PolygonShape polygon;
    b2FixtureDef def;
    if (collider.shape.count == 1) {
        circle.m_p = collider.shape.points[0];
        circle.m_radius = collider.shape.radius;
        def.shape = &circle;
    } else {
        polygon = collider.shape.ToBox2D(bodyState.owner != nullptr);
        def.shape = &polygon;
    }
    def.isSensor = collider.collider->isTrigger;
    def.friction = collider.collider->friction;
    def.restitution = collider.collider->bounciness;
    def.restitutionThreshold = MinBounceSpeed(collider.collider->bounciness);
    def.userData.pointer = reinterpret_cast<std::uintptr_t>(&collider);
    collider.fixture = bodyState.box->CreateFixture(&def);
    bodyState.box->SetAwake(true);
}

// -------------------------------------------------------------------------------------------- type and mass

void PhysicsWorld::ApplySettings(BodyState& body) {
    const RigidBody& owner = *body.owner;
    b2Body& box2d = *body.box;
    b2BodyType type = owner.isKinematic ? b2_kinematicBody : b2_dynamicBody;
    if (box2d.GetType() != type) {
        box2d.SetType(type);
        box2d.SetLinearVelocity({0, 0});
        box2d.SetAngularVelocity(0);
        for (ColliderState* collider : body.colliders)
            collider->isOutdated = true;  // so that contacts begin at once, not a step later
        for (const Ref<Joint>& joint : std::vector(body.joints)) Rebuild(*joint);
    }
    body.isMobile = true;
    box2d.SetGravityScale(owner.useGravity ? 1 : 0);
    box2d.SetLinearDamping(owner.drag);
    box2d.SetAngularDamping(owner.angularDrag);
    if (bool fixed = Has(owner.frozen, FreezeAxes::Rotation); fixed != box2d.IsFixedRotation())
        box2d.SetFixedRotation(fixed);
    Freeze(body);
    MarkMassOutdated(body);
}

void PhysicsWorld::MarkMassOutdated(BodyState& body) {
    body.isMassOutdated = isMassOutdated = true;
}

// Sets the mass through the density of the fixtures, because Box2D computes it anew whenever they change.
// Triggers have no mass, unless the body has no solid colliders.
void PhysicsWorld::UpdateMass(BodyState& body) {
    body.isMassOutdated = false;
    if (!body.owner || !body.IsDynamic()) return;
    float area = 0, triggerArea = 0;
    for (ColliderState* collider : body.colliders) {
        if (!collider->fixture) continue;
        b2MassData data;
        collider->fixture->SetDensity(1);
        collider->fixture->GetMassData(&data);
        (collider->fixture->IsSensor() ? triggerArea : area) += data.mass;
    }
    float mass = std::max(body.owner->mass, 0.001f);
    for (ColliderState* collider : body.colliders)
        if (b2Fixture* fixture = collider->fixture)
            fixture->SetDensity(area == 0 ? mass / triggerArea : fixture->IsSensor() ? 0 : mass / area);
    KeepSpeed(*body.box, [&] { body.box->ResetMassData(); });
    if (area + triggerArea == 0) {
        constexpr float RADIUS = 10 * METRES_PER_UNIT;
        b2MassData data{mass, {0, 0}, mass * RADIUS * RADIUS / 2};
        body.box->SetMassData(&data);
    }
}

// Holds frozen axes with a joint to the ground, so that the body resists when others push it.
void PhysicsWorld::Freeze(BodyState& body) {
    if (body.freezeJoint) box->DestroyJoint(std::exchange(body.freezeJoint, nullptr));
    FreezeAxes frozen = body.owner->frozen & (FreezeAxes::X | FreezeAxes::Y);
    if (frozen == FreezeAxes::None || !body.IsDynamic()) return;
    b2Vec2 center = body.box->GetWorldCenter();
    if (frozen == (FreezeAxes::X | FreezeAxes::Y)) {
        b2RevoluteJointDef def;
        def.Initialize(ground, body.box, center);
        def.collideConnected = true;
        body.freezeJoint = box->CreateJoint(&def);
    } else {
        b2WheelJointDef def;  // without a spring: the body can move along one line, and rotate
        def.Initialize(ground, body.box, center, frozen == FreezeAxes::X ? b2Vec2(0, 1) : b2Vec2(1, 0));
        def.collideConnected = true;
        body.freezeJoint = box->CreateJoint(&def);
    }
}

void PhysicsWorld::MarkMover(BodyState& body) {
    if (std::exchange(body.isMover, true)) return;
    movers.push_back(&body);
}

void PhysicsWorld::WakeTouching(BodyState& body) {
    for (b2ContactEdge* edge = body.box->GetContactList(); edge; edge = edge->next)
        if (edge->contact->IsTouching()) edge->other->SetAwake(true);
}

// ----------------------------------------------------------------------------------------------- the solve

// Returns false if all bodies are asleep and nothing has changed.
bool PhysicsWorld::Solve() {
    // Kinematic bodies are already at their new positions. Puts them back, and gives them the velocity to get
    // there during the solve, so that they push what is in their way.
    for (BodyState* body : movers) {
        const Motion& motion = body->motion;
        body->velocity = (1 / Clock::STEP) * (motion.to - motion.from);
        if (body->box->GetType() != b2_kinematicBody) continue;
        body->box->SetTransform(motion.from, motion.fromAngle);
        body->box->SetLinearVelocity(body->velocity);
        body->box->SetAngularVelocity((motion.toAngle - motion.fromAngle) / Clock::STEP);
    }
    bool isStill = movers.empty();
    float fastest = 0;  // squared speed of the fastest body that has a joint
    for (BodyState* body : bodies) {
        if (!body->owner) continue;
        if (body->IsDynamic()) {
            if (body->box->IsAwake()) isStill = false;
            if (!body->isMovedByCode) body->velocity = {0, 0};
            body->velocity += body->box->GetLinearVelocity();
        }
        if (!body->joints.empty()) fastest = std::max(fastest, body->velocity.LengthSquared());
    }
    if (isStill) return false;

    // When a limb hits the ground, it stops at once, but the others fly on until the end of the substep. With
    // short substeps, a thrown fighter isn't torn apart.
    int substepCount = int(std::ceil(std::sqrt(fastest) * Clock::STEP / SUBSTEP_DISTANCE));
    substepCount = std::clamp(substepCount, 1, MAX_SUBSTEPS);
    for (int i = 0; i < substepCount; ++i)
        box->Step(Clock::STEP / float(substepCount), VELOCITY_ITERATIONS, POSITION_ITERATIONS);
    box->ClearForces();
    return true;
}

void PhysicsWorld::WriteBack() {
    for (BodyState* body : movers) {
        if (body->box->GetType() != b2_kinematicBody) continue;
        body->box->SetTransform(body->motion.to, body->motion.toAngle);
        body->box->SetLinearVelocity({0, 0});
        body->box->SetAngularVelocity(0);
    }
    for (BodyState* body : bodies) {
        if (!body->IsDynamic()) continue;
        b2Body& box2d = *body->box;
        SceneObject& object = *body->object;
        // The object of a sleeping body must be put back, too, if it has moved along with its parent.
        if (!box2d.IsAwake() && object.TransformVersion() == body->seenTransformVersion) continue;

        float spin = box2d.GetAngularVelocity(), limit = body->owner->maxSpin;
        if (std::abs(spin) > limit) box2d.SetAngularVelocity(std::copysign(limit, spin));

        object.SetPositionAndAngle(ToUnits(box2d.GetPosition()), ToDegrees(box2d.GetAngle()));
        body->seenTransformVersion = object.TransformVersion();
        for (ColliderState* collider : body->colliders)
            collider->seenTransformVersion = collider->object->TransformVersion();

        body->motion.to = box2d.GetPosition();
        body->motion.toAngle = box2d.GetAngle();
        if (b2Distance(body->motion.from, body->motion.to) > MIN_SWEPT_DISTANCE) MarkMover(*body);
        if (!body->isMover) {
            body->motion.from = body->motion.to;
            body->motion.fromAngle = body->motion.toAngle;
        }
    }
}

void PhysicsWorld::EndMoves() {
    for (BodyState* body : movers) {
        body->motion.from = body->motion.to;
        body->motion.fromAngle = body->motion.toAngle;
        body->velocity = {0, 0};
        body->isMover = body->isMovedByCode = false;
    }
    movers.clear();
}
