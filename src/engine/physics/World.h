#pragma once
// The implementation behind Physics.h: simulates bodies and colliders with Box2D, and keeps track of
// contacts. Used only by the files in this folder. Lengths are in metres, see Shape.h.

#include <memory>

#include "engine/physics/Physics.h"
#include "engine/physics/Shape.h"

// Bit mask of the layers that this layer collides with.
unsigned CollisionMaskOf(int layer);

// A Box2D body, either for a RigidBody or for a single collider that doesn't belong to one.
struct BodyState {
    RigidBody* owner;     // null for a collider without a RigidBody
    SceneObject* object;  // moves with the body
    b2Body* box;
    unsigned seenTransformVersion = 0;  // TransformVersion() of the object when both were last synchronised
    b2Vec2 scale{1, 1};                 // of the object
    int depth = 0;                      // of the object in the scene's hierarchy; 0: at the top
    std::vector<ColliderState*> colliders{};
    std::vector<Ref<Joint>> joints{};

    Motion motion{};  // its movement in this step; none if it was teleported
    long addedInStep = 0;
    b2Vec2 velocity{0, 0};       // before the solve
    bool isMobile = false;       // has a RigidBody or was moved by code; otherwise it is scenery
    bool isMover = false;        // it is in `movers`: the swept pass checks it in this step
    bool isSyncSkipped = false;  // not synchronised with its object, because nothing could touch it
    bool isMovedByCode = false;
    bool isMassOutdated = true;
    b2Joint* freezeJoint = nullptr;  // holds frozen axes

    bool IsDynamic() const { return box->GetType() == b2_dynamicBody; }
    bool IsScenery() const { return !owner && !isMobile; }
};

struct ColliderState {
    Collider* collider;
    SceneObject* object;
    int number;  // in the order in which colliders were added
    BodyState* bodyState = nullptr;
    b2Fixture* fixture = nullptr;
    FlatShape localShape{};                    // in the object's space
    FlatShape shape{};                         // in the space of its body
    std::vector<ColliderState*> neighbours{};  // for scenery: the scenery next to it, see GhostCollisions.cpp
    unsigned seenTransformVersion = 0;         // TransformVersion() of its object at the last update
    int layer = 0;
    long addedInStep = 0;
    bool isOutdated = true;  // the fixture must be made again
};

struct JointState {
    BodyState* own;
    BodyState* other;           // null: the world
    b2Joint* joint = nullptr;   // pulls or holds the own body
    b2Joint* second = nullptr;  // springs only: pulls the other body
    b2Vec2 anchor{0, 0}, otherAnchor{0, 0};
    bool isSpring = false;
};

// Two colliders that touch.
struct TouchingPair {
    ColliderState* a;  // null once that collider is gone
    ColliderState* b;
    Ref<Collider> colliderA, colliderB;
    b2Contact* contact = nullptr;  // null unless Box2D has a contact for the pair
    long lastTouchStep = -1;       // last step in which Box2D or the swept pass found them touching
    bool isStillTouching = false;  // still touching after the swept pass; only for pairs that Box2D ignores
    bool isReported = false, isTrigger = false;
    b2Vec2 point{0, 0}, normal{0, 0};  // from b to a
    b2Vec2 velocity{0, 0};             // of a, relative to b
};

class PhysicsWorld : private b2ContactListener, private b2ContactFilter {
public:
    static PhysicsWorld& Get();

    void Step();
    // Applies what has changed in the scene since the last call. Must be called before bodies are used.
    // UpdateTouchable leaves out bodies that nothing could touch: that is enough for a physics step, or to
    // push a body.
    void Update() { SyncWithScene(false); }
    void UpdateTouchable() { SyncWithScene(true); }

    void Add(RigidBody& body);
    void Remove(RigidBody& body);
    void Add(Collider& collider);
    void Remove(Collider& collider);
    void Rebuild(Collider& collider);  // after a change for which the fixture or joint must be made again
    void Add(Joint& joint);
    void Remove(Joint& joint);
    void Rebuild(Joint& joint);
    void UpdateJoints();

    void ApplySettings(BodyState& body);  // applies type, gravity, drag and frozen axes
    void MarkMassOutdated(BodyState& body);

