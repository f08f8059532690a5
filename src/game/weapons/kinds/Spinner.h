/*
 * Declares a weapon ruled by one state, which decides what its timed update does and which
 * collisions count. Shoot and OnTapActivation move it on from outside, and stateTime does the rest
 * up to Falling. The grip, victimPart and damage timer serve the hold in between.
 */
#pragma once
// Tapped, it stands still in the air, pulls the nearest one into its blades and cuts.

#include "game/weapons/WeaponGeneral.h"
#include "game/weapons/kinds/VictimGrip.h"
#include "utils/AssetLink.h"

class Spinner : public WeaponGeneral {
public:
    FIELDS(Spinner, WeaponGeneral, meshCollider, collisionCollider, meshTransform, rotationXTransform,
           startAngleY, startAngleXMin, startAngleXMax, rotationSpeedXFlying, rotationSpeedYFlying,
           rotationSpeedYBeforeActivationChangeDuration, rotationSpeedYActivation,
           rotationSpeedYAfterActivationChangeDuration, rotationSpeedYFalling, activationRadius,
           activationDuration, activationFlySpeed, damageRadius, delayBetweenDamage, damagePerRotationHit,
           activationEffectBlueprint, rotateHitEffectBlueprint, maxEffectsPerHit, beforeActivationDuration,
           afterActivationFallingDelay, joltingDelay, joltingRadius, joltingOffset)
    enum class SpinnerState {
        // Lasts until the first OnEnable, and nothing returns to it.
        None,
        InHand,
        Flying,
        BeforeActivation,
        Activation,
        AfterActivation,
        Falling,
        // UpdatePhysicalWeapon has no timed step out of this one.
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
    // Needs an existing part, as the place of the hit is found on it.
    void Cut(const Ref<CharacterBase>& victim, float damage, const Ref<Collider>& part);
    // With 0 seconds, the next Turn already uses the new speed.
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
    // A victim caught 500 away, at 500 units a second, arrives after about one second and spends
    // the other in the blades.
    float activationRadius = 500, activationDuration = 2, activationFlySpeed = 500;
    // Cuts begin within damageRadius, and the pull stops at 0.8 of it, 40, so a victim drawn in
    // stays within reach.
    float damageRadius = 50, delayBetweenDamage = 0.2f, damagePerRotationHit = 5;
    AssetLink activationEffectBlueprint, rotateHitEffectBlueprint;
    int maxEffectsPerHit = 5;
    float beforeActivationDuration = 0.1f, afterActivationFallingDelay = 0.5f;
    // The timer for the jolts runs only while he is within joltingRadius.
    float joltingDelay = 0.2f, joltingRadius = 300, joltingOffset = 30;

    SpinnerState currentSpinnerState = SpinnerState::None;
    VictimGrip grip;
    Ref<Collider> victimPart;
    Ref<SceneObject> activationEffect;
    float tilt = 0, turned = 0;  // degrees
    float stateTime = 0, damageTime = 0, joltingTimer = 0;
    // The speed moves from Before to After while changeTime grows to changeDuration.
    float rotationSpeedY = 0, rotationSpeedYBefore = 0, rotationSpeedYAfter = 0, changeTime = 0,
          changeDuration = 0;
    bool isJoltingForward = false;
    // Goes back to 0 at each timed cut, not at each frame.
    int hitEffectsInCurrentFrame = 0;
};
