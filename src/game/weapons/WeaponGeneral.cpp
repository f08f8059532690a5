// A weapon's life: in the hand, in flight, at rest, gone.

#include "game/weapons/WeaponGeneral.h"

#include "engine/core/Random.h"
#include "game/Match.h"
#include "game/WeaponType.h"
#include "game/characters/Character.h"
#include "game/characters/Teams.h"
#include "game/weapons/Emission.h"
#include "game/weapons/ExplodeComponent.h"
#include "game/weapons/WeaponActivation.h"
#include "game/weapons/WeaponEffects.h"
#include "game/weapons/WeaponsInPlay.h"
#include "game/world/EffectsManager.h"
#include "game/world/Location.h"
#include "sound/Sounds.h"

namespace {

constexpr float LONGEST_FLIGHT = 8;              // seconds; then the turn no longer waits for the weapon
constexpr float REST_CHECK_INTERVAL = 0.2f;      // seconds between checks for whether the weapon lies still
constexpr float MIN_TURNING_SPEED_SQUARED = 30;  // squared speed below which a weapon keeps its heading
constexpr float SMALLEST_SHOWN_SCALE = 0.9f;     // below it, the idle effect is hidden: it would look too big

// Sets the layer of the object and its children, except where the blueprint has set one.
void SetLayerWhereNone(SceneObject& object, int layer) {
    if (object.Layer() == 0) object.SetLayer(layer);
    for (SceneObject* child : object.Children()) SetLayerWhereNone(*child, layer);
}

bool IsParticles(Renderer& renderer) {
    return dynamic_cast<ParticleEffect*>(&renderer) || dynamic_cast<Trail*>(&renderer);
}

// Starts or ends the paper ribbon that some weapons trail in flight.
void LetRibbonFlutter(const Ref<SceneObject>& trailOrigin, bool isFlying) {
    if (Ref<Trail> ribbon = trailOrigin ? trailOrigin->Get<Trail>() : nullptr) ribbon->isEmitting = isFlying;
}

}  // namespace

REGISTER(WeaponGeneral)

// ------------------------------------------------------------------------------------------------- setup

void WeaponGeneral::OnEnable() {
    SetIsActive(false);
    isCollideEnabled = isFlying = false;
    for (const Ref<Collider>& collider : Colliders()) collider->SetEnabled(false);
    SetLayerWhereNone(Object(), Physics::Layer("Weapon"));
    Subscribe(Match::OnAbilityActivated, &WeaponGeneral::ActivateAbility);
}

void WeaponGeneral::OnDestroy() {
    SetIsActive(false);
    StopAllSounds();
}

void WeaponGeneral::Init(const Ref<Match>& newLevel) {
    level = newLevel;
    if (bounciness > 0)
        for (const Ref<Collider>& collider : Colliders()) collider->SetBounciness(bounciness);
    periodicalDamageInfo.weaponType = weaponType;
}

void WeaponGeneral::InheritFrom(const WeaponGeneral& sender) {
    weaponType = sender.weaponType;
    shootingCharacter = sender.shootingCharacter;
    activatedAbility = sender.activatedAbility;
}

Ref<RigidBody> WeaponGeneral::CachedRigidbody() {
    if (!rigidbody) rigidbody = Get<RigidBody>();
    return rigidbody;
}

Ref<Emission> WeaponGeneral::CachedEmission() {
    if (!emission) emission = Get<Emission>();
    return emission;
}

const std::vector<Ref<Collider>>& WeaponGeneral::Colliders() {
    if (!std::exchange(hasColliders, true)) colliders = Object().GetAllBelow<Collider>(true);
    std::erase_if(colliders, [](const Ref<Collider>& collider) { return !collider; });
    return colliders;
}

void WeaponGeneral::SetIsActive(bool active) {
    if (active == IsActive()) return;
    if (active)
        activeAction = TurnAction(level, this);
    else
        activeAction.Release();
    activeTime = 0;
}

