#pragma once
// Weapons that explode at the first hit.

#include "game/weapons/WeaponGeneral.h"

class Grenade : public WeaponGeneral {
public:
    FIELDS(Grenade, WeaponGeneral)
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    virtual void Explode() { ExplodeOnce(); }
};

// Hisses in flight. A finishing scene can hold the explosion back with DisableExplode.
class JokerGrenade : public Grenade {
public:
    FIELDS(JokerGrenade, Grenade)
    void Shoot() override;
    void Explode() override;
    bool DisableExplode = false;
};
