// The second stage of weapons: what triggers it, and what happens then with every kind of weapon.

#include "engine/core/Random.h"
#include "engine/skeleton/Skeleton.h"
#include "game/Match.h"
#include "game/characters/Character.h"
#include "game/characters/Teams.h"
#include "game/weapons/Emission.h"
#include "game/weapons/WeaponActivation.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/weapons/WeaponsInPlay.h"
#include "game/world/CameraController.h"
#include "game/world/Location.h"
#include "sound/Sounds.h"
#include "utils/Scheduler.h"

// ----------------------------------------------------------------------------------------- WeaponActivation

REGISTER(WeaponActivation)

void WeaponActivation::Init(WeaponActivationType newType, CollideObjectType newCollideType,
                            const Ref<Component>& target, std::string method) {
    type = newType;
    collideType = newCollideType;
    targetScript = target;
    activateMethod = std::move(method);
}

// A tap activation answers before `hit` is looked at, so `hit` may be null for taps. Timers get
// false here, since they fire through UpdateActivation.
bool WeaponActivation::IsActivationEnabled(WeaponActivationType activationType, const Ref<ICollidable>& hit) {
    if (type == WeaponActivationType::Tap) return activationType == WeaponActivationType::Tap;
    if (type != WeaponActivationType::Hit || !hit) return false;
    switch (collideType) {
        case CollideObjectType::Character:
            return bool(hit.As<Character>());
        case CollideObjectType::Ground:
            return IsGround(hit);
        case CollideObjectType::All:
            return true;
        case CollideObjectType::None:
            break;
    }
    return false;
}

void WeaponActivation::UpdateActivation(float deltaTime, WeaponGeneral& weapon) {
    if (type != WeaponActivationType::Timer) return;
    // A due timer calls Activate of this class directly, so the shake, effects and sounds of
    // WeaponGeneral::Activate are left out. With the default ActivationTime of -1 it is due at the
    // first update.
    time += deltaTime;
    if (time >= ActivationTime) Activate(weapon);
}

void WeaponActivation::Activate(WeaponGeneral& weapon) {
    if (!activateMethod.empty()) {
        Ref<Component> target = targetScript ? targetScript : Ref<Component>(&weapon);
        // The call holds its own reference to the target and a copy of the method's name. It
        // therefore still works if this component has been destroyed by the time it runs.
        auto call = [target, method = activateMethod] {
            if (!target->Type().Call(*target, method))
                Log::Error("{} has no method \"{}\"", target->Type().name, method);
        };
        Later(target, 0, call);
    }
    if (IsAutoRemoved) weapon.RemoveActivation(this);
}

// --------------------------------------------------------------------------------------------- WeaponGeneral

const std::vector<Ref<WeaponActivation>>& WeaponGeneral::Activations() {
    // The components are collected once, at the first call. One that is added to the object later
    // has to come in through AddActivation.
    if (!std::exchange(hasActivations, true)) activations = Object().GetAll<WeaponActivation>();
    return activations;
}

void WeaponGeneral::AddActivation(const Ref<WeaponActivation>& activation) {
    // The list has to be filled first, or the first later call of Activations() would overwrite
    // it. That filling may already find the new component on the object, hence the search for a
    // duplicate.
    Activations();
    if (std::find(activations.begin(), activations.end(), activation) == activations.end())
        activations.push_back(activation);
}

void WeaponGeneral::AddActivation(WeaponActivationType type, CollideObjectType collideType,
                                  std::string method, float time) {
    Ref<WeaponActivation> activation = Object().Add<WeaponActivation>();
    activation->Init(type, collideType, this, std::move(method));
    activation->ActivationTime = time;
    activation->IsAutoRemoved = true;
    AddActivation(activation);
}

void WeaponGeneral::RemoveTapActivations() {
    for (const Ref<WeaponActivation>& activation : Activations())
        if (activation && activation->Type() == WeaponActivationType::Tap) RemoveActivation(activation);
}

void WeaponGeneral::RemoveActivation(const Ref<WeaponActivation>& activation) {
    // Only queues the removal, because callers may be in the middle of a loop over the list. Until
    // the next UpdateActivations the activation stays in the list.
    removedActivations.push_back(activation);
}

void WeaponGeneral::RemoveAllActivations() {
    // Queues a copy of the entire list, which itself stays filled until the next
    // UpdateActivations.
    removedActivations = Activations();
}

void WeaponGeneral::Activate(WeaponActivationType type, const Ref<ICollidable>& receiver) {
    // Works on a copy, so the list may change while activations fire. The first pass handles
    // everything but taps, the second one the taps.
    const std::vector<Ref<WeaponActivation>> all = Activations();
    for (bool areTaps : {false, true})
        for (const Ref<WeaponActivation>& activation : all)
            if (activation && (activation->Type() == WeaponActivationType::Tap) == areTaps)
                Activate(activation, type, receiver);
}