// ------------------------------------------------------------------------------------------- in the hand

void WeaponGeneral::SetIsWeaponVisible(bool visible) {
    if (std::exchange(isWeaponVisible, visible) == visible) return;
    if (!visible) return Sounds::StopAudioWithKey(idleSound, 0);
    IdleEffect();
    SetIdleEffectEnabled(true);
    Sounds::PlaySingleAudioWithKey(createSound);  // one sound for the whole team
    Sounds::PlayAudioWithKey(idleSound);
}

Ref<SceneObject> WeaponGeneral::IdleEffect() {
    if (!idleEffect && CachedEmission())
        idleEffect = emission->StartIdleEffect(&Object(), Position(), EmitType::Shoot);
    return idleEffect;
}

void WeaponGeneral::SetShootingInfo(Vector3 position, const ShootingInfo& info,
                                    bool shouldIgnoreCharacterTransform,
                                    std::optional<Vector3> releasePosition) {
    autoActivationEnabled = info.autoActivation;
    shootType = info.type;
    isActivated = false;
    weaponReleasePosition = releasePosition;

    bool isLookingLeft = false;
    if (!shouldIgnoreCharacterTransform) {
        Ref<CharacterBase> holder = Object().GetAbove<CharacterBase>();
        if (!holder && level) holder = level->teams.ActiveCharacter();
        isLookingLeft = holder && holder->IsFlipped();
    }
    const float angle = info.angle + AdditionalAngle;
    emissionAngle = isLookingLeft ? 180 - angle : angle;
    startVelocity = info.velocity;
    velocity = Vector3(Direction(emissionAngle) * startVelocity, 0);
    if (shouldIgnoreCharacterTransform) Object().SetLocalRotation(Quaternion(1, 0, 0, 0));
    PutAnchorAt(position);
}

void WeaponGeneral::PutAnchorAt(Vector3 position) {
    Object().SetPosition(position);
    Object().SetLocalPosition(Object().LocalPosition() + Vector3(AnchorPointOffset(), 0));
    previousPosition = Position();
}

// ------------------------------------------------------------------------------------------- the release

void WeaponGeneral::PrepareBeforeShoot(const Ref<Character>& shootCharacter) {
    // The flight starts exactly where the trajectory dots and the computer player's aim start.
    if (!weaponReleasePosition) weaponReleasePosition = shootCharacter->WeaponReleasePosition(launchType);
    PutAnchorAt(*weaponReleasePosition);
    velocity = Vector3(Direction(emissionAngle) * startVelocity, 0);
    IsShooted = true;
    shootingCharacter = shootCharacter;
    ChangeSortingLayerTo("Weapons");
    level->WeaponReparent(this);

    // A weapon that is thrown to the left is mirrored.
    Object().SetLocalScale(1);
    const bool isLookingLeft = shootCharacter->IsFlipped();
    const float heading = !ignoreEmissionAngleForRotation ? emissionAngle : isLookingLeft ? 180 : 0;
    Object().SetEuler(isLookingLeft ? Vector3(0, 180, 180 - heading) : Vector3(0, 0, heading));
}

void WeaponGeneral::Shoot() {
    if (autoActivationEnabled) PrepareAutoActivations();
    if (CachedEmission()) {
        emission->EmitOnShoot(Position());
        emission->StartTrails(trailOrigin ? trailOrigin : Ref<SceneObject>(&Object()),
                              trailOrigin ? trailOrigin->Position() : Position(), EmitType::Shoot,
                              ignoreFatalityDim);
        if (IdleEffect()) RestartIdleEffect();
    }
    LetRibbonFlutter(trailOrigin, true);
    SetCollidersEnabled(true);
    SetIsActive(true);
    isFlying = isCollideEnabled = true;
    if (!IsEmittedWeapon) level->RegisterShoot();
    if (isPhysical) {
        Ref<RigidBody> body = CachedRigidbody();
        body->SetKinematic(false);
        // A spinning weapon starts with its centre of mass at the release position.
        if (weaponReleasePosition && !isRotateFromDirection)
            MoveTo(Position() + *weaponReleasePosition - BlastPosition());
        body->SetVelocity(velocity);
        body->SetMaxSpin(std::abs(angularVelocity));
        body->SetSpin(velocity.x > 0 ? -angularVelocity : angularVelocity);
    }
    Sounds::Play(shootSound, {.place = Position()});
    Sounds::PlayAudioWithKey(flyingSound);
    whooshDelay = 0;  // the flying sound counts as the first whoosh
    Object().SetLocalScale(1);
}

