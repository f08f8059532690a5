// The turn of a fighter: drawing, aiming, waiting, shooting once.

#include "Arena.h"
#include "game/weapons/WeaponGeneral.h"

namespace {

// Follows a fighter through drawing, aiming and releasing, with a weapon that only records what it
// is told. The fixture puts this spy into the fighter's hands. The tests then drive the fighter
// through his own methods, let time pass, and read the results from the spy's shot count and last
// aim, and from the name and time of the animation on track 0 of the skeleton.
class WeaponSpy : public WeaponGeneral {
public:
    static void Describe(Class<WeaponSpy>& c) { c.Extends<WeaponGeneral>(); }
    // The launch type must be set before the fighter draws; the tests expect the animation
    // "bow_draw" with it.
    WeaponSpy() { launchType = WeaponLaunchType::Bow; }
    void SetShootingInfo(Vector3, const ShootingInfo& info, bool, std::optional<Vector3>) override {
        aim = info;
    }
    void SetIsWeaponVisible(bool visible) override { isWeaponVisible = visible; }
    void PrepareBeforeShoot(const Ref<Character>&) override {}
    void Shoot() override { ++shots; }
    void UpdateWeapon(float) override {}
    ShootingInfo aim;
    int shots = 0;
};

class Turns : public ArenaTest {
protected:
    Turns() {
        weapon = Scene::Create("Weapon")->Add<WeaponSpy>();
        own->Held = {weapon};
        body = own->SkeletonAnimation();
    }
    Ref<WeaponSpy> weapon;
    Ref<Skeleton> body;
};

TEST_F(Turns, ShootOnceWhateverTheBodyDoes) {
    own->BeginCharge(false);
    // Starting the charge also lets the player drag.
    EXPECT_EQ(level->draggingEnabled, 1);
    Pass(1.4);
    EXPECT_TRUE(weapon->IsWeaponVisible());
    own->PlayReleaseAnimation();
    // The release only starts the animation; the shot follows later, while time passes.
    EXPECT_EQ(weapon->shots, 0);
    Pass(3);
    EXPECT_EQ(weapon->shots, 1);

    own->PlayReleaseAnimation();
    own->SetAnimation(0, "scare", false);  // interrupts the release before the weapon has left
    Pass(3);
    // The interrupted release still counts, but once: one shot from before plus this one.
    EXPECT_EQ(weapon->shots, 2);

    own->ice.Freeze({});
    own->PlayReleaseAnimation();
    Pass(3);
    // A frozen fighter doesn't shoot, so the count stays at 2.
    EXPECT_EQ(weapon->shots, 2);

    own->ice.Melt();
    own->PlayReleaseAnimation();
    own->ForceHealth(0);  // dies before the weapon has left, as if eaten by a zombie
    Pass(3);
    // Still 2: neither the dead fighter's shot nor the one held back by the ice is made up for
    // later.
    EXPECT_EQ(weapon->shots, 2);
}

TEST_F(Turns, TurnTowardsTheirAim) {
    struct Case {
        float given, deflection;
        bool isFlipped;
        float aim;
    };
    // Angles that point left flip the fighter and reach the weapon mirrored as 180 - angle: 120
    // gives 60, and -200 gives 380, which is 20 after a full turn. A deflection of 3 is added to
    // the given 0.
    for (const Case& each : {Case{120, 0, true, 60}, Case{100, 0, true, 80}, Case{0, 3, false, 3},
                             Case{-200, 0, true, 20}, Case{80, 0, false, 80}}) {
        own->Deflection = each.deflection;
        ShootingInfo info;
        info.angle = each.given;
        info.velocity = 900;
        own->SetCurrentAngleAndVelocity(info, 1, false);
        EXPECT_EQ(own->IsFlipped(), each.isFlipped) << each.given;
        EXPECT_FLOAT_EQ(weapon->aim.angle, each.aim) << each.given;
        EXPECT_EQ(weapon->aim.velocity, 900);
    }
}

TEST_F(Turns, DrawOnlyWhenTheyStand) {
    // The blow falls during the other team's turn; the fighter's own turn begins when he is out of
    // the ragdoll but not yet on his feet.
    level->SetActiveTeam(2);
    Strike(own, "body", 5);
    while (own->IsInRagdoll()) Frame();
    level->SetActiveTeam(1);
    own->BeginCharge(false);
    Pass(0.6);
    // The charge has begun, but standing up isn't cut short for it.
    EXPECT_EQ(body->PlayingName(0), "stand_up");
    Pass(0.5);
    EXPECT_EQ(body->PlayingName(0), "bow_draw");
}

// The player or the computer may aim while the fighter is still getting up: he draws as soon as he stands.
TEST_F(Turns, DrawAsSoonAsTheyStand) {
    constexpr float DRAWN = 0.84f;
    own->PlayStandUpAnimation();
    Pass(0.4);
    // Both calls come while he is getting up, and the next check shows that they leave that
    // animation alone.
    own->SetCurrentAngleAndVelocity({}, 1, true);
    own->UserAimingActionDetected();
    EXPECT_EQ(body->PlayingName(0), "stand_up");
    while (own->IsGettingUp()) Frame();
    Pass(0.3);
    EXPECT_TRUE(weapon->IsWeaponVisible());
    ASSERT_EQ(body->PlayingName(0), "bow_draw");
    // Only 0.3 s have passed since he stood up, so a draw played from its start at normal speed
    // couldn't have come this far.
    EXPECT_GE(body->Playing(0)->time, DRAWN);
}

TEST_F(Turns, LetTheArmSinkAndRaiseItAtTheNextTouch) {
    own->BeginCharge(false);
    Pass(1.5);
    // Calls the inactivity update directly instead of running whole frames. The limit of 5000 ends
    // the loop if the arm never sinks.
    for (int i = 0; i < 5000 && own->IsReadyToAim(); ++i) own->UpdateInactivityAnimation(Clock::STEP);
    EXPECT_FALSE(own->IsReadyToAim());
    EXPECT_NE(body->PlayingName(0), "bow_draw");
    own->UserAimingActionDetected();
    EXPECT_TRUE(own->IsReadyToAim());
    EXPECT_EQ(body->PlayingName(0), "bow_draw");
    // The arm comes up at once: the animation is set to a late point instead of being played from
    // the start.
    EXPECT_FLOAT_EQ(body->Playing(0)->time, 0.9f);
}

TEST_F(Turns, TrembleWithoutMovingWhereTheArrowStarts) {
    own->BeginCharge(false);
    Pass(2);
    const Vector3 start = own->WeaponReleasePosition(WeaponLaunchType::Bow);
    const int hand = body->Bone("hand_l");
    const Vector2 still = body->BonePosition(hand);
    own->PlayTwitchAnimation(true);
    float most = 0;
    for (int i = 0; i < 30; ++i) {
        Frame();
        // Keeps the largest distance, as a trembling hand may pass through its resting place in
        // single frames.
        most = std::max(most, Distance(still, body->BonePosition(hand)));
        // An aim must not shift with the trembling, so the starting point of the arrow stays put
        // while the hand moves.
        EXPECT_LT(Distance(start, own->WeaponReleasePosition(WeaponLaunchType::Bow)), 0.5f);
    }
    EXPECT_GT(most, 4);
    own->PlayTwitchAnimation(false);
    Pass(0.2);
    EXPECT_LT(Distance(still, body->BonePosition(hand)), 0.5f);
}

TEST_F(Turns, FollowWeaponsInFlightWithTheirEyes) {
    // Angle from the trunk to the head in degrees; it grows as the head is raised.
    auto raised = [](const Ref<Character>& fighter) {
        const Skeleton& body = *fighter->SkeletonAnimation();
        const float angle =
            AngleBetween(body.BoneAngle(body.Bone("body")), body.BoneAngle(body.Bone("head")));
        // A flipped fighter is mirrored, so his angle changes sign; raising the head then counts
        // as positive on both sides.
        return fighter->IsFlipped() ? -angle : angle;
    };
    for (const Ref<Character>& fighter : {own, other})
        fighter->SkeletonAnimation()->Play(0, "default", true);  // idle animations move the head
    Pass(1);
    const float ownRest = raised(own), otherRest = raised(other);
    weapon->Object().SetPosition({0, 1500, 0});
    // The fighters look at the weapon that the camera follows, as long as it is active.
    level->camera.CameraTargetWeapon = weapon;
    weapon->SetIsActive(true);
    Pass(1);
    EXPECT_GT(raised(own), ownRest + 20);
    EXPECT_GT(raised(other), otherRest + 20);
    weapon->Object().SetPosition({900, 1500, 0});  // behind the other fighter
    Pass(1);
    EXPECT_GT(raised(own), ownRest + 20);
    // The weapon is now behind this fighter, so his head returns to rest, while the first fighter
    // still looks up.
    EXPECT_NEAR(raised(other), otherRest, 1);
    weapon->SetIsActive(false);
    Pass(1);
    EXPECT_NEAR(raised(own), ownRest, 1);
    // The head is turned by a handler on OnPosed, which must be removed when it has nothing to do.
    EXPECT_FALSE(body->OnPosed.HasSubscribers()) << "there is no weapon to look at";
}

}  // namespace
