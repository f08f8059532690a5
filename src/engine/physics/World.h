#pragma once
// What lies behind Physics.h: the bodies and shapes in Box2D, and who touches whom. Only the files of this
// folder use it. Lengths are metres, see Shape.h.

#include <memory>

#include "engine/physics/Physics.h"
#include "engine/physics/Shape.h"

// A bit for each layer that this one touches.
unsigned LayersTouching(int layer);

// A body in Box2D: that of a RigidBody, or of a single collider that has none.
struct BodyState {
    RigidBody* owner;     // null for a collider without a RigidBody
    SceneObject* object;  // whose place it has
    b2Body* box;
    unsigned seenPlace = 0;  // version of the object's place when both last agreed
    b2Vec2 scale{1, 1};      // of the object
    int depth = 0;           // of the object below the top of the scene
    std::vector<ColliderState*> colliders{};
    std::vector<Ref<Joint>> joints{};

    Motion motion{};  // since the end of the last step; starts where it ends after a leap
    long sinceStep = 0;
    b2Vec2 velocity{0, 0};   // before the solve
    bool isMobile = false;   // moved by code at least once; scenery never is
    bool isMover = false;    // this step's swept pass looks at it
    bool isWaiting = false;  // nothing could touch it, so its object went on alone
    bool isMovedByCode = false;
    bool isMassOld = true;
    b2Joint* lock = nullptr;  // holds frozen axes

    bool IsDynamic() const { return box->GetType() == b2_dynamicBody; }
    bool IsScenery() const { return !owner && !isMobile; }
};

struct ColliderState {
    Collider* collider;
    SceneObject* object;
    int number;  // in the order of coming
    BodyState* home = nullptr;
    b2Fixture* fixture = nullptr;
    FlatShape measure{};                       // in the object's space
    FlatShape shape{};                         // in the frame of its body
    std::vector<ColliderState*> neighbours{};  // scenery that this piece of scenery adjoins
    unsigned seenPlace = 0;                    // version of its object's place
    int layer = 0;
    long sinceStep = 0;
    bool isOld = true;  // to be made anew
};

struct JointState {
    BodyState* own;
    BodyState* other;           // null: the world
    b2Joint* joint = nullptr;   // pulls or holds the own body
    b2Joint* second = nullptr;  // of a spring: pulls the other one
    b2Vec2 anchor{0, 0}, otherAnchor{0, 0};
    bool isSpring = false;
};

// Two colliders that touch.
struct TouchingPair {
    ColliderState* a;  // null once it is gone
    ColliderState* b;
    Ref<Collider> colliderA, colliderB;
    b2Contact* contact = nullptr;  // while Box2D has them together
    long seenStep = -1;            // when the swept pass, or Box2D for a moment, last saw them together
    bool isHeld = false;           // the swept pass left them together
    bool isTold = false, isTrigger = false;
    b2Vec2 point{0, 0}, normal{0, 0};  // from b to a
    b2Vec2 velocity{0, 0};             // of a, relative to b
};

class PhysicsWorld : private b2ContactListener, private b2ContactFilter {
public:
    static PhysicsWorld& Get();

    void Step();
    // Takes over what the scene has changed since the last time. Everything that looks at bodies calls it
    // first. Who only pushes them may leave out what nothing could touch.
    void Update() { Follow(false); }
    void UpdateTouchable() { Follow(true); }

    void Add(RigidBody& body);
    void Remove(RigidBody& body);
    void Add(Collider& collider);
    void Remove(Collider& collider);
    void Renew(Collider& collider);  // after a change that Box2D can't take over
    void Add(Joint& joint);
    void Remove(Joint& joint);
    void Renew(Joint& joint);
    void UpdateJoints();

    void SetKinds(BodyState& body);  // kinematic, gravity, drags, frozen axes
    void SetMassOld(BodyState& body);

    // Everything in the way of a shape, in the order of meeting.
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
    // The nearest body on the object or above that counts (or counted before the object went to sleep).
    static RigidBody* BodyAbove(const SceneObject& object);
    enum What { BEGIN, STAY, END };  // happened to a touching pair

private:
    PhysicsWorld();

    // World.cpp
    void StartAfresh();
    BodyState* NewBody(RigidBody* owner, SceneObject& object);
    void DeleteBody(BodyState* body);
    void Follow(bool onlyTouchable);
    void FollowObject(BodyState& body);
    void FollowHierarchy();
    static bool CouldTouch(const BodyState& body, unsigned layers);
    void Refresh(ColliderState& collider);
    void SetHome(ColliderState& collider, BodyState* home);
    void DropFixture(ColliderState& collider);
    void MakeFixture(ColliderState& collider);
    void Weigh(BodyState& body);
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
    void Unwind();
    void PullSprings();

    // Seams.cpp
    void FindNeighbours();
    void PreSolve(b2Contact* contact, const b2Manifold* before) override;

    // Contacts.cpp
    bool MayTouch(const ColliderState& a, const ColliderState& b) const;
    TouchingPair& TouchOf(ColliderState& a, ColliderState& b);
    void BeginContact(b2Contact* contact) override;
    void EndContact(b2Contact* contact) override;
    bool ShouldCollide(b2Fixture* a, b2Fixture* b) override;
    void SweepMovers();
    void SweepPair(ColliderState& mover, ColliderState& other);
    void Forget(ColliderState& collider);
    void CollectNews();
    void TellNews();

    template <class F>
    void Query(const b2AABB& area, F&& visit) const;  // visit(ColliderState&)

    struct News {  // for those who want to know
        What what;
        bool isTrigger;
        Ref<SceneObject> receivers[2];
        Contact contact;  // as the first one sees it
    };
    void Report(const TouchingPair& touch, What what, bool isTrigger);

    std::unique_ptr<b2World> box;
    b2Body* ground = nullptr;
    std::vector<BodyState*> bodies;  // upper ones before those below them
    std::vector<ColliderState*> colliders;
    std::vector<Joint*> joints;
    std::vector<BodyState*> movers;
    std::vector<TouchingPair> touches;
    std::vector<News> news;
    std::vector<ColliderState*> old;  // scratch of Update
    long step = 0;                    // how many have ended
    unsigned seenHierarchy = 0;       // version of the scene's
    int nextNumber = 0;
    bool areNeighboursOld = false, areHomesOld = false, areJointsOld = false, areAnglesOld = false,
         isOrderOld = false, isMassOld = false;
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
