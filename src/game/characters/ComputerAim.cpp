// How the computer player aims. The lower the chance to hit, the farther above or below the target it aims;
// then it finds an angle or a speed that gets there.

#include "engine/core/Random.h"
#include "game/Match.h"
#include "game/characters/Character.h"
#include "game/characters/CharacterEquipment.h"
#include "game/characters/ShootingInfoUtility.h"
#include "game/characters/Teams.h"
#include "game/world/Location.h"

namespace {
constexpr float LEAST_RAISE = 10, MOST_RAISE = 50;  // degrees above the straight line to the target
constexpr float STEEPEST = 85;
constexpr float CLEARANCE = 40;      // units above the corners of cover
constexpr float SPARE_RAISE = 0.2f;  // usable part of the range from the lowest angle to 90 degrees
}  // namespace

float Character::CalculateHitProbability(bool isPlayerLoses, bool isIndividualProbability,
                                         float forcedProbability) {
    float probability = 0;
    if (forcedProbability > -1) {
        probability = forcedProbability;
    } else if (isPlayerLoses) {
        probability = Random().Number(0.45f, 0.55f);
    } else {
        const int shots = ShotsCount();
        for (const HittingProbability& row : hittingProbabilities) {
            const bool isLast = &row == &hittingProbabilities.back();
            if (isLast ? shots < row.shotCount : shots > row.shotCount) continue;
            probability = Random().Number(row.minProbability, row.maxProbability);
            break;
        }
    }
    return isIndividualProbability || level->teams.HasInactiveFinishHim() ? 1 : probability;
}

ShootingInfo Character::GetShootingInfoByAimType(WeaponLaunchType launchType, Vector3 targetPosition,
                                                 float hittingProbability, bool autoActivate,
                                                 AimType aimType) {
    const float sign = Random().Integer(0, 2) == 1 ? -1.f : 1.f;
    targetPosition.y += (1 - hittingProbability) * sign * HITTING_OFFSET;
    const Vector3 start = WeaponReleasePosition(launchType);
    const Equipment weapons = HeldWeapons();

    ShootingInfo aim;
    if (aimType == AimType::AimByVelocity && !weapons.empty()) {
        aim = ShootingInfoUtility::GetShootingInfoByVelocity(start, targetPosition,
                                                             weapons.front()->MaxSpeed());
        if (targetPosition.x < start.x) aim.angle = -180 - aim.angle;
    } else {
        aim = GetShootingInfoByAngle(launchType, start, targetPosition);
        if (!weapons.empty())
            aim.velocity = std::min(aim.velocity, weapons.front()->MaxSpeed());  // the shot may fall short
    }
    aim.type = ShootingInfoUtility::SetShootType(hittingProbability, sign);
    aim.autoActivation = autoActivate && isAI;
    return aim;
}

ShootingInfo Character::GetShootingInfoByAngle(WeaponLaunchType launchType, Vector3 start, Vector3 target) {
    return ShootingInfoUtility::GetShootingInfoByAngle(start, target, ShootingAngle(launchType, target));
}

// Returns a random angle at which the shot passes over the opponents' cover, but isn't quite vertical. Slopes
// on the way raise the angle, too.
float Character::ShootingAngle(WeaponLaunchType launchType, Vector3 enemyPosition) {
    const Vector3 start = WeaponReleasePosition(launchType);
    std::vector<Vector3> obstacles;
    if (level && level->Location())
        obstacles = level->Location()->GetHighChangePositionsForRange(enemyPosition.x, start.x);
    obstacles.push_back(enemyPosition);

    float steepest = -90;
    for (const Vector3& obstacle : obstacles)
        steepest = std::max(steepest, AngleOf({std::abs(enemyPosition.x - start.x), obstacle.y - start.y}));
    float lowest = steepest + LEAST_RAISE;
    if (level)
        for (const Rect& cover : level->Cover(!IsFirstTeam()))
            for (float x : {cover.min.x, cover.max.x})
                lowest = std::max(lowest, ShootingInfoUtility::GetLeastAngleAbove(
                                              start, enemyPosition, {x, cover.max.y + CLEARANCE}));
    const float highest = std::min(std::max(steepest + MOST_RAISE, Lerp(lowest, 90, SPARE_RAISE)), STEEPEST);
    const float chance = Random().Number();  // squared below: high throws take long, so they are rarer
    float angle = lowest < highest ? Lerp(lowest, highest, chance * chance) : (steepest + 90) / 2;
    if (const Equipment weapons = HeldWeapons(); !weapons.empty()) {
        // Beyond these angles, the weapon would have to fly faster than it can.
        const float flattest =
            ShootingInfoUtility::GetShootingInfoByVelocity(start, enemyPosition, weapons.front()->MaxSpeed())
                .angle;
        const float way = AngleOf({std::abs(enemyPosition.x - start.x), enemyPosition.y - start.y});
        angle = std::max(flattest, std::min(angle, 90 + way - flattest));
    }
    return enemyPosition.x < start.x ? -180 - angle : angle;
}
