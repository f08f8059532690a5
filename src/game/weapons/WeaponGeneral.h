#pragma once
// Base class of all weapons that are thrown or shot. Most weapons differ only in their blueprint; those with
// a behaviour of their own have a subclass in weapons/kinds/.
//
// A weapon is created in the hand, shown, aimed, and launched by the shot animation. In flight it moves once
// per physics step, by its own ballistics or as a physics body. Then it hits, sticks, explodes or comes to
// rest, and in the end the match removes it. While it is active, the turn waits for it.
//
// The .cpp files: WeaponGeneral (life cycle and flight), WeaponPath (prediction of the trajectory),
// WeaponHits (hits), WeaponActivations (the second stage).

#include "game/TurnAction.h"
#include "game/characters/CharacterEquipment.h"

class AutoActivation;
class CharacterBase;
class Emission;
class WeaponActivation;
struct ExplosionOptions;
enum class AbilityType : int;

// Whether the object that was hit is the ground, or a bird.
bool IsGround(const Ref<ICollidable>& receiver);
bool IsBird(const Ref<ICollidable>& receiver);

class WeaponGeneral : public CharacterEquipment, public ICollidable {
public:
    static constexpr float GRAVITY_ACCELERATION = -Physics::GRAVITY;
    FIELDS(WeaponGeneral, CharacterEquipment, weaponType, launchType, fatalityActivationType, knockback,
           isPhysical, angularVelocity, isRotateFromDirection, gravityRatio, maxSpeed, lifeTime,
           periodicalDamageInfo, isAccelerationEnabled, acceleration, ignoreEmissionAngleForRotation,
           bounciness, decalType, isUnfollowedAfterActivation, isDisabledAfterCollision, createSound,
           idleSound, shootSound, flyingSound, activationSound, activationFlyingSound, groundHitSound,
           groundPierceSound, characterHitSound, characterPierceSound, isRotatingFlyingSound,
           whooshDelayBetweenSounds, whooshMinVelocity, whooshMaxVelocity, isOneTimeActivated, trailOrigin,
           emitOnCollideMinVelocity, isWeaponVisible, disableSqrVelocityBorder, rollSeconds,
           disableAngularVelocityBorder, isWeaponAfterCollisionAvailable, damagePercent,
           isMultipleTimeActivated)
    static void DescribeMore(auto& c) {
        c.Method("OnTapActivation", &WeaponGeneral::OnTapActivation);
        c.Method("OnHitActivation", &WeaponGeneral::OnHitActivation);
        c.Method("OnTimerFinished", &WeaponGeneral::OnTimerFinished);
        c.Method("EmitObjects", &WeaponGeneral::EmitObjects);
    }

    // --- Weapons can't be hit.
    bool OnCollision(CollisionInfo&) override { return false; }
    void ApplyDamage(CollisionInfo&) override {}
    void ApplyForce(float, ForceMode, CollisionInfo&) override {}
    bool IsAffectedInRadius(Vector3, float) override { return false; }
    std::vector<Ref<Collider>> AffectedObjects(Vector3, float) override { return {}; }

    std::optional<float> AimAngle() const override {
        return isRotateFromDirection && startVelocity > 0 ? std::optional(emissionAngle) : std::nullopt;
    }

    // --- Life cycle.
    virtual void Init(const Ref<Match>& newLevel);
    virtual void SetOrderInLayer(int characterLayerOrder, bool ignoreDim);
    virtual bool IsWeaponVisible() const { return isWeaponVisible; }
    void SetIsWeaponVisible(bool visible) override;
    void SetShootingInfo(Vector3 position, const ShootingInfo& info,
                         bool shouldIgnoreCharacterTransform = false,
                         std::optional<Vector3> releasePosition = {}) override;
    void PrepareBeforeShoot(const Ref<Character>& shootCharacter) override;
    void Shoot() override;
    virtual void UpdateWeapon(float deltaTime);
    virtual void Disabled(bool forced);
    void RemoveFromCharacter() override;
    void StopInteractingWithPlayer();
    void TumbleDown();  // from now on it falls by the physics, not by its own ballistics
    void EndTrails();   // also ends the paper ribbon
    void ForceMaxSpeed(float newSpeed) { maxSpeed = newSpeed; }
    virtual void StopAllSounds();
    void Remove();  // disables it; the match destroys it in its next step

    // --- Hits.
    virtual Ref<ICollidable> Collided(CollisionInfo& info);  // returns what accepted the hit, or null
    virtual void DriveInto(const Ref<ICollidable>& collidedObject, CollisionInfo& info, float depth);
    void OverrideDamages(float damage);
    void SetTeam(int team);
    void SetFatalityActivationType(FatalityActivationType type) { forcedFatalityActivationType = type; }
    void ActivateAbility(AbilityType ability) { activatedAbility = ability; }

