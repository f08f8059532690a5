// Rays, shape casts and searches in an area, exact to one unit.

#include "PhysicsFixture.h"

namespace {

// Checks the queries on the physics world: rays, shapes moved along a line, searches in an area,
// and closest points. A test places shapes whose edges follow from simple sums, asks, and compares
// names, distances or points. Reaches that end just before or just after an edge pin it down.
// Queries see what code has changed at once, without a step in between.
class Casts : public PhysicsTest {};

TEST_F(Casts, HitShapesAtTheRightPoint) {
    Box("Box", {100, 0}, {20, 40});
    Ball("Ball", {0, 100}, 15);
    Ref<SceneObject> tilted = Box("Tilted", {-100, 0}, {20, 20});
    tilted->SetAngle(45);

    struct Case {
        std::string what;
        std::optional<CastHit> hit;
        const char* name;
        // How far the shape's centre travels until it touches. The box's face is at 90, so a
        // circle of radius 30 goes 60. The ball's underside is at 85, so a box 20 high goes 75.
        float distance;
        Vector2 point, normal;
    };
    // Half the diagonal of a 20 by 20 box, about 14.14. That is how far its corner reaches when it
    // is turned by 45 degrees.
    const float DIAGONAL = 10 * std::sqrt(2.f);
    for (const Case& one : {
             // The direction is 5 long, but the distance is still 90 units: its length must not
             // matter.
             Case{"ray to a box", Physics::Ray({0, 0, 0}, {5, 0}, 1000), "Box", 90, {90, 0}, {-1, 0}},
             Case{"ray to a ball", Physics::Ray({0, 0, 0}, {0, 1}, 1000), "Ball", 85, {0, 85}, {0, -1}},
             Case{"ray to a corner",
                  Physics::Ray({0, 0, 0}, {-1, 0}, 1000),
                  "Tilted",
                  100 - DIAGONAL,
                  {-100 + DIAGONAL, 0},
                  {1, 0}},
             Case{"from far away",
                  Physics::Ray({-9900, -10000, 0}, {1, 1}, 20000),
                  "Box",
                  Distance({-9900, -10000}, {90, -10}),
                  {90, -10},
                  {-1, 0}},
             Case{"circle to a box",
                  Physics::CircleCast({0, 0, 0}, 30, {1, 0}, 1000),
                  "Box",
                  60,
                  {90, 0},
                  {-1, 0}},
             Case{"circle to a ball",
                  Physics::CircleCast({0, 0, 0}, 30, {0, 1}, 1000),
                  "Ball",
                  55,
                  {0, 85},
                  {0, -1}},
             Case{"box to a ball",
                  Physics::BoxCast({0, 0, 0}, {10, 20}, 0, {0, 1}, 1000),
                  "Ball",
                  75,
                  {0, 85},
                  {0, -1}},
             Case{"box on its corner",
                  Physics::BoxCast({0, 0, 0}, {20, 20}, 45, {1, 0}, 1000),
                  "Box",
                  90 - DIAGONAL,
                  {90, 0},
                  {-1, 0}},
             Case{"already there",
                  Physics::CircleCast({95, 0, 0}, 5, {1, 0}, 100),
                  "Box",
                  0,
                  {95, 0},
                  {-1, 0}},
         }) {
        SCOPED_TRACE(one.what);
        ASSERT_TRUE(one.hit);
        EXPECT_EQ(one.hit->collider->Name(), one.name);
        EXPECT_NEAR(one.hit->distance, one.distance, 0.2f);
        // A circle that starts inside the box has no path, so its point and normal aren't
        // compared.
        if (one.distance > 0) {
            EXPECT_LT(Distance(Flat(one.hit->point), one.point), 1);
            // The sides that meet at the tilted corner have normals 45 degrees off the expected
            // one. Their dot product with it is 0.707, so either passes.
            EXPECT_GT(glm::dot(Flat(one.hit->normal), one.normal), 0.7f);
        }
    }
    // One unit short of the face at 90, then one unit above the top at 20, then a direction
    // without length, which hits nothing.
    EXPECT_FALSE(Physics::Ray({0, 0, 0}, {1, 0}, 89));
    EXPECT_FALSE(Physics::Ray({0, 21, 0}, {1, 0}, 1000));
    EXPECT_FALSE(Physics::Ray({0, 0, 0}, {0, 0}, 1000));
}

TEST_F(Casts, FindMovedObjectsAtTheirNewPlaceAtOnce) {
    Ref<SceneObject> box = Box("Box", {100, 0}, {20, 40});
    Ref<SceneObject> body = Ball("Body", {0, 100}, 15);
    body->Add<RigidBody>();
    Steps(1);
    box->SetPosition({200, 0, 0});
    body->SetPosition({0, 300, 0});
    // No step has run since the moves. The box's face is now at 200 - 10 and the ball's underside
    // at 300 - 15.
    EXPECT_NEAR(Physics::Ray({0, 0, 0}, {1, 0}, 1000)->distance, 190, 0.2f);
    EXPECT_NEAR(Physics::Ray({0, 0, 0}, {0, 1}, 1000)->distance, 285, 0.2f);
    box->SetActive(false);
    EXPECT_FALSE(Physics::Ray({0, 0, 0}, {1, 0}, 1000));
}

TEST_F(Casts, ObeyTheirFilter) {
    Ref<SceneObject> figure = Scene::Create("Figure");
    Ref<SceneObject> limb = Box("Limb", {100, 0}, {20, 40}, "Character");
    limb->SetParent(figure);
    Box("Ring", {200, 0}, {20, 40}, "Weapon")->Get<Collider>()->SetTrigger(true);
    Box("Wall", {300, 0}, {20, 40}, "Ground");
    auto names = [](const CastFilter& filter) {
        std::string found;
        for (const CastHit& hit : Physics::RayAll({0, 0, 0}, {1, 0}, 1000, filter))
            found += hit.collider->Name() + " ";
        return found;
    };
    EXPECT_EQ(names({}), "Limb Ring Wall ");
    EXPECT_EQ(names({.layers = Physics::LayerMask({"Ground", "Weapon"})}), "Ring Wall ");
    EXPECT_EQ(names({.triggers = false}), "Limb Wall ");
    // Leaves out what hangs below the figure, here the limb.
    EXPECT_EQ(names({.ignoreBelow = figure}), "Ring Wall ");
    // Keeps what the Weapon layer collides with. Weapons don't collide with each other, so the
    // ring drops out.
    EXPECT_EQ(names({.asLayer = Physics::Layer("Weapon")}), "Limb Wall ");
    EXPECT_EQ(names({.accept = [](Collider& collider) { return collider.Name() == "Wall"; }}), "Wall ");
}

TEST_F(Casts, SweepAWholeBodyOntoTheGround) {
    Ground(-20);
    Ref<SceneObject> shell = Scene::Create("Shell");
    shell->SetPosition({0, 100, 0});
    shell->SetLayer("Weapon");
    Ref<RigidBody> body = shell->Add<RigidBody>();
    shell->Add<CircleCollider>()->Set(10);
    Ref<SceneObject> foot = Box("Foot", {0, 80}, {10, 10}, "Weapon");
    foot->SetParent(shell);
    Box("OtherWeapon", {0, 50}, {10, 10}, "Weapon");
    // The body's colliders move together and ignore each other, and the other weapon is in a layer
    // that doesn't collide with theirs. The foot's underside is at 75 and the ground at -20, so
    // the foot lands first, after 95 units.
    auto hit = body->Sweep({0, -1}, 1000);
    ASSERT_TRUE(hit);
    EXPECT_EQ(hit->collider->Name(), "Ground");
    EXPECT_NEAR(hit->distance, 95, 0.2f);
    EXPECT_FALSE(body->Sweep({0, -1}, 90));
}

TEST_F(Casts, FindWhatLiesInAnArea) {
    Box("Box", {100, 0}, {20, 20});
    Ball("Ball", {0, 100}, 15);
    auto names = [](const std::vector<Ref<Collider>>& colliders) {
        std::string found;
        for (const Ref<Collider>& collider : colliders) found += collider->Name() + " ";
        return found;
    };
    // The ball begins 85 units from the origin and the box 90.
    EXPECT_EQ(names(Physics::WithinCircle({0, 0, 0}, 89)), "Ball ");
    EXPECT_EQ(names(Physics::WithinCircle({0, 0, 0}, 91)), "Box Ball ");
    EXPECT_EQ(names(Physics::WithinCircle({0, 0, 0}, 84)), "");
    EXPECT_EQ(names(Physics::Within({{-50, -50}, {91, 50}})), "Box ");
    // The nearest corner, (11, 111), is 15.6 from the ball's centre and so just outside its radius
    // of 15, while the bounds reach to (15, 115).
    EXPECT_EQ(names(Physics::Within({{11, 111}, {20, 120}})), "") << "in its bounding box, not in the ball";
}

TEST_F(Casts, FindClosestPoints) {
    Ref<Collider> ball = Ball("Ball", {0, 100}, 10)->Get<Collider>();
    EXPECT_LT(Distance(ball->ClosestPoint({0, 0, 7}), Vector3(0, 90, 7)), 0.1f);
    EXPECT_EQ(ball->ClosestPoint({3, 101, 0}), Vector3(3, 101, 0)) << "a point inside is closest to itself";
    // The bounds are a square, so the closest point is its corner, which the ball itself doesn't
    // reach.
    EXPECT_LT(Distance(ball->ClosestPointOnBounds({100, 200, 0}), Vector3(10, 110, 0)), 0.1f);
    EXPECT_EQ(ball->Bounds().Size().x, 20);
    EXPECT_EQ(ball->Outline().size(), 16u);

    Ref<SceneObject> star = Scene::Create("Star");  // twelve corners, six of them concave
    std::vector<Vector2> points;
    // Even corners are 50 from the centre and odd ones 20. The sides of the convex outline pass
    // about 43 from the centre, so the inner corners vanish and 6 remain.
    for (int i = 0; i < 12; ++i) points.push_back((i % 2 ? 20.f : 50.f) * Direction(float(i) * 30));
    star->Add<PolygonCollider>()->Set(points);
    EXPECT_EQ(star->Get<Collider>()->Outline().size(), 6u);
    EXPECT_LT(Distance(star->Get<Collider>()->ClosestPoint({100, 0, 0}), Vector3(50, 0, 0)), 0.1f);
}

}  // namespace
