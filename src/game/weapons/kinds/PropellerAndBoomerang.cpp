/*
 * Moves a whirling weapon through three phases: out, hanging and back. A tap freezes it in place,
 * UpdatePhysicalWeapon counts the hang down, and OnRotationEnd sends it off with the reverse of
 * its launch velocity. Trigger contacts run through ApplyRotationDamage and Cut, which damage a
 * fighter directly instead of going through Collided. Boomerang shares these phases, but its first
 * collision starts a timer, and OnTimerFinished explodes it. The flags isDelaying, isReturning and
 * isWeaponAfterCollisionAvailable decide which of these steps may run.
 */
#include "engine/render/Particles.h"
#include "game/characters/Character.h"
#include "game/weapons/Emission.h"
#include "game/weapons/kinds/CuttingWeapon.h"
#include "game/world/EffectType.h"
#include "game/world/EffectsManager.h"
#include "sound/Sounds.h"

// After a tap, it hangs in the air for a while and cuts every fighter who touches it. Then it flies back.
class Propeller : public CuttingWeapon {
public:
    FIELDS(Propeller, CuttingWeapon, timeIdle, rotationSpeed, rotationDamage, rotationRadius, damageInterval,
           antigravityMultiplier, rotationTrigger)
    void PrepareBeforeShoot(const Ref<Character>& shootCharacter) override;
    void Shoot() override;
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void DriveInto(const Ref<ICollidable>& collidedObject, CollisionInfo& info, float depth) override;
    void OnTapActivation() override;
    void OnWake() override;
    void OnTriggerBegin(const Contact& contact) override;
    void OnTriggerStay(const Contact& contact) override;

protected:
    bool MayReturn() override { return true; }
    void SetCollidersEnabled(bool enabled) override;
    void UpdatePhysicalWeapon(float deltaTime) override;
    virtual void SetCollisionWithCharacter(const Ref<Character>& character, bool enabled);
    virtual void EnableTriggerCollider(const Ref<Collider>& collider) { collider->SetTrigger(true); }
    virtual void OnRotationEnd();

    bool isDelaying = false;  // hangs in the air

private:
    void ApplyRotationDamage(const Ref<Collider>& other);
    void CollideWithCharacter(CollisionInfo& info, const Ref<Character>& character,
                              const Ref<Collider>& collider);
    void Cut(const Ref<Collider>& own, const Ref<Collider>& other, bool withOthers);

    float timeIdle = 0;        // seconds that it hangs
    float rotationSpeed = 0;   // degrees per second
    float rotationDamage = 0;  // of one cut
    float rotationRadius = 0;
    float damageInterval = 0.2f;  // seconds from cut to cut
    float antigravityMultiplier = 1;
    Ref<CircleCollider> rotationTrigger;
    // damageTime gathers time towards the next cut; currentDelay is what is left of timeIdle.
    float damageTime = 0, currentDelay = 0;
    float currentTime = 0;  // seconds; counts up on the way out, and down to 0 on the way back
    // rotationDamageEnabled permits a single cut: UpdatePhysicalWeapon grants it and
    // ApplyRotationDamage uses it up.
    bool rotationDamageEnabled = false, isReturning = false;
    // The launch velocity reversed, kept from Shoot until the hang ends.
    Vector3 delayingVelocity{0};
};

// A propeller that sticks where it hits, ticks and explodes.
class Boomerang : public Propeller {
public:
    FIELDS(Boomerang, Propeller, activationTime)
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void DriveInto(const Ref<ICollidable>& collidedObject, CollisionInfo& info, float depth) override;
    void OnTimerFinished() override;

protected:
    bool MayReturn() override { return !isTicking; }
    void EnableTriggerCollider(const Ref<Collider>&) override {}

private:
    float activationTime = 0;  // seconds from the hit to the explosion
    bool isTicking = false;
};

REGISTER(Propeller)

void Propeller::OnWake() {
    CuttingWeapon::OnWake();
    if (rotationTrigger) rotationTrigger->Set(rotationRadius, rotationTrigger->Center());
}

void Propeller::PrepareBeforeShoot(const Ref<Character>& shootCharacter) {
    if (IsActive()) return;
    CuttingWeapon::PrepareBeforeShoot(shootCharacter);
    SetCollisionWithCharacter(shootCharacter, false);  // it passes through the thrower on its way back
}