    // --- The second stage: what a tap, a hit or a timer triggers.
    virtual void Activate(WeaponActivationType type, const Ref<ICollidable>& receiver = nullptr);
    void Activate(const Ref<WeaponActivation>& activation, WeaponActivationType type,
                  const Ref<ICollidable>& receiver);
    void AddActivation(const Ref<WeaponActivation>& activation);
    void RemoveActivation(const Ref<WeaponActivation>& activation);
    void RemoveAllActivations();
    virtual void OnTapActivation() {}
    virtual void OnHitActivation() {}
    virtual void OnTimerFinished() {}
    virtual void EmitObjects();

    // --- Prediction of the trajectory from launch speed and angle. Ignores the weapon's own gravityRatio.
    float GetTimeForTrajectoryPeak() const;
    float GetPositionXForTime(float time, float startPositionX) const;
    float GetPositionYForTime(float time, float startPositionY) const;
    using Solutions = std::array<float, 2>;
    std::optional<Solutions> GetTimeToPositionY(float startPositionY, float targetPositionY) const;
    static std::optional<Solutions> GetSolutions(float a, float b, float c);  // of a x^2 + b x + c = 0
    static float GetMinPositiveValue(const Solutions& values);  // the largest float if none is positive

    // --- Drawing order and idle effect.
    virtual void ChangeSortingOrderTo(int order);
    virtual void ChangeSortingLayerTo(const std::string& layer);
    virtual void ChangeSortingLayerOnCollision();
    virtual void SetIdleEffectEnabled(bool enabled);
    Ref<SceneObject> IdleEffect();

    // --- State.
    ::WeaponType WeaponType() const { return weaponType; }
    void InheritFrom(const WeaponGeneral& sender);  // copies the sender's type, shooter and ability
    float Gravity() const { return float(gravityRatio) * GRAVITY_ACCELERATION / 100; }
    float SpeedRatio() const { return std::min(Length(velocity) / maxSpeed, 1.f); }
    float StartVelocity() const { return startVelocity; }
    float EmissionAngle() const { return emissionAngle; }
    bool IsPhysical() const { return isPhysical; }
    bool IsRotateFromDirection() const { return isRotateFromDirection; }
    void SetIsRotateFromDirection(bool rotate) { isRotateFromDirection = rotate; }
    float Bounciness() const { return bounciness; }
    float DamagePercent() const { return damagePercent; }
    void SetDamagePercent(float percent) { damagePercent = percent; }
    Vector3 Velocity() const { return velocity; }
    void SetVelocity(Vector3 newVelocity) { velocity = newVelocity; }
    void SetFlightVelocity(Vector3 newVelocity);          // sets the velocity of the physics body, too
    bool IsActive() const { return bool(activeAction); }  // the turn waits for it
    void SetIsActive(bool active);
    bool IsFlying() const { return isFlying; }
    bool IsActivated() const { return isActivated; }
    Ref<Match> GetLevel() const { return level; }
    Ref<RigidBody> CachedRigidbody();
    virtual Vector3 BlastPosition();  // where it explodes: its centre
    Ref<Emission> CachedEmission();
    const std::vector<Ref<Collider>>& Colliders();
    const std::vector<Ref<WeaponActivation>>& Activations();

    float AdditionalAngle = 0;  // degrees added to every aim
    bool IsEmittedWeapon = false;
    bool IsShooted = false;

    void OnEnable() override;
    void OnDestroy() override;
    void OnContactBegin(const Contact& contact) override;
    void OnTriggerBegin(const Contact& contact) override;

protected:
    // --- For subclasses.
    void ExplodeOnce();  // explodes, if it has an ExplodeComponent, and is removed; only once
    void ExplodeOnce(const ExplosionOptions& options);
    void BreakUp();  // shows the explosion effect and removes the weapon, without damage
    // Adds a trigger that the blueprint doesn't have. It is removed once it has fired.
    void AddActivation(WeaponActivationType type, CollideObjectType collideType, std::string method,
                       float time = 0);
    // Call after a hit on a fighter. From the next physics step on, the weapon can hit again, for example the
    // ground; until then, other contacts of the same hit are ignored.
    void CollideAgainNextStep();
    void RemoveTapActivations();

