/*
 * Flight, tap and hit behaviour of four weapons, written as overrides that mostly run the base
 * weapon's step and then add their own. A tap changes the state that later updates read: the
 * rocket leaves its weaving path, the gamepad hangs still for a while, and the probe glides and
 * then alternates between bursts and pauses. The small disk has no tap step here; it differs in
 * its first swing, the camera and how it hits. Collisions pass the base's receiver on, and an
 * empty one means that the weapon is not used up here.
 */
#include "game/weapons/kinds/Flyers.h"

#include "engine/scene/Resources.h"
#include "engine/skeleton/Skeleton.h"
#include "game/characters/Character.h"
#include "game/characters/CharacterDamageHandler.h"
#include "game/fatalities/FatalityBase.h"
#include "game/fatalities/FatalityManager.h"
#include "game/world/CameraController.h"
#include "game/world/EffectsManager.h"
#include "game/world/Location.h"
#include "sound/AudioManager.h"

// --------------------------------------------------------------------------------------------------- rocket

REGISTER(Rocket)

Ref<ICollidable> Rocket::Collided(CollisionInfo& info) {
    Ref<ICollidable> receiver = WavingWeapon::Collided(info);
    if (receiver) FullExplosion();
    return receiver;
}

// Goes where it points.
void Rocket::OnTapActivation() {
    isBeingActivated = isRotateFromDirection = true;
    previousPosition = Position();
    // The old direction is dropped and only the speed is kept: at 800 with a multiplier of 1.5, it
    // leaves at 1200 along the object's right side.
    velocity = Object().Right() * Length(velocity) * activatedSpeedMultiplier;
}

void Rocket::UpdateNonPhysicalWeapon(float deltaTime) {
    // After the tap this skips WavingWeapon's update and goes straight to WeaponGeneral's, which
    // is what ends the weaving.
    if (isBeingActivated)
        WeaponGeneral::UpdateNonPhysicalWeapon(deltaTime);
    else
        WavingWeapon::UpdateNonPhysicalWeapon(deltaTime);
}

// ---------------------------------------------------------------------------------------------- small disks

REGISTER(EmittedTronDisk)

void EmittedTronDisk::OnWake() {
    WavingWeapon::OnWake();
    // Negating the amplitude mirrors the wave: 30 becomes -30.
    if (isInverted) waveAmplitude = -waveAmplitude;
}

void EmittedTronDisk::Shoot() {
    WavingWeapon::Shoot();
    if (isTragetForCamera && level->IsTurnable())
        level->CameraController->SetTarget(&Object(), {0, 0}, {0, 0}, 0.5f, true);
}

Ref<ICollidable> EmittedTronDisk::Collided(CollisionInfo& info) {
    Ref<Character> character = info.otherCollider->Object().GetAbove<Character>(false);
    // Only a character in the finishing state is cut; any other hit, also one on no character,
    // takes the usual path. The cut bypasses the base's hit handling altogether.
    if (!character || !character->IsFinishHim) return WavingWeapon::Collided(info);
    AudioManager::PlayAudioWithKey(characterHitSound);
    character->FatalityManager()->Cut(info);
    return {};  // it flies on
}

// --------------------------------------------------------------------------------------------------- gamepad

REGISTER(WeaponGamepad)

void WeaponGamepad::Init(const Ref<::Level>& newLevel) {
    WeaponGeneral::Init(newLevel);
    // Comes after the base's Init, so that nothing set there can replace the zero.
    emitOnCollideMinVelocity = 0;
}

void WeaponGamepad::OnTapActivation() {
    // The time is negative only before the first tap and is never set back, so a second tap does
    // nothing, even after the hanging has ended.
    if (!IsActive() || time >= 0) return;
    time = 0;
    isHanging = true;
    startAngle = Object().Angle();
    FlyOn(Vector3(0));
    // A kinematic body is not moved by gravity or forces, so the gamepad stays up until
    // UpdateWeapon makes it dynamic again.
    CachedRigidbody()->SetKinematic(true);
    if (activationAnimation) activationAnimation->Play(0, "tap", true);
    periodicalDamageInfo.position = Position();
    level->ApplyPeriodicalDamage(periodicalDamageInfo, true);
}

