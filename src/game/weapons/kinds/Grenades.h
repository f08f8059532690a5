#pragma once
// What bursts on the first thing that it hits.

#include "game/weapons/WeaponGeneral.h"

class Grenade : public WeaponGeneral {
public:
    FIELDS(Grenade, WeaponGeneral)
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    virtual void Explode() { FullExplosion(); }
};

// Its fuse hisses; in a victim's mouth it waits.
class JokerGrenade : public Grenade {
public:
    FIELDS(JokerGrenade, Grenade)
    void Shoot() override;
    void Explode() override;
    bool DisableExplode = false;
};