void Propeller::SetCollisionWithCharacter(const Ref<Character>& character, bool enabled) {
    if (!character) return;
    for (const Ref<Collider>& part : character->Object().GetAllBelow<Collider>(true))
        for (const Ref<Collider>& collider : Colliders()) collider->Ignore(part, !enabled);
}

void Propeller::SetCollidersEnabled(bool enabled) {
    // During a finishing throw the colliders stay on even when asked to go off. Here they also
    // become triggers; Boomerang's empty EnableTriggerCollider leaves them as they are.
    CuttingWeapon::SetCollidersEnabled(enabled || IsFinishingThrow());
    if (IsFinishingThrow())
        for (const Ref<Collider>& collider : Colliders()) EnableTriggerCollider(collider);
}

void Propeller::Shoot() {
    CuttingWeapon::Shoot();
    // Read after the base call, so that it reverses the velocity with which the weapon really
    // starts.
    delayingVelocity = -velocity;
    if (rotationTrigger) rotationTrigger->SetEnabled(false);
}

void Propeller::OnTapActivation() {
    if (!isFlying)  // tapped at the moment of a hit: a weapon that sticks has no whirl effect
        for (const Ref<ParticleEffect>& whirl : Object().GetAllBelow<ParticleEffect>()) whirl->StopAndClear();
    // Allows one hang per throw, since isReturning stays set once the way back has begun.
    if (!isFlying || isDelaying || isReturning) return;
    isDelaying = true;
    if (rotationTrigger) rotationTrigger->SetEnabled(true);
    // Holds it in place, while UpdatePhysicalWeapon goes on setting its spin.
    CachedRigidbody()->SetFrozen(FreezeAxes::X | FreezeAxes::Y);
    SetLayerOfColliders("IgnoreCharacterCollisions", rotationTrigger);  // only rotationTrigger hits fighters
    currentDelay = timeIdle;
    characterHitSound = "propeller_character_hit";
}

void Propeller::OnRotationEnd() {
    rotationDamageEnabled = isDelaying = false;
    if (rotationTrigger) rotationTrigger->SetEnabled(false);
    isReturning = true;
    CachedRigidbody()->SetFrozen(FreezeAxes::None);
    SetLayerOfColliders("Weapon");
    SetFlightVelocity(delayingVelocity);
    // The sound must be stopped before the key is cleared, as the key is what identifies it.
    Sounds::StopAudioWithKey(characterHitSound, 0);
    characterHitSound.clear();
}

void Propeller::UpdatePhysicalWeapon(float deltaTime) {
    if (isDelaying) {
        damageTime += deltaTime;
        if (damageTime >= damageInterval) {
            // Subtracting keeps the rhythm: at an interval of 0.2, a sum of 0.21 carries 0.01 over
            // to the next cut.
            damageTime -= damageInterval;
            rotationDamageEnabled = true;
        }
        currentDelay -= deltaTime;
        if (currentDelay <= 0) OnRotationEnd();
    } else {
        if (IsActive() && isReturning) {
            CachedRigidbody()->AddForce({0, -Physics::GRAVITY * antigravityMultiplier, 0},
                                        ForceMode::Acceleration);
            currentTime -= deltaTime;
            // The hang does not count: tapped after 0.8 seconds of flight, it is removed once 0.8
            // seconds of return are used up. A boomerang that has stuck has the flag cleared and
            // stays until its timer ends.
            if (currentTime < 0 && isWeaponAfterCollisionAvailable) return Remove();
        } else if (IsActive()) {
            currentTime += deltaTime;
        }
        CuttingWeapon::UpdatePhysicalWeapon(deltaTime);
    }
    // Checked again because the base update may have changed the state. A boomerang that has stuck
    // is not spun any more.
    if (!IsActive() || !isWeaponAfterCollisionAvailable) return;
    const float spin = ToRadians(rotationSpeed);
    CachedRigidbody()->SetMaxSpin(spin);
    // The sign comes from the launch, not the current velocity, so the spin keeps its direction on
    // the way back. A positive speed at 0 degrees gives -spin, at 180 degrees +spin.
    CachedRigidbody()->SetSpin(startVelocity * std::cos(ToRadians(emissionAngle)) > 0 ? -spin : spin);
}

