// Aiming: angles and speeds that hit, the moment at which the computer player triggers a weapon's second
// stage, and the player's drag.

#include "WeaponTest.h"
#include "game/MatchTest.h"
#include "game/abilities/AbilityType.h"
#include "game/characters/CharacterAnimationCache.h"
#include "game/match/ArrowDragger.h"
#include "game/match/Level.h"
#include "game/weapons/WeaponActivation.h"

namespace {

// Checks aiming from three sides: the formulas alone, the triggers of the computer player, and the
// touch input of a real match. The formulas are tested by flying each shot in small steps under
// this gravity, in world units per second squared, and measuring how near it comes. The trigger
// tests put a single trigger on a weapon and note where it fires. The drag tests send touches and
// collect the dragger's events in one string, so that their order is checked as well as their
// number.
constexpr float G = 981;

// How close a shot comes to the target.
float Miss(const ShootingInfo& info, Vector2 target, bool isMeasuredForwards) {
    Vector2 velocity = Direction(info.angle) * info.velocity;
    // Some angles are measured forwards from the thrower, so 0 means left when the target is on
    // the left. The horizontal speed is then turned round before the flight.
    if (isMeasuredForwards && target.x < 0) velocity.x = -velocity.x;
    float nearest = INFINITE;
    // Steps of a millisecond move a shot of 1500 units per second by 1.5 units, well below the
    // smallest tolerance of 5.
    for (float time = 0; time < 12; time += 0.001f)
        nearest = std::min(nearest, Distance(velocity * time - Vector2(0, G / 2 * time * time), target));
    return nearest;
}

TEST(Aims, ReachTheirTargetOrGoAsFarAsTheyCan) {
    struct Case {
        Vector2 target;
        float speed;
        bool isInReach;
    };
    // On level ground, the reach is the speed squared divided by G: about 2294 units at 1500 and
    // 1019 at 1000. The targets at 4000 and -3000 are therefore too far, and a speed of 0 reaches
    // nothing.
    for (const Case& c : std::initializer_list<Case>{{{1000, 0}, 1500, true},
                                                     {{-1000, 50}, 1500, true},
                                                     {{800, -300}, 900, true},
                                                     {{600, 600}, 1800, true},
                                                     {{0, 400}, 1500, true},
                                                     {{0, 0}, 1500, true},
                                                     {{4000, 0}, 1500, false},
                                                     {{-3000, 900}, 1000, false},
                                                     {{500, 0}, 0, false}}) {
        SCOPED_TRACE(testing::Message() << c.target.x << " " << c.target.y << " at " << c.speed);
        const ShootingInfo info =
            ShootingInfoUtility::GetShootingInfoByVelocity({0, 0, 0}, Vector3(c.target, 0), c.speed);
        // A target at the start or a speed of 0 can easily lead to a division by zero, so the
        // angle is checked before it is used.
        ASSERT_TRUE(std::isfinite(info.angle));
        EXPECT_EQ(info.velocity, c.speed);
        if (c.isInReach)
            EXPECT_LT(Miss(info, c.target, true), 5);
        else
            EXPECT_LE(info.angle, 90);
    }
    // On level ground, a shot flies farthest at 45 degrees.
    const float farthest = 1500 * 1500 / G;
    // The target lies on the very edge of the reach, about 2294 units away, where the flat and the
    // steep solution meet in one angle.
    EXPECT_NEAR(ShootingInfoUtility::GetShootingInfoByVelocity({0, 0, 0}, {farthest, 0, 0}, 1500).angle, 45,
                0.1);
}

TEST(Aims, FindTheSpeedForAnyAngle) {
    // At 45 degrees, the distance on level ground is the speed squared divided by G, so 1000 units
    // need the root of 981000, about 990.5.
    EXPECT_NEAR(ShootingInfoUtility::GetShootingInfoByAngle({0, 0, 0}, {1000, 0, 0}, 45).velocity,
                std::sqrt(G * 1000), 0.5);
    // The angles run through two full circles in steps of 15 degrees, so they include vertical
    // ones and ones that point away from the target.
    for (Vector2 target : {Vector2(1000, 0), Vector2(-1000, 0), Vector2(700, 500), Vector2(-300, -200),
                           Vector2(20, 800), Vector2(0, 500), Vector2(0, -500)})
        for (float angle = -360; angle <= 360; angle += 15) {
            const ShootingInfo info =
                ShootingInfoUtility::GetShootingInfoByAngle({0, 0, 0}, Vector3(target, 0), angle);
            ASSERT_TRUE(std::isfinite(info.angle) && std::isfinite(info.velocity)) << angle;
            ASSERT_GT(info.velocity, 0) << angle;
            if (target.x != 0) {
                // The shot flies at the returned angle, not at the requested one: at 180 degrees,
                // no speed could hit a target on the right. Targets straight above or below are
                // left out and only need finite, positive results.
                ASSERT_LT(Miss(info, target, false), 20) << angle << " to " << target.x << " " << target.y;
            }
        }
    // 0.9 is the lowest first value that still aims at the target, whatever the sign of the
    // second. Below it, 0 falls short and 0.1 goes too far.
    EXPECT_EQ(ShootingInfoUtility::SetShootType(0.9f, -1), ShootType::ShootAtTarget);
    EXPECT_EQ(ShootingInfoUtility::SetShootType(0.89f, 0), ShootType::Undershoot);
    EXPECT_EQ(ShootingInfoUtility::SetShootType(0.5f, 0.1f), ShootType::Overshoot);
}

// --------------------------------------------------------------------------------------------- the computer

struct Moment {
    const char* trigger;
    const char* weapon;
    // Negative values mean that the weapon has already passed the target.
    float least, most;  // world units before the target when it is triggered
};
// GoogleTest finds this function by the type of its argument and prints the trigger's name instead
// of raw bytes.
void PrintTo(const Moment& moment, std::ostream* out) {
    *out << moment.trigger;
}

class ComputerThrows : public WeaponTest {};

TEST_F(ComputerThrows, NoFasterThanPlayersCan) {
    const Ref<WeaponGeneral> door = Take("Door");
    // Repeated because a single slow aim would prove little if aims vary from call to call.
    for (int i = 0; i < 50; ++i)
        for (float further : {0, 1500}) {  // 1500: out of reach, so it falls short
            const ShootingInfo aim = own->GetShootingInfoByAimType(
                door->LaunchType(), other->BodyTransform()->Position() + Vector3(further, 0, 0), 1, false,
                AimType::AimByAngle);
            EXPECT_LE(aim.velocity, door->MaxSpeed() + 1);
        }
}

class ComputerTaps : public WeaponTest, public testing::WithParamInterface<Moment> {};
// The cases are named after their triggers because test names must be unique, and Mjolnir appears
// three times.
INSTANTIATE_TEST_SUITE_P(Triggers, ComputerTaps,
                         testing::Values(Moment{"PeakAutoActivation", "Card", 50, 560},
                                         Moment{"RadialAutoActivation", "Mjolnir", -50, 550},
                                         Moment{"HorizontalAutoActivation", "Mjolnir", -230, 230},
                                         Moment{"VerticalAutoActivation", "Mjolnir", -400, 400}),
                         [](const auto& test) { return std::string(test.param.trigger); });

TEST_P(ComputerTaps, WhenAPlayerWould) {
    Ref<WeaponGeneral> weapon = Take(GetParam().weapon);
    // The weapon's own triggers have to go, or one of them could fire before the trigger under
    // test.
    for (const Ref<AutoActivation>& old : weapon->Object().GetAll<AutoActivation>())
        Scene::Destroy(Ref<Component>(old));
    Frame();
    const ClassInfo* trigger = ClassInfo::Find(GetParam().trigger);
    // The trigger's class is known only by name, so its settings are first read into a blueprint
    // and then copied to the component that is added to the weapon. A possibility of 1 leaves
    // nothing to chance.
    Ref<SceneObject> blueprint = Resources::MakeBlueprint(
        {{"components", {{{"component", GetParam().trigger}, {"activatePossibility", 1}}}}});
    trigger->Copy(weapon->Object().Add(*trigger).Get(), blueprint->Get<AutoActivation>().Get(), CopyMap());
    ShootingInfo info = ShootingInfoUtility::GetShootingInfoByAngle(
        own->WeaponReleasePosition(weapon->LaunchType()), other->Position() + Vector3(0, 300, 0), 45);
    // Has to be set before the release, which hands the info to the weapon.
    info.autoActivation = true;
    Release(weapon, info);
    // Stops after 200 frames or when the weapon is gone, so a trigger that never fires can't hang
    // the test. The two assertions below tell these cases apart.
    for (int i = 0; i < 200 && weapon && !weapon->IsActivated(); ++i) Frame();
    ASSERT_TRUE(weapon);
    ASSERT_TRUE(weapon->IsActivated());
    const float before = other->Position().x - weapon->Position().x;
    EXPECT_GE(before, GetParam().least);
    EXPECT_LE(before, GetParam().most);
}

// ----------------------------------------------------------------------------------------------- the player

class Pull : public MatchTest {
protected:
    void SetUp() override {
        MatchTest::SetUp();
        StartMatch();
        // A touch is of use only once the dragger accepts it, so each test starts when the player
        // may aim.
        ASSERT_TRUE(Until([] { return GetLevel()->ArrowDragger->IsDraggingEnabled(); }));
        ArrowDragger::OnStartTargeting.Connect(GetLevel(), [this] { calls += "start "; });
        ArrowDragger::OnStopTargetingAndNotShoot.Connect(GetLevel(), [this] { calls += "stop "; });
        Level::OnPlayerShoot.Connect(GetLevel(), [this] { calls += "shoot "; });
    }
    // Puts a finger down and drags it by that many pixels.
    void PullBy(Vector2 way, int finger = 0) {
        Input::SendTouch(finger, TouchPhase::Began, from);
        Frame();
        Input::SendTouch(finger, TouchPhase::Moved, from + way);
        Frame();
        Frame();
        // Remembered because the finger must be lifted where the drag ended, not where it began.
        last = from + way;
    }
    void Lift(int finger = 0) {
        Input::SendTouch(finger, TouchPhase::Ended, last);
        Frame();
        Frame();
    }
    static bool IsLabelShown() { return GameScreen()->DraggerGizmos()->CurrentSceneObject()->IsActive(); }
    std::string calls;
    Vector2 from{900, 600}, last{0};
};

TEST_F(Pull, GivesAngleAndPowerAndSendsTheShotAlongTheDots) {
    struct Case {
        Vector2 pull;
        float angle, power;
    };
    Ref<WeaponGeneral> arrow = GetLevel()->ActiveWeapon();
    // The shot goes against the pull, and 350 pixels give full power: 175 give half, 100 give
    // about 0.29, and the diagonal of about 1273 is capped at 1.
    for (const Case& c : std::initializer_list<Case>{
             {{-350, 0}, 0, 1}, {{-900, -900}, 45, 1}, {{-175, 0}, 0, 0.5f}, {{0, -100}, 90, 100 / 350.f}}) {
        PullBy(c.pull);
        EXPECT_TRUE(GetLevel()->ArrowDragger->IsPlayerDragging());
        EXPECT_TRUE(IsLabelShown());
        EXPECT_NEAR(arrow->EmissionAngle(), c.angle, 0.1);
        EXPECT_NEAR(arrow->StartVelocity(), c.power * arrow->MaxSpeed(), 1);
        // Cancelling adds neither "stop" nor "shoot" to the calls, and lifting the finger
        // afterwards must not add one either.
        GetLevel()->ArrowDragger->CancelTouch();
        EXPECT_FALSE(IsLabelShown());
        Lift();
    }
    EXPECT_EQ(calls, "start start start start ");

    PullBy({-300, -100});
    Lift();
    EXPECT_EQ(calls, "start start start start start shoot ");
    ASSERT_TRUE(Until([&] { return arrow->IsFlying(); }, 3));
    EXPECT_GT(arrow->Velocity().y, 0);
    EXPECT_FALSE(GetLevel()->ArrowDragger->IsDraggingEnabled());
}

TEST_F(Pull, IsFullAtAnyEdgeOfTheScreen) {
    // Each finger starts 240 pixels from an edge and is dragged right up to it. Measured against
    // 350 pixels, that would be a power of only 0.69, but at the edge it must count as full.
    for (const auto& [start, way] : {std::pair<Vector2, Vector2>{{240, 600}, {-240, 0}},
                                     {{1680, 600}, {240, 0}},
                                     {{900, 240}, {0, -240}}}) {
        from = start;
        PullBy(way);
        EXPECT_NEAR(GetLevel()->ActiveWeapon()->StartVelocity(), GetLevel()->ActiveWeapon()->MaxSpeed(), 1);
        GetLevel()->ArrowDragger->CancelTouch();
        Lift();
    }
}

TEST_F(Pull, TooShortShootsNothing) {
    // By its direction, this pull to the right would aim to the left, but it is too short to
    // count.
    PullBy({3, 0});
    EXPECT_NEAR(GetLevel()->ActiveWeapon()->EmissionAngle(), 0, 0.1)
        << "a click doesn't turn the fighter round";
    Lift();
    calls.clear();
    // 49 pixels are one too few: the label stays hidden and lifting the finger stops the aim. 50
    // are enough.
    PullBy({-49, 0});
    EXPECT_FALSE(IsLabelShown());
    Lift();
    EXPECT_EQ(calls, "start stop ");
    PullBy({-50, 0});
    EXPECT_TRUE(IsLabelShown());
    PullBy({-50, 0}, 1);  // a second finger is ignored
    EXPECT_TRUE(GetLevel()->ArrowDragger->IsPlayerDragging());
}

TEST_F(Pull, EndsWithTheTouchEvenIfAimingWasDisabled) {
    PullBy({-300, 0});
    // Aiming is switched off while the finger is still down. Lifting it must end the drag without
    // a shot, or the dragger would go on waiting for a finger that has gone.
    GetLevel()->ArrowDragger->SetIsDraggingEnabled(false);
    Lift();
    EXPECT_EQ(calls, "start stop ");
    EXPECT_FALSE(GetLevel()->ArrowDragger->IsPlayerDragging());
    EXPECT_FALSE(IsLabelShown());

    GetLevel()->ArrowDragger->SetIsDraggingEnabled(true);
    Pass(3);
    const Ref<Character> archer = GetLevel()->teams.ActiveCharacter();
    EXPECT_EQ(archer->SkeletonAnimation()->PlayingName(CharacterAnimationCache::WIND_UP_TRACK), "")
        << "he no longer aims, so his arms don't tremble";
}

TEST_F(Pull, CanFollowAnAbilityAtOnce) {
    AbilitiesManager::Instance()->ActivatePlayerAbility(AbilityType::CriticalDamage);
    Frame();
    PullBy({-300, -100});
    Lift();
    EXPECT_EQ(calls, "start shoot ");
}

TEST_F(Pull, MayBeginBeforeTheTurn) {
    Ref<ArrowDragger> dragger = GetLevel()->ArrowDragger;
    // The finger goes down while aiming is off, which must raise no event. It stays there, and the
    // drag starts once aiming is allowed, with the 175 pixels already pulled, which give half
    // power.
    dragger->SetIsDraggingEnabled(false);
    PullBy({-175, 0});
    EXPECT_EQ(calls, "");
    dragger->SetIsDraggingEnabled(true);
    Frame();
    EXPECT_TRUE(IsLabelShown());
    EXPECT_NEAR(GetLevel()->ActiveWeapon()->StartVelocity(), 0.5f * GetLevel()->ActiveWeapon()->MaxSpeed(),
                1);
    Lift();
    EXPECT_EQ(calls, "start shoot ");
}

}  // namespace
