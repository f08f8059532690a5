/*
 * Declares a Mjolnir variant whose look is driven by named skeleton animations. The usual throw
 * goes through the overridden hooks, while the public fatality methods and the two joint roots let
 * a finishing scene steer it from outside.
 */
#pragma once
// Flies with a rocket on its back. In its finishing scene it takes the victim along.

#include "game/weapons/kinds/Mjolnir.h"
#include "utils/AssetLink.h"

class Skeleton;

class Raccoon : public Mjolnir {
public:
    FIELDS(Raccoon, Mjolnir, raccoonAnimation, preFatalityAnimationName, fatalityAnimationName,
           flyAnimationName, rocketFlyAnimationName, springJointRoot, springJointSecondRoot, tailTransform,
           fatalityExplodeEffect, fatalityTrailEffect, activationEffect)
    static std::function<void()> OnRaccoonExplode;

    void Shoot() override;
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    using Mjolnir::Activate;
    void Activate(WeaponActivationType type, const Ref<ICollidable>& receiver) override;
    void OnTapActivation() override;
    // Left empty on purpose of the override: triggers do nothing here, and hits arrive through
    // Collided.
    void OnTriggerBegin(const Contact&) override {}

    void EnablePreFatalityAnimation();
    void EnableFatalityAnimation();
    // The body is made on the first request and found again on later ones, so repeated calls are
    // harmless.
    Ref<RigidBody> SpringJointRoot() { return GetOrAddBody(springJointRoot); }
    Ref<RigidBody> SpringJointSecondRoot() { return GetOrAddBody(springJointSecondRoot); }

    void OnEnable() override;

protected:
    // Both empty overrides keep the base's reactions from running.
    void OnHit(const Ref<ICollidable>&) override {}
    void OnExplode(float) override {}

private:
    void AnimationEvent(const std::string& name);
    Ref<RigidBody> GetOrAddBody(const Ref<SceneObject>& object);
    static void Place(const AssetLink& effect, const Ref<SceneObject>& parent, Vector3 position);

    Ref<Skeleton> raccoonAnimation;
    // Must match animation names in the skeleton.
    std::string preFatalityAnimationName, fatalityAnimationName, flyAnimationName, rocketFlyAnimationName;
    Ref<SceneObject> springJointRoot, springJointSecondRoot, tailTransform;
    AssetLink fatalityExplodeEffect, fatalityTrailEffect, activationEffect;
};
