#pragma once
// A weapon with parts that cut. While somebody waits to be finished off, they pass into the body instead of
// stopping at it: the first touch begins the finishing scene, later ones cut on.

#include "game/weapons/WeaponGeneral.h"

class CuttingWeapon : public WeaponGeneral {
public:
    FIELDS(CuttingWeapon, WeaponGeneral)

protected:
    bool IsFinishing() const;
    // What a trigger of this weapon has touched, as a hit.
    CollisionInfo TriggerHit(const Ref<Collider>& own, const Ref<Collider>& other) const;
    // Whose body a collider belongs to; none for who dodges.
    static Ref<Character> Struck(const Ref<Collider>& other);
    // It runs through all parts of a body at once: that is one cut.
    bool BeginsCut();
    // However long somebody lies on the blade, all cuts together cost no more than twice the first.
    void GrowBlunt() { damagePercent *= 0.5f; }
    // Begins the finishing scene of somebody who waits for it, or breaks off what was struck.
    void StrikeFinishHim(const Ref<Character>& character, CollisionInfo& info);
    void SetLayerOfColliders(std::string_view layer, const Ref<Collider>& except = nullptr);

private:
    double nextCut = 0;  // game time
};