void WeaponGeneral::RestartIdleEffect() {
    EffectsManager::Restart(idleEffect);
    if (ignoreFatalityDim) SetFatalityDimIgnoreLayerBack(idleEffect);
}

void WeaponGeneral::ClearIdleEffect() {
    if (!idleEffect) return;
    for (const Ref<ParticleEffect>& particles : idleEffect->GetAllBelow<ParticleEffect>(true))
        particles->StopAndClear();
}

void WeaponGeneral::EndTrails() {
    LetRibbonFlutter(trailOrigin, false);
    if (CachedEmission()) emission->StopTrails();
}

// --------------------------------------------------------------------------------------------- the flight

// True if the weapon can still explode, emit objects, or start its second stage without a tap.
static bool MayBurst(WeaponGeneral& weapon) {
    const Ref<Emission> emission = weapon.CachedEmission();
    return weapon.Get<ExplodeComponent>() || (emission && !emission->EmittedObjectsBlueprints().empty()) ||
           std::any_of(weapon.Activations().begin(), weapon.Activations().end(),
                       [](const auto& next) { return next && next->Type() != WeaponActivationType::Tap; });
}

// True if the weapon has passed all opponents by more than `beyond` and is moving away: the turn needn't wait
// for it. If it may still burst, it must have passed its own team, too, or it could hit them next turn.
static bool HasPassed(const WeaponGeneral& weapon, const Match& level, float beyond, bool mayBurst) {
    const Teams::CharacterList others =
        mayBurst ? level.AliveTargets() : level.teams.AliveInactiveCharacters();
    constexpr float SLOWEST = 100;  // horizontal speed; a weapon thrown nearly straight up comes down again
    const float place = weapon.Position().x, way = weapon.Velocity().x;
    return level.IsTurnable() && !others.empty() && std::abs(way) > SLOWEST &&
           std::all_of(others.begin(), others.end(), [=](const Ref<Character>& other) {
               const float past = place - other->BoyPosition().x;
               return std::abs(past) > beyond && past * way > 0;
           });
}

void WeaponGeneral::UpdateWeapon(float deltaTime) {
    if (lifeTime != INFINITE) {
        currentLifeTime += deltaTime;
        if (currentLifeTime >= lifeTime) {
            currentLifeTime = 0;
            return Remove();
        }
    }
    if (isPhysical)
        UpdatePhysicalWeapon(deltaTime);
    else
        UpdateNonPhysicalWeapon(deltaTime);
    if (IsActive()) {
        UpdatePreviousPosition();
        activeTime += deltaTime;
        if (activeTime > LONGEST_FLIGHT) Disabled(true);
        // Distances in units by which the weapon must have passed all opponents: normally, if it may still
        // burst, and if it may return. No explosion reaches as far as BURSTING.
        constexpr float HARMLESS = 350, BURSTING = 490, RETURNING = 900;
        const bool mayBurst = MayBurst(*this);
        const float reach = mayBurst ? BURSTING : HARMLESS;
        if (level && HasPassed(*this, *level, MayReturn() ? RETURNING : reach, mayBurst)) {
            StopInteractingWithPlayer();
            SetIsActive(false);
        }
    }
    if (level && !level->Location()->WeaponAliveBounds().Contains(Flat(Position()))) Remove();

    const Vector3 scale = glm::abs(Object().Scale());
    SetIdleEffectEnabled(scale.x >= SMALLEST_SHOWN_SCALE && scale.y >= SMALLEST_SHOWN_SCALE);
    UpdateActivations(deltaTime);
    UpdateRotationSound(deltaTime);
}