void WeaponGeneral::Activate(const Ref<WeaponActivation>& activation, WeaponActivationType type,
                             const Ref<ICollidable>& receiver) {
    if (!activation || !activation->IsActivationEnabled(type, receiver)) return;
    if (activation->Type() == WeaponActivationType::Tap && level)
        level->CameraController->ApplyShakeWithDuration(0.5f, 5);
    if (Ref<Skeleton> drawing = weaponMesh.As<Skeleton>())
        if (activation->Type() == WeaponActivationType::Tap && drawing->Has("tap"))
            drawing->Play(0, "tap", isTapClipLooped);
    isActivated = true;
    if (isUnfollowedAfterActivation && level) level->SetCameraFollowToPlace();
    if (CachedEmission()) {
        // A spinning weapon turns about its centre of mass, so the effect belongs there.
        emission->EmitOnActivate(isRotateFromDirection ? Position() : CachedRigidbody()->CenterOfMass(),
                                 &Object());
        emission->StartTrails(&Object(), Position(), EmitType::Activate, false);
    }
    // This only schedules the method, so the sounds below change before the second stage itself
    // runs.
    activation->Activate(*this);
    Sounds::StopAudioWithKey(flyingSound, 0);
    Sounds::PlayAudioWithKey(activationSound);
    Sounds::PlayAudioWithKey(activationFlyingSound);
}

void WeaponGeneral::UpdateActivations(float deltaTime) {
    // The copy lets an update add activations without breaking this loop. Timers that fire here
    // and are removed automatically leave the list in the next loop, within the same update.
    for (const Ref<WeaponActivation>& activation : std::vector(Activations()))
        if (activation) activation->UpdateActivation(deltaTime, *this);
    // The queue is emptied before the loop starts, so a removal requested meanwhile waits for the
    // next update. Each entry leaves the list before its component is destroyed.
    for (const Ref<WeaponActivation>& removed : std::exchange(removedActivations, {})) {
        std::erase(activations, removed);
        Scene::Destroy(Ref<Component>(removed));
    }
    if (autoActivationEnabled) UpdateAutoActivations(deltaTime);
}

void WeaponGeneral::EmitObjects() {
    if (CachedEmission()) {
        // The speed of a physical weapon is read from its body, that of others from the field
        // `velocity`. It is passed on as an angle and a length.
        const Vector3 flight = isPhysical ? CachedRigidbody()->Velocity() : velocity;
        emission->EmitObjects(level, Position(), AngleOf(Flat(flight)), Length(flight));
    }
    Disabled(false);
    if (level) level->inPlay.RemoveWeapon(this);
}

// ------------------------------------------------------------------------------------- the computer player

void WeaponGeneral::PrepareAutoActivations() {
    // The list is collected anew for each shot, because UpdateAutoActivations erases the entries
    // that have tapped. AutoActivationEnabled has to run before CalculateActivationTime, which may
    // still switch the flag off. The moment is planned around the first enemy in the list only.
    autoActivations = Object().GetAll<AutoActivation>();
    const Teams::CharacterList enemies = level->teams.AliveInactiveCharacters();
    if (enemies.empty()) return;
    for (const Ref<AutoActivation>& activation : autoActivations)
        if (activation->AutoActivationEnabled(shootType))
            activation->CalculateActivationTime(*this, enemies.front()->BoyPosition());
}

void WeaponGeneral::UpdateAutoActivations(float deltaTime) {
    if (!level || !IsActive() || Activations().empty() || autoActivations.empty()) return;
    std::vector<Vector3> enemies;
    for (const Ref<Character>& enemy : level->teams.AliveInactiveCharacters())
        enemies.push_back(enemy->BoyPosition());
    if (enemies.empty() || level->teams.ShootingActiveCharacters().empty()) return;
    // Goes through a copy, because an entry is erased once it has tapped and so taps only once per
    // shot. IsNeedActivate may count time down, so it must be asked once per update.
    for (const Ref<AutoActivation>& activation : std::vector(autoActivations)) {
        if (!activation || !activation->IsNeedActivate(Position(), enemies, deltaTime)) continue;
        // Passes on the type of the first activation in the list. If that is Tap, this does the
        // same as a tap by a player, and all tap activations may answer.
        Activate(activations.front()->Type());
        std::erase(autoActivations, activation);
        if (activations.empty()) return;
    }
}

DEFINE_FIELDS(AutoActivation)

