#pragma once
// The thunder hammer, and the base class of similar weapons: a tap changes the flight, the next hit explodes.

#include "game/weapons/kinds/CuttingWeapon.h"

class Mjolnir : public CuttingWeapon {
public:
    FIELDS(Mjolnir, CuttingWeapon, headCollider, destroyByExplode)
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void OnTapActivation() override;
    void OnHitActivation() override;
    void OnTriggerBegin(const Contact& contact) override;
    Vector3 BlastPosition() override;

protected:
    virtual void OnHit(const Ref<ICollidable>& receiver);
    virtual void OnExplode(float radius);  // fighters within the radius get an electric shock
    void Blast();                          // explodes once; then it lies still, unless it was destroyed

    Ref<Collider> headCollider;
    bool destroyByExplode = false;

private:
    bool explodeDamageWasDone = false, isCharacterCollided = false;
};
