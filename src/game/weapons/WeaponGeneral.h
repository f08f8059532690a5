#pragma once
// Every thrown or shot weapon. Most kinds differ only in their blueprint; those that behave in their own way
// override some of the operations below (weapons/kinds/).
//
// Its life: made in the hand, shown, aimed, launched by the shot animation, flown once a step by its own
// ballistics or by the physics, then it hits, sticks, bursts or comes to rest, and is removed by the match.
// While it is active it holds a pending action of the turn. WeaponGeneral.cpp tells its life and flight,
// WeaponPath.cpp where that leads, WeaponHits.cpp what it does to what it hits, WeaponActivations.cpp the
// second stage.

#include "game/TurnAction.h"
#include "game/characters/CharacterEquipment.h"

class AutoActivation;
class CharacterBase;
class Emission;
class WeaponActivation;
struct ExplosionManner;
enum class AbilityType : int;

// Kinds of what accepts a hit.
bool IsGround(const Ref<ICollidable>& receiver);
bool IsBird(const Ref<ICollidable>& receiver);

class WeaponGeneral : public CharacterEquipment, public ICollidable {
public:
    static constexpr float GRAVITY_ACCELERATION = -Physics::GRAVITY;
    FIELDS(WeaponGeneral, CharacterEquipment, weaponType, launchType, fatalityActivationType, blow,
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

    // --- A weapon takes no hits.
    bool OnCollision(CollisionInfo&) override { return false; }
    void ApplyDamage(CollisionInfo&) override {}
    void ApplyForce(float, ForceMode, CollisionInfo&) override {}
    bool IsAffectedInRadius(Vector3, float) override { return false; }
    std::vector<Ref<Collider>> AffectedObjects(Vector3, float) override { return {}; }

    std::optional<float> PointsTo() const override {
        return isRotateFromDirection && startVelocity > 0 ? std::optional(emissionAngle) : std::nullopt;
    }

    // --- Its life.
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
    void TumbleDown();  // its own flight is over, it falls by the physics
    void EndTrails();   // and the ribbon
    void ForceMaxSpeed(float newSpeed) { maxSpeed = newSpeed; }
    virtual void StopAllSounds();
    void Remove();  // at once: the match destroys it in its next step

    // --- Hits.
    virtual Ref<ICollidable> Collided(CollisionInfo& info);  // who accepted it, or none
    virtual void DriveInto(const Ref<ICollidable>& collidedObject, CollisionInfo& info, float depth);
    void OverrideDamages(float damage);
    void SetTeam(int team);
    void SetFatalityActivationType(FatalityActivationType type) { forcedFatalityActivationType = type; }
    void ActivateAbility(AbilityType ability) { activatedAbility = ability; }

    // --- The second stage.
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

    // --- Where its launch takes it, under the plain gravity of the duel.
    float GetTimeForTrajectoryPeak() const;
    float GetPositionXForTime(float time, float startPositionX) const;
    float GetPositionYForTime(float time, float startPositionY) const;
    using Solutions = std::array<float, 2>;
    std::optional<Solutions> GetTimeToPositionY(float startPositionY, float targetPositionY) const;
    static std::optional<Solutions> GetSolutions(float a, float b, float c);  // of a x^2 + b x + c = 0
    static float GetMinPositiveValue(const Solutions& values);  // the largest float when none is

    // --- Looks.
    virtual void ChangeSortingOrderTo(int order);
    virtual void ChangeSortingLayerTo(const std::string& layer);
    virtual void ChangeSortingLayerOnCollision();
    virtual void SetIdleEffectEnabled(bool enabled);
    Ref<SceneObject> IdleEffect();

    // --- Plain state.
    ::WeaponType WeaponType() const { return weaponType; }
    void ComeFrom(const WeaponGeneral& sender);  // counts as that one, its thrower's abilities included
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
    void FlyOn(Vector3 newVelocity);                      // also for the physics
    bool IsActive() const { return bool(activeAction); }  // the turn waits for it
    void SetIsActive(bool active);
    bool IsFlying() const { return isFlying; }
    bool IsActivated() const { return isActivated; }
    Ref<Match> GetLevel() const { return level; }
    Ref<RigidBody> CachedRigidbody();
    virtual Vector3 BlastPosition();  // where it bursts: its middle
    Ref<Emission> CachedEmission();
    const std::vector<Ref<Collider>>& Colliders();
    const std::vector<Ref<WeaponActivation>>& Activations();

    float AdditionalAngle = 0;     // degrees added to every aim
    bool IsEmittedWeapon = false;  // sent out by another weapon
    bool IsShooted = false;

    void OnEnable() override;
    void OnDestroy() override;
    void OnContactBegin(const Contact& contact) override;
    void OnTriggerBegin(const Contact& contact) override;

protected:
    // --- For the kinds.
    void FullExplosion();  // with its ExplodeComponent, once; it is gone then
    void FullExplosion(const ExplosionManner& manner);
    void BreakUp();  // gone, and its pieces fly: that hurts nobody
    // A trigger that the blueprint doesn't have; it goes when it has fired.
    void AddActivation(WeaponActivationType type, CollideObjectType collideType, std::string method,
                       float time = 0);
    // After it has hit somebody: it feels the ground again, but no more of the same blow.
    void CollideAgainNextStep();
    void LoseTap();  // whoever can be tapped can do it no longer

    void PutAnchorAt(Vector3 position);  // its grip
    void MoveTo(Vector3 position);       // in the plane of the weapons
    void StandUp(float tiltLeft);        // about its middle, until that share of its tilt is left
    void TurnAboutMiddle(float angle);   // degrees
    void PointInto(Vector3 way, float deltaTime);
    void RestartIdleEffect();
    void ClearIdleEffect();  // all that it has thrown out, too
    Ref<ICollidable> Strike(const Ref<Collider>& own, const Ref<Collider>& other, Vector3 point);
    CollisionInfo DescribeHit(const Ref<Collider>& own, const Ref<Collider>& other, Vector3 point) const;
    virtual bool MayReturn() { return false; }  // when it has flown past everybody
    virtual void UpdatePreviousPosition();
    virtual void SetCollidersEnabled(bool enabled);
    virtual void UpdateNonPhysicalWeapon(float deltaTime);
    void AdvanceOnPath(float deltaTime);  // velocity and previousPosition, by its own ballistics
    // Its drawing turns by itself while it points into its flight. Degrees a second.
    void WhirlDrawing(const Ref<SceneObject>& drawing, float speed);
    virtual void UpdatePhysicalWeapon(float deltaTime);
    virtual void CheckDisablePhysicalWeapon(float deltaTime, bool flying);
    void SlowDownOnGround(float deltaTime);
    void RollOut();
    void UpdateActivations(float deltaTime);
    void PrepareAutoActivations();
    void UpdateAutoActivations(float deltaTime);
    void UpdateRotationSound(float deltaTime);
    void PlayStrike(const std::string& sound, Vector3 place);
    void PlayOnGround(const std::string& sound, Vector3 place);
    void PlayHit(bool isPiercing, const Ref<ICollidable>& receiver, Vector3 place);
    void Hit(const Ref<ICollidable>& receiver, CollisionInfo& info);
    void ApplyFreezing(const Ref<CharacterBase>& character, CollisionInfo& info);
    void ApplyRicochetAbility(const Ref<CharacterBase>& character, CollisionInfo& info);

    // Settings of the blueprint.
    ::WeaponType weaponType{};
    FatalityActivationType fatalityActivationType = FatalityActivationType::None;
    BlowType blow = BlowType::Knock;
    bool isPhysical = false;             // flown by the physics, not by its own ballistics
    float angularVelocity = 0;           // radians a second at the launch
    bool isRotateFromDirection = false;  // turns into its flight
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
    float rollSeconds = INFINITE;  // after the first touch; then the turn waits for it no longer
    bool isWeaponAfterCollisionAvailable = true;
    float damagePercent = 1;
    bool isMultipleTimeActivated = true;
    bool isTapClipLooped = true;  // of a drawing that has a "tap"

    // The running weapon.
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
    std::vector<Ref<CharacterBase>> dodgers;  // have seen it coming
};
