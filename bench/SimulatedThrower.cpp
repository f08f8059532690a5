/*
 * Plays one side of a match frame by frame: waits until it may aim, aims with a human error, holds
 * the pull for a while, throws, and perhaps taps the weapon in flight. BeginDuel has to come
 * first, as it sets the skill, the side and the first error. Update then takes one step per call,
 * and mayAimSince, isPulling and isTapping carry the state of the throw from frame to frame.
 */
#include "SimulatedThrower.h"

#include "HumanAim.h"
#include "engine/core/Clock.h"
#include "game/abilities/AbilityType.h"
#include "meta/AbilitiesManager.h"

bool TapMoment::HasCome(Level& match) {
    constexpr float NEAR = 300;      // units before the target: where weapons without tap rules are tapped
    constexpr int MOST_TRIES = 500;  // each rule allows a tap only by chance: ask until it does
    const Ref<WeaponGeneral> flying = match.ActiveWeapon();
    if (!flying || !flying->IsFlying()) return false;
    std::vector<Vector3> enemies;
    for (const Ref<Character>& enemy : match.teams.AliveInactiveCharacters())
        enemies.push_back(enemy->BoyPosition());
    if (enemies.empty()) return false;
    // The rules are fetched and prepared once per weapon; later frames only ask them. Forget
    // clears weapon, so a weapon object that is thrown again is prepared anew.
    if (std::exchange(weapon, flying) != flying) {
        tapRules = flying->Object().GetAll<AutoActivation>();
        for (const Ref<AutoActivation>& tapRule : tapRules) {
            for (int i = 0; i < MOST_TRIES && !tapRule->AutoActivationEnabled(ShootType::None); ++i) {
            }
            tapRule->CalculateActivationTime(*flying, enemies.front());
        }
    }
    // Only the horizontal distance to the first enemy counts, before and behind it: with the enemy
    // at x 1000, a weapon between 700 and 1300 is near.
    if (tapRules.empty()) return std::abs(enemies.front().x - flying->Position().x) < NEAR;
    return std::ranges::any_of(tapRules, [&](const Ref<AutoActivation>& tapRule) {
        return tapRule && tapRule->IsNeedActivate(flying->Position(), enemies, Clock::DeltaTime());
    });
}

SimulatedThrower::SimulatedThrower() {
    // The handler doesn't ask whose turn it is; Update clears the time again while the other side
    // is active.
    Level::OnCameraReachedPlayerOnTurnStart.Connect(this, [this] { mayAimSince = Clock::GameTime(); });
}

void SimulatedThrower::BeginDuel(const PlayerSkill& skill, int ownSide) {
    playerSkill = skill;
    side = ownSide;
    error = RandomError() * playerSkill.firstError;
    mayAimSince = 0;
    isPulling = isTapping = false;
}

bool SimulatedThrower::Update(Level& match) {
    constexpr double SECONDS_OF_PULL = 0.7;
    if (match.teams.ActiveTeamNumber() != side) return mayAimSince = 0, false;
    Ref<Character> shooter = match.teams.ActiveCharacter(), target = match.teams.AimTargetCharacter();
    if (shooter && shooter->IsFrozen()) shooter = match.teams.ActiveShootingCharacter();
    if (!shooter || !target) return false;
    if (mayAimSince > 0 && shooter->IsReadyToAim() && match.ActiveWeapon()) {
        // Done only in the first frame of a pull, so the random errors are drawn once and the aim
        // stays still until the release.
        if (!std::exchange(isPulling, true)) {
            UseAbility(match);
            Aim(match, *shooter, *target);
        }
        if (Clock::GameTime() < mayAimSince + SECONDS_OF_PULL) return false;
        match.ReleaseWeapon();
        mayAimSince = 0;
        isPulling = false;
        isTapping = Random().Number() < playerSkill.tapChance;
        moment.Forget();
        return true;
    }
    if (isTapping && moment.HasCome(match)) {
        isTapping = false;
        match.TapFlyingWeapons();
    }
    return false;
}

void SimulatedThrower::Aim(Level& match, const Character& shooter, const Character& target) {
    constexpr float ERROR_OF_PULL = 0.005f;  // relative error of the speed, per degree of throwError
    ShootingInfo aim = {.angle = playerSkill.fixedAngle, .velocity = match.ActiveWeapon()->MaxSpeed()};
    if (playerSkill.fixedAngle == 0) aim = AimOverCover(match, shooter, target.BodyTransform()->Position());
    const bool isFullPull = aim.velocity == match.ActiveWeapon()->MaxSpeed();
    if (!isFullPull)
        aim.velocity *= 1 + RandomError() * playerSkill.throwError * ERROR_OF_PULL;  // full pull is exact
    aim.angle += error + RandomError() * playerSkill.throwError;
    // With the beginner's 0.6, a misjudgement of 10 degrees is 6 at the next throw and 3.6 at the
    // one after.
    error *= playerSkill.errorKept;
    for (const Ref<Character>& one : match.teams.ShootingActiveCharacters())
        one->SetCurrentAngleAndVelocity(aim, 1, true);
    match.MoveCameraForAim(1);
}

void SimulatedThrower::UseAbility(Level& match) const {
    if (!match.CanShowAbilitiesPanel() || Random().Number() >= playerSkill.abilityChance) return;
    Ref<AbilitiesManager> abilities = AbilitiesManager::Instance();
    // The return ends the search at the first ability that costs nothing, so at most one is used
    // per throw.
    for (AbilityType ability : abilities->AvailablePlayerAbilities())
        if (ability != AbilityType::None && abilities->AbilityActivatePrice(ability) == 0)
            return abilities->ActivatePlayerAbility(ability);
}
