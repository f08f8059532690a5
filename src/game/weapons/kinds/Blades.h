#pragma once
// Blades that stick, and what hangs on them: axes, knives, swords, the kunai and the shovel.

#include "game/weapons/kinds/CuttingWeapon.h"

class Skeleton;
class SkeletonRagdoll;

class Axe : public CuttingWeapon {
public:
    FIELDS(Axe, CuttingWeapon, headCollider)
    static Event<Axe*> OnFloor;  // it lies, or has just begun a finishing scene

    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void DriveInto(const Ref<ICollidable>& collidedObject, CollisionInfo& info, float depth) override;
    void ColliderEnable(bool enabled);  // for the scene that moves it

    void OnEnable() override;
    void OnTriggerBegin(const Contact& contact) override;

protected:
    void SetCollidersEnabled(bool enabled) override;
    void Strike(const Ref<Character>& character, CollisionInfo& info);

    Ref<Collider> headCollider;

private:
    bool wasPlayerHitInFatality = false;
};

// All of it cuts but the grip.
class Sword : public Axe {
public:
    FIELDS(Sword, Axe, handleCollider)

protected:
    void SetCollidersEnabled(bool enabled) override;

private:
    Ref<Collider> handleCollider;
};

// Tapped, it drops like a stone.
class BigKnife : public Sword {
public:
    FIELDS(BigKnife, Sword)
    void OnTapActivation() override;
};

// Tapped before it hits something, or not at all.
class WeaponKunai : public CuttingWeapon {
public:
    FIELDS(WeaponKunai, CuttingWeapon)
    Ref<ICollidable> Collided(CollisionInfo& info) override;
};

// A scroll unrolls behind it.
class KunaiUpgrade : public WeaponKunai {
public:
    FIELDS(KunaiUpgrade, WeaponKunai, animationKunai, ragdoll, scrollOpenDelay)
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void UpdateWeapon(float deltaTime) override;

private:
    Routine OpenScroll();
    Ref<Skeleton> animationKunai;
    Ref<SkeletonRagdoll> ragdoll;
    float scrollOpenDelay = 0;
    bool isFlyingAnimation = false;
};

// Tapped, it skids on level.
class WeaponShovel : public CuttingWeapon {
public:
    FIELDS(WeaponShovel, CuttingWeapon, activatedSpeed, isRotateFromDirectionAfterActivation)
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void OnTapActivation() override;

private:
    float activatedSpeed = 0;
    bool isRotateFromDirectionAfterActivation = true;
};
