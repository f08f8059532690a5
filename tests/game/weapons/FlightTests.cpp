// Weapons in flight: their path, what a hit does to the victim, and where they end up.

#include "WeaponTest.h"
#include "game/IFatalityManager.h"
#include "game/WeaponType.h"
#include "game/abilities/AbilityType.h"
#include "game/characters/CharacterDamageHandler.h"
#include "game/characters/DamageFactors.h"
#include "game/characters/WeaponAnchor.h"
#include "game/weapons/EmittedObject.h"
#include "game/weapons/WeaponColliders.h"
#include "game/weapons/WeaponsInPlay.h"

namespace {

// Throws weapons at an opponent and follows them frame by frame: along their path, into the victim
// and to their end. The first tests run on a table of weapons with their expected damage and their
// fate after a hit. The later ones look at single rules and often build a bare weapon from JSON,
// so that no other component disturbs the result. Loops that wait for a hit have a limit of
// frames, and health is compared before and after. A test that shoots again first gives the turn
// back to team 1.
enum class End { Sticks, Lies, Gone };

struct Kind {
    const char* name;
    // Both bounds are inclusive. They leave room because the damage depends on where and how fast
    // the weapon hits.
    float leastDamage, mostDamage;  // of a direct hit on the body
    End end;
};
// Shows the weapon's name in the messages of failed tests.
void PrintTo(const Kind& kind, std::ostream* out) {
    *out << kind.name;
}

class Flight : public WeaponTest, public testing::WithParamInterface<Kind> {};
INSTANTIATE_TEST_SUITE_P(
    FirstDuel, Flight,
    testing::Values(Kind{"Arrow", 16, 36, End::Sticks}, Kind{"Hatchet", 14, 32, End::Sticks},
                    Kind{"Mjolnir", 12, 30, End::Lies}, Kind{"JokerGrenade", 15, 38, End::Gone},
                    Kind{"Card", 12, 36, End::Gone}, Kind{"Sword", 20, 45, End::Sticks},
                    Kind{"Boomerang", 15, 40, End::Sticks}, Kind{"Shuriken", 14, 28, End::Sticks},
                    Kind{"Molotov", 8, 40, End::Gone}, Kind{"Baguette", 15, 36, End::Gone}),
    [](const auto& flight) { return std::string(flight.param.name); });

TEST_P(Flight, FollowsTheExpectedPath) {
    constexpr float SECONDS = 0.4f, WAVE = 25;
    Ref<WeaponGeneral> weapon = Take(GetParam().name);
    Release(weapon, {.angle = 30, .velocity = 0.8f * weapon->MaxSpeed()});
    Ref<RigidBody> body = weapon->CachedRigidbody();
    // The centre of mass is followed because the origin of a spinning weapon circles around it. It
    // must be read before time passes.
    const Vector2 from = Flat(body->CenterOfMass());
    if (weapon->IsPhysical()) {
        // A negative spin turns clockwise, which is forwards for a throw to the right.
        EXPECT_LT(body->Spin(), -1) << "the weapon spins forwards";
    }
    Pass(SECONDS);
    // Start plus speed times time, less the fall. With a top speed of 1000 and a gravity of 981,
    // this is 277 units to the right and 160 up, less 78 for the fall.
    const Vector2 path = from + Direction(30) * (0.8f * weapon->MaxSpeed() * SECONDS) -
                         Vector2(0, weapon->Gravity() / 2 * SECONDS * SECONDS);
    // A weapon that isn't physical may also sway by the height of its wave, so it gets 40 units
    // instead of 15.
    EXPECT_LT(Distance(Flat(body->CenterOfMass()), path), weapon->IsPhysical() ? 15 : WAVE + 15);
    if (weapon->IsRotateFromDirection()) {
        EXPECT_NEAR(AngleBetween(AngleOf(Flat(weapon->Velocity())), weapon->Object().Angle()), 0, 12);
    }
}

TEST_P(Flight, HurtsTheVictimAndEndsTheTurn) {
    const float before = other->Health();
    Ref<WeaponGeneral> weapon = ThrowAtOther(GetParam().name, 100);
    // The weapon in flight is the one action that keeps the turn open.
    EXPECT_EQ(level->TurnActiveActions(), 1);
    for (int i = 0; i < 100 && other->Health() == before; ++i) Frame();
    ASSERT_LT(other->Health(), before);
    // Gives the weapon time to stick or bounce off before its place is checked.
    Pass(0.3);
    switch (GetParam().end) {
        case End::Sticks:
            ASSERT_TRUE(weapon);
            // A weapon that sticks becomes part of the victim's objects and moves with him; one
            // that lies on the ground still exists but stays outside them.
            EXPECT_TRUE(weapon->Object().IsBelow(other->Object()));
            break;
        case End::Lies:
            ASSERT_TRUE(weapon);
            EXPECT_FALSE(weapon->Object().IsBelow(other->Object()));
            break;
        case End::Gone:
            // Weapons that break or explode may need a moment longer to disappear.
            Pass(1.5);
            EXPECT_FALSE(weapon);
            break;
    }
    EXPECT_LT(Settle(), 9);
    EXPECT_EQ(level->TurnActiveActions(), 0);
    if (weapon) EXPECT_FALSE(weapon->IsActive());
    EXPECT_GE(before - other->Health(), GetParam().leastDamage);
    EXPECT_LE(before - other->Health(), GetParam().mostDamage);
    level->inPlay.RemoveWeapon(weapon);
    Pass(0.1);
    EXPECT_FALSE(weapon);
    // The action had already ended before the removal. Ending it a second time would take the
    // count below 0.
    EXPECT_EQ(level->TurnActiveActions(), 0);
}

TEST_P(Flight, EndsOnTheGround) {
    const float before = other->Health();
    // Flat and with little more than half the power, so that the throw lands in front of the
    // opponent.
    Ref<WeaponGeneral> weapon = Throw(GetParam().name, 20, 0.57f);
    EXPECT_LT(Settle(), 10);
    EXPECT_EQ(other->Health(), before);
    if (!weapon) return;
    EXPECT_GT(weapon->Position().y, -20);
    EXPECT_LT(weapon->Position().y, 120);
    // Weapons that remain must really lie still: half a second later, they may have moved by less
    // than one unit.
    const Vector3 rest = weapon->Position();
    Pass(0.5);
    if (weapon) {
        EXPECT_LT(Distance(weapon->Position(), rest), 1);
    }
}

TEST_P(Flight, IsTheSameToTheLeft) {
    level->SetActiveTeam(2);
    // After the swap, own is the fighter on the right, so the same helpers throw to the left.
    std::swap(own, other);
    for (const Ref<Character>& fighter : {own, other}) fighter->UpdateColliders();
    Ref<WeaponGeneral> weapon = ThrowAtOther(GetParam().name, 65);
    EXPECT_TRUE(weapon->Object().IsMirrored());
    EXPECT_LT(weapon->Velocity().x, 0);
    for (int i = 0; i < 100 && other->Health() == 100; ++i) Frame();
    EXPECT_LT(other->Health(), 100);
}

// ------------------------------------------------------------------------------------------------------ hits

class Hits : public WeaponTest {
protected:
    // A simple weapon without gravity. `parts`: JSON of the components at its point.
    Ref<WeaponGeneral> Stick(const std::string& parts) {
        // The top speed of 1000 makes speeds easy to read as shares: 500 is half. Without gravity,
        // the weapon flies straight at the chest.
        std::string json = R"({"layer": "Weapon", "components": [
            {"component": "WeaponGeneral", "maxSpeed": 1000, "launchType": "Hand", "weaponType": "Stick", "gravityRatio": 0},
            {"component": "RigidBody", "isKinematic": true}],
            "children": [{"name": "point", "components": [{"component": "BoxCollider", "size": [40, 10]}, PARTS]}]})";
        // The text follows a comma inside the JSON list, so it must contain at least one
        // component.
        json.replace(json.find("PARTS"), 5, parts);
        Ref<WeaponGeneral> weapon =
            Scene::Instantiate(Resources::MakeBlueprint(ParseJson(json))->Get<WeaponGeneral>());
        weapon->Init(level);
        return weapon;
    }
    // Shoots the weapon at the opponent's chest from close by, and returns the damage.
    float DamageAt(const Ref<WeaponGeneral>& weapon, float speed) {
        const float before = other->Health();
        weapon->SetShootingInfo(other->BodyTransform()->Position() + Vector3(-150, 35, 0),
                                {.velocity = speed}, true);
        weapon->Shoot();
        // The weapon wasn't created by the level, so it has to be entered in the list of weapons
        // in play by hand.
        level->inPlay.Weapons.push_back(weapon);
        // Waits at most 60 frames; a weapon that doesn't hit yields a damage of 0.
        for (int i = 0; i < 60 && other->Health() == before; ++i) Frame();
        return before - other->Health();
    }
};

