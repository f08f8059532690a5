#include "engine/physics/World.h"

#include "engine/core/Clock.h"
#include "engine/scene/Hierarchy.h"

namespace {

constexpr int VELOCITY_ROUNDS = 10, POSITION_ROUNDS = 6;
constexpr float LEAP = 400 * METRES;  // moving further in one step counts as a teleport
constexpr float FAST = 8 * METRES;    // moving less in one step can't skip a collider
constexpr float SAME_PLACE = 0.01f * METRES, SAME_ANGLE = 0.0002f;
constexpr float JOINTED_STRIDE = 4 * METRES;  // if jointed bodies move further, the step is split up
constexpr int MOST_STRIDES = 8;
constexpr float SLOWEST_BOUNCE = 30 * METRES;  // per second; slower bodies come to rest instead

// Returns the speed below which a collider doesn't bounce. Gravity adds a little speed in each step. If a
// bounce takes away less than that, the collider would hop for ever, so a bouncy one needs a higher limit.
// Box2D uses the lower limit of two colliders: those that don't bounce return the maximum, which has no
// effect.
float SlowestBounce(float bounciness) {
    if (bounciness <= 0) return b2_maxFloat;
    const float gained = -Physics::GRAVITY * METRES * Clock::STEP;
    return bounciness < 0.95f ? std::max(SLOWEST_BOUNCE, 1.2f * gained / (1 - bounciness)) : SLOWEST_BOUNCE;
}

int DepthOf(const SceneObject& object) {
    int depth = 0;
    for (SceneObject* at = object.Parent().Get(); at; at = at->Parent().Get()) ++depth;
    return depth;
}

// Returns the same angle, plus or minus full turns, as near as possible to `to`. Otherwise joints would wind
// up.
float Nearest(float angle, float to) {
    return to + std::remainder(angle - to, 2 * b2_pi);
}

}  // namespace

PhysicsWorld& PhysicsWorld::Get() {
    static auto* world = new PhysicsWorld;  // never deleted: static objects may use it until the very end
    return *world;
}

PhysicsWorld::PhysicsWorld() {
    StartAfresh();
}

// Replaces the Box2D world. The order in which Box2D solves contacts depends on what was in its world before;
// in a new one, the same scene always runs the same way.
void PhysicsWorld::StartAfresh() {
    box = std::make_unique<b2World>(b2Vec2(0, Physics::GRAVITY * METRES));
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
    if (areNeighboursOld) FindNeighbours();
    if (Solve()) WriteBack();
    SweepMovers();
    CollectNews();
    EndMoves();
    ++step;
    TellNews();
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
    body->seenPlace = object.PlaceVersion();
    body->scale = place.scale;
    body->depth = DepthOf(object);
    body->motion = {def.position, def.position, def.angle, def.angle};
    body->sinceStep = step;
    bodies.push_back(body);
    isOrderOld = true;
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
    if (bodies.empty() && colliders.empty() && nextNumber > 0) StartAfresh();
    ++nextNumber;
    body.state = NewBody(&body, body.Object());
    SetKinds(*body.state);
    areHomesOld = areJointsOld = true;
}

void PhysicsWorld::Remove(RigidBody& body) {
    BodyState* state = std::exchange(body.state, nullptr);
    if (!state) return;
    while (!state->joints.empty()) Release(*state->joints.back());
    for (ColliderState* collider : state->colliders) {
        collider->home = nullptr;
        collider->fixture = nullptr;
        collider->isOld = true;
    }
    DeleteBody(state);
    areHomesOld = areJointsOld = true;
}

void PhysicsWorld::Add(Collider& collider) {
    if (bodies.empty() && colliders.empty() && nextNumber > 0) StartAfresh();
    collider.state = new ColliderState{&collider, &collider.Object(), ++nextNumber};
    collider.state->sinceStep = step;
    colliders.push_back(collider.state);
}

void PhysicsWorld::Remove(Collider& collider) {
    ColliderState* state = std::exchange(collider.state, nullptr);
    if (!state) return;
    SetHome(*state, nullptr);
    Forget(*state);
    std::erase(colliders, state);
    delete state;
}

void PhysicsWorld::Renew(Collider& collider) {
    if (collider.state) collider.state->isOld = true;
}

// ------------------------------------------------------------------------------------- changes in the scene