    void PutAnchorAt(Vector3 position);     // moves the weapon so that its grip is there
    void MoveTo(Vector3 position);          // also sets the local z to 0
    void TurnUpright(float remainingTilt);  // turns it towards upright, leaving this fraction of its tilt
    void TurnAboutMiddle(float angle);      // degrees
    void TurnTowards(Vector3 way, float deltaTime);
    void RestartIdleEffect();
    void ClearIdleEffect();  // including the particles that are still visible
    Ref<ICollidable> HandleContact(const Ref<Collider>& own, const Ref<Collider>& other, Vector3 point);
    CollisionInfo DescribeHit(const Ref<Collider>& own, const Ref<Collider>& other, Vector3 point) const;
    virtual bool MayReturn() { return false; }  // can come back after passing all opponents
    virtual void UpdatePreviousPosition();
    virtual void SetCollidersEnabled(bool enabled);
    virtual void UpdateNonPhysicalWeapon(float deltaTime);
    // Updates velocity and previousPosition by its own ballistics. Returns the position after this step.
    Vector3 AdvanceOnPath(float deltaTime);
    // Spins only the drawing, by `speed` degrees per second; the weapon points in its flight direction.
    void WhirlDrawing(const Ref<SceneObject>& drawing, float speed);
    virtual void UpdatePhysicalWeapon(float deltaTime);
    virtual void CheckDisablePhysicalWeapon(float deltaTime, bool flying);
    void SlowDownOnGround(float deltaTime);
    void MakeHarmless();
    void UpdateActivations(float deltaTime);
    void PrepareAutoActivations();
    void UpdateAutoActivations(float deltaTime);
    void UpdateRotationSound(float deltaTime);
    void PlayImpactSound(const std::string& sound, Vector3 place);
    void PlayGroundSound(const std::string& sound, Vector3 place);
    void PlayHitSound(bool isPiercing, const Ref<ICollidable>& receiver, Vector3 place);
    void Hit(const Ref<ICollidable>& receiver, CollisionInfo& info);
    void ApplyFreezing(const Ref<CharacterBase>& character, CollisionInfo& info);
    void ApplyRicochetAbility(const Ref<CharacterBase>& character, CollisionInfo& info);

    // Settings of the blueprint.
    ::WeaponType weaponType{};
    FatalityActivationType fatalityActivationType = FatalityActivationType::None;
    KnockbackType knockback = KnockbackType::Knock;
    bool isPhysical = false;             // moved by the physics, not by its own ballistics
    float angularVelocity = 0;           // radians per second, at launch
    bool isRotateFromDirection = false;  // points in its flight direction
    int gravityRatio = 100;              // percent
    float lifeTime = INFINITE;
    PeriodicalDamageInfo periodicalDamageInfo;
    bool isAccelerationEnabled = false;
    float acceleration = 0;
    bool ignoreEmissionAngleForRotation = false;
    float bounciness = 0;
    DecalType decalType = DecalType::None;
    bool isUnfollowedAfterActivation = false, isDisabledAfterCollision = false;
    std::string createSound = "weapon_create", idleSound, shootSound = "weapon_shoot", flyingSound,
                activationSound, activationFlyingSound, groundHitSound, groundPierceSound, characterHitSound,
                characterPierceSound;
    bool isRotatingFlyingSound = false;
    float whooshDelayBetweenSounds = 0.25f, whooshMinVelocity = 6.5f, whooshMaxVelocity = 35;
    bool isOneTimeActivated = false;
    Ref<SceneObject> trailOrigin;
    float emitOnCollideMinVelocity = 100;
    bool isWeaponVisible = false;
    float disableSqrVelocityBorder = 20, disableAngularVelocityBorder = 0.1f;
    // How long the turn waits for the weapon after its first contact. Counts down from then on.
    float rollSeconds = INFINITE;
    bool isWeaponAfterCollisionAvailable = true;
    float damagePercent = 1;
    bool isMultipleTimeActivated = true;
    bool isTapClipLooped = true;  // for drawings with a "tap" animation

    // Runtime state.
    Ref<Match> level;
    Ref<Character> shootingCharacter;
    std::vector<Ref<Collider>> colliders;
    std::vector<Ref<WeaponActivation>> activations, removedActivations;
    std::vector<Ref<AutoActivation>> autoActivations;
    bool hasColliders = false, hasActivations = false, hasExploded = false;
    Ref<RigidBody> rigidbody;
    Ref<Emission> emission;
    Ref<SceneObject> idleEffect;
    TurnAction activeAction;
    Vector3 previousPosition{0}, velocity{0};
    std::optional<Vector3> weaponReleasePosition;
    float startVelocity = 0, emissionAngle = 0, activeTime = 0, currentLifeTime = 0, whooshDelay = 0,
          disableCheckTimeout = 0;
    ShootType shootType = ShootType::None;
    bool autoActivationEnabled = false, isCollideEnabled = false, isActivated = false, isFlying = false;
    bool hasCollidedWithSolid = false, wasSlow = false, ignoreFatalityDim = false;
    std::optional<FatalityActivationType> forcedFatalityActivationType;
    AbilityType activatedAbility{};
    std::vector<Ref<CharacterBase>> notifiedFighters;  // fighters whose OnWeaponTriggerPartEnter was called
};