TEST_F(Hits, CompoundTheirPartsAndGrowWithTheSpeed) {
    constexpr const char* PARTS =
        R"({"component": "WeaponDamage", "damage": 2}, {"component": "WeaponDamage", "damage": 3}, {"component": "WeaponCollider"})";
    // The parts give 8 together, more than their plain sum of 5. At half the speed, the same
    // weapon must cost half as much, which is 4.
    EXPECT_NEAR(DamageAt(Stick(PARTS), 1000), 2 + 6, 0.1);
    Pass(6);  // until the victim stands again
    // The first shot may have ended the turn, so team 1 gets it back before the second.
    level->SetActiveTeam(1);
    other->UpdateColliders();
    EXPECT_NEAR(DamageAt(Stick(PARTS), 500), 1 + 3, 0.2);
}

TEST_F(Hits, CostTheProductOfAllTheirFactors) {
    CollisionInfo hit = Hit(other, "head", 20);
    hit.damage.speed = 0.5f;
    hit.damage.share = 0.8f;
    hit.damage.abilityFactor = 1.5f;
    // The factors set above turn 20 into 12, and the hit on the head raises that to 21. The 1.75
    // isn't set here, so DamageOf has to add it.
    EXPECT_FLOAT_EQ(DamageOf(hit), 20 * 0.5f * 0.8f * 1.5f * 1.75f);
}

