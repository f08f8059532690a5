// Finds and reports contacts. Box2D finds those of dynamic bodies. The swept pass finds what Box2D misses:
// contacts of colliders that code moves, with each other or with static ones, and triggers that something
// fast has jumped over.

#include "engine/core/Log.h"
#include "engine/physics/World.h"

namespace {

bool IsTrigger(const TouchingPair& touch) {
    return touch.a->collider->IsTrigger() || touch.b->collider->IsTrigger();
}

// The movement of a collider in this step. A new collider has none, even if its body has moved.
Motion MotionOf(const ColliderState& collider, long step) {
    Motion motion = collider.bodyState->motion;
    if (collider.addedInStep == step) {
        motion.from = motion.to;
        motion.fromAngle = motion.toAngle;
    }
    return motion;
}

// The bounding box of the collider's whole path in this step, slightly enlarged.
b2AABB SweptBounds(const ColliderState& collider) {
    const Motion& motion = collider.bodyState->motion;
    b2AABB area = collider.fixture->GetAABB(0);  // where it is now
    const b2Vec2 back = motion.from - motion.to;
    const b2Vec2 farthest = b2Max(b2Abs(area.lowerBound - motion.to), b2Abs(area.upperBound - motion.to));
    const float margin = b2_polygonRadius + std::abs(motion.toAngle - motion.fromAngle) * farthest.Length();
    area.lowerBound += b2Min(back, b2Vec2(0, 0)) - b2Vec2(margin, margin);
    area.upperBound += b2Max(back, b2Vec2(0, 0)) + b2Vec2(margin, margin);
    return area;
}

// Sets the first point of contact, and the normal from the second collider to the first.
void ComputeContactPoint(TouchingPair& touch) {
    b2Fixture *a = touch.a->fixture, *b = touch.b->fixture;
    if (touch.contact && touch.contact->GetManifold()->pointCount > 0) {
        b2WorldManifold manifold;
        touch.contact->GetWorldManifold(&manifold);
        touch.point = manifold.points[0];
        touch.normal = touch.contact->GetFixtureA() == a ? -manifold.normal : manifold.normal;
    } else {
        const b2Transform &atA = a->GetBody()->GetTransform(), &atB = b->GetBody()->GetTransform();
        Gap(touch.a->shape, atA, touch.b->shape, atB, &touch.point);
        touch.normal = b2Mul(atA, touch.a->shape.Center()) - b2Mul(atB, touch.b->shape.Center());
        touch.normal.Normalize();
    }
}

}  // namespace

Ref<RigidBody> Contact::OwnBody() const {
    return own->Body();
}

Ref<RigidBody> Contact::OtherBody() const {
    return other->Body();
}

// ------------------------------------------------------------------------------------------------- the pairs

bool PhysicsWorld::MayTouch(const ColliderState& a, const ColliderState& b) const {
    if (a.bodyState == b.bodyState || !Physics::LayersCollide(a.layer, b.layer)) return false;
    for (const Ref<Collider>& other : a.collider->ignored)
        if (other == b.collider) return false;
    for (const Ref<Joint>& joint : a.bodyState->joints)
        if (joint && (joint->state->own == b.bodyState || joint->state->other == b.bodyState)) return false;
    return true;
}

TouchingPair& PhysicsWorld::GetOrAddPair(ColliderState& a, ColliderState& b) {
    if (a.number > b.number) return GetOrAddPair(b, a);
    for (TouchingPair& touch : touches)
        if (touch.a == &a && touch.b == &b) return touch;
    return touches.emplace_back(TouchingPair{&a, &b, a.collider, b.collider});
}

bool PhysicsWorld::ShouldCollide(b2Fixture* a, b2Fixture* b) {
    return MayTouch(StateOf(a), StateOf(b));
}

void PhysicsWorld::BeginContact(b2Contact* contact) {
    TouchingPair& touch = GetOrAddPair(StateOf(contact->GetFixtureA()), StateOf(contact->GetFixtureB()));
    touch.contact = contact;
    touch.lastTouchStep = step;
    touch.velocity = touch.a->bodyState->velocity - touch.b->bodyState->velocity;
    ComputeContactPoint(touch);
}

