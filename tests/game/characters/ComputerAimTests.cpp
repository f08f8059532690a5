// The computer player's aim: always a valid angle and speed, towards the target.

#include "Arena.h"

namespace {

// Asks the fighter "other" for aims and hit chances and checks the numbers that come back. Each
// random target goes through one call that yields a ShootingInfo, which is then applied to the
// same fighter, so choosing an aim and turning towards it are tested as a pair. Arm angles and
// chances are compared with ranges over repeated calls, not with single values.
class ComputerAims : public ArenaTest {};

TEST_F(ComputerAims, FlyTowardsAnyTarget) {
    for (int i = 0; i < 500; ++i) {
        const Vector3 target(Random().Number(-3000, 3000), Random().Number(-900, 2500), 0);
        const bool isLeft = target.x < other->Position().x;
        other->SetIsFlipped(isLeft);
        const ShootingInfo aim = other->GetShootingInfoByAimType(
            WeaponLaunchType::Hand, target, Random().Number(), true, AimType::AimByAngle);
        ASSERT_TRUE(std::isfinite(aim.angle) && std::isfinite(aim.velocity)) << target.x << " " << target.y;
        EXPECT_GT(aim.velocity, 0);
        other->SetCurrentAngleAndVelocity(aim, 1, true);
        // Within 100 units sideways of the fighter, the side he ends up facing isn't checked.
        if (std::abs(target.x - other->Position().x) > 100) {
            EXPECT_EQ(other->IsFlipped(), isLeft);
        }
        Frame();
    }
}

TEST_F(ComputerAims, RaiseTheArmAboveTheTarget) {
    const Vector3 start = own->WeaponReleasePosition(WeaponLaunchType::Hand);
    for (int i = 0; i < 50; ++i) {
        const float right = own->ShootingAngle(WeaponLaunchType::Hand, start + Vector3(900, 0, 0));
        EXPECT_TRUE(right >= 10 && right <= 50) << right;
        const float left = own->ShootingAngle(WeaponLaunchType::Hand, start - Vector3(900, 0, 0));
        // The left range mirrors the right one: -180 - 10 = -190 and -180 - 50 = -230.
        EXPECT_TRUE(left >= -230 && left <= -190) << left;
    }
}

TEST_F(ComputerAims, HitMoreOftenWithEachShot) {
    // From "hittingProbabilities" in assets/blueprints/characters/Fighter.json.
    const std::tuple<int, float, float> cases[] = {
        {0, 0.55f, 0.9f}, {1, 0.55f, 0.9f}, {2, 0.65f, 0.95f}, {3, 0.72f, 1}, {9, 0.72f, 1}};
    for (const auto& [shots, least, most] : cases) {
        // The ranges stop rising at three shots, so 9 shots must still give 0.72 to 1.
        level->SecondTeamShotsCount = shots;
        for (int i = 0; i < 20; ++i) {
            const float chance = other->CalculateHitProbability(false);
            EXPECT_TRUE(chance >= least && chance <= most) << shots << ": " << chance;
        }
    }
    EXPECT_EQ(other->CalculateHitProbability(false, false, 0), 0);
    EXPECT_EQ(other->CalculateHitProbability(true, true), 1);
}

}  // namespace