TEST_F(Hits, OfTheShellThrowItsVictimUpButNeitherIntoNorOutOfTheIce) {
    // Measured once while he stands, as the height that each throw is compared with.
    const float before = Hips(other).y;
    // The cases are a victim who is already in ice, a shell that freezes him, and neither of the
    // two.
    for (auto [isInIce, isFreezing] : {std::pair(true, false), {false, true}, {false, false}}) {
        SCOPED_TRACE(Format("{} {}", isInIce, isFreezing));
        if (isInIce) {
            // Puts him into the ice without a hit, so his health and position are still those of
            // an unhurt fighter.
            other->ice.Freeze({});
            other->ice.AfterHit();
        }
        Ref<WeaponGeneral> shell = ThrowAtOther("TurtleShell", 40);
        if (isFreezing) shell->ActivateAbility(AbilityType::Freezing);
        float highest = 0;
        for (int i = 0; i < 150; ++i) {
            Frame();
            // The highest point is kept because he is up for only a part of the 150 frames.
            highest = std::max(highest, Hips(other).y);
        }
        const bool isIced = isInIce || isFreezing;
        // Comparing two truth values checks both directions: without ice he must rise by more than
        // 60 units, and with ice he must not.
        EXPECT_EQ(highest > before + 60, !isIced);
        EXPECT_EQ(other->ice.IsEncasing(), isIced);
        Settle();
        // Each case has to begin with a fighter who is free of ice.
        other->ice.Melt();
    }
}

// Weapons point forwards in every pose, even when the arm is back over the shoulder. In that pose, a spear is
// drawn behind the fighter, as it would cover his face; other weapons stay in front of him.
TEST_F(Hits, ComeFromWeaponsThatPointForwards) {
    constexpr float AIM = 30;
    for (const Ref<Character>& fighter : {own, other})
        for (const char* name : {"Spear", "AlienProbe"}) {
            const bool isMirrored = fighter->IsFlipped();
            Ref<SceneObject> hand = fighter->WeaponAnchorTransform(WeaponLaunchType::Hand);
            Ref<WeaponGeneral> weapon =
                Scene::Instantiate(Resources::Blueprint<WeaponGeneral>(std::string("weapons/") + name));
            weapon->SetPositionInHands(hand);
            // The anchor has to hold the weapon, so that it follows the hand through the poses
            // below.
            hand->Get<WeaponAnchor>()->Take(*weapon);
            for (const char* clip : {"default", "grenade_draw"}) {
                SCOPED_TRACE(std::string(name) + " in " + clip);
                fighter->SkeletonAnimation()->Play(0, clip, false);
                weapon->SetShootingInfo(hand->Position(), {.angle = AIM, .velocity = 900}, false);
                // Long enough for the arm to reach the pose of the clip.
                Pass(1.3);
                const SceneObject& art = weapon->Object();
                // 0.7 is about the cosine of 45 degrees, so the weapon may differ from straight
                // forwards by up to that angle; the aim of 30 degrees alone gives 0.87. The sign
                // turns the check round for a fighter who faces left.
                EXPECT_GT(art.Right().x * (isMirrored ? -1 : 1), 0.7f);
                EXPECT_GT(art.Up().y, 0.7f);
                // Converted to strings because comparing two character pointers would compare
                // their addresses.
                const bool isBehind = clip == std::string("grenade_draw") && name == std::string("Spear");
                EXPECT_EQ(art.GetBelow<Renderer>()->SortingLayer(), isBehind ? "UnderCharacter" : "Weapons");
            }
            // Removed at once, so that the hand is empty before the next weapon is taken.
            Scene::DestroyNow(&weapon->Object());
        }
}