void PhysicsWorld::Follow(bool onlyTouchable) {
    if (seenHierarchy != Scene::HierarchyVersion()) FollowHierarchy();

    // Limbs and held weapons move with every pose, but most of the time nothing is in the air that could hit
    // them. Their bodies aren't updated then, so that the solver can sleep.
    const bool mayWait = onlyTouchable && !areHomesOld && !areJointsOld;
    unsigned layers = 0;
    for (const ColliderState* collider : colliders) layers |= 1u << collider->object->Layer();
    for (BodyState* body : bodies) {
        const bool waits = mayWait && !CouldTouch(*body, layers);
        if (!waits && body->object->PlaceVersion() != body->seenPlace) FollowObject(*body);
        body->isWaiting = waits;
    }

    old.clear();
    for (ColliderState* collider : colliders) {
        const BodyState* home = collider->home;
        if (home && home->isWaiting) continue;
        const SceneObject* object = collider->object;
        if (collider->isOld || areHomesOld || object->Layer() != collider->layer ||
            (object == home->object ? home->seenPlace : object->PlaceVersion()) != collider->seenPlace)
            old.push_back(collider);
    }
    for (ColliderState* collider : old) Refresh(*collider);
    areHomesOld = false;

    if (isMassOld)
        for (BodyState* body : bodies)
            if (body->isMassOld) Weigh(*body);
    isMassOld = false;
    if (isOrderOld)
        std::stable_sort(bodies.begin(), bodies.end(),
                         [](BodyState* a, BodyState* b) { return a->depth < b->depth; });
    isOrderOld = false;
}

// True if the body could touch a collider on one of these layers. Also true if its own colliders have
// changed: they must be updated first.
bool PhysicsWorld::CouldTouch(const BodyState& body, unsigned layers) {
    if (body.IsDynamic() || !body.joints.empty()) return true;
    return std::any_of(body.colliders.begin(), body.colliders.end(), [layers](const ColliderState* own) {
        return own->isOld || own->layer != own->object->Layer() || (LayersTouching(own->layer) & layers);
    });
}

// A collider whose object got another parent may belong to another body.
void PhysicsWorld::FollowHierarchy() {
    seenHierarchy = Scene::HierarchyVersion();
    for (BodyState* body : bodies) body->depth = DepthOf(*body->object);
    isOrderOld = areHomesOld = true;
}

void PhysicsWorld::FollowObject(BodyState& body) {
    body.seenPlace = body.object->PlaceVersion();
    Place place = Place::Of(*body.object);
    body.scale = place.scale;
    float angle = Nearest(place.angle, body.box->GetAngle());
    if (b2Distance(place.position, body.box->GetPosition()) < SAME_PLACE &&
        std::abs(angle - body.box->GetAngle()) < SAME_ANGLE)
        return;

    WakeTouching(body);
    body.box->SetTransform(place.position, angle);
    body.box->SetAwake(true);
    if (body.IsScenery()) areNeighboursOld = true;
    Motion& motion = body.motion;
    motion.to = place.position;
    motion.toAngle = angle;
    if (body.sinceStep == step || body.isWaiting || b2Distance(motion.from, motion.to) > LEAP) {
        motion.from = motion.to;
        motion.fromAngle = motion.toAngle;
    }
    body.isMobile = body.isMovedByCode = true;
    MarkMover(body);
    if (!body.joints.empty()) areAnglesOld = true;
    if (body.lock) Freeze(body);
}

RigidBody* PhysicsWorld::BodyAbove(const SceneObject& object) {
    for (const SceneObject* at = &object; at; at = at->Parent().Get())
        for (Component* component : at->Components())
            if (component->IsEnabled() && &component->Type() == &ClassOf<RigidBody>())
                return static_cast<RigidBody*>(component);
    return nullptr;
}

void PhysicsWorld::Refresh(ColliderState& collider) {
    SceneObject& object = *collider.object;
    collider.seenPlace = object.PlaceVersion();

    if (collider.isOld || areHomesOld) {
        RigidBody* above = BodyAbove(object);
        BodyState* home = above ? above->state : nullptr;
        if (!home) home = collider.home && !collider.home->owner ? collider.home : NewBody(nullptr, object);
        if (home != collider.home) SetHome(collider, home);
    }
    if (collider.isOld) collider.measure = collider.collider->Measure();
    FlatShape shape;
    if (const BodyState& home = *collider.home; home.object == &object) {
        shape = collider.measure.Scaled(home.scale);
    } else {
        Place own = Place::Of(object), at = Place::Of(*home.object);
        shape = collider.measure.Scaled(own.scale).Moved(
            b2MulT(b2Transform(at.position, b2Rot(at.angle)), b2Transform(own.position, b2Rot(own.angle))));
    }
    if (!collider.isOld && collider.layer == object.Layer() && shape.IsNear(collider.shape)) return;
    collider.shape = shape;
    collider.layer = object.Layer();
    MakeFixture(collider);
}

void PhysicsWorld::SetHome(ColliderState& collider, BodyState* home) {
    DropFixture(collider);
    if (BodyState* left = std::exchange(collider.home, home)) {
        std::erase(left->colliders, &collider);
        SetMassOld(*left);
        if (!left->owner) DeleteBody(left);
    }
    if (home) home->colliders.push_back(&collider);
    collider.isOld = true;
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
    if (collider.home->IsScenery()) areNeighboursOld = true;
    WakeTouching(*collider.home);
    b2Body& box2d = *collider.home->box;
    KeepSpeed(box2d, [&] { box2d.DestroyFixture(std::exchange(collider.fixture, nullptr)); });
}

