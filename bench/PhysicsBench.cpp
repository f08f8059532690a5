// Overhead of the game's physics over plain Box2D, measured with the bodies of six fallen fighters.

#include <chrono>

#include "../tests/engine/physics/Puppet.h"
#include "Benchmarks.h"
#include "engine/core/Clock.h"
#include "engine/physics/World.h"

namespace {

// Receives ground contacts, as the game's fighters do.
class Listener : public Component {
public:
    static void Describe(Class<Listener>& c) { c.Extends<Component>(); }
    // Counts contacts just to give the callback some work; nothing reads the count.
    void OnContactStay(const Contact&) override { ++stays; }
    long stays = 0;
};

// Copies bodies, shapes and joints into a plain Box2D world, without contact callbacks.
std::unique_ptr<b2World> BareCopy(b2World& from) {
    // The copy takes over poses, damping, shapes and hinge limits, but not velocities, so its
    // bodies start at rest. The source should have settled before it is copied.
    auto bare = std::make_unique<b2World>(from.GetGravity());
    std::map<b2Body*, b2Body*> copies;
    std::vector<b2Body*> bodies;
    for (b2Body* body = from.GetBodyList(); body; body = body->GetNext()) bodies.push_back(body);
    // Box2D puts each new body at the head of its list, so the list runs from newest to oldest.
    // Walking it backwards creates the copies in the order of the originals.
    for (auto body = bodies.rbegin(); body != bodies.rend(); ++body) {
        b2BodyDef def;
        def.type = (*body)->GetType();
        def.position = (*body)->GetPosition();
        def.angle = (*body)->GetAngle();
        def.angularDamping = (*body)->GetAngularDamping();
        // The map leads from each original to its copy; the joints below need it to find their two
        // bodies, so all bodies must exist before the first joint.
        b2Body* copy = copies[*body] = bare->CreateBody(&def);
        for (b2Fixture* fixture = (*body)->GetFixtureList(); fixture; fixture = fixture->GetNext()) {
            b2FixtureDef part;
            // CreateFixture clones the shape, so the source world keeps its own.
            part.shape = fixture->GetShape();
            part.density = fixture->GetDensity();
            part.friction = fixture->GetFriction();
            // Two fixtures collide only if each one's mask contains the other's category. Dynamic
            // bodies (category 2, mask 1) therefore hit the ground (category 1, mask 2), but never
            // one another.
            part.filter.categoryBits = def.type == b2_dynamicBody ? 2 : 1;
            part.filter.maskBits = def.type == b2_dynamicBody ? 1 : 2;
            copy->CreateFixture(&part);
        }
    }
    for (b2Joint* joint = from.GetJointList(); joint; joint = joint->GetNext()) {
        // The cast is unchecked, so the source world may contain no joints other than revolute
        // ones.
        auto* hinge = static_cast<b2RevoluteJoint*>(joint);
        b2RevoluteJointDef def;
        def.bodyA = copies[hinge->GetBodyA()];
        def.bodyB = copies[hinge->GetBodyB()];
        def.localAnchorA = hinge->GetLocalAnchorA();
        def.localAnchorB = hinge->GetLocalAnchorB();
        def.referenceAngle = hinge->GetReferenceAngle();
        def.enableLimit = true;
        def.lowerAngle = hinge->GetLowerLimit();
        def.upperAngle = hinge->GetUpperLimit();
        bare->CreateJoint(&def);
    }
    return bare;
}

// Lets six puppets fall, copies their bodies into a plain world, and times both worlds side by
// side. The result is the median ratio of the game's time to plain Box2D's, which may be at most
// 1.5.
void SixFallenFighters(benchmark::State& state, bool areAsleep) {
    Ref<SceneObject> ground = Scene::Create("Ground");
    ground->SetLayer("Ground");
    ground->Add<BoxCollider>()->Set({4000, 100}, {0, -50});
    std::vector<Puppet> puppets;
    for (int i = 0; i < 6; ++i) {
        puppets.emplace_back(Vector2(float(i) * 300, 0), 0, i % 2 == 1);
        puppets.back().parts[0]->Object().Add<Listener>();
    }
    PhysicsWorld& world = PhysicsWorld::Get();
    // Gives the puppets time to fall and come to rest before the copy, which doesn't take over
    // their velocities.
    for (int i = 0; i < 500; ++i) world.Step();

    std::unique_ptr<b2World> bare = BareCopy(world.Box());
    // Without sleeping, the solver has to handle resting bodies in every step; with it, they may
    // drop out, and what the game adds around the solver weighs more. Both worlds need the same
    // setting to be comparable.
    world.Box().SetAllowSleeping(areAsleep);
    bare->SetAllowSleeping(areAsleep);
    auto stepBare = [&] { bare->Step(Clock::STEP, 8, 3); };
    for (int i = 0; i < 200; ++i) {
        world.Step();
        stepBare();
    }

    // Measure both in turn, so that other programs affect both.
    using Time = std::chrono::steady_clock;
    std::vector<double> ratios;
    for (auto _ : state) {
        auto start = Time::now();
        for (int i = 0; i < 50; ++i) world.Step();
        auto middle = Time::now();
        for (int i = 0; i < 50; ++i) stepBare();
        // Above 1, the game's world is slower: 3 ms against 2 ms gives 1.5.
        ratios.push_back(std::chrono::duration<double>(middle - start) / (Time::now() - middle));
    }
    // Moves the median to the middle without sorting the rest, so a few disturbed rounds don't
    // matter. With four ratios, it is the third smallest.
    std::nth_element(ratios.begin(), ratios.begin() + std::ptrdiff_t(ratios.size() / 2), ratios.end());
    ReportAtMost(state, ratios[ratios.size() / 2], 1.5);
    Scene::Close();
}
BENCHMARK_CAPTURE(SixFallenFighters, lying, false);
BENCHMARK_CAPTURE(SixFallenFighters, asleep, true);

// A physics step during a duel: the limbs of four fighters follow their animations, and a weapon flies.
void FourActiveFighters(benchmark::State& state) {
    Ref<SceneObject> ground = Scene::Create("Ground");
    ground->SetLayer("Ground");
    ground->Add<BoxCollider>()->Set({4000, 100}, {0, -50});
    std::vector<Ref<SceneObject>> limbs;
    for (int fighter = 0; fighter < 4; ++fighter)
        for (int limb = 0; limb < 12; ++limb) {
            limbs.push_back(Scene::Create("Limb"));
            limbs.back()->SetLayer("Character");
            limbs.back()->Add<BoxCollider>()->Set({40, 14});
            limbs.back()->SetPosition({fighter * 400, limb * 12, 0});
        }
    Ref<SceneObject> weapon = Scene::Create("Weapon");
    weapon->SetLayer("Weapon");
    weapon->Add<BoxCollider>()->Set({60, 10});
    weapon->Add<RigidBody>()->SetKinematic(true);
    PhysicsWorld& world = PhysicsWorld::Get();
    float angle = 0, way = 0;
    for (auto _ : state) {
        // Every limb turns in each iteration, so no collider keeps its pose from one step to the
        // next.
        angle += 1;
        for (const Ref<SceneObject>& limb : limbs) limb->SetLocalAngle(angle);
        // Runs 0, 32, 64 … 1216 and then starts at 0 again, so the weapon passes all four
        // fighters, who stand at 0, 400, 800 and 1200.
        way = way > 1200 ? 0 : way + 32;
        weapon->SetPosition({way, 100, 0});
        world.Step();
    }
    Scene::Close();
}
BENCHMARK(FourActiveFighters)->Unit(benchmark::kMicrosecond);

}  // namespace
