#pragma once
// What works on a victim after the hit: the jackhammer and the trident stick in it, the spinner and the magic
// arrow lift it up. Whatever becomes of them, they let go of the victim and of the turn.

#include "game/weapons/WeaponGeneral.h"
#include "utils/AssetLink.h"

class CharacterBase;
class Skeleton;

// Sticks, and blasts from below some time later.
class StickingMachine : public WeaponGeneral {
public:
    static void Describe(Class<StickingMachine>& c);
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void OnDestroy() override;

protected:
    virtual void WorkOn(const Ref<CharacterBase>& character) = 0;
    virtual void Finish(const Ref<CharacterBase>& character, CollisionInfo& info) = 0;
    virtual void Miss() {}
    void Blast(float force, float minForce, bool isDelayed = false, float delay = 0);

    float forceFountain = 0, damageFountain = 0, radiusFountain = 0;
    float activationTimer = 0;  // seconds until it begins
    Ref<CharacterBase> currentCharacter;
    TurnAction work;
};

// Shakes its victim up and down before.
class Jackhammer : public StickingMachine {
public:
    static void Describe(Class<Jackhammer>& c);
    void UpdateWeapon(float deltaTime) override;

protected:
    void WorkOn(const Ref<CharacterBase>& character) override;
    void Finish(const Ref<CharacterBase>& character, CollisionInfo& info) override;
    void Miss() override;

private:
    void Jolt(int number);
    int joltFrequency = 0;  // a second
    int joltCount = 0, currentJoltNumber = 0;
    float joltForce = 0;
    Ref<Skeleton> skeletonAnimation;
    bool isJolting = false;
    float timer = 0;
};

// Raises a fountain under it.
class Trident : public StickingMachine {
public:
    static void Describe(Class<Trident>& c);
    void OnHitActivation() override { isTimerActivate = true; }
    void UpdateWeapon(float deltaTime) override;

protected:
    void WorkOn(const Ref<CharacterBase>& character) override;
    void Finish(const Ref<CharacterBase>& character, CollisionInfo& info) override;

private:
    void RaiseFountain();
    float timeFountain = 0, minForceFountain = 0.3f, fatalityDelay = 2;
    bool isTimerActivate = false;
    float currentTime = 0;
};

// Holds the ragdoll of a victim. It falls and may get up again when this ends.
class VictimGrip {
public:
    VictimGrip() = default;
    VictimGrip(const VictimGrip&) = delete;
    ~VictimGrip() { LetGo(); }
    void Take(const Ref<CharacterBase>& victim, bool isTouchable);
    void LetGo();
    explicit operator bool() const { return bool(character); }
    const Ref<CharacterBase>& Character() const { return character; }
    const std::vector<Ref<RigidBody>>& Bodies() const { return bodies; }
    void SetUseGravity(bool use);
    void SetVelocity(Vector3 velocity);

private:
    Ref<CharacterBase> character;
    std::vector<Ref<RigidBody>> bodies;
    bool isTouchable = true;
};

// Tapped, it stands still in the air, pulls the nearest one into its blades and cuts.
class Spinner : public WeaponGeneral {
public:
    static void Describe(Class<Spinner>& c);
    enum class SpinnerState {
        None,
        InHand,
        Flying,
        BeforeActivation,
        Activation,
        AfterActivation,
        Falling,
        Fatality
    };

    void Shoot() override;
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void Disabled(bool forced) override;
    void OnTapActivation() override;
    void OnWake() override;
    void OnEnable() override;
    void OnDestroy() override;
    void OnTriggerBegin(const Contact& contact) override;
    SpinnerState CurrentSpinnerState() const { return currentSpinnerState; }

protected:
    void UpdatePhysicalWeapon(float deltaTime) override;

private:
    void SetCurrentSpinnerState(SpinnerState state);
    void CatchNearest();
    void StartFinishing(const Ref<CharacterBase>& victim);
    void UpdateActivation(float deltaTime);
    void Pull(float distance, float deltaTime);
    void Cut(const Ref<CharacterBase>& victim, float damage, const Ref<Collider>& part);
    void ChangeYRotationSpeed(float result, float seconds);
    void Turn(float deltaTime);
    void SetIsCollisionColliderEnabled(bool enabled);

    Ref<Collider> meshCollider;
    Ref<CircleCollider> collisionCollider;  // finds the body parts that touch the blades
    Ref<SceneObject> meshTransform, rotationXTransform;
    float startAngleY = 30, startAngleXMin = 15, startAngleXMax = 45;  // degrees in the hand
    float rotationSpeedXFlying = 500, rotationSpeedYFlying = 900;      // degrees a second
    float rotationSpeedYActivation = 1800, rotationSpeedYFalling = 360;
    float rotationSpeedYBeforeActivationChangeDuration = 0.2f,
          rotationSpeedYAfterActivationChangeDuration = 0.2f;
    float activationRadius = 500, activationDuration = 2, activationFlySpeed = 500;
    float damageRadius = 50, delayBetweenDamage = 0.2f, damagePerRotationHit = 5;
    AssetLink activationEffectBlueprint, rotateHitEffectBlueprint;
    int maxEffectsPerHit = 5;
    float beforeActivationDuration = 0.1f, afterActivationFallingDelay = 0.5f;
    float joltingDelay = 0.2f, joltingRadius = 300, joltingOffset = 30;

    SpinnerState currentSpinnerState = SpinnerState::None;
    VictimGrip grip;
    Ref<Collider> victimPart;
    Ref<SceneObject> activationEffect;
    float tilt = 0, turned = 0;  // degrees
    float stateTime = 0, damageTime = 0, joltingTimer = 0;
    float rotationSpeedY = 0, rotationSpeedYBefore = 0, rotationSpeedYAfter = 0, changeTime = 0,
          changeDuration = 0;
    bool isJoltingForward = false;
    int hitEffectsInCurrentFrame = 0;
};

// Tapped, it becomes a hole that whirls the nearest one round, throws it up and slams it down.
class MagicArrow : public WeaponGeneral {
public:
    static void Describe(Class<MagicArrow>& c);
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void OnTapActivation() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

protected:
    void UpdatePhysicalWeapon(float deltaTime) override;
    void CheckDisablePhysicalWeapon(float, bool) override {}

private:
    enum class Deed { None, Whirl, Rise, Fall };
    Ref<CharacterBase> NearestCharacter() const;
    void OpenHole();
    void VanishIntoHole();
    void Lift(const Ref<CharacterBase>& victim);
    void Whirl(float deltaTime);
    void Rise();
    void CharacterOnGround(CharacterBase* character);

    float rotationTime = 0, activationRadius = 0;
    float rotationVelocity = 0;      // of the whirl, radians a second
    float bodyRotationVelocity = 0;  // of the body about itself, degrees a second
    float pushDownForce = 0;         // units a second
    Ref<Collider> weaponCollider;
    float groundCollisionDamage = 10;
    float velocityPerTurnMoveCharacterUp = 0, velocityMoveCharacterUp = 0;

    Deed deed = Deed::None;
    VictimGrip grip;
    Ref<CharacterBase> fallen;  // whose ground contact is awaited
    float currentRotationTime = 0, rotationRadius = 0, rotationAngle = 0, centriperalVelocity = 0;
    Ref<SceneObject> holeEffect;
    TurnAction work;
};