TEST_F(Hits, StickOnlyWhenFastEnough) {
    constexpr const char* PARTS =
        R"({"component": "WeaponDamage", "damage": 5}, {"component": "WeaponDriveIntoCollider", "minSpeedRatio": 0.6, "penetrationDepth": 20})";
    Ref<WeaponGeneral> slow = Stick(PARTS);
    EXPECT_GT(DamageAt(slow, 550), 0);
    EXPECT_FALSE(slow->Object().IsBelow(other->Object()));
    Settle();
    EXPECT_FALSE(slow->IsActive());
    EXPECT_LT(slow->Position().y, 50) << "too slow to stick, it falls to the ground";
    Pass(5);
    level->SetActiveTeam(1);
    other->UpdateColliders();
    Ref<WeaponGeneral> fast = Stick(PARTS);
    EXPECT_GT(DamageAt(fast, 900), 0);
    EXPECT_TRUE(fast->Object().IsBelow(other->Object()));
}

TEST_F(Hits, AreStoppedByAHat) {
    // Heights above the fighter's position at which the arrow is aimed, and two angles of the
    // throw.
    constexpr float FACE = 175, TANK = 240, ABOVE = 300, FLAT = 20, STEEP = 75;
    auto costOf = [this](float height, float angle) {
        // Each shot gets a fresh opponent with full health, so 100 less his health is the cost of
        // this shot alone. The old one is switched off, or he would stand in the way.
        other->Object().SetActive(false);
        other = Join(2, "FinnBubbles", 600);  // wears a fish tank
        other->UpdateColliders();
        Ref<WeaponGeneral> arrow = Take("Arrow");
        Release(arrow, ShootingInfoUtility::GetShootingInfoByAngle(
                           own->WeaponReleasePosition(arrow->LaunchType()),
                           other->Position() + Vector3(0, height, 0), angle));
        Settle();
        return 100 - other->Health();
    };
    const float hat = costOf(TANK, FLAT);
    EXPECT_GT(hat, 2);
    // Has to be checked before the next shot, which replaces the fighter. 600 is the place where
    // he joined.
    EXPECT_EQ(other->Position().x, 600) << "a hit on the hat doesn't knock him over";
    EXPECT_GT(costOf(FACE, FLAT), 4 * hat) << "the face takes far more damage than the hat";
    EXPECT_GT(costOf(TANK, STEEP), 4 * hat) << "a steep shot hits the head below the hat";
    EXPECT_EQ(costOf(ABOVE, FLAT), 0);
}

TEST_F(Hits, AreDrawnBehindTheFace) {
    Ref<WeaponGeneral> cleaver = ThrowAtOther("Cleaver", 160);
    for (int i = 0; i < 100 && other->Health() == 100; ++i) Frame();
    ASSERT_EQ(cleaver->Object().Parent()->Name(), "head");
    EXPECT_EQ(cleaver->Object().GetBelow<Renderer>()->SortingLayer(), "UnderCharacter");
}

TEST_F(Hits, OfTheBurningBallsFlamesPlayItsFinishingScene) {
    Join(1, "RobinHood", -800);  // the winner's teammate, who doesn't throw
    level->HoldForFinishing(other);
    WeaponType finishing{};
    other->FatalityManager()->OnFatalityEnd.Connect(other, [&](WeaponType weapon) { finishing = weapon; });
    Ref<WeaponGeneral> ball = Take("BurningBall");
    // Aimed 80 units short of him, so that the ball lands in front of him and only its flames
    // reach him.
    Release(ball, ShootingInfoUtility::GetShootingInfoByAngle(own->WeaponReleasePosition(ball->LaunchType()),
                                                              other->Position() - Vector3(80, 0, 0), 60));
    for (int i = 0; i < 200 && ball->IsRotateFromDirection(); ++i) Frame();  // until it hits the ground
    // Without the ball, nothing but the flames can finish him, and they still have to know which
    // weapon they came from.
    level->inPlay.RemoveWeapon(ball);
    // The handler has not run yet, so the scene can't have been ended by the ball itself.
    EXPECT_EQ(finishing, WeaponType::None);
    Pass(1);
    EXPECT_EQ(finishing, WeaponType::BurningBall);
}

