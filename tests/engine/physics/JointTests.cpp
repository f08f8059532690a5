// Hinges and springs: their limits, their strength, and what happens when a connected body is destroyed.

#include "PhysicsFixture.h"

namespace {

// Joint behaviour is checked by building small sets of bodies, running the scene for a fixed
// number of frames and comparing poses with values worked out beforehand. The hinge tests about
// limits, turning and destruction share Rods, which returns two rods with their hinge as a Pair;
// the blueprint, chain and spring tests build their own bodies. Tests that loop over cases within
// one scene destroy what they made after each case, so that the next one starts without it.
class Joints : public PhysicsTest {
protected:
    // Two rods joined by a hinge, like an arm and its forearm.
    struct Pair {
        Ref<SceneObject> upper, lower;
        Ref<HingeJoint> hinge;
        // Counted from the upper rod to the lower one and wrapped at 180: rods at -170 and 175
        // give -15, not 345. These are world angles, so in a mirrored figure the sign is reversed.
        float Angle() const { return AngleBetween(upper->Angle(), lower->Angle()); }
    };
    static Pair Rods(float upperAngle, float lowerAngle, const Ref<SceneObject>& parent = nullptr) {
        Pair pair{Scene::Create("Upper", parent), Scene::Create("Lower", parent), {}};
        for (const Ref<SceneObject>& rod : {pair.upper, pair.lower}) {
            // Shifting the 50 wide box by 25 puts the rod's origin at its near end, so the origin
            // serves as the pivot.
            rod->Add<BoxCollider>()->Set({50, 10}, {25, 0});
            rod->SetLayer("CharacterParts");
        }
        pair.upper->SetLocalAngle(upperAngle);
        // The lower rod starts at the far end of the upper one, in the parent's space, so that the
        // pair also fits together under a mirrored parent.
        pair.lower->SetLocalPosition(Vector3(50.f * Direction(upperAngle), 0));
        pair.lower->SetLocalAngle(lowerAngle);
        pair.upper->Add<RigidBody>()->SetMass(100);
        pair.lower->Add<RigidBody>()->SetMass(40);
        // The hinge belongs to the lower rod. Both bodies must exist by now, because the hinge
        // joins this object's body to the one passed to Connect.
        pair.hinge = pair.lower->Add<HingeJoint>();
        pair.hinge->Connect(pair.upper->Get<RigidBody>());
        return pair;
    }
};

TEST_F(Joints, LimitTheTurnAroundAGivenAngle) {
    struct Case {
        float upper, lower;  // angles at the start
        // The angle between the rods from which the limits count: with -90, limits of -30 and 30
        // allow -120 to -60. The second case starts outside that range, at 0, and must be brought
        // into it.
        float zero;
        float least, most;  // limits of the angle between the rods
    };
    for (Case one :
         {Case{0, 0, 0, -30, 30}, Case{0, 0, -90, -120, -60}, Case{-170, 175, 0, -30, 30},
          Case{170, -175, 0, -30, 30}, Case{100, 10, -90, -120, -60}, Case{350, 10, 20, -10, 50}}) {
        for (bool isMirrored : {false, true}) {
            SCOPED_TRACE(testing::Message() << one.upper << " " << one.lower << " " << isMirrored);
            Ref<SceneObject> figure = Scene::Create("Figure");
            // Half a turn about the y axis mirrors the figure, so a positive turn inside it
            // appears as a negative one in the world.
            if (isMirrored) figure->SetEuler({0, 180, 0});
            Pair pair = Rods(one.upper, one.lower, figure);
            pair.hinge->SetLimits(-30, 30, one.zero);
            Ref<RigidBody> upper = pair.upper->Get<RigidBody>(), lower = pair.lower->Get<RigidBody>();
            // Only the lower rod may move, and without gravity nothing but the torque presses it
            // against a limit.
            upper->SetKinematic(true);
            lower->SetUseGravity(false);
            Steps(2);
            // The second push starts at the limit that the first one reached, so the rod crosses
            // the whole allowed range.
            for (float push : {1.f, -1.f}) {
                for (int i = 0; i < 150; ++i) {
                    lower->AddTorque(push * 40, ForceMode::Acceleration);
                    Steps(1);
                }
                float turn = isMirrored ? -pair.Angle() : pair.Angle();
                // The torque acts in world space. In a mirrored figure a positive push therefore
                // lowers the angle and ends at the least limit.
                float limit = (push > 0) != isMirrored ? one.most : one.least;
                EXPECT_NEAR(turn, limit, 2.2f);
            }
            Scene::DestroyNow(figure);
        }
    }
}

TEST_F(Joints, KeepTheirAngleWhenCodeTurnsThePairRound) {
    Ref<SceneObject> figure = Scene::Create("Figure");
    Pair pair = Rods(80, 100, figure);
    pair.hinge->SetLimits(-30, 30, 0.f);
    for (const Ref<SceneObject>& rod : {pair.upper, pair.lower}) rod->Get<RigidBody>()->SetUseGravity(false);
    Steps(5);
    // At 90 the rods stand at 170 and 190, on either side of the wrap at 180, and the angle
    // between them must still be 20. The jump itself must not be taken for a spin either.
    for (float angle : {90.f, 180.f, 270.f, 355.f, 170.f}) {
        figure->SetAngle(angle);
        Steps(1);
        EXPECT_NEAR(pair.Angle(), 20, 1) << angle;
        EXPECT_LT(std::abs(pair.lower->Get<RigidBody>()->Spin()), 0.5f) << angle;
    }
}

TEST_F(Joints, ComeFromBlueprintsAndHoldTheCopyTogether) {
    Ref<SceneObject> blueprint = Resources::MakeBlueprint(ParseJson(R"({
        "name": "Chain",
        "children": [
            {"name": "Hook", "layer": "CharacterParts", "components": [
                {"component": "RigidBody", "isKinematic": true}]},
            {"name": "Link", "layer": "CharacterParts", "position": [50, 0], "components": [
                {"component": "BoxCollider", "size": [60, 10], "isTrigger": false, "friction": 0.2},
                {"component": "RigidBody", "mass": 12, "frozen": "None", "drag": 0.5, "maxSpin": 15},
                {"component": "HingeJoint", "connected": "Hook", "anchor": [-50, 0], "hasLimits": true,
                 "lower": -60, "upper": 60}]}]})"));
    // The first copy still exists when the second is made, so a hinge that looked up "Hook" in the
    // whole scene could find the wrong one.
    for (float x : {0.f, 500.f}) {
        Ref<SceneObject> chain = Scene::Instantiate(blueprint, {x, 300, 0});
        Ref<SceneObject> link = chain->Find("Link");
        EXPECT_EQ(link->Get<HingeJoint>()->Connected(), chain->Find("Hook")->Get<RigidBody>());
        EXPECT_EQ(link->Get<RigidBody>()->Mass(), 12);
        Seconds(4);
        // The anchor at -50 lies on the hook, so the link's origin stays 50 away from it. Gravity
        // would swing the link down to -90, but the lower limit stops it at -60.
        EXPECT_NEAR(Distance(link->Position(), Vector3(x, 300, 0)), 50, 0.5f);
        EXPECT_NEAR(AngleBetween(0, link->Angle()), -60, 2);
    }
}

TEST_F(Joints, LetGoWhenEitherBodyEnds) {
    Pair pair = Rods(0, 0);
    Ref<RigidBody> upper = pair.upper->Get<RigidBody>(), lower = pair.lower->Get<RigidBody>();
    // An assertion rather than an expectation, since the next lines read the first element.
    ASSERT_EQ(upper->Joints().size(), 1u);
    EXPECT_EQ(upper->Joints()[0], pair.hinge);
    EXPECT_EQ(lower->Joints()[0], pair.hinge);

    // While a body is inactive, the joint doesn't hold; afterwards it does again.
    pair.upper->SetActive(false);
    Steps(1);
    EXPECT_TRUE(lower->Joints().empty());
    pair.upper->SetActive(true);
    // No step comes before this check: the joint must be back as soon as the object is active.
    EXPECT_EQ(lower->Joints().size(), 1u);

    Scene::Destroy(pair.upper);
    Steps(2);
    // The hinge is a component of the lower rod, which still exists, yet it must end with the body
    // it was connected to.
    EXPECT_FALSE(pair.hinge);
    EXPECT_TRUE(lower->Joints().empty());

    pair = Rods(0, 0);
    Steps(1);
    // Only the body component goes this time; the rod's object stays. The hinge beside it must end
    // all the same.
    Scene::Destroy(Ref<Component>(pair.lower->Get<RigidBody>()));
    Steps(2);
    EXPECT_FALSE(pair.hinge);
    EXPECT_TRUE(pair.upper->Get<RigidBody>()->Joints().empty());
}

TEST_F(Joints, DragAChainBehindAWeaponThatCodeFlies) {
    Ref<SceneObject> medal = Ball("Medal", {0, 300}, 20, "Weapon");
    medal->Add<RigidBody>()->SetKinematic(true);
    Ref<RigidBody> last = medal->Get<RigidBody>();
    std::vector<Ref<SceneObject>> links;
    for (int i = 0; i < 6; ++i) {
        Ref<SceneObject> link = Box("Link", {-20.f * float(i), 300}, {22, 6}, "IgnoreCollisions");
        // Replaces the centred box by one that reaches from 1 to -21, so that the link's origin is
        // its front end and it slightly overlaps the next link.
        link->Get<BoxCollider>()->Set({22, 6}, {-10, 0});
        // Each link has 0.4 times the mass of the one before: 20, 8, 3.2 and so on, down to about
        // 0.2.
        link->Add<RigidBody>()->SetMass(20 * std::pow(0.4f, float(i)));
        link->Add<HingeJoint>()->Connect(last);
        // The first link may turn freely around the medal; only the later ones are limited.
        if (i > 0) link->Get<HingeJoint>()->SetLimits(-20, 20, 0.f);
        last = link->Get<RigidBody>();
        links.push_back(link);
    }
    Vector3 velocity(1500, 600, 0);
    float tear = 0;
    for (int i = 0; i < 60; ++i) {
        // Gravity doesn't move a kinematic body, so the test works out the medal's flight itself.
        velocity.y -= 981 * Clock::STEP;
        medal->SetPosition(medal->Position() + velocity * Clock::STEP);
        Steps(1);
        tear = std::max(tear, Distance(links[0]->Position(), medal->Position()));
        for (std::size_t k = 1; k < links.size(); ++k)
            tear = std::max(tear, Distance(links[k]->Position(), links[k - 1]->PointToWorld({-20, 0, 0})));
    }
    EXPECT_LT(tear, 10) << "the chain must hold while it is pulled along from rest";
    // Fully stretched, the last link's origin lies five links of 20, thus 100, behind the medal.
    // Asking for 60 leaves room for a bent chain.
    EXPECT_LT(links[5]->Position().x, medal->Position().x - 60) << "the chain must trail behind the medal";
}

TEST_F(Joints, LiftAFigureBySpringsOfAnyStrengthAndMass) {
    for (float mass : {1600.f, 20.f, 0.5f}) {
        for (float strength : {2e6f, 1e4f}) {
            SCOPED_TRACE(testing::Message() << mass << " " << strength);
            Ref<SceneObject> body = Box("Body", {0, 0}, {40, 60}, "CharacterParts");
            body->Add<RigidBody>()->SetMass(mass);
            Ref<SceneObject> hook = Scene::Create("Hook");
            hook->Add<RigidBody>()->SetKinematic(true);
            Ref<SpringJoint> spring = body->Add<SpringJoint>();
            spring->Connect(hook->Get<RigidBody>());
            // This damping is half the critical value of 2 * sqrt(strength * mass), so each
            // combination swings in the same proportion.
            spring->Set(strength, std::sqrt(strength * mass), {0, 20});
            float fastest = 0;
            for (int i = 0; i < 300; ++i) {
                // The hook starts 20 above the body, where the spring is attached, rises by 2 per
                // step for 100 steps and then waits for the body to settle.
                hook->SetPosition({0, std::min(float(i) * 2, 200.f) + 20, 0});
                Steps(1);
                fastest = std::max(fastest, Length(body->Get<RigidBody>()->Velocity()));
            }
            // At rest the spring's pull equals the weight. For 1600 on a strength of 1e4 that is a
            // sag of about 157, while 2e6 gives less than 1; hence the tolerance that grows with
            // the sag.
            float sag = mass * 981 / strength;
            EXPECT_NEAR(body->Position().y, 200 - sag, 2 + sag * 0.1f);
            EXPECT_NEAR(body->Position().x, 0, 2);
            EXPECT_LT(fastest, 700);
            Scene::DestroyNow(body);
            Scene::DestroyNow(hook);
        }
    }
}

TEST_F(Joints, PullTwoFreeBodiesToTheirCentreOfMass) {
    Ref<SceneObject> left = Ball("Left", {-100, 0}, 10), right = Ball("Right", {100, 0}, 10);
    for (const Ref<SceneObject>& ball : {left, right}) {
        ball->Add<RigidBody>()->SetUseGravity(false);
        ball->Get<RigidBody>()->SetDrag(2, 0);
    }
    left->Get<RigidBody>()->SetMass(30);
    right->Get<RigidBody>()->SetMass(10);
    left->Add<SpringJoint>()->Connect(right->Get<RigidBody>());
    left->Get<SpringJoint>()->Set(2e6f, 0);
    Seconds(3);
    // Nothing outside pulls on the pair, so they meet at (30 * -100 + 10 * 100) / 40 = -50.
    EXPECT_NEAR(left->Position().x, -50, 3);
    EXPECT_NEAR(right->Position().x, -50, 3) << "connected bodies don't collide, so both must get there";
}

}  // namespace