void WeaponGeneral::Remove() {
    Disabled(true);
    if (level) level->inPlay.RemoveWeapon(this);
}

void WeaponGeneral::UpdatePreviousPosition() {
    previousPosition = Position();
}

Vector3 WeaponGeneral::AdvanceOnPath(float deltaTime) {
    if (isAccelerationEnabled) velocity += Normalized(velocity) * acceleration * deltaTime;
    velocity.y -= Gravity() * deltaTime;
    velocity.z = 0;
    previousPosition += velocity * deltaTime;
    return previousPosition;
}

void WeaponGeneral::UpdateNonPhysicalWeapon(float deltaTime) {
    if (!isFlying) return;
    const Vector3 next = AdvanceOnPath(deltaTime);
    if (isRotateFromDirection && SquaredLength(velocity) > MIN_TURNING_SPEED_SQUARED)
        Object().LookAlong(next - Position());
    MoveTo(next);
}

void WeaponGeneral::MoveTo(Vector3 position) {
    Object().SetPosition(position);
    const Vector3 local = Object().LocalPosition();
    Object().SetLocalPosition({local.x, local.y, 0});
}

void WeaponGeneral::TurnUpright(float remainingTilt) {
    const float upright = Object().IsMirrored() ? 180.f : 0.f;
    TurnAboutMiddle(upright + AngleBetween(upright, Object().Angle()) * remainingTilt);
}

void WeaponGeneral::TurnAboutMiddle(float angle) {
    const Vector3 middle = BlastPosition();
    Object().SetPositionAndAngle(Flat(Position()), angle);
    Object().SetPosition(Position() + middle - BlastPosition());
}

// Turns the weapon into its flight direction gradually: after a tap that stops its spinning, it mustn't jump.
void WeaponGeneral::TurnTowards(Vector3 way, float deltaTime) {
    constexpr float QUICKEST = 1800;  // degrees per second
    const float now = Object().Angle(), turn = AngleBetween(now, AngleOf(Flat(way))),
                most = QUICKEST * deltaTime;
    if (std::abs(turn) <= most) return Object().LookAlong(way);
    TurnAboutMiddle(now + std::copysign(most, turn));
}

void WeaponGeneral::UpdatePhysicalWeapon(float deltaTime) {
    if (isFlying) {
        velocity = CachedRigidbody()->Velocity();
        if (isRotateFromDirection && SquaredLength(velocity) > MIN_TURNING_SPEED_SQUARED)
            TurnTowards(velocity, deltaTime);
        if (isAccelerationEnabled) velocity += Normalized(velocity) * acceleration * deltaTime;
    }
    if (IsActive() && isWeaponAfterCollisionAvailable) CheckDisablePhysicalWeapon(deltaTime, isFlying);
}

void WeaponGeneral::WhirlDrawing(const Ref<SceneObject>& drawing, float speed) {
    if (isFlying && isRotateFromDirection && drawing) drawing->SetLocalAngle(speed * activeTime);
}

// Slows down a weapon that keeps rolling, because the turn waits for it.
void WeaponGeneral::SlowDownOnGround(float deltaTime) {
    constexpr float SECONDS_OF_FREEDOM = 2.2f, BRAKE = 4;  // BRAKE: decay rate of the speed, per second
    if (activeTime < SECONDS_OF_FREEDOM) return;
    Ref<RigidBody> body = CachedRigidbody();
    const Vector3 speed = body->Velocity();
    const float left = 1 - BRAKE * deltaTime;
    body->SetVelocity({speed.x * left, speed.y, 0});
    body->SetSpin(body->Spin() * left);
}