TEST_F(Hits, OfOldFiresDontReplaceTheFinishingThrow) {
    ThrowAtOther("Molotov");
    // The fire must be burning before the finishing starts, as only then is it an old one.
    for (int i = 0; i < 200 && !other->DamageHandler()->IsPeriodicalDamageActive(); ++i) Frame();
    level->HoldForFinishing(other);
    level->teams.fatalityState = FatalityState::None;  // he has yet to get up for the finishing throw
    Pass(0.3);
    EXPECT_TRUE(other->IsFinishHim) << "an old fire doesn't finish him off before he gets up";
    // Now he is ready for the finishing throw, and the fire, which may still burn, must not take
    // its place.
    level->teams.fatalityState = FatalityState::FinishHimScreen;
    Pass(0.7);
    EXPECT_TRUE(other->IsFinishHim) << "an old fire doesn't replace the finishing throw";
}

TEST_F(Hits, MissDodgingFighters) {
    other->CanDodge = true;
    other->SetPassiveAbilities();
    for (const char* name : {"Arrow", "Card", "Hatchet"}) {
        ThrowAtOther(name);
        Pass(1);
        EXPECT_EQ(other->Health(), 100) << name;
    }
}

TEST_F(Hits, RicochetOnlyToNearbyTeammatesWhoDontDodge) {
    // The dodging fighter stands closer than the others, so he is spared for his dodging and not
    // for his distance. Between 880 and 960 lies the limit of the ricochet.
    const Ref<Character> near = Join(2, "RobinHood", 880), far = Join(2, "RobinHood", 960),
                         bent = Join(2, "RobinHood", 700);
    bent->CanDodge = true;
    ThrowAtOther("Hatchet")->ActivateAbility(AbilityType::Ricochet);
    Pass(2);
    EXPECT_LT(near->Health(), 100);
    EXPECT_EQ(far->Health(), 100);
    EXPECT_EQ(bent->Health(), 100);
}

// The phone rings before it explodes. It must explode in the same turn: in the next turn, it would hit its
// thrower.
TEST_F(Hits, OfAPhoneThatRingsComeInItsOwnTurn) {
    Ref<WeaponGeneral> phone = Throw("Phone", -30, 0.3f);
    // Settle returns when the turn has no more actions. If the ringing didn't count as one, it
    // would return early and the phone would still be there.
    Settle();
    Frame();
    EXPECT_FALSE(phone);
}

TEST_F(Hits, EndWithTheRemovalOfWeaponsOutOfBounds) {
    Ref<WeaponGeneral> weapon = Throw("Hatchet", 45);
    // Moved out of bounds by hand, which saves the wait for a long flight. The removal must also
    // end the weapon's action, or the turn would never finish.
    weapon->Object().SetPosition({5000, 300, 0});
    Frame();
    Frame();
    EXPECT_FALSE(weapon);
    EXPECT_EQ(level->TurnActiveActions(), 0);
}

class BluntThings : public WeaponTest, public testing::WithParamInterface<const char*> {};
INSTANTIATE_TEST_SUITE_P(Some, BluntThings,
                         testing::Values("Suitcase", "Crossbar", "Door", "Skate", "Baguette"),
                         [](const auto& thing) { return std::string(thing.param); });

TEST_P(BluntThings, DontFlyOnThroughABody) {
    Ref<WeaponGeneral> thing = ThrowAtOther(GetParam(), 80);
    for (int i = 0; i < 100 && other->Health() == 100; ++i) Frame();
    ASSERT_LT(other->Health(), 100);
    // Taken at the moment of the hit, because the blow moves the victim afterwards.
    const float victim = Hips(other).x;
    Pass(0.3);
    ASSERT_TRUE(thing);
    EXPECT_LT(thing->Position().x, victim + 60);
}

// ------------------------------------------------------------------------------------------------------ taps

