// Which contacts are reported, to which objects, and when.

#include "PhysicsFixture.h"

namespace {

// Checks which begin, stay and end events colliders cause, whom they reach, and in which step. The
// witness that Watch adds collects them as text, keeps the last contact and counts the stays.
// TakeEvents hands over what has gathered since the previous call, so the order of calls matters.
// Some objects are driven by physics and others placed by code, and contacts must be found for
// both. At 50 steps per second, moving 10 units in a step amounts to a speed of 500.
class Contacts : public PhysicsTest {
protected:
    static Ref<ContactWitness> Watch(const Ref<SceneObject>& object) { return object->Add<ContactWitness>(); }
    static Ref<RigidBody> Kinematic(const Ref<SceneObject>& object) {
        Ref<RigidBody> body = object->Add<RigidBody>();
        body->SetKinematic(true);
        return body;
    }
    // The step comes last, so the whole shift falls into one step and is seen as one movement.
    static void Move(const Ref<SceneObject>& object, Vector2 by) {
        object->SetPosition(object->Position() + Vector3(by, 0));
        Steps(1);
    }
};

TEST_F(Contacts, ReportTheSpeedBeforeTheHitToBothSides) {
    Ref<ContactWitness> ground = Watch(Ground());
    Ref<SceneObject> ball = Ball("Ball", {30, 200}, 10);
    Ref<RigidBody> body = ball->Add<RigidBody>();
    body->SetVelocity({0, -2000, 0});
    Ref<ContactWitness> witness = Watch(ball);
    Steps(20);
    EXPECT_EQ(witness->TakeEvents(), "begin Ground");
    EXPECT_EQ(ground->TakeEvents(), "begin Ball");
    // Gravity adds to the 2000 on the way down, hence the range from 2000 to 2120. The speed is
    // the one before the collision, which would otherwise have slowed or reversed it. The ground
    // gets the same speed with the opposite sign.
    EXPECT_NEAR(witness->last.relativeVelocity.y, -2060, 60);
    EXPECT_NEAR(ground->last.relativeVelocity.y, 2060, 60);
    // The normal points towards the side that gets the report: up for the ball, down for the
    // ground.
    EXPECT_NEAR(witness->last.normal.y, 1, 0.01f);
    EXPECT_NEAR(ground->last.normal.y, -1, 0.01f);
    EXPECT_NEAR(witness->last.point.x, 30, 1);
    EXPECT_NEAR(witness->last.point.y, 0, 1.5f);
    EXPECT_EQ(witness->last.OwnBody(), body);
    EXPECT_FALSE(witness->last.OtherBody());
}

TEST_F(Contacts, AreReportedInEveryStepEvenBetweenSleepingBodies) {
    Ground();
    Ref<SceneObject> box = Box("Box", {0, 10}, {40, 20});
    box->Add<RigidBody>();
    Ref<ContactWitness> witness = Watch(box);
    // Long enough for the box to come to rest and for Box2D to put it to sleep. The stays must
    // still arrive once per step.
    Seconds(3);
    witness->stays = 0;
    Steps(100);
    EXPECT_EQ(witness->stays, 100);
    box->SetPosition({0, 300, 0});
    Steps(2);
    EXPECT_EQ(witness->TakeEvents(), "begin Ground, end Ground");
}

TEST_F(Contacts, AreReportedToTheObjectWithTheBodyOrElseTheCollider) {
    Ref<SceneObject> weapon = Scene::Create("Weapon");
    Kinematic(weapon);
    Ref<SceneObject> blade = Box("Blade", {0, 0}, {20, 20});
    blade->SetParent(weapon);
    Ref<SceneObject> figure = Scene::Create("Figure");
    Ref<SceneObject> limb = Box("Limb", {100, 0}, {20, 20});
    limb->SetParent(figure);
    Ref<ContactWitness> onWeapon = Watch(weapon), onBlade = Watch(blade), onFigure = Watch(figure),
                        onLimb = Watch(limb), alsoOnLimb = Watch(limb);
    Steps(1);
    // The blade now spans 80 to 100 and overlaps the limb, which begins at 90.
    Move(weapon, {90, 0});
    // The blade has a body above it, so the weapon gets the report and the blade none. The limb
    // has no body above it, so it gets its own, and the figure none. The text names the collider's
    // object: the limb hears of Blade, not of Weapon.
    EXPECT_EQ(onWeapon->TakeEvents(), "begin Limb");
    EXPECT_EQ(onBlade->TakeEvents(), "");
    EXPECT_EQ(onFigure->TakeEvents(), "");
    EXPECT_EQ(onLimb->TakeEvents(), "begin Blade");
    EXPECT_EQ(alsoOnLimb->TakeEvents(), "begin Blade");
}

// Contacts of objects that are moved by code and not by physics. Box2D alone reports none of them.
TEST_F(Contacts, OfObjectsMovedByCodeAreFoundEvenInAJump) {
    // Eight variants: without and with a body, solid and trigger, straight and turned. The events
    // must be the same apart from the word "trigger".
    for (bool hasBody : {false, true}) {
        for (bool isTrigger : {false, true}) {
            for (bool isTurned : {false, true}) {
                SCOPED_TRACE(testing::Message() << hasBody << isTrigger << isTurned);
                Ref<SceneObject> arrow = Box("Arrow", {-60, 0}, {40, 4});
                if (hasBody) Kinematic(arrow);
                Ref<SceneObject> limb = Box("Limb", {0, 0}, {4, 100});
                limb->Get<Collider>()->SetTrigger(isTrigger);
                Ref<ContactWitness> witness = Watch(arrow), onLimb = Watch(limb);
                Steps(2);
                EXPECT_EQ(witness->TakeEvents(), "");
                if (isTurned) arrow->SetAngle(20);
                // The arrow covers -80 to -40 before the move and 40 to 80 after it. It overlaps
                // the limb at neither end, so the hit must be found on the path between.
                Move(arrow, {120, 0});
                std::string kind = isTrigger ? "trigger " : "";
                EXPECT_EQ(witness->TakeEvents(), kind + "begin Limb");
                EXPECT_EQ(onLimb->TakeEvents(), kind + "begin Arrow");
                EXPECT_NEAR(witness->last.point.x, -2, isTurned ? 4 : 0.5f) << "where the arrow first hit";
                // 120 units in one step of 0.02 s.
                EXPECT_NEAR(witness->last.relativeVelocity.x, 6000, 1);
                Steps(1);
                EXPECT_EQ(witness->TakeEvents(), kind + "end Limb");
                // Passing through counts as a begin and an end, without a stay.
                EXPECT_EQ(witness->stays + witness->triggerStays, 0);

                Move(arrow, {-60, 0});
                Steps(10);
                EXPECT_EQ(witness->TakeEvents(), kind + "begin Limb");
                // The step that begins the contact isn't a stay, so ten further steps give ten.
                EXPECT_EQ(isTrigger ? witness->triggerStays : witness->stays, 10) << "also while at rest";
                Scene::DestroyNow(arrow);
                Scene::DestroyNow(limb);
            }
        }
    }
}

TEST_F(Contacts, OfTwoThatMoveThroughEachOther) {
    Ref<SceneObject> left = Box("Left", {-50, 0}, {10, 10}), right = Box("Right", {50, 0}, {10, 10});
    Ref<ContactWitness> witness = Watch(left);
    Steps(2);
    // The two swap places within one step and overlap neither before nor after. Their movement
    // relative to each other shows the hit, halfway at 0.
    left->SetPosition({50, 0, 0});
    right->SetPosition({-50, 0, 0});
    Steps(1);
    EXPECT_EQ(witness->TakeEvents(), "begin Right");
    EXPECT_NEAR(witness->last.point.x, 0, 1);
}

TEST_F(Contacts, AreNotReportedOnTheWayToADistantPlace) {
    Ref<SceneObject> arrow = Box("Arrow", {0, 0}, {40, 4});
    Box("Wall", {500, 0}, {4, 100});
    Ref<ContactWitness> witness = Watch(arrow);
    Steps(2);
    // A jump of 120 counts as movement in the test with the arrow and the limb, but 1000 counts as
    // being put elsewhere, so the wall on the way isn't hit.
    Move(arrow, {1000, 0});
    EXPECT_EQ(witness->TakeEvents(), "");
    // An object that is created and then placed elsewhere touches nothing on the way.
    Ref<SceneObject> late = Scene::Create("Late");
    Kinematic(late);
    late->Add<BoxCollider>();
    late->SetPosition({620, 0, 0});
    Ref<ContactWitness> onLate = Watch(late);
    Steps(2);
    EXPECT_EQ(onLate->TakeEvents(), "");
}

TEST_F(Contacts, UseTheCurrentPositionOfAMovedLimb) {
    Ref<SceneObject> limb = Box("Limb", {0, 0}, {20, 20}, "Character");
    Ref<ContactWitness> witness = Watch(limb);
    // Twenty moves of 10 bring the limb to 200. Searches must find it there and no longer where it
    // was created.
    for (int i = 0; i < 20; ++i) Move(limb, {10, 0});
    EXPECT_EQ(Physics::Within(Rect::Around({200, 0}, {4, 4})).size(), 1u);
    EXPECT_EQ(Physics::Within(Rect::Around({0, 0}, {4, 4})).size(), 0u);

    for (int i = 0; i < 20; ++i) Move(limb, {10, 0});
    Box("Late", {300, 0}, {10, 40}, "Weapon");  // the limb has already passed this place
    // The path of a step starts where the previous step ended. This one leads from 400 to 401 and
    // doesn't touch the new weapon at 300.
    Move(limb, {1, 0});
    EXPECT_EQ(witness->TakeEvents(), "");
    // The ball spans 400 to 410 and appears inside the limb. Neither moves in this step, but the
    // contact must still begin.
    Ball("Ball", {405, 0}, 5, "Weapon");
    Steps(1);
    EXPECT_EQ(witness->TakeEvents(), "begin Ball");
}

TEST_F(Contacts, OfFastBodiesWithThinTriggers) {
    Ref<SceneObject> ball = Ball("Ball", {0, 0}, 5);
    Ref<RigidBody> body = ball->Add<RigidBody>();
    body->SetUseGravity(false);
    Ref<ContactWitness> witness = Watch(ball);
    // The ball is 10 wide and advances 50 units per step, so it stands near 200 and then near 250
    // and overlaps the ring at 213 in neither place. The events must still come in pairs, in the
    // order of the rings, and the triggers must not slow the ball.
    for (float x : {213.f, 338.f, 491.f}) Box("Ring", {x, 0}, {2, 100})->Get<Collider>()->SetTrigger(true);
    body->SetVelocity({2500, 0, 0});
    Steps(20);
    EXPECT_EQ(witness->TakeEvents(),
              "trigger begin Ring, trigger end Ring, trigger begin Ring, trigger end Ring, "
              "trigger begin Ring, trigger end Ring");
    EXPECT_NEAR(body->Velocity().x, 2500, 1);
}

TEST_F(Contacts, OfAWeaponThatCodeTurnsAlongItsFlight) {
    // The handle is solid and bounces off the wall. The blade is a trigger, and cuts the limb.
    Ground();
    Box("Limb", {600, 250}, {14, 200}, "Character");
    Box("Wall", {1200, 500}, {100, 1000}, "Ground");
    Ref<SceneObject> axe = Scene::Create("Axe");
    axe->SetPosition({0, 300, 0});
    axe->SetLayer("Weapon");
    Ref<RigidBody> body = axe->Add<RigidBody>();
    // This layer doesn't collide with Character, so the handle passes the limb and leaves it to
    // the blade.
    Ref<SceneObject> handle = Box("Handle", {0, 300}, {60, 6}, "IgnoreCharacterCollisions");
    Ref<SceneObject> blade = Box("Blade", {30, 300}, {12, 30}, "Weapon");
    for (const Ref<SceneObject>& part : {handle, blade}) part->SetParent(axe);
    blade->Get<Collider>()->SetTrigger(true);
    handle->Get<Collider>()->SetBounciness(0.5f);
    body->SetDrag(0, 0);
    body->SetVelocity({1600, 200, 0});
    Ref<ContactWitness> witness = axe->Add<ContactWitness>();
    float fastest = 0;
    for (int i = 0; i < 45; ++i) {
        // Turning the axe by code before each step must not break its contact with the limb into
        // several.
        axe->LookAlong(body->Velocity());
        Steps(1);
        // After 31 steps of 32 units the axe is near 990. It has passed the limb at 600 but not
        // yet reached the wall's face at 1150.
        if (i == 30) {
            EXPECT_EQ(witness->TakeEvents(), "trigger begin Limb, trigger end Limb");
        }
        // The axe flies to the right, so the lowest speed along x is the fastest return. It stays
        // 0 until the handle has bounced.
        fastest = std::min(fastest, body->Velocity().x);
    }
    EXPECT_LT(fastest, -500);
    // The blade may touch the wall as well and add events of its own, so the text is searched and
    // not compared.
    EXPECT_THAT(witness->TakeEvents(), testing::HasSubstr("begin Wall"));
}

TEST_F(Contacts, BeginAnewWhenASolidThingTurnsIntoATriggerAndBack) {
    for (bool isDynamic : {true, false}) {
        Ref<SceneObject> ground = Ground();
        // The box reaches half a unit into the ground, and the frozen Y axis holds it there. As a
        // trigger it would otherwise fall through when dynamic.
        Ref<SceneObject> box = Box("Box", {0, 9.5f}, {40, 20});
        Ref<RigidBody> body = box->Add<RigidBody>();
        body->SetKinematic(!isDynamic);
        body->SetFrozen(FreezeAxes::Y);
        Ref<ContactWitness> witness = Watch(box);
        Steps(2);
        box->SetPosition({5, 9.5f, 0});
        Steps(3);
        EXPECT_EQ(witness->TakeEvents(), "begin Ground");
        // The change must end the solid contact before the trigger contact begins. Changing back
        // below does the reverse.
        box->Get<Collider>()->SetTrigger(true);
        Steps(3);
        EXPECT_EQ(witness->TakeEvents(), "end Ground, trigger begin Ground");
        // A new bounciness changes the surface and not the contact, so no event may follow.
        ground->Get<Collider>()->SetBounciness(0.5f);
        Steps(3);
        EXPECT_EQ(witness->TakeEvents(), "");
        box->Get<Collider>()->SetTrigger(false);
        Steps(3);
        EXPECT_EQ(witness->TakeEvents(), "trigger end Ground, begin Ground");
        Scene::DestroyNow(box);
        Scene::DestroyNow(ground);
    }
}

TEST_F(Contacts, GoOnWhenABodyBecomesKinematicWhereItLies) {
    Ground();
    Ref<SceneObject> box = Box("Box", {0, 10}, {40, 20});
    Ref<RigidBody> body = box->Add<RigidBody>();
    Ref<ContactWitness> witness = Watch(box);
    Seconds(2);
    body->SetKinematic(true);
    Seconds(1);
    body->SetKinematic(false);
    Seconds(1);
    // One begin and no end: neither switch may interrupt the contact.
    EXPECT_EQ(witness->TakeEvents(), "begin Ground");
}

TEST_F(Contacts, LetTheirHandlersChangeEverything) {
    Ground();
    // Each box does something else to the world as it lands.
    std::vector<std::function<void(const Contact&)>> reactions = {
        [](const Contact& contact) { Scene::DestroyNow(&contact.own->Object()); },
        [](const Contact& contact) { Scene::Destroy(Ref<Component>(contact.OwnBody())); },
        [](const Contact& contact) { contact.OwnBody()->SetKinematic(true); },
        [](const Contact& contact) { contact.own->SetTrigger(true); },
        [](const Contact& contact) { contact.own->SetEnabled(false); },
        [](const Contact& contact) { contact.own->Object().SetLayer("IgnoreCollisions"); },
        [](const Contact& contact) { contact.own->Object().SetParent(&contact.other->Object()); },
        [](const Contact& contact) { contact.own->Object().Add<HingeJoint>(); },
        [](const Contact& contact) {
            Scene::Instantiate(Ref<SceneObject>(&contact.own->Object()), {-500, 500, 0});
        },
        [](const Contact& contact) { contact.own->Object().SetActive(false); },
    };
    std::vector<Ref<SceneObject>> boxes;
    // The index ties a box to its reaction and to the checks below.
    for (std::size_t i = 0; i < reactions.size(); ++i) {
        Ref<SceneObject> box = Box("Box", {float(i) * 100, 100}, {40, 20});
        box->Add<RigidBody>();
        Watch(box)->also = reactions[i];
        boxes.push_back(box);
    }
    // The boxes land after about 0.43 s. That leaves more than a second for those that lose their
    // hold to fall below -100.
    Seconds(1.5f);
    EXPECT_FALSE(boxes[0]);
    // Boxes 1 and 2 stay where they landed, without a body or with a kinematic one. Boxes 3 to 5
    // no longer collide with the ground and drop through it.
    EXPECT_NEAR(boxes[1]->Position().y, 10, 3);
    EXPECT_NEAR(boxes[2]->Position().y, 10, 3);
    EXPECT_LT(boxes[3]->Position().y, -100);
    EXPECT_LT(boxes[4]->Position().y, -100);
    EXPECT_LT(boxes[5]->Position().y, -100);
    EXPECT_NEAR(boxes[6]->Position().y, 10, 3);
    EXPECT_NEAR(boxes[7]->Position().y, 10, 12);
    // Unlike box 0, this one still exists and is merely inactive, so its reference can be used.
    EXPECT_FALSE(boxes[9]->IsLive());
}

TEST_F(Contacts, OfDestroyedObjectsAreNotReported) {
    // The arrow hits three limbs in the same step. The first contact destroys all of them, so the other two
    // must not be reported.
    Ref<SceneObject> arrow = Box("Arrow", {-50, 0}, {40, 40});
    std::vector<Ref<SceneObject>> limbs;
    for (int i = 0; i < 3; ++i) limbs.push_back(Box("Limb", {0, float(i) * 10}, {10, 10}));
    Ref<ContactWitness> witness = Watch(arrow);
    witness->also = [&](const Contact&) {
        for (const Ref<SceneObject>& limb : limbs)
            if (limb) Scene::DestroyNow(limb);
    };
    Steps(2);
    Move(arrow, {50, 0});
    Steps(3);
    // The destroyed limbs cause no end either, although the first contact had begun.
    EXPECT_EQ(witness->TakeEvents(), "begin Limb");
}

TEST_F(Contacts, FollowLayersAndSwitchesAndIgnoredPairs) {
    Ref<SceneObject> weapon = Box("Weapon", {0, 0}, {40, 40}, "Weapon");
    Kinematic(weapon);
    Ref<SceneObject> limb = Box("Limb", {20, 0}, {40, 40}, "CharacterParts");
    Ref<Collider> collider = limb->Get<Collider>();
    Ref<ContactWitness> witness = Watch(weapon);
    Steps(2);
    // The two overlap from the start, but Weapon and CharacterParts don't collide. Nothing moves
    // in this test: the events come from changes of layer, switch or ignored pair.
    EXPECT_EQ(witness->TakeEvents(), "");
    limb->SetLayer("Character");
    Steps(2);
    EXPECT_EQ(witness->TakeEvents(), "begin Limb");
    limb->SetLayer("CharacterParts");
    Steps(2);
    EXPECT_EQ(witness->TakeEvents(), "end Limb");
    limb->SetLayer("Character");
    Steps(2);
    collider->SetEnabled(false);
    Steps(2);
    EXPECT_EQ(witness->TakeEvents(), "begin Limb, end Limb");
    collider->SetEnabled(true);
    Steps(2);
    collider->Ignore(weapon->Get<Collider>());
    Steps(2);
    EXPECT_EQ(witness->TakeEvents(), "begin Limb, end Limb");
    // The pair is ignored from both sides, so the weapon's collider can lift what the limb's
    // collider has set.
    weapon->Get<Collider>()->Ignore(collider, false);
    Steps(2);
    EXPECT_EQ(witness->TakeEvents(), "begin Limb");
}

TEST_F(Contacts, AreNotReportedBetweenScenery) {
    Ref<ContactWitness> witness = Watch(Box("Wall", {0, 0}, {40, 40}));
    // The two overlap, but neither has a body or has been moved, so no event comes. Later the wall
    // gets its report although it is the other box that moves.
    Ref<SceneObject> other = Box("Other", {10, 0}, {40, 40});
    Steps(3);
    EXPECT_EQ(witness->TakeEvents(), "");
    other->SetPosition({12, 0, 0});
    Steps(1);
    EXPECT_EQ(witness->TakeEvents(), "begin Other") << "code has moved it, so it is no longer scenery";
}

TEST_F(Contacts, OfATriggerWithASleepingBodyAreReported) {
    // A trigger that code lays over a sleeping body, and takes away again.
    Ground();
    Ref<SceneObject> box = Box("Box", {0, 10}, {40, 20});
    box->Add<RigidBody>();
    Ref<SceneObject> zone = Box("Zone", {500, 45}, {60, 60});
    zone->Get<Collider>()->SetTrigger(true);
    Ref<ContactWitness> witness = Watch(zone);
    Seconds(3);
    // At 200 the zone's left side is at 170, clear of the box. The next move takes it to 10, where
    // it overlaps the box between heights 15 and 20 and stays above the ground.
    Move(zone, {-300, 0});
    Move(zone, {-190, 0});
    EXPECT_EQ(witness->TakeEvents(), "trigger begin Box");
    // Nothing moves here and the box may sleep, but a stay must still come in each step.
    Steps(200);
    EXPECT_EQ(witness->triggerStays, 200);
    Move(zone, {300, 0});
    Steps(2);
    EXPECT_EQ(witness->TakeEvents(), "trigger end Box");
}

TEST_F(Contacts, HappenOnlyBetweenCollidingLayers) {
    EXPECT_TRUE(Physics::LayersCollide(Physics::Layer("Weapon"), Physics::Layer("Character")));
    EXPECT_TRUE(Physics::LayersCollide(Physics::Layer("Character"), Physics::Layer("Weapon")));
    for (auto [a, b] : {std::pair{"Character", "Ground"},
                        {"Character", "CharacterParts"},
                        {"Weapon", "Weapon"},
                        {"CharacterParts", "CharacterParts"},
                        {"Character", "IgnoreCharacterCollisions"},
                        {"Turkey", "Turkey"},
                        {"CuttingZone", "Character"},
                        {"IgnoreCollisions", "Ground"}})
        EXPECT_FALSE(Physics::LayersCollide(Physics::Layer(a), Physics::Layer(b))) << a << " " << b;
    // Checked before the unknown name is used, so the single error below must come from that name,
    // which falls back to layer 0.
    EXPECT_TRUE(errors.empty());
    EXPECT_EQ(Physics::Layer("Nowhere"), 0);
    EXPECT_EQ(std::exchange(errors, {}).size(), 1u);
    EXPECT_EQ(Physics::LayerName(Physics::Layer("Weapon")), "Weapon");
}

}  // namespace
