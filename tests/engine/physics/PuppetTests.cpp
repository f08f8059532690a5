// A whole ragdoll: it falls, comes to rest, survives throws, and moves the same way in every run.

#include "PhysicsFixture.h"
#include "Puppet.h"
#include "engine/HeapCalls.h"
#include "engine/physics/World.h"
#include "engine/skeleton/Skeleton.h"

namespace {

// Whole puppets are dropped, thrown, posed, hoisted and taken apart, while the tests watch the
// largest gap, bend and speed over many steps. Most limits are loose bounds on these extremes,
// since a fall has no exact result to compare with; only the repeated fall demands equal
// positions. Animated supplies a skeleton in a chosen pose, either to place a puppet's parts or to
// carry colliders that an arrow can hit. Loops that build a new puppet per case destroy it and its
// surroundings at the end of each round.
class Puppets : public PhysicsTest {
protected:
    static Ref<Skeleton> Animated(const char* animation, float time) {
        Ref<Skeleton> figure = Scene::Create("Figure")->Add<Skeleton>();
        figure->SetUp("", "", "figures/RobinHood");
        // The skeleton is now advanced by explicit calls to Step, so the pose stays at the
        // requested time until a test moves it on.
        figure->SetManual(true);
        figure->Play(0, animation, true);
        figure->Step(time);
        return figure;
    }
};

TEST_F(Puppets, FallOverAStepAndComeToRest) {
    for (bool isMirrored : {false, true}) {
        for (const char* build : {"normal", "beefy", "plumpy", "bigplumpy"}) {
            Ref<SceneObject> ground = Ground();
            // The stair covers x from 60 to 120 and is 20 high, on the side to which the puppet is
            // thrown. The mirrored round reverses both.
            Ref<SceneObject> stair = Box("Stair", {isMirrored ? -90.f : 90.f, 10}, {60, 20}, "Ground");
            Puppet puppet({0, 0}, 0, isMirrored, build);
            puppet.Throw({isMirrored ? -500.f : 500.f, 0, 0});
            // 0 in `rested` means that the puppet still moves. If it never calms down within 10
            // seconds, the value stays 0 and the first check below fails.
            float tear = 0, bend = 0, rested = 0;
            for (float time = 0; time < 10 && rested == 0; time += Clock::STEP) {
                Steps(1);
                tear = std::max(tear, puppet.Tear());
                bend = std::max(bend, puppet.Bend());
                if (puppet.Speed() < 1.5f) rested = time;
            }
            // Coming to rest too early would mean that the puppet got stuck instead of falling.
            EXPECT_GT(rested, 0.5f);
            EXPECT_LT(rested, 5);
            EXPECT_LT(tear, 4);
            EXPECT_LT(bend, 45);
            for (const Ref<RigidBody>& part : puppet.parts) EXPECT_GT(part->Position().y, 0) << part->Name();
            EXPECT_LT(puppet.Part("head")->Position().y, 90) << "lying: a standing puppet's head is at 134";
            Scene::DestroyNow(puppet.root);
            Scene::DestroyNow(stair);
            Scene::DestroyNow(ground);
        }
    }
}

// A ragdoll may start in a pose that its joints don't allow. They must then pull it back.
TEST_F(Puppets, TakeOverFromAnyPose) {
    for (auto [animation, time] : {std::pair{"idle", 0.5f},
                                   {"win", 0.8f},
                                   {"scare", 0.6f},
                                   {"taunt", 0.7f},
                                   {"spawn", 0.3f},
                                   {"bow_draw", 0.6f}}) {
        SCOPED_TRACE(animation);
        Ref<SceneObject> ground = Ground();
        Ref<Skeleton> figure = Animated(animation, time);
        Puppet puppet({0, 0});
        for (const Ref<RigidBody>& part : puppet.parts) {
            int bone = figure->Bone(part->Name());
            // Flipping y rather than x keeps the part's own x axis pointing along the bone's
            // angle.
            if (figure->IsBoneMirrored(bone)) part->Object().SetLocalScale({1, -1, 1});
            // The parts are siblings, so each is placed without moving the others. Where the pose
            // exceeds a limit or stretches a joint, the joints have to correct it from the first
            // step on.
            part->Object().SetPositionAndAngle(figure->BonePosition(bone), figure->BoneAngle(bone));
        }
        float fastest = 0;
        for (int i = 0; i < 100; ++i) {
            Steps(1);
            fastest = std::max(fastest, puppet.Speed());
        }
        EXPECT_LT(fastest, 1000);
        // Gap and bend are only checked at the end, because the pose may start with joints out of
        // place. The speed is watched throughout: the correction must not fling the limbs away.
        EXPECT_LT(puppet.Tear(), 2);
        EXPECT_LT(puppet.Bend(), 45) << "the limit is 30, but a heavy body may lean on a limb";
        Scene::DestroyNow(puppet.root);
        Scene::DestroyNow(ground);
    }
}

TEST_F(Puppets, AreHitInTheLimbThatAnArrowMeets) {
    Ref<Skeleton> figure = Animated("idle", 0.5f);
    for (const char* bone : {"body", "head", "arm_l", "forearm_l", "hand_l", "thigh_l", "shin_l", "arm_r",
                             "forearm_r", "hand_r", "thigh_r", "shin_r"}) {
        Ref<SceneObject> limb = Scene::Create(bone, &figure->Object());
        limb->SetLayer("Character");
        // The limbs have no bodies of their own; they follow the bones, so the colliders move with
        // the animation.
        limb->Add<BoneFollower>()->Follow(figure, bone);
        limb->Add<PolygonCollider>()->Set(*figure->Data()->Box(bone));
    }
    for (auto [height, name] : {std::pair{165.f, "head"}, {20.f, "shin_r"}}) {
        Ref<SceneObject> arrow = Box("Arrow", {-200, height}, {40, 3}, "Weapon");
        arrow->Add<RigidBody>()->SetKinematic(true);
        Ref<ContactWitness> witness = arrow->Add<ContactWitness>();
        // The witness's `last.other` is null until the first contact begins, which ends the
        // flight. After 20 steps without a hit, the assertion below fails.
        for (int i = 0; i < 20 && !witness->last.other; ++i) {
            figure->Step(Clock::STEP);
            // The arrow is moved by position and never given a velocity. The 1600 expected in the
            // contact must thus come from its movement.
            arrow->SetPosition(arrow->Position() + Vector3(1600 * Clock::STEP, 0, 0));
            Steps(1);
        }
        ASSERT_TRUE(witness->last.other);
        EXPECT_EQ(witness->last.other->Name(), name);
        EXPECT_LT(Distance(witness->last.other->ClosestPoint(witness->last.point), witness->last.point), 5);
        EXPECT_NEAR(witness->last.relativeVelocity.x, 1600, 60) << "give or take the fighter's breathing";
        Scene::DestroyNow(arrow);
    }
}

TEST_F(Puppets, StayWholeWhenThrown) {
    for (Vector3 velocity : {Vector3(2500, 0, 0), Vector3(-1800, -1800, 0), Vector3(0, -2500, 0)}) {
        Ref<SceneObject> ground = Ground();
        // The wall's near side is at x = 550, in the way of the first throw; the other two drive
        // the puppet into the ground.
        Ref<SceneObject> wall = Box("Wall", {600, 500}, {100, 1000}, "Ground");
        Puppet puppet({0, 200});
        puppet.Throw(velocity);
        float tear = 0, lowest = 1000;
        for (int i = 0; i < 400; ++i) {
            Steps(1);
            tear = std::max(tear, puppet.Tear());
            // Checked after each step, so a part that sinks through the ground and is pushed back
            // out is noticed too.
            for (const Ref<RigidBody>& part : puppet.parts) lowest = std::min(lowest, part->Position().y);
        }
        EXPECT_LT(tear, 6);
        EXPECT_GT(lowest, -5);
        // During the impacts a gap of up to 6 is accepted, but once the puppet lies the joints
        // must have closed again.
        EXPECT_LT(puppet.Tear(), 1);
        EXPECT_LT(puppet.Speed(), 5);
        Scene::DestroyNow(puppet.root);
        Scene::DestroyNow(wall);
        Scene::DestroyNow(ground);
    }
}

TEST_F(Puppets, AreHoistedByTwoSprings) {
    for (bool isUpright : {true, false}) {
        Ref<SceneObject> ground = Ground();
        Puppet puppet({0, 0}, 0, !isUpright);
        // The first part is the one without a parent, and so the heaviest; the others hang on it.
        Ref<RigidBody> body = puppet.parts[0];
        Seconds(isUpright ? 0 : 2);  // 0: still standing; 2: already lying
        float start = body->Position().y;
        std::vector<Ref<SceneObject>> hooks;
        for (float spring : {2e6f, 1e6f}) {
            hooks.push_back(Scene::Create("Hook"));
            // Both hooks start at the body's origin, but one spring is attached 40 away from it.
            // The two can't both be satisfied at once, which is one reason for the wide tolerance
            // below.
            hooks.back()->SetPosition(body->Position());
            hooks.back()->Add<RigidBody>()->SetKinematic(true);
            Ref<SpringJoint> joint = body->Object().Add<SpringJoint>();
            joint->Connect(hooks.back()->Get<RigidBody>());
            joint->Set(spring, 10, {0, spring == 2e6f ? -40.f : 0.f});
        }
        body->SetFrozen(isUpright ? FreezeAxes::Rotation : FreezeAxes::None);
        float fastest = 0, tear = 0;
        for (int i = 0; i < 200; ++i) {
            for (const Ref<SceneObject>& hook : hooks)
                if (i < 150) hook->SetPosition(hook->Position() + Vector3(0, 1.5f, 0));
            Steps(1);
            fastest = std::max(fastest, puppet.Speed());
            tear = std::max(tear, puppet.Tear());
        }
        EXPECT_NEAR(body->Position().y, start + 225, 45);
        EXPECT_LT(fastest, 1200);
        EXPECT_LT(tear, 4);

        for (const Ref<SceneObject>& hook : hooks) Scene::Destroy(hook);
        Seconds(3);
        EXPECT_LT(body->Position().y, 80) << "without the hooks, the puppet must fall";
        // The springs are components of the body, which still exists; they must end with the hooks
        // they were connected to.
        EXPECT_FALSE(body->Object().Get<SpringJoint>());
        Scene::DestroyNow(puppet.root);
        Scene::DestroyNow(ground);
    }
}

TEST_F(Puppets, FlyApartWhenTheirJointsBreak) {
    Ground();
    Puppet puppet({0, 300});
    Steps(2);
    for (const Ref<RigidBody>& part : puppet.parts)
        for (const Ref<Joint>& joint : part->Joints()) joint->Break();
    // Each part gets its own direction, 30 degrees from the next. A hinge that still held would
    // pull neighbours towards a common velocity.
    for (std::size_t i = 0; i < puppet.parts.size(); ++i)
        puppet.parts[i]->SetVelocity(Vector3(500.f * Direction(float(i) * 30), 0));
    Steps(1);
    for (std::size_t i = 0; i < puppet.parts.size(); ++i) {
        Vector2 velocity = Flat(puppet.parts[i]->Velocity());
        EXPECT_LT(Distance(velocity, 500.f * Direction(float(i) * 30)), 25) << puppet.parts[i]->Name();
    }
    EXPECT_FALSE(puppet.parts[1]->Get<HingeJoint>());
}

TEST_F(Puppets, AllocateNothingOnceTheyLie) {
    Ref<SceneObject> ground = Ground();
    Ref<ContactWitness> witness = ground->Add<ContactWitness>();
    Puppet one({0, 0}), other({300, 0}, 0, true);
    // A limb that moves as in an animation, and a weapon that code moves.
    Ref<SceneObject> limb = Box("Limb", {0, 300}, {20, 40}, "Character");
    Ref<SceneObject> weapon = Box("Weapon", {0, 300}, {20, 20}, "Weapon");
    weapon->Add<RigidBody>()->SetKinematic(true);
    // `angle` lives in the lambda and grows with each call. The limb turns by it while the weapon
    // swings up to 30 to either side, so their overlap keeps changing.
    auto step = [&, angle = 0.f]() mutable {
        limb->SetAngle(angle += 7);
        weapon->SetPosition({30 * std::sin(angle), 300, 0});
        // Steps the physics alone rather than a whole scene frame, so that only its own
        // allocations are counted.
        PhysicsWorld::Get().Step();
    };
    // Gives the puppets time to fall and lie down, and buffers time to reach their final size,
    // before counting starts.
    for (int i = 0; i < 300; ++i) step();
    long before = HeapCalls();
    int stays = witness->stays;
    for (int i = 0; i < 100; ++i) step();
    EXPECT_EQ(HeapCalls(), before);
    // More than ten stays per step show that the contacts were really being handled while nothing
    // was allocated.
    EXPECT_GT(witness->stays, stays + 1000);
}

TEST_F(Puppets, FallTheSameWayEveryTime) {
    auto run = [] {
        Ground();
        Puppet one({0, 0}), other({30, 200}, 70, true);
        one.Throw({500, 200, 0});
        Seconds(4);
        std::vector<Vector3> places;
        for (const Puppet* puppet : {&one, &other})
            for (const Ref<RigidBody>& part : puppet->parts) places.push_back(part->Position());
        // Closes the scene so that the next run starts empty; the positions have been copied by
        // then.
        Scene::Close();
        return places;
    };
    std::vector<Vector3> first = run();
    // Another puppet between the runs changes what was created and simulated before the second
    // one. The results must not depend on such leftovers, and the comparison allows no tolerance.
    Puppet between({0, 0});
    Steps(7);
    Scene::Close();
    EXPECT_EQ(run(), first);
}

}  // namespace