class Taps : public WeaponTest {
protected:
    // Throws a weapon in a high arc over the opponent, and taps when it is `before` units away from him.
    Ref<WeaponGeneral> ThrowAndTap(const std::string& name, float before, float height = 350) {
        Ref<WeaponGeneral> weapon = Take(name);
        Release(weapon,
                ShootingInfoUtility::GetShootingInfoByAngle(own->WeaponReleasePosition(weapon->LaunchType()),
                                                            other->Position() + Vector3(0, height, 0), 50));
        // Gives up after 200 frames and then taps anyway, so that a weapon that falls short can't
        // hang the test.
        for (int i = 0; i < 200 && weapon->Position().x < other->Position().x - before; ++i) Frame();
        weapon->Activate(WeaponActivationType::Tap);
        Frame();
        return weapon;
    }
};

TEST_F(Taps, TheHammerPlungesAndStrikesTheGround) {
    Ref<WeaponGeneral> hammer = ThrowAndTap("Mjolnir", 90);
    // A drop this fast comes from the tap, not from the arc of the throw.
    EXPECT_LT(hammer->Velocity().y, -900);
    EXPECT_LT(Settle(), 9);
    EXPECT_LT(other->Health(), 90);
    EXPECT_NEAR(hammer->Position().y, 0, 80) << "on the ground, perhaps leaning on the victim";
}

TEST_F(Taps, TheCardSendsOutThree) {
    Ref<WeaponGeneral> card = ThrowAndTap("Card", 300, 150);
    // The card is replaced by the three that it sends out, so its own reference must become empty.
    Frame();
    EXPECT_FALSE(card);
    EXPECT_EQ(level->inPlay.EmittedWeapons.size(), 3u);
    EXPECT_LT(Settle(), 9);
    EXPECT_TRUE(level->inPlay.EmittedWeapons.empty());
}

TEST_F(Taps, EmittedWeaponsKeepTheAbility) {
    Ref<WeaponGeneral> card = ThrowAtOther("Card", 110);
    // Given to the card before the tap: its parts come into being only later and have to take the
    // ability over.
    card->ActivateAbility(AbilityType::Freezing);
    while (card->Position().x < other->Position().x - 200) Frame();
    card->Activate(WeaponActivationType::Tap);
    for (int i = 0; i < 100 && !other->IsFrozen(); ++i) Frame();
    EXPECT_TRUE(other->IsFrozen());
}

TEST_F(Taps, ManyEmittedWeaponsCanFlyAtOnce) {
    std::vector<Ref<WeaponGeneral>> cards;
    for (float angle : {30, 35, 40, 45, 50}) cards.push_back(Throw("Card", angle));
    Pass(0.4);
    for (const Ref<WeaponGeneral>& card : cards) card->Activate(WeaponActivationType::Tap);
    Frame();
    // Five cards with three parts each, all sent out in the same frame, so none may push another
    // out of the list.
    EXPECT_EQ(level->inPlay.EmittedWeapons.size(), 15u);
    EXPECT_LT(Settle(), 9);
}

TEST_F(Taps, TheSlingshotHasOneStone) {
    Ref<WeaponGeneral> slingshot = ThrowAndTap("Slingshot", 400);
    // The helper has already tapped once, so these are the second to sixth taps, and they must not
    // release another stone.
    for (int tap = 0; tap < 5; ++tap) {
        slingshot->Activate(WeaponActivationType::Tap);
        Frame();
    }
    EXPECT_EQ(level->inPlay.EmittedWeapons.size(), 1u);
    EXPECT_LT(Settle(), 9);
}

TEST_F(Taps, TheBoomerangHangsAndComesBack) {
    Ref<WeaponGeneral> boomerang = ThrowAndTap("Boomerang", 300);
    // The centre of mass stays in place even if the boomerang spins while it hangs.
    const Vector3 place = boomerang->CachedRigidbody()->CenterOfMass();
    Pass(0.8);
    EXPECT_LT(Distance(boomerang->CachedRigidbody()->CenterOfMass(), place), 5);
    Pass(0.8);
    ASSERT_TRUE(boomerang);
    EXPECT_LT(boomerang->Velocity().x, 0);
    EXPECT_LT(Settle(), 9);
}