void WeaponGamepad::UpdateWeapon(float deltaTime) {
    constexpr float SECONDS_OF_TURNING = 0.2f;
    WeaponGeneral::UpdateWeapon(deltaTime);
    if (!isHanging) return;
    time += deltaTime;
    // Falls from 1 to 0 during the turn: after 0.05 s it is 0.75, so a tilt of 40 degrees is down
    // to 30. From 0.2 s on, the clamp holds it at 0 and the gamepad stays upright.
    const float left = std::max(1 - time / SECONDS_OF_TURNING, 0.f);
    Object().SetPlace(Flat(Position()), AngleBetween(0, startAngle) * left);
    // The shock is over before or while it still hangs. Asking for the playing name keeps the idle
    // animation from starting anew at each update.
    if (time >= periodicalDamageInfo.duration && activationAnimation &&
        activationAnimation->PlayingName(0) != "idle")
        activationAnimation->Play(0, "idle", true);
    if (time < activationDuration) return;
    isHanging = false;
    CachedRigidbody()->SetKinematic(false);
    AudioManager::StopAudioWithKey(activationSound, 0);
    AudioManager::StopAudioWithKey(activationFlyingSound, 0);
}

Ref<ICollidable> WeaponGamepad::Collided(CollisionInfo& info) {
    Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
    if (receiver) Remove();
    return receiver;
}

void WeaponGamepad::StopAllSounds() {
    WeaponGeneral::StopAllSounds();
    AudioManager::StopAudioWithKey(activationSound, 0);
}

// ----------------------------------------------------------------------------------------------------- probe

REGISTER(WeaponAlienProbe)

void WeaponAlienProbe::OnEnable() {
    WeaponGeneral::OnEnable();
    Ref<EffectsManager> effects = EffectsManager::Instance();
    auto make = [&](EffectType type) {
        Ref<SceneObject> effect = effects->CreateEffect(type, &Object());
        if (effect) effect->SetActive(false);
        return effect;
    };
    // Effects made at an earlier enabling are used again; only a missing one is created.
    if (!upperEffect) upperEffect = make(upperEffectType);
    if (!bottomEffect) bottomEffect = make(bottomEffectType);
    if (upperEffect) upperEffect->SetLocalPosition(RayStart());
    affectedColliders.clear();
    isShooting = true;  // so that the next line switches all off
    SetIsShooting(false);
    // Must follow the forced switch-off, which counts as a finished burst; otherwise the probe
    // would start with one burst already spent.
    curShotsCount = 0;
}

void WeaponAlienProbe::Shoot() {
    WeaponGeneral::Shoot();
    Object().SetAngle(0);
}

void WeaponAlienProbe::OnTapActivation() {
    constexpr float SLOWEST = 10;
    CachedRigidbody()->SetUseGravity(false);
    glideSpeed = velocity.x;
    // The normalized x is the level share of the flight, from -1 to 1. A velocity of (300, 400)
    // gives 0.6, so an activatedSpeed of 500 becomes 300. A steep throw that gives 5 is raised to
    // 10, and -5 becomes -10, so the probe never hovers on the spot.
    const float speed = Normalized(velocity).x * activatedSpeed;
    cruiseSpeed = speed >= 0 ? std::max(speed, SLOWEST) : std::min(speed, -SLOWEST);
    currentActionTime = 0;
    isPreActivatedDelay = true;
}

void WeaponAlienProbe::UpdateWeapon(float deltaTime) {
    if (isPreActivatedDelay && IsActive()) {
        FlyOn({Lerp(glideSpeed, cruiseSpeed, currentActionTime), 0, 0});
        currentActionTime += deltaTime;
        if (currentActionTime >= activationDelay) {
            currentActionTime = 0;
            isPreActivatedDelay = false;
            // Sets the exact cruising speed, whatever the blend had reached when the delay ran
            // out.
            FlyOn({cruiseSpeed, 0, 0});
        }
        // While the delay lasts, the base's update and the bursts are left out; only the
        // activations go on.
        return UpdateActivations(deltaTime);
    }
    WeaponGeneral::UpdateWeapon(deltaTime);
    if (!IsActive() || !isActivated) return;
    currentActionTime += deltaTime;
    // Burst and pause share one timer, which SetIsShooting resets at each change. The first burst
    // comes after a full pause.
    if (isShooting) {
        constexpr float DRAWN_LENGTH = 100;
        const float length = RayLength();
        // The ray is stretched to reach the floor: a length of 250 gives a scale of 2.5.
        if (rayScaler) rayScaler->SetLocalScale({1, length / DRAWN_LENGTH, 1});
        if (bottomEffect) bottomEffect->SetLocalPosition(RayStart() - Vector3(0, length, 0));
        BurnAllBelow(deltaTime);
        if (currentActionTime >= shotDuration) SetIsShooting(false);
    } else if (currentActionTime >= shotsDelay) {
        SetIsShooting(true);
        level->CameraController->ApplyShakeWithDuration(0.1f, 5, false);
    }
}