void Propeller::OnTriggerBegin(const Contact& contact) {
    CuttingWeapon::OnTriggerBegin(contact);
    ApplyRotationDamage(contact.other);
}

void Propeller::OnTriggerStay(const Contact& contact) {
    // Lets a fighter who stays inside the circle be cut again; in flight, only the start of a
    // contact counts.
    if (isDelaying) ApplyRotationDamage(contact.other);
}

// While it hangs in the air, it makes only one cut per damageInterval.
void Propeller::ApplyRotationDamage(const Ref<Collider>& other) {
    if (!isCollideEnabled) return;
    // In flight, and for birds at all times, the interval does not apply. This needs at least one
    // collider.
    if (!isDelaying || IsBird(other->Object().GetAbove<ICollidable>(false)))
        return Cut(Colliders().front(), other, true);
    // The fighter test comes before the permit is spent, so other contacts don't waste it. All
    // fighters in reach share the one permit.
    if (!rotationDamageEnabled || !HittableFighter(other)) return;
    rotationDamageEnabled = false;
    Cut(rotationTrigger, other, false);
}

void Propeller::Cut(const Ref<Collider>& own, const Ref<Collider>& other, bool withOthers) {
    CollisionInfo info = DescribeTriggerHit(own, other);
    info.damage.part = rotationDamage;
    if (Ref<Character> character = HittableFighter(other))
        CollideWithCharacter(info, character, other);
    else if (withOthers && !other->Object().GetAbove<Character>(false) &&  // not a fighter who dodges
             other->Object().GetAbove<ICollidable>(false))
        Collided(info);
}

void Propeller::CollideWithCharacter(CollisionInfo& info, const Ref<Character>& character,
                                     const Ref<Collider>& collider) {
    // A fighter in the finishing state gets the fatal cut instead of ordinary damage and hit
    // particles.
    if (character->IsFinishHim) return CutFatalityTarget(character, info);
    character->ApplyDamage(info);
    if (CachedEmission())
        emission->EmitOnHit(collider->ClosestPointOnBounds(Position()), &collider->Object());
}

Ref<ICollidable> Propeller::Collided(CollisionInfo& info) {
    Ref<ICollidable> receiver = CuttingWeapon::Collided(info);
    // After hitting a fighter it must be able to collide again, as it may fly on.
    if (receiver.As<Character>()) CollideAgainNextStep();
    return receiver;
}

void Propeller::DriveInto(const Ref<ICollidable>& collidedObject, CollisionInfo& info, float depth) {
    // While it hangs, a hit must not make it stick, or it could not fly back.
    if (!isDelaying) CuttingWeapon::DriveInto(collidedObject, info, depth);
}

REGISTER(Boomerang)

void Boomerang::DriveInto(const Ref<ICollidable>& collidedObject, CollisionInfo& info, float depth) {
    // Leaves before the flag is cleared, because a cleared flag would stop the spin and the
    // removal at the end of the return.
    if (isDelaying) return;
    isWeaponAfterCollisionAvailable = false;  // keeps it active until it has exploded
    Propeller::DriveInto(collidedObject, info, depth);
}

// The hit itself starts no finishing scene; the explosion does.
Ref<ICollidable> Boomerang::Collided(CollisionInfo& info) {
    // Set before the base call, which receives the same info.
    info.isDisableFatality = IsFinishingThrow();
    Ref<ICollidable> receiver = Propeller::Collided(info);
    // Later collisions still get the base handling, but do not restart the timer, sound or pulse.
    if (std::exchange(isTicking, true)) return receiver;
    // From here on a tap can't start a hang, since OnTapActivation requires isFlying.
    isFlying = false;
    EndTrails();
    AddActivation(WeaponActivationType::Timer, CollideObjectType::None, "OnTimerFinished", activationTime);
    Sounds::PlayAudioWithKey("boomerang_activation_flying");
    EffectsManager::Instance()->CreateEffect(EffectType::WeaponBoomerangPulse, &Object());
    return receiver;
}

void Boomerang::OnTimerFinished() {
    // Gives back the flag that DriveInto cleared, so the weapon is no longer held active.
    isWeaponAfterCollisionAvailable = true;
    Sounds::StopAudioWithKey("boomerang_activation_flying", 0);
    ExplodeOnce();
    Disabled(true);
}