void PhysicsWorld::EndContact(b2Contact* contact) {
    for (TouchingPair& touch : touches)
        if (touch.contact == contact) touch.contact = nullptr;
}

void PhysicsWorld::Forget(ColliderState& collider) {
    for (TouchingPair& touch : touches) {
        if (touch.a == &collider) touch.a = nullptr;
        if (touch.b == &collider) touch.b = nullptr;
    }
}

// ------------------------------------------------------------------------------------------- the swept pass

void PhysicsWorld::SweepMovers() {
    if (movers.empty()) return;
    for (TouchingPair& touch : touches)
        if (touch.a && touch.b && (touch.a->bodyState->isMover || touch.b->bodyState->isMover))
            touch.isStillTouching = false;

    const bool areTriggers = std::any_of(colliders.begin(), colliders.end(),
                                         [](const ColliderState* one) { return one->collider->isTrigger; });
    for (BodyState* body : movers) {
        // If Box2D itself has moved the body, only contacts with triggers can have been missed.
        if (body->IsDynamic() && !body->isMovedByCode && !areTriggers) continue;
        for (ColliderState* collider : body->colliders) {
            if (!collider->fixture) continue;
            Query(SweptBounds(*collider), [&](ColliderState& other) { SweepPair(*collider, other); });
        }
    }
}

void PhysicsWorld::SweepPair(ColliderState& mover, ColliderState& other) {
    BodyState &own = *mover.bodyState, &others = *other.bodyState;
    bool isHandledByBox2D = own.IsDynamic() || others.IsDynamic();
    if (isHandledByBox2D) {
        // Box2D can only have missed triggers, and contacts of a body that code has moved.
        if (!mover.collider->isTrigger && !other.collider->isTrigger && !own.isMovedByCode) return;
    } else if (!own.isMobile && !others.isMobile) {
        return;  // both are scenery
    }
    if (!MayTouch(mover, other)) return;

    Motion motion = MotionOf(mover, step), otherMotion = MotionOf(other, step);
    auto known = std::find_if(touches.begin(), touches.end(), [&](const TouchingPair& touch) {
        return (touch.a == &mover && touch.b == &other) || (touch.a == &other && touch.b == &mover);
    });
    // An existing contact ends only when the gap exceeds 1 cm, as in Box2D.
    float gap = Gap(mover.shape, motion.At(1), other.shape, otherMotion.At(1));
    bool endsTogether = gap < (known == touches.end() ? TOUCH_DISTANCE : 1 * METRES_PER_UNIT);
    std::optional<Impact> impact;
    if (known == touches.end()) {
        impact = FirstImpact(mover.shape, motion, other.shape, otherMotion);
        if (!impact) return;
    } else if (!endsTogether) {
        return;
    }

    TouchingPair& touch = GetOrAddPair(mover, other);
    touch.lastTouchStep = step;
    touch.isStillTouching = endsTogether && !isHandledByBox2D;
    touch.velocity = touch.a->bodyState->velocity - touch.b->bodyState->velocity;
    if (impact) {
        touch.point = impact->point;
        touch.normal = touch.a == &mover ? impact->normal : -impact->normal;
    } else {
        ComputeContactPoint(touch);
    }
    if (isHandledByBox2D) {  // wakes them, so that Box2D handles the pair from now on
        own.box->SetAwake(true);
        others.box->SetAwake(true);
    }
}

// ----------------------------------------------------------------------------------------------- reporting

void PhysicsWorld::CollectEvents() {
    pendingEvents.clear();
    for (TouchingPair& touch : touches) {
        bool isThere = touch.a && touch.b;
        bool isTouching = isThere && (touch.contact || touch.isStillTouching || touch.lastTouchStep == step);
        bool isTrigger = isThere ? IsTrigger(touch) : touch.isTrigger;
        if (touch.isReported && (!isTouching || isTrigger != touch.isTrigger)) {
            QueueEvent(touch, END, touch.isTrigger);
            touch.isReported = false;
        }
        if (!isTouching) continue;
        QueueEvent(touch, touch.isReported ? STAY : BEGIN, isTrigger);
        touch.isReported = true;
        touch.isTrigger = isTrigger;
    }
    std::erase_if(touches, [](const TouchingPair& touch) { return !touch.isReported; });
}