void PhysicsWorld::MakeFixture(ColliderState& collider) {
    DropFixture(collider);
    collider.isOld = false;
    BodyState& home = *collider.home;
    SetMassOld(home);
    MarkMover(home);
    if (home.IsScenery()) areNeighboursOld = true;
    if (collider.shape.count == 0) return;

    b2CircleShape circle;
    b2PolygonShape polygon;
    b2FixtureDef def;
    if (collider.shape.count == 1) {
        circle.m_p = collider.shape.points[0];
        circle.m_radius = collider.shape.radius;
        def.shape = &circle;
    } else {
        polygon = collider.shape.Solid(home.owner != nullptr);
        def.shape = &polygon;
    }
    def.isSensor = collider.collider->isTrigger;
    def.friction = collider.collider->friction;
    def.restitution = collider.collider->bounciness;
    def.restitutionThreshold = SlowestBounce(collider.collider->bounciness);
    def.userData.pointer = reinterpret_cast<std::uintptr_t>(&collider);
    collider.fixture = home.box->CreateFixture(&def);
    home.box->SetAwake(true);
}

// -------------------------------------------------------------------------------------------- type and mass

void PhysicsWorld::SetKinds(BodyState& body) {
    const RigidBody& owner = *body.owner;
    b2Body& box2d = *body.box;
    b2BodyType type = owner.isKinematic ? b2_kinematicBody : b2_dynamicBody;
    if (box2d.GetType() != type) {
        box2d.SetType(type);
        box2d.SetLinearVelocity({0, 0});
        box2d.SetAngularVelocity(0);
        for (ColliderState* collider : body.colliders)
            collider->isOld = true;  // so that contacts begin at once, not a step later
        for (const Ref<Joint>& joint : std::vector(body.joints)) Renew(*joint);
    }
    body.isMobile = true;
    box2d.SetGravityScale(owner.useGravity ? 1 : 0);
    box2d.SetLinearDamping(owner.drag);
    box2d.SetAngularDamping(owner.angularDrag);
    if (bool fixed = Has(owner.frozen, FreezeAxes::Rotation); fixed != box2d.IsFixedRotation())
        box2d.SetFixedRotation(fixed);
    Freeze(body);
    SetMassOld(body);
}

void PhysicsWorld::SetMassOld(BodyState& body) {
    body.isMassOld = isMassOld = true;
}

// Sets the mass through the density of the fixtures, because Box2D computes it anew whenever they change.
// Triggers have no mass, unless the body has no solid colliders.
void PhysicsWorld::Weigh(BodyState& body) {
    body.isMassOld = false;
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
        constexpr float RADIUS = 10 * METRES;
        b2MassData data{mass, {0, 0}, mass * RADIUS * RADIUS / 2};
        body.box->SetMassData(&data);
    }
}

// Holds frozen axes with a joint to the ground, so that the body resists when others push it.
void PhysicsWorld::Freeze(BodyState& body) {
    if (body.lock) box->DestroyJoint(std::exchange(body.lock, nullptr));
    FreezeAxes frozen = body.owner->frozen & (FreezeAxes::X | FreezeAxes::Y);
    if (frozen == FreezeAxes::None || !body.IsDynamic()) return;
    b2Vec2 center = body.box->GetWorldCenter();
    if (frozen == (FreezeAxes::X | FreezeAxes::Y)) {
        b2RevoluteJointDef def;
        def.Initialize(ground, body.box, center);
        def.collideConnected = true;
        body.lock = box->CreateJoint(&def);
    } else {
        b2WheelJointDef def;  // without a spring: the body can move along one line, and rotate
        def.Initialize(ground, body.box, center, frozen == FreezeAxes::X ? b2Vec2(0, 1) : b2Vec2(1, 0));
        def.collideConnected = true;
        body.lock = box->CreateJoint(&def);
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

// False when all are asleep and nothing has changed.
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
    float fastest = 0;  // of jointed bodies, squared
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
    int strides = int(std::ceil(std::sqrt(fastest) * Clock::STEP / JOINTED_STRIDE));
    strides = std::clamp(strides, 1, MOST_STRIDES);
    for (int i = 0; i < strides; ++i)
        box->Step(Clock::STEP / float(strides), VELOCITY_ROUNDS, POSITION_ROUNDS);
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
        // Even a sleeping body must be put back if its object has moved along with its parent.
        if (!box2d.IsAwake() && object.PlaceVersion() == body->seenPlace) continue;

        float spin = box2d.GetAngularVelocity(), limit = body->owner->maxSpin;
        if (std::abs(spin) > limit) box2d.SetAngularVelocity(std::copysign(limit, spin));

        object.SetPlace(ToUnits(box2d.GetPosition()), ToDegrees(box2d.GetAngle()));
        body->seenPlace = object.PlaceVersion();
        for (ColliderState* collider : body->colliders)
            collider->seenPlace = collider->object->PlaceVersion();

        body->motion.to = box2d.GetPosition();
        body->motion.toAngle = box2d.GetAngle();
        if (b2Distance(body->motion.from, body->motion.to) > FAST) MarkMover(*body);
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
