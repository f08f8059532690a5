#pragma once
// Hatchets and what else has a head that cuts.

#include "game/weapons/kinds/CuttingWeapon.h"

class Axe : public CuttingWeapon {
public:
    FIELDS(Axe, CuttingWeapon, headCollider)
    static Event<Axe*> OnFloor;  // it lies, or has just begun a finishing scene

    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void DriveInto(const Ref<ICollidable>& collidedObject, CollisionInfo& info, float depth) override;
    void ColliderEnable(bool enabled);  // for a scene that moves it; none does yet

    void OnEnable() override;
    void OnTriggerBegin(const Contact& contact) override;

protected:
    void SetCollidersEnabled(bool enabled) override;
    void Strike(const Ref<Character>& character, CollisionInfo& info);

    Ref<Collider> headCollider;

private:
    bool wasPlayerHitInFatality = false;
};
