/*
 * Throws for one side of a match and taps what it threw, driven by a call of Act in each frame. A
 * turn goes from the camera's signal through aiming and a timed pull to the release, the only step
 * for which Act returns true. The person given to BeginDuel decides how large the errors are and
 * how often tricks and taps come.
 */
#include "Thrower.h"

#include "Marksman.h"
#include "engine/core/Clock.h"
#include "game/abilities/AbilityType.h"
#include "meta/AbilitiesManager.h"

bool TapMoment::HasCome(Level& match) {
    constexpr float NEAR = 300;    // units before the target, for weapons without a rule
    constexpr int PATIENCE = 500;  // the computer player taps only by chance: try until it would
    const Ref<WeaponGeneral> flying = match.ActiveWeapon();
    if (!flying || !flying->IsFlying()) return false;
    std::vector<Vector3> enemies;
    for (const Ref<Character>& enemy : match.teams.AliveInactiveCharacters())
        enemies.push_back(enemy->BoyPosition());
    if (enemies.empty()) return false;
    if (std::exchange(weapon, flying) != flying) {
        signs = flying->Object().GetAll<AutoActivation>();
        for (const Ref<AutoActivation>& sign : signs) {
            // The call itself is the try, so the body is empty. After 500 refusals the sign is
            // used all the same.
            for (int i = 0; i < PATIENCE && !sign->AutoActivationEnabled(ShootType::None); ++i) {
            }
            sign->CalculateActivationTime(*flying, enemies.front());
        }
    }
    if (signs.empty()) return std::abs(enemies.front().x - flying->Position().x) < NEAR;
    return std::ranges::any_of(signs, [&](const Ref<AutoActivation>& sign) {
        return sign && sign->IsNeedActivate(flying->Position(), enemies, Clock::DeltaTime());
    });
}

Thrower::Thrower() {
    Level::OnCameraReachedPlayerOnTurnStart.Connect(this, [this] { mayAimSince = Clock::GameTime(); });
}

void Thrower::BeginDuel(const Person& who, int ownSide) {
    person = who;
    side = ownSide;
    error = Scatter() * person.guess;
    mayAimSince = 0;
    isPulling = isTapping = false;
}

bool Thrower::Act(Level& match) {
    constexpr double SECONDS_OF_PULL = 0.7;
    // The comma sets the time to 0 and then returns false. A time noted during the other side's
    // turn would otherwise count as leave to aim.
    if (match.teams.NumberPlayer() != side) return mayAimSince = 0, false;
    Ref<Character> shooter = match.teams.ActiveCharacter(), target = match.teams.AimTargetCharacter();
    // If the active character is frozen, readiness and aim are taken from the active shooting
    // character instead.
    if (shooter && shooter->IsFrozen()) shooter = match.teams.ActiveShootingCharacter();
    if (!shooter || !target) return false;
    if (mayAimSince > 0 && shooter->IsReadyToAim() && match.ActiveWeapon()) {
        if (!std::exchange(isPulling, true)) {
            UseTrick(match);
            Aim(match, *shooter, *target);
        }
        // With the signal at 12.0 s, the release comes in the first frame at 12.7 s or later in
        // which the shooter is ready.
        if (Clock::GameTime() < mayAimSince + SECONDS_OF_PULL) return false;
        match.ReleaseWeapon();
        mayAimSince = 0;
        isPulling = false;
        isTapping = Random().Number() < person.taps;
        // Without this, throwing the same weapon object again would keep the activation times of
        // the last throw.
        moment.Forget();
        return true;
    }
    if (isTapping && moment.HasCome(match)) {
        isTapping = false;
        match.TapFlyingWeapons();
    }
    return false;
}

void Thrower::Aim(Level& match, const Character& shooter, const Character& target) {
    constexpr float ERROR_OF_PULL = 0.005f;  // relative, for each degree of person.hand
    ShootingInfo aim = {.angle = person.always, .velocity = match.ActiveWeapon()->MaxSpeed()};
    if (person.always == 0) aim = AimOverCover(match, shooter, target.BodyTransform()->Position());
    const bool isFullPull = aim.velocity == match.ActiveWeapon()->MaxSpeed();
    // With a hand of 4 and a Scatter of 1, the factor is 1 + 4 times 0.005 = 1.02, so the weapon
    // flies off 2% faster.
    if (!isFullPull) aim.velocity *= 1 + Scatter() * person.hand * ERROR_OF_PULL;  // full pull is exact
    aim.angle += error + Scatter() * person.hand;
    error *= person.keeps;
    for (const Ref<Character>& one : match.teams.ShootingActiveCharacters())
        one->SetCurrentAngleAndVelocity(aim, 1, true);
    match.Aimed(1);
}

void Thrower::UseTrick(Level& match) const {
    if (!match.CanShowAbilitiesPanel() || Random().Number() >= person.tricks) return;
    Ref<AbilitiesManager> tricks = AbilitiesManager::Instance();
    // Only tricks with an activation price of 0 qualify, and the return leaves after the first.
    for (AbilityType trick : tricks->AvailablePlayerAbilities())
        if (trick != AbilityType::None && tricks->AbilityActivatePrice(trick) == 0)
            return tricks->ActivatePlayerAbility(trick);
}