void WeaponAlienProbe::SetIsShooting(bool shooting) {
    // Stores the new state and compares the old one. A call that changes nothing must neither
    // restart the timer nor count another burst.
    if (std::exchange(isShooting, shooting) == shooting) return;
    currentActionTime = 0;
    for (const Ref<SceneObject>& effect : {upperEffect, bottomEffect})
        if (effect) effect->SetActive(shooting);
    if (shooting) return AudioManager::PlayAudioWithKey("alien_probe_shot");
    if (rayScaler) rayScaler->SetLocalScale({1, 0, 1});
    // Only switching off gets here, so finished bursts are counted. With a maximum of 5, the end
    // of the fifth gives the probe its weight back and takes away its activations.
    if (++curShotsCount != maxShotsCount) return;
    CachedRigidbody()->SetUseGravity(true);
    RemoveAllActivations();
    AudioManager::StopAudioWithKey(activationFlyingSound, 1);
}

// On the saucer, under its middle.
Vector3 WeaponAlienProbe::RayStart() const {
    return rayScaler ? rayScaler->LocalPosition() : Vector3(0);
}

// The height of the ray's start over the floor right below it: 320 over a floor at 70 gives 250.
float WeaponAlienProbe::RayLength() const {
    const Vector3 start = Object().PointToWorld(RayStart());
    return std::abs(start.y - level->Location()->GetPositionOnFloor(start.x).y);
}

void WeaponAlienProbe::BurnAllBelow(float deltaTime) {
    // Both lists are gone through, without asking who threw the probe.
    for (const Ref<Character>& character : level->AliveFirstCharacters()) Burn(character, deltaTime);
    for (const Ref<Character>& character : level->AliveSecondCharacters()) Burn(character, deltaTime);
}

void WeaponAlienProbe::Burn(const Ref<CharacterBase>& character, float deltaTime) {
    constexpr float HALF_WIDTH = 50, SECONDS_BETWEEN_PARTS = 0.1f, FAR_DOWN = 10000;
    const Vector3 start = Object().PointToWorld(RayStart());
    // Only the sideways distance counts: 49 units off burns, 50 does not, at whatever height.
    if (std::abs(character->Position().x - start.x) >= HALF_WIDTH) return;
    PeriodicalDamageInfo burning;
    burning.weaponType = weaponType;
    // Scaled by the frame's time, so the damage does not depend on the frame rate: 30 a second
    // over 0.02 s is 0.6.
    burning.damage = rayDamage * deltaTime;
    burning.duration = fireDuration;
    burning.type = periodicalDamageType;
    character->ApplyPeriodicalDamage(burning);

    curDelayBetweenPeriodicalDamage -= deltaTime;
    if (curDelayBetweenPeriodicalDamage > 0) return;
    CastFilter parts;
    // Lets through only colliders that belong to this character, without those on the ragdoll's
    // layer.
    parts.accept = [&, ragdoll = Physics::Layer("CharacterParts")](Collider& collider) {
        return collider.Object().IsBelow(character->Object()) && collider.Object().Layer() != ragdoll;
    };
    const std::vector<CastHit> crossed = Physics::RayAll(start, {0, -1}, FAR_DOWN, parts);
    // The wait starts again only after a cast that met something; after a miss, the next update
    // may cast at once.
    if (!crossed.empty()) curDelayBetweenPeriodicalDamage = SECONDS_BETWEEN_PARTS;
    for (const CastHit& hit : crossed) {
        // A part already in the list is passed over in all later bursts, until OnEnable empties
        // the list.
        if (std::find(affectedColliders.begin(), affectedColliders.end(), hit.collider) !=
            affectedColliders.end())
            continue;
        affectedColliders.push_back(hit.collider);
        if (Ref<CharacterDamageHandler> handler = character->DamageHandler())
            handler->AddDamage(burning, hit.collider);
    }
}

Ref<ICollidable> WeaponAlienProbe::Collided(CollisionInfo& info) {
    Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
    // A hit on another kind of receiver is reported to the caller but does not remove the probe.
    if (receiver.As<Character>() || IsGround(receiver) || IsBird(receiver)) Remove();
    return receiver;
}