static bool IsOnGround(WeaponGeneral& weapon, const Match& level) {
    constexpr float TOUCHING = 5;
    const float ground = level.Location()->GetPositionOnFloor(weapon.Position().x).y;
    return std::any_of(weapon.Colliders().begin(), weapon.Colliders().end(),
                       [ground](const auto& part) { return part->Bounds().min.y < ground + TOUCHING; });
}

// True if a weapon on the ground rolls away from all opponents, or too slowly to reach them.
static bool IsRollHarmless(WeaponGeneral& weapon, const Match& level, Vector3 velocity) {
    constexpr float NEAR = 80, SECONDS_LEFT = 1, BOUNCING = 100;
    const float place = weapon.Position().x;
    if (!IsOnGround(weapon, level) || std::abs(velocity.y) > BOUNCING) return false;
    const Teams::CharacterList others = level.teams.AliveInactiveCharacters();
    return std::none_of(others.begin(), others.end(), [&](const Ref<Character>& other) {
        const float way = other->BoyPosition().x - place;
        const bool isAhead = way * velocity.x > 0;
        return std::abs(way) < (isAhead ? NEAR + std::abs(velocity.x) * SECONDS_LEFT : NEAR);
    });
}

void WeaponGeneral::CheckDisablePhysicalWeapon(float deltaTime, bool) {
    constexpr float LONGEST_ROLL = 4;  // seconds since the throw
    if (hasCollidedWithSolid) SlowDownOnGround(deltaTime);
    disableCheckTimeout += deltaTime;
    if (disableCheckTimeout <= REST_CHECK_INTERVAL) return;
    disableCheckTimeout = 0;
    Ref<RigidBody> body = CachedRigidbody();
    const bool isSlow = SquaredLength(body->Velocity()) < disableSqrVelocityBorder &&
                        std::abs(body->Spin()) <= disableAngularVelocityBorder;
    if (hasCollidedWithSolid) {
        rollSeconds -= REST_CHECK_INTERVAL;
        const bool canBeIgnored = !MayBurst(*this) && (activeTime > LONGEST_ROLL ||
                                                       IsRollHarmless(*this, *level, body->Velocity()));
        if (rollSeconds <= 0 || canBeIgnored) return MakeHarmless();
    }
    // A weapon lies still only if it is slow at two checks in a row: at the top of a bounce, it is slow once.
    if (!std::exchange(wasSlow, isSlow) || !isSlow || !hasCollidedWithSolid) return;
    if (!IsOnGround(*this, *level)) return MakeHarmless();  // it leans on a fighter, who will get up
    body->Sleep();
    Disabled(true);
}

// The turn no longer waits for the weapon, which rolls to a stop and does no more damage.
void WeaponGeneral::MakeHarmless() {
    StopInteractingWithPlayer();
    isCollideEnabled = false;
    EndTrails();
    StopAllSounds();
    SetIsActive(false);
}

void WeaponGeneral::UpdateRotationSound(float deltaTime) {
    if (!isRotatingFlyingSound || !isCollideEnabled) return;
    whooshDelay += deltaTime;
    if (whooshDelay <= whooshDelayBetweenSounds) return;
    whooshDelay = 0;
    const float spin = CachedRigidbody() ? std::abs(rigidbody->Spin()) : 0;
    if (spin <= whooshMinVelocity) return;
    const float half = (whooshMaxVelocity - whooshMinVelocity) / 2;
    const float power = std::clamp((spin - (whooshMinVelocity + half)) / half, -1.f, 1.f);
    Sounds::PlaySoundForDuration(flyingSound, 0.5f + 0.5f * power, std::min(2 * PI / spin, 0.5f),
                                 std::pow(1.3f, power));
}

// ------------------------------------------------------------------------------------------------ the end

void WeaponGeneral::Disabled(bool forced) {
    isCollideEnabled = isFlying = false;
    EndTrails();
    if (forced || lifeTime == INFINITE) SetIsActive(false);  // otherwise the turn waits until lifeTime ends
    if (CachedRigidbody()) rigidbody->SetKinematic(true);
    for (const Ref<Collider>& collider : Colliders()) collider->SetEnabled(false);
    StopAllSounds();
}

