// How bodies fall, lie, are pushed, and follow their objects.

#include "PhysicsFixture.h"

namespace {

// Checks the motion of rigid bodies. A test builds objects with the fixture's helpers, adds a
// RigidBody, lets time pass with Steps or Seconds, and compares position, speed or spin. The
// expected numbers follow from a gravity of 981 units per second squared and 50 steps per second.
// Tests that loop over cases destroy the tested object at the end of a pass, so that the next one
// doesn't meet it.
class Bodies : public PhysicsTest {};

TEST_F(Bodies, FallWithTheGamesGravity) {
    Ref<SceneObject> ball = Ball("Ball", {0, 1000}, 10);
    Ref<RigidBody> body = ball->Add<RigidBody>();
    body->SetDrag(0, 0);
    Seconds(1);
    // Fifty steps add 19.62 each to the speed. The distance is 19.62 * 0.02 * (1 + 2 + ... + 50),
    // about 500.3, which is 490.5 plus 9.81.
    EXPECT_NEAR(body->Velocity().y, -981, 1);
    // The speed changes before the position, which adds half a step to the fall.
    EXPECT_NEAR(ball->Position().y, 1000 - 490.5f - 9.81f, 1);
}

TEST_F(Bodies, LieOnTheGroundWithoutAGap) {
    Ground();
    Ref<SceneObject> box = Box("Box", {0, 100}, {40, 20});
    box->Add<RigidBody>();
    Ref<SceneObject> ball = Ball("Ball", {200, 100}, 15);
    ball->Add<RigidBody>();
    Seconds(3);
    EXPECT_NEAR(box->Position().y, 10, 0.7f);
    EXPECT_NEAR(ball->Position().y, 15, 0.7f);
}

TEST_F(Bodies, BounceLessAndLessUntilTheyRest) {
    Ground();
    for (float bounciness : {0.2f, 0.6f, 0.8f}) {
        Ref<SceneObject> stick = Box("Stick", {0, 200}, {80, 10});
        stick->Get<Collider>()->SetBounciness(bounciness);
        Ref<RigidBody> body = stick->Add<RigidBody>();
        float highest = 0;
        for (int i = 0; i < 600; ++i) {
            Steps(1);
            // The stick falls 195 units, which takes about 31 steps and ends at roughly 610 units
            // per second. Downward speeds are negative, so this keeps the fastest rebound of the
            // first 3 seconds. The other 9 leave time to settle.
            if (i < 150) highest = std::max(highest, body->Velocity().y);
        }
        EXPECT_GT(highest, 0.7f * bounciness * 610) << bounciness;
        EXPECT_LT(Length(body->Velocity()), 0.5f) << bounciness;
        Scene::DestroyNow(stick);
    }
}

// The ground is a row of boxes. Its seams must not stop anything.
TEST_F(Bodies, GlideOverSeamsButNotThroughWalls) {
    // Thirty pieces cover x from 0 to 3000, with their tops at height 0 and a seam every 100
    // units. The wall's face is at 2800 and has a seam of its own at height 100.
    for (int i = 0; i < 30; ++i) Box("Piece", {50 + 100 * i, -100}, {100, 200}, "Ground");
    Box("Wall", {2850, 50}, {100, 100}, "Ground");
    Box("Wall", {2850, 150}, {100, 100}, "Ground");
    for (float speed : {300.f, 1000.f, 2500.f}) {
        for (const char* shape : {"ball", "brick", "pebble on a seam"}) {
            SCOPED_TRACE(shape + (" " + ToText(speed)));
            bool isBox = shape[1] == 'r', isPebble = shape[0] == 'p';
            // x = 200 is a seam. The objects start half a unit above contact: the brick's half
            // height is 10, and the radii are 30 and 3.
            Vector2 start(200, isBox ? 10.5f : isPebble ? 3.5f : 30.5f);
            Ref<SceneObject> object =
                isBox ? Box("Thing", start, {40, 20}) : Ball("Thing", start, start.y - 0.5f);
            object->Get<Collider>()->SetFriction(0);
            Ref<RigidBody> body = object->Add<RigidBody>();
            body->SetDrag(0, 0);
            Seconds(1);
            EXPECT_NEAR(object->Position().y, start.y, 0.5f) << "the object must not sink into a seam";
            body->SetVelocity({speed, 0, 0});
            float highest = 0;
            // Ends before the wall, or early when a seam has stopped the object, which the speed
            // check then reports.
            while (object->Position().x < 2600 && body->Velocity().x > 0) {
                Steps(1);
                highest = std::max(highest, object->Position().y);
            }
            EXPECT_NEAR(body->Velocity().x, speed, speed * 0.02f);
            EXPECT_LT(highest, start.y + 2);
            // Even at a speed of 300 the object covers the last 200 units in this time, so it
            // meets the wall, and its centre must not pass the face.
            Seconds(2);
            EXPECT_LT(object->Position().x, 2800);
            Scene::DestroyNow(object);
        }
    }
}

TEST_F(Bodies, KeepTheirMassWhateverChanges) {
    struct Case {
        ForceMode mode;
        float expected;  // speed after one step, if a push of 1000 acts on 20 kg
    };
    // A step lasts 0.02 s, so a force gives 1000 / 20 * 0.02 = 1 and an acceleration 1000 * 0.02 =
    // 20. An impulse gives 1000 / 20 = 50, and a velocity change ignores the mass.
    for (Case one : {Case{ForceMode::Force, 1}, Case{ForceMode::Impulse, 50},
                     Case{ForceMode::VelocityChange, 1000}, Case{ForceMode::Acceleration, 20}}) {
        Ref<SceneObject> box = Box("Box", {0, 0}, {40, 20});
        Ref<RigidBody> body = box->Add<RigidBody>();
        body->SetUseGravity(false);
        body->SetDrag(0, 0);
        body->SetMass(20);
        // Box2D resets the mass at each of these changes.
        Steps(1);
        body->SetKinematic(true);
        Steps(1);
        body->SetKinematic(false);
        body->SetFrozen(FreezeAxes::Rotation);
        Steps(1);
        body->SetFrozen(FreezeAxes::None);
        // A second shape must not add to the mass of 20 that was set.
        box->Add<CircleCollider>()->Set(30);
        Steps(1);
        body->AddForce({1000, 0, 0}, one.mode);
        Steps(1);
        EXPECT_NEAR(body->Velocity().x, one.expected, one.expected * 0.001f) << ToText(one.mode);
        Steps(5);
        EXPECT_NEAR(body->Velocity().x, one.expected, one.expected * 0.001f)
            << "a force acts for one step alone";
        Scene::DestroyNow(box);
    }
}

TEST_F(Bodies, TakeVelocityAndSpinBeforeTheirFirstStep) {
    // The centre of mass isn't at the object's position. The velocity is still that of the centre.
    Ref<SceneObject> box = Scene::Create("Box");
    // The body exists before its collider, whose centre lies 100 units from the object. While it
    // spins, the object's own position circles that centre at another speed, so mixing up the two
    // points fails the checks below.
    Ref<RigidBody> body = box->Add<RigidBody>();
    box->Add<BoxCollider>()->Set({20, 20}, {100, 0});
    body->SetUseGravity(false);
    body->SetDrag(0, 0);
    // Must come before SetSpin, which would otherwise cut 10 down to the default limit of 7.
    body->SetMaxSpin(20);
    body->SetVelocity({0, 500, 0});
    body->SetSpin(10);
    Steps(1);
    EXPECT_NEAR(body->Velocity().y, 500, 0.5f);
    EXPECT_NEAR(body->Velocity().x, 0, 0.5f);
    EXPECT_NEAR(body->Spin(), 10, 0.01f);
}

TEST_F(Bodies, FlyOnWhenTheirCentreMovesWhileTheySpin) {
    Ref<SceneObject> stick = Box("Stick", {0, 500}, {20, 20});
    Ref<RigidBody> body = stick->Add<RigidBody>();
    body->SetUseGravity(false);
    body->SetDrag(0, 0);
    body->SetMaxSpin(30);
    body->SetVelocity({300, 0, 0});
    body->SetSpin(20);
    Steps(2);
    // Shifts the centre by 40 units during a fast spin. The point that becomes the centre was
    // circling the old one, and that extra speed must not enter the body's velocity.
    stick->Get<BoxCollider>()->Set({20, 20}, {40, 0});
    Steps(2);
    EXPECT_NEAR(body->Velocity().x, 300, 1);
    EXPECT_NEAR(body->Velocity().y, 0, 1);
}

TEST_F(Bodies, IgnoreVelocitiesThatAreNotFinite) {
    Ref<SceneObject> box = Box("Box", {0, 0}, {40, 20});
    Ref<RigidBody> body = box->Add<RigidBody>();
    float nothing = std::numeric_limits<float>::quiet_NaN();
    body->SetVelocity({nothing, 0, 0});
    body->AddForce({0, INFINITE, 0});
    body->SetSpin(nothing);
    Steps(2);
    // NaN equals nothing, so this also fails if one reached the position. Gravity acts on y, which
    // isn't compared.
    EXPECT_EQ(box->Position().x, 0);
    // One error for each of the three calls. The exchange also empties the list.
    EXPECT_EQ(std::exchange(errors, {}).size(), 3u);
}

TEST_F(Bodies, SpinNoFasterThanTheirLimit) {
    Ref<SceneObject> box = Box("Box", {0, 0}, {40, 20});
    Ref<RigidBody> body = box->Add<RigidBody>();
    body->SetDrag(0, 0);
    // The default limit of 7 applies at once to a spin that is set, and after a step to one that a
    // torque causes. It holds in both directions: with a limit of 30, -50 becomes -30.
    body->SetSpin(50);
    EXPECT_NEAR(body->Spin(), 7, 0.01f);
    body->AddTorque(1e9f, ForceMode::Impulse);
    Steps(1);
    EXPECT_NEAR(body->Spin(), 7, 0.01f);
    body->SetMaxSpin(30);
    body->SetSpin(-50);
    Steps(1);
    EXPECT_NEAR(body->Spin(), -30, 0.01f);
}

TEST_F(Bodies, HoldFrozenAxes) {
    struct Case {
        FreezeAxes axes;
        bool movesX, movesY, turns;
    };
    // The velocity moves the box along x, gravity along y, and the spin turns it, so an axis left
    // free changes by far more than 1 in half a second.
    for (Case one : {Case{FreezeAxes::None, true, true, true}, Case{FreezeAxes::X, false, true, true},
                     Case{FreezeAxes::Y, true, false, true}, Case{FreezeAxes::Rotation, true, true, false},
                     Case{FreezeAxes::X | FreezeAxes::Y, false, false, true},
                     Case{FreezeAxes::X | FreezeAxes::Y | FreezeAxes::Rotation, false, false, false}}) {
        SCOPED_TRACE(ToText(one.axes));
        Ref<SceneObject> box = Box("Box", {300, 400}, {40, 20});
        Ref<RigidBody> body = box->Add<RigidBody>();
        body->SetFrozen(one.axes);
        body->SetVelocity({500, 0, 0});
        body->SetSpin(3);
        Seconds(0.5f);
        EXPECT_EQ(std::abs(box->Position().x - 300) > 1, one.movesX);
        EXPECT_EQ(std::abs(box->Position().y - 400) > 1, one.movesY);
        EXPECT_EQ(std::abs(AngleBetween(0, box->Angle())) > 1, one.turns);
        body->SetFrozen(FreezeAxes::None);
        float y = box->Position().y;
        Seconds(0.5f);
        // Half a second of falling from rest makes about 127 units. A box that was held still on
        // all axes must start to move without another call.
        EXPECT_LT(box->Position().y, y - 50) << "once freed, the box must fall";
        Scene::DestroyNow(box);
    }
}

TEST_F(Bodies, FollowCodeAndTheirParents) {
    Ref<SceneObject> figure = Scene::Create("Figure");
    Ref<SceneObject> box = Box("Box", {0, 0}, {40, 20});
    box->SetParent(figure);
    Ref<RigidBody> body = box->Add<RigidBody>();
    body->SetUseGravity(false);
    body->SetDrag(0, 0);
    body->SetVelocity({100, 0, 0});
    Seconds(0.5f);
    EXPECT_NEAR(box->Position().x, 50, 0.1f);

    figure->SetPosition({0, 300, 0});
    Seconds(0.5f);
    EXPECT_NEAR(box->Position().x, 100, 0.1f);
    EXPECT_NEAR(box->Position().y, 300, 0.1f);

    // The velocity belongs to the world and not to the box: after a turn by 90 degrees it still
    // covers 50 units along x.
    box->SetPosition({1000, 0, 0});
    box->SetAngle(90);
    Seconds(0.5f);
    EXPECT_NEAR(box->Position().x, 1050, 0.1f) << "the box must keep its velocity";
    EXPECT_NEAR(box->Angle(), 90, 0.1f);
}

TEST_F(Bodies, FallIndependentlyOfAParentWithABody) {
    Ground();
    Ref<SceneObject> upper = Box("Upper", {0, 300}, {40, 20});
    upper->Add<RigidBody>();
    Ref<SceneObject> lower = Box("Lower", {200, 100}, {40, 20});
    lower->SetParent(upper);
    lower->Add<RigidBody>();
    Seconds(3);
    EXPECT_NEAR(upper->Position().y, 10, 0.7f);
    // If the lower box also followed its parent, it would be dragged down by another 290 units.
    EXPECT_NEAR(lower->Position().y, 10, 0.7f);
    EXPECT_NEAR(lower->Position().x, 200, 0.7f);
}

TEST_F(Bodies, OwnTheCollidersBelowThemAlsoAfterANewParent) {
    Ground();
    Ref<SceneObject> box = Box("Box", {0, 300}, {40, 20});
    Ref<RigidBody> body = box->Add<RigidBody>();
    Ref<SceneObject> foot = Box("Foot", {500, 300}, {20, 60});
    EXPECT_FALSE(foot->Get<Collider>()->Body());

    // A collider belongs to the body above it in the hierarchy, so the new parent alone hands it
    // over.
    foot->SetParent(box);
    foot->SetLocalPosition({0, 0, 0});
    EXPECT_EQ(foot->Get<Collider>()->Body(), body);
    EXPECT_EQ(body->Colliders().size(), 2u);
    // Keeps the box from toppling off a foot that is 20 wide. The foot is 60 high, so the box
    // comes to rest at 30 instead of 10.
    body->SetFrozen(FreezeAxes::Rotation);
    Seconds(3);
    EXPECT_NEAR(box->Position().y, 30, 0.7f) << "the box must stand on its foot";

    foot->SetParent(nullptr);
    Seconds(1);
    EXPECT_NEAR(foot->Position().y, 30, 0.7f) << "without a body, the foot must not fall";
    EXPECT_EQ(body->Colliders().size(), 1u);
}

TEST_F(Bodies, LeaveTheirCollidersWhenDestroyed) {
    Ground();
    Ref<SceneObject> box = Box("Box", {0, 100}, {40, 20});
    Ref<RigidBody> body = box->Add<RigidBody>();
    Steps(2);
    // Destroys the component and leaves the object. The collider stays in the world without a
    // body, at about 99 after two steps of falling.
    Scene::Destroy(Ref<Component>(body));
    Ref<SceneObject> ball = Ball("Ball", {0, 300}, 10);
    ball->Add<RigidBody>();
    Seconds(3);
    EXPECT_GT(box->Position().y, 95);
    EXPECT_NEAR(ball->Position().y, box->Position().y + 20, 1) << "it must lie on the box, which floats now";
}

TEST_F(Bodies, AreMirroredAndScaledLikeTheirObjectsButNeverToNothing) {
    Ground();
    // A wedge that is high on its right side.
    std::vector<Vector2> wedge = {{-50, 0}, {50, 0}, {50, 80}};
    Ref<SceneObject> ramp = Scene::Create("Ramp");
    ramp->Add<PolygonCollider>()->Set(wedge);
    Ref<Collider> collider = ramp->Get<Collider>();
    // Drops a ray from height 1000. The ground gives 0 and a miss gives -1, so a greater value
    // means that the ramp was hit.
    auto heightAt = [](float x) {
        auto hit = Physics::Ray({x, 1000, 0}, {0, -1}, 2000);
        return hit ? hit->point.y : -1;
    };
    // 45 is 95 units from the thin end, and the slope is 80 / 100, so the height is 76. Mirrored,
    // the same height is found at -45. Scaled by 2 and 0.5, x = 90 corresponds to 45 and the
    // height halves to 38.
    EXPECT_NEAR(heightAt(45), 76, 0.3f);
    ramp->SetLocalScale({-1, 1, 1});
    EXPECT_NEAR(heightAt(-45), 76, 0.3f);
    ramp->SetLocalScale(1.f);
    ramp->SetEuler({0, 180, 0});
    EXPECT_NEAR(heightAt(-45), 76, 0.3f);
    ramp->SetEuler({0, 0, 0});
    ramp->SetLocalScale({2, 0.5f, 1});
    EXPECT_NEAR(heightAt(90), 38, 0.3f);
    EXPECT_NEAR(collider->Bounds().max.x, 100, 0.1f);
    // A scale of 0 must still leave a shape with some thickness, and the simulation must be able
    // to step with it.
    ramp->SetLocalScale({1, 0, 1});
    EXPECT_GT(heightAt(49), 2);
    Steps(2);
}

TEST_F(Bodies, PushOthersOutOfTheWayWhenKinematic) {
    Ground();
    Ref<SceneObject> truck = Box("Truck", {0, 50}, {200, 90});
    Ref<RigidBody> body = truck->Add<RigidBody>();
    body->SetKinematic(true);
    Ref<SceneObject> box = Box("Box", {150, 10}, {20, 20});
    box->Add<RigidBody>();
    Steps(10);
    float deepest = 0;
    for (int i = 0; i < 50; ++i) {
        truck->SetPosition(truck->Position() + Vector3(10, 0, 0));
        Steps(1);
        // The truck's right side is at its x + 100 and the box's left side at its x - 10, so a
        // positive value is the overlap.
        deepest = std::max(deepest, truck->Position().x + 110 - box->Position().x);
    }
    EXPECT_LT(deepest, 2);
    // 10 units per step are 500 per second, and the box must take on most of that. The truck,
    // which code puts in place, reports no velocity of its own.
    EXPECT_GT(box->Get<RigidBody>()->Velocity().x, 400);
    EXPECT_EQ(body->Velocity(), Vector3(0));
}

}  // namespace