TEST_F(Taps, TheShurikenUnfoldsSix) {
    Ref<WeaponGeneral> shuriken = Throw("Shuriken", 60);
    std::vector<float> angles;
    for (int tap = 0; tap < 8; ++tap) {
        const std::size_t count = level->inPlay.EmittedWeapons.size();
        shuriken->Activate(WeaponActivationType::Tap);
        Frame();
        // A tap that sends nothing out adds no angle, so eight taps must leave exactly six.
        if (level->inPlay.EmittedWeapons.size() > count)
            angles.push_back(AngleOf(Flat(level->inPlay.EmittedWeapons.back()->Velocity())));
    }
    ASSERT_EQ(angles.size(), 6u);
    // Each part leaves 60 degrees further clockwise: 0, -60, -120 and so on to -300. The
    // difference is compared as an angle because -240 and 120 are the same direction.
    for (int i = 0; i < 6; ++i) EXPECT_NEAR(AngleBetween(angles[std::size_t(i)], -60.f * float(i)), 0, 1);
    EXPECT_LT(Settle(), 16);
}

// This is how the cat flies after it has bounced off a box.
TEST_F(Taps, TheTurnDoesNotWaitForACatThatFliesBack) {
    Ref<WeaponGeneral> cat = Throw("NyanCat", 45);
    cat->Object().SetPosition({1400, 200, 0});
    // Starts beyond the opponent and flies back to the left.
    cat->SetFlightVelocity({-500, 600, 0});
    cat->Activate(WeaponActivationType::Tap);
    EXPECT_LT(Settle(), 1.5f);
}

TEST_F(Taps, TheWhirlLetsItsVictimsGetUpAgain) {
    const Ref<Character> comrade = Join(2, "RobinHood", 1000);
    comrade->UpdateColliders();
    const Ref<WeaponGeneral> spinner = ThrowAndTap("Spinner", 150, 200);
    Pass(0.3);
    ASSERT_TRUE(other->IsInRagdoll()) << "the whirl pulls him in";
    // Put just below the spinner while it is already whirling, so the test also covers a victim
    // who is caught late.
    comrade->Object().SetPosition(spinner->Position() - Vector3(0, 100, 0));
    Pass(0.3);
    ASSERT_TRUE(comrade->IsInRagdoll());
    Settle();
    // Time to stand up after the whirl has ended; a fighter whom it doesn't release would stay
    // limp.
    Pass(3);
    for (const Ref<Character>& one : {other, comrade}) EXPECT_FALSE(one->IsInRagdoll());
}

TEST_F(Taps, TheSecondStageCanHurtTheThrower) {
    const Ref<Character> comrade = Join(1, "RobinHood", -500);
    comrade->UpdateColliders();
    for (const char* name : {"Spinner", "MagicArrow"}) {
        // Read for each weapon, as the damage of the first one remains.
        const float before = own->Health();
        // Tapped right after the throw, while the weapon is still close to the thrower. The
        // comrade stands far behind him and must stay unhurt.
        Throw(name, 60)->Activate(WeaponActivationType::Tap);
        Settle();
        EXPECT_LT(own->Health(), before) << name;
        Pass(3);
    }
    EXPECT_EQ(comrade->Health(), 100);
}

class FlameSpy : public EmittedObject {
public:
    static void Describe(Class<FlameSpy>& c) { c.Extends<EmittedObject>(); }
    // Only notes the call and leaves the object alive, so the test can still ask which flame was
    // chosen to go.
    void RemoveObject() override { isOut = true; }
    bool isOut = false;
};

TEST_F(SceneTest, FlamesMakeRoomForNewOnesAlsoWhenSomeHaveGone) {
    // With room for two, the third flame must survive its own arrival. With room for none, it may
    // go at once, so that check applies to the first round only.
    for (const int most : {2, 0}) {
        WeaponsInPlay inPlay;
        inPlay.emittedObjectsCacheSize = most;
        std::vector<Ref<FlameSpy>> flames;
        const auto add = [&] {
            flames.push_back(Scene::Create("flame")->Add<FlameSpy>());
            inPlay.AddEmittedObject(flames.back());
        };
        add();
        add();
        // This flame disappears by itself, without a call to inPlay, and leaves a dead entry that
        // must not upset the choice of the next one to go.
        Scene::Destroy(&flames[1]->Object());
        Frame();
        add();
        EXPECT_FALSE(flames[2]->isOut && most == 2);
        add();
        EXPECT_TRUE(flames[2]->isOut) << "this flame makes room for the next one";
    }
}

}  // namespace
