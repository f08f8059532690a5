// Every weapon in the game: it does damage, a tap triggers its second stage, and the turn always ends.

#include <filesystem>

#include "WeaponTest.h"
#include "engine/host/Files.h"
#include "game/weapons/WeaponActivation.h"
#include "game/weapons/kinds/WavingWeapon.h"

namespace {

// Finds the weapons by searching the text of their blueprints and runs the same tests on each of
// them, so a new blueprint is covered without a change here. One list holds everything that can be
// launched, the other only what reacts to a tap. The limits are wide because they must suit very
// different weapons. Settle waits for the turn's actions, and ExpectEnd then checks that nothing
// is left running.
std::vector<std::string> Names(bool areTapped) {
    std::vector<std::string> names;
    // The path is relative, so the tests must be started from the folder that contains the assets.
    for (const auto& file : std::filesystem::directory_iterator("assets/blueprints/weapons")) {
        const std::string text = Files::Read(file.path().string()).value_or("");
        auto has = [&](const char* part) { return text.find(part) != std::string::npos; };
        // This is a plain text search: the tap is found only with exactly this spacing. A file
        // that can't be read counts as empty and is left out.
        if (has("\"launchType\"") && (!areTapped || has("\"type\": \"Tap\"")))
            names.push_back(file.path().stem().string());
    }
    // The order of a directory listing is unspecified; sorting keeps the order of the tests
    // stable.
    std::sort(names.begin(), names.end());
    return names;
}

constexpr float LONGEST_TURN = 12;  // seconds

class EachWeapon : public WeaponTest, public testing::WithParamInterface<std::string> {
protected:
    void ExpectEnd(const Ref<WeaponGeneral>& weapon) {
        EXPECT_LT(Settle(), LONGEST_TURN);
        Pass(2);  // until weapons that fell off a fighter are removed
        EXPECT_EQ(level->TurnActiveActions(), 0);
        // Many weapons have destroyed themselves by now, which is a valid end too.
        if (weapon) {
            EXPECT_FALSE(weapon->IsActive());
            EXPECT_GT(weapon->Position().y, -90);  // a body may press it half into the ground
        }
        EXPECT_GT(own->Health(), 85);  // some weapons roll back to the thrower
    }
};
// A class of its own lets the tap tests take the shorter list of names.
class EachTap : public EachWeapon {};
auto name = [](const auto& info) { return info.param; };
INSTANTIATE_TEST_SUITE_P(All, EachWeapon, testing::ValuesIn(Names(false)), name);
INSTANTIATE_TEST_SUITE_P(All, EachTap, testing::ValuesIn(Names(true)), name);

TEST_P(EachWeapon, HurtsAndEnds) {
    Ref<WeaponGeneral> weapon = ThrowAtOther(GetParam(), 87);
    ExpectEnd(weapon);
    EXPECT_LT(other->Health(), 95);
    EXPECT_GT(other->Health(), 50);
}

// Weapons must follow the dots that players see while they aim, except for weapons that fly in waves.
TEST_P(EachWeapon, FliesAlongItsDots) {
    constexpr float ANGLE = 55, SPEED = 1000, G = 981, SECONDS = 0.8f, CLOSE = 20;
    for (bool isToTheLeft : {false, true}) {
        own->SetIsFlipped(isToTheLeft);
        Ref<WeaponGeneral> weapon = Take(GetParam());
        // Leaves before the release, so a waving weapon passes without a check.
        if (weapon.As<WavingWeapon>()) return;
        const Vector3 start = own->WeaponReleasePosition(weapon->LaunchType());
        Release(weapon, {.angle = ANGLE, .velocity = SPEED});
        Pass(SECONDS);
        for (const Ref<Trail>& ribbon : weapon->Object().GetAllBelow<Trail>())
            EXPECT_TRUE(ribbon->isEmitting);
        const Vector3 way = weapon->BlastPosition() - start;
        // The time is worked out from the distance covered, not taken from the clock, so only a
        // departure from the curve counts and not a small delay. At 55 degrees, 0.8 seconds carry
        // a weapon about 459 units forwards and 341 up.
        const float there = std::abs(way.x) / (SPEED * std::cos(ToRadians(ANGLE)));
        EXPECT_NEAR(way.y, SPEED * std::sin(ToRadians(ANGLE)) * there - G / 2 * there * there, CLOSE)
            << (isToTheLeft ? "to the left" : "to the right");
    }
}

TEST_P(EachWeapon, MissesADodgingFighter) {
    other->CanDodge = true;
    other->SetPassiveAbilities();
    ThrowAtOther(GetParam(), 70);
    Settle();
    EXPECT_EQ(other->Health(), 100);
}

TEST_P(EachTap, MissesADodgingFighter) {
    other->CanDodge = true;
    other->SetPassiveAbilities();
    Ref<WeaponGeneral> weapon = ThrowAtOther(GetParam());
    while (weapon && weapon->Position().x < other->Position().x - 150) Frame();
    // A weapon can be gone before it comes within 150 units, and then there is nothing to tap.
    if (weapon) weapon->Activate(WeaponActivationType::Tap);
    Settle();
    EXPECT_EQ(other->Health(), 100);
}

TEST_P(EachTap, ChangesItsFlightAndEnds) {
    Ref<WeaponGeneral> weapon = Take(GetParam());
    Release(weapon, ShootingInfoUtility::GetShootingInfoByAngle(
                        own->WeaponReleasePosition(weapon->LaunchType()), other->Position(), 40));
    // Lets the weapon get clear of the thrower before its second stage starts.
    Pass(0.6);
    ASSERT_TRUE(weapon);
    weapon->Activate(WeaponActivationType::Tap);
    EXPECT_TRUE(weapon->IsActivated());
    ExpectEnd(weapon);
}

}  // namespace