void WeaponGeneral::RemoveFromCharacter() {
    constexpr float SECONDS_OF_FALLING = 1;
    Object().SetParent(level ? Ref<SceneObject>(&level->Object()) : nullptr);
    Object().SetLayer("IgnoreCollisions");
    if (Ref<RigidBody> body = CachedRigidbody()) {
        const Vector3 away = level ? Normalized(Position() - level->Position()) : Vector3(0);
        body->SetKinematic(false);
        body->SetUseGravity(true);
        body->SetVelocity(away * Random().Number(100, 200));
        const float spin = Random().Number(5, 10);
        body->SetMaxSpin(spin);
        body->SetSpin(spin);
    }
    StartRoutine([this]() -> Routine {
        co_await Seconds(SECONDS_OF_FALLING);
        if (level) level->inPlay.RemoveWeapon(this);
    });
}

void WeaponGeneral::StopInteractingWithPlayer() {
    for (const Ref<Collider>& collider : Colliders())
        collider->Object().SetLayer("IgnoreCharacterCollisions");
}

void WeaponGeneral::SetCollidersEnabled(bool enabled) {
    for (const Ref<Collider>& collider : Colliders()) collider->SetEnabled(enabled);
}

void WeaponGeneral::StopAllSounds() {
    for (const std::string& sound : {activationFlyingSound, idleSound, flyingSound})
        Sounds::StopAudioWithKey(sound, 0);
}

// ------------------------------------------------------------------------------------------ drawing order

void WeaponGeneral::SetOrderInLayer(int characterLayerOrder, bool ignoreDim) {
    ignoreFatalityDim = ignoreDim;
    Renderer::SetOrderRecursively(Object(), characterLayerOrder + 5);
    if (ignoreDim) SetFatalityIgnoreLayer();

    if (IdleEffect()) {
        int order = characterLayerOrder + 4;
        for (const Ref<ParticleEffect>& particles : idleEffect->GetAllBelow<ParticleEffect>(true)) {
            if (particles->Get<WeaponVFXLayerChange>()) order += 2;
            particles->SetOrder(order);
        }
        if (ignoreDim) SetFatalityDimIgnoreLayerBack(idleEffect);
    }
    if (idleParticlesToFlip) {
        idleParticlesToFlip->SetOrder(characterLayerOrder + 4);
        if (ignoreDim) SetFatalityDimIgnoreLayerBack(&idleParticlesToFlip->Object());
    }
}

void WeaponGeneral::SetIdleEffectEnabled(bool enabled) {
    if (idleEffect) idleEffect->SetActive(enabled);
}

void WeaponGeneral::ChangeSortingOrderTo(int order) {
    for (const Ref<Renderer>& renderer : Object().GetAllBelow<Renderer>(true))
        if (!IsParticles(*renderer)) renderer->SetOrder(order);
}

void WeaponGeneral::ChangeSortingLayerTo(const std::string& layer) {
    for (const Ref<Renderer>& renderer : Object().GetAllBelow<Renderer>(true))
        if (!IsParticles(*renderer)) renderer->SetSortingLayer(layer);
    if (idleEffect) Renderer::SetSortingLayerRecursively(*idleEffect, layer);
}

// A weapon that bounces off is drawn behind the fighters from then on. It lies on the ground for several
// turns, and would hide their legs or a fallen fighter. The weapon of a finishing throw stays in front.
void WeaponGeneral::ChangeSortingLayerOnCollision() {
    if (CachedRigidbody() && !rigidbody->IsKinematic() && !ignoreFatalityDim)
        ChangeSortingLayerTo("UnderCharacter");
    if (!idleEffect) return;
    for (const Ref<ParticleEffect>& particles : idleEffect->GetAllBelow<ParticleEffect>(true))
        if (particles->SortingLayer() == "Weapons") particles->SetSortingLayer("FX_Weapon_Back");
}