namespace {

unsigned HookFor(PhysicsWorld::ContactPhase what, bool isTrigger) {
    if (what == PhysicsWorld::STAY)
        return isTrigger ? Component::HOOK_TRIGGER_STAY : Component::HOOK_CONTACT_STAY;
    return isTrigger ? Component::HOOK_TRIGGER : Component::HOOK_CONTACT;
}

// Returns the object that gets the contact event: that of the body, or the collider's own if there is no
// body. Null if none of its components handles such events.
SceneObject* ReceiverOf(const ColliderState* state, const Ref<Collider>& collider, unsigned hook) {
    SceneObject* object;
    if (state) {
        object = state->bodyState->object;
    } else {
        RigidBody* body = PhysicsWorld::BodyAbove(collider->Object());
        object = body ? &body->Object() : &collider->Object();
    }
    for (const Component* component : object->Components())
        if (component->Hooks() & hook) return object;
    return nullptr;
}

void CallHandlers(const Ref<SceneObject>& receiver, const Contact& contact, unsigned hook,
                  void (Component::*handler)(const Contact&)) {
    if (!receiver) return;
    // Components that are added by a handler get the next event, not this one.
    for (std::size_t i = 0, count = receiver->Components().size(); i < count; ++i) {
        Component* component = receiver->Components()[i];
        if ((component->Hooks() & hook) && component->IsRunning()) try {
                (component->*handler)(contact);
            } catch (...) {
                Log::CurrentException("a contact of " + (receiver ? receiver->Name() : "a destroyed object"));
            }
        if (!receiver || !contact.own || !contact.other) return;
        count = std::min(count, receiver->Components().size());
    }
}

}  // namespace

void PhysicsWorld::QueueEvent(const TouchingPair& touch, ContactPhase what, bool isTrigger) {
    if (!touch.colliderA || !touch.colliderB) return;
    unsigned hook = HookFor(what, isTrigger);
    SceneObject* first = ReceiverOf(touch.a, touch.colliderA, hook);
    SceneObject* second = ReceiverOf(touch.b, touch.colliderB, hook);
    if (!first && !second) return;

    TouchingPair now = touch;
    if (what == STAY && now.contact) {
        ComputeContactPoint(now);
        now.velocity = now.a->bodyState->velocity - now.b->bodyState->velocity;
    }
    Contact contact;
    contact.own = touch.colliderA;
    contact.other = touch.colliderB;
    contact.point = Vector3(ToUnits(now.point), 0);
    contact.normal = Vector3(now.normal.x, now.normal.y, 0);
    contact.relativeVelocity = Vector3(ToUnits(now.velocity), 0);
    pendingEvents.push_back({what, isTrigger, {first, second}, contact});
}

void PhysicsWorld::DispatchEvents() {
    static constexpr void (Component::* HOOKS[2][3])(const Contact&) = {
        {&Component::OnContactBegin, &Component::OnContactStay, &Component::OnContactEnd},
        {&Component::OnTriggerBegin, &Component::OnTriggerStay, &Component::OnTriggerEnd}};
    for (PendingEvent& one : pendingEvents) {
        Contact& contact = one.contact;
        if (!contact.own || !contact.other) continue;  // destroyed by an earlier handler
        // If an earlier handler has disabled a collider, only the end of its contacts is still reported.
        if (one.what != END && (!contact.own->IsRunning() || !contact.other->IsRunning())) continue;

        unsigned hook = HookFor(one.what, one.isTrigger);
        CallHandlers(one.receivers[0], contact, hook, HOOKS[one.isTrigger][one.what]);
        if (!contact.own || !contact.other) continue;
        std::swap(contact.own, contact.other);
        contact.normal = -contact.normal;
        contact.relativeVelocity = -contact.relativeVelocity;
        CallHandlers(one.receivers[1], contact, hook, HOOKS[one.isTrigger][one.what]);
    }
}
