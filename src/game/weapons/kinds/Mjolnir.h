#pragma once
// The thunder hammer. Others are built like it: a tap changes the flight, and the next hit is a blast.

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
    virtual void OnExplode(float radius);  // everybody near gets a shock
    void Blast();                          // once; it lies where it is, unless the blast takes it along

    Ref<Collider> headCollider;
    bool destroyByExplode = false;

private:
    bool explodeDamageWasDone = false, isCharacterCollided = false;
};