bool AutoActivation::AutoActivationEnabled(ShootType shootType) {
    const bool isMeant = activateShootType == ShootType::None || activateShootType == shootType;
    // With activatePossibility 0.5, a draw of 0.3 enables the tap and 0.7 does not. The result is
    // kept, because the subclasses test it in IsNeedActivate.
    isActivationEnabled = isMeant && Random().Number() <= activatePossibility;
    return isActivationEnabled;
}

bool AutoActivation::IsNeedActivate(Vector3, const std::vector<Vector3>&, float) {
    return false;
}

REGISTER(HorizontalAutoActivation)

void HorizontalAutoActivation::CalculateActivationTime(WeaponGeneral& weapon, Vector3 enemyPosition) {
    startX = weapon.Position().x;
    // With a width of 400 and an enemy at x 1000, the chosen x lies between 800 and 1200.
    activationPositionX = enemyPosition.x + Random().Number(-activationWidth / 2, activationWidth / 2);
}

bool HorizontalAutoActivation::IsNeedActivate(Vector3 position, const std::vector<Vector3>&, float) {
    if (!isActivationEnabled) return false;
    // The side on which the flight began tells which way the x has to be crossed. From 0 to 900 it
    // taps at the first position of 900 or more. If both are equal, it does not tap.
    return startX > activationPositionX ? position.x <= activationPositionX
                                        : startX < activationPositionX && position.x >= activationPositionX;
}

REGISTER(PeakAutoActivation)

void PeakAutoActivation::CalculateActivationTime(WeaponGeneral& weapon, Vector3) {
    const float peak = weapon.GetTimeForTrajectoryPeak();
    // Replaces the random decision made just before: without a peak still ahead there is no tap.
    // With the peak in 1.2 s, the tap comes after 1.5 to 1.7 s.
    isActivationEnabled = peak > 0;
    activationTime = peak + Random().Number(minTimeAfterPeak, maxTimeAfterPeak);
}

bool PeakAutoActivation::IsNeedActivate(Vector3, const std::vector<Vector3>&, float deltaTime) {
    if (!isActivationEnabled) return false;
    activationTime -= deltaTime;
    return activationTime < 0;
}

REGISTER(RadialAutoActivation)

void RadialAutoActivation::CalculateActivationTime(WeaponGeneral&, Vector3) {
    // Drawn once per shot, while the distance is later tested against all enemies and not just the
    // first.
    activationRadius = Random().Number(minRadius, maxRadius);
}

bool RadialAutoActivation::IsNeedActivate(Vector3 position, const std::vector<Vector3>& enemyPositions,
                                          float) {
    return isActivationEnabled &&
           std::any_of(enemyPositions.begin(), enemyPositions.end(),
                       [&](Vector3 enemy) { return Distance(enemy, position) < activationRadius; });
}

REGISTER(VerticalAutoActivation)

void VerticalAutoActivation::CalculateActivationTime(WeaponGeneral& weapon, Vector3 enemyPosition) {
    constexpr float ABOVE = 50;
    const Location& place = *weapon.GetLevel()->Location();
    const Vector3 start = weapon.Position();
    float low = enemyPosition.y + activationHeightOffset;
    float high = low + activationHeight;
    // A limit above the peak would be met during the entire flight, so the peak caps it.
    if (const float peak = weapon.GetTimeForTrajectoryPeak(); peak > 0)
        high = std::min(high, weapon.GetPositionYForTime(peak, start.y));
    // If the weapon will land on a floor on its way, the height of that floor is the lower limit.
    for (float floor : place.GetFloorHeightsForRange(enemyPosition.x, start.x)) {
        // Finds when the weapon passes the height of this floor, and at which x. A height that it
        // does not reach is skipped.
        const auto times = weapon.GetTimeToPositionY(start.y, floor);
        if (!times) continue;
        const float x = weapon.GetPositionXForTime(WeaponGeneral::GetMinPositiveValue(*times), start.x);
        // The floor counts only if the location has exactly this height at that x. If several
        // floors qualify, the last one in the range sets the limit.
        if (place.GetPositionOnFloor(x).y == floor) low = floor;
    }
    low += ABOVE;
    // For an enemy at y 100 and no floor or peak in the way, the draw is from 150 to 400. A high
    // floor can lift `low` above `high`; 450 and 400 then give exactly 400, and the range stays
    // valid.
    activationPositionY = Random().Number(std::min(low, high), high);
}

bool VerticalAutoActivation::IsNeedActivate(Vector3 position, const std::vector<Vector3>& enemyPositions,
                                            float) {
    // The distance is measured along x only: at x 700 the weapon counts as near an enemy at 1000,
    // because 300 is within 400.
    return isActivationEnabled && position.y < activationPositionY &&
           std::any_of(
               enemyPositions.begin(), enemyPositions.end(),
               [&](Vector3 enemy) { return std::abs(enemy.x - position.x) <= activationDistance; });
}