    // Adds everything in the way of a moving shape to `hits`, the nearest first.
    void Cast(const FlatShape& shape, const Motion& way, const CastFilter& filter,
              std::vector<CastHit>& hits);
    std::optional<CastHit> Sweep(const BodyState& body, b2Vec2 way);
    std::vector<Ref<Collider>> Within(const FlatShape& shape, const CastFilter& filter);

    b2World& Box() { return *box; }
    int BodyCount() const;
    int ContactCount() const { return int(touches.size()); }

    static BodyState* StateOf(const Ref<RigidBody>& body) { return body ? body->state : nullptr; }
    static ColliderState& StateOf(b2Fixture* fixture) {
        return *reinterpret_cast<ColliderState*>(fixture->GetUserData().pointer);
    }
    // The nearest enabled RigidBody on the object or above it, even if the object isn't live.
    static RigidBody* BodyAbove(const SceneObject& object);
    enum ContactPhase { BEGIN, STAY, END };  // what happened to a touching pair

private:
    PhysicsWorld();

    // World.cpp
    void RecreateWorld();
    BodyState* NewBody(RigidBody* owner, SceneObject& object);
    void DeleteBody(BodyState* body);
    void SyncWithScene(bool onlyTouchable);
    void SyncWithObject(BodyState& body);
    void SyncWithHierarchy();
    static bool CouldTouch(const BodyState& body, unsigned layers);
    void UpdateCollider(ColliderState& collider);
    void SetBodyState(ColliderState& collider, BodyState* bodyState);
    void DropFixture(ColliderState& collider);
    void MakeFixture(ColliderState& collider);
    void UpdateMass(BodyState& body);
    void Freeze(BodyState& body);
    void MarkMover(BodyState& body);
    void WakeTouching(BodyState& body);
    bool Solve();
    void WriteBack();
    void EndMoves();

    // Joints.cpp
    void Build(Joint& joint);
    void BuildHinge(HingeJoint& hinge, JointState& state);
    void Release(Joint& joint);
    void RemoveFullTurns();
    void PullSprings();

    // GhostCollisions.cpp
    void FindNeighbours();
    void PreSolve(b2Contact* contact, const b2Manifold* before) override;

    // Contacts.cpp
    bool MayTouch(const ColliderState& a, const ColliderState& b) const;
    TouchingPair& GetOrAddPair(ColliderState& a, ColliderState& b);
    void BeginContact(b2Contact* contact) override;
    void EndContact(b2Contact* contact) override;
    bool ShouldCollide(b2Fixture* a, b2Fixture* b) override;
    void SweepMovers();
    void SweepPair(ColliderState& mover, ColliderState& other);
    void Forget(ColliderState& collider);
    void CollectEvents();
    void DispatchEvents();

    template <class F>
    void Query(const b2AABB& area, F&& visit) const;  // visit(ColliderState&)

    struct PendingEvent {  // a contact event, reported after the step
        ContactPhase what;
        bool isTrigger;
        Ref<SceneObject> receivers[2];
        Contact contact;  // from the view of receivers[0]
    };
    void QueueEvent(const TouchingPair& touch, ContactPhase what, bool isTrigger);

    std::unique_ptr<b2World> box;
    b2Body* ground = nullptr;
    std::vector<BodyState*> bodies;  // parents before their children
    std::vector<ColliderState*> colliders;
    std::vector<Joint*> joints;
    std::vector<BodyState*> movers;
    std::vector<TouchingPair> touches;
    std::vector<PendingEvent> pendingEvents;
    std::vector<ColliderState*> old;    // temporary list of SyncWithScene, kept to avoid allocations
    long step = 0;                      // number of completed steps
    unsigned seenHierarchyVersion = 0;  // Scene::HierarchyVersion() at the last update
    int nextNumber = 0;
    bool areNeighboursOutdated = false, areColliderBodiesOutdated = false, areJointsOutdated = false,
         areJointAnglesOutdated = false, isOrderOutdated = false, isMassOutdated = false;
};

template <class F>
void PhysicsWorld::Query(const b2AABB& area, F&& visit) const {
    struct Callback : b2QueryCallback {
        F& visit;
        explicit Callback(F& visit) : visit(visit) {}
        bool ReportFixture(b2Fixture* fixture) override {
            visit(StateOf(fixture));
            return true;
        }
    } callback(visit);
    box->QueryAABB(&callback, area);
}
