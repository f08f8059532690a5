#pragma once
// Hatchets and other weapons with a cutting head.

#include "game/weapons/kinds/CuttingWeapon.h"

class Axe : public CuttingWeapon {
public:
    FIELDS(Axe, CuttingWeapon, headCollider)
    static Event<Axe*> OnFloor;  // it has hit the ground, or has just started a finishing scene

    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void DriveInto(const Ref<ICollidable>& collidedObject, CollisionInfo& info, float depth) override;
    void ColliderEnable(bool enabled);  // not used by the game yet

    void OnEnable() override;
    void OnTriggerBegin(const Contact& contact) override;

protected:
    void SetCollidersEnabled(bool enabled) override;
    void Strike(const Ref<Character>& character, CollisionInfo& info);

    Ref<Collider> headCollider;

private:
    bool wasPlayerHitInFatality = false;
};
