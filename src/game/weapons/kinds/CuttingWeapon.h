#pragma once
// A weapon with parts that cut. While there is a fatality target, these parts are triggers and pass into the
// body instead of bouncing off: the first contact starts the finishing scene, later contacts make more cuts.

#include "game/weapons/WeaponGeneral.h"

class CuttingWeapon : public WeaponGeneral {
public:
    FIELDS(CuttingWeapon, WeaponGeneral)

protected:
    bool IsFinishingThrow() const;
    // Describes a contact of one of the weapon's triggers as a hit.
    CollisionInfo DescribeTriggerHit(const Ref<Collider>& own, const Ref<Collider>& other) const;
    // Returns the fighter to whom the collider belongs. Null if there is none, or if he can dodge.
    static Ref<Character> HittableFighter(const Ref<Collider>& other);
    // Returns false within 0.1 seconds after a cut: the blade touches several parts of a body at once, which
    // count as one cut.
    bool TryBeginCut();
    // Halves the damage of the next cut: together, all cuts do at most twice the damage of the first.
    void HalveDamage() { damagePercent *= 0.5f; }
    // Starts the finishing scene of the fatality target, or makes another cut in the running one.
    void CutFatalityTarget(const Ref<Character>& character, CollisionInfo& info);
    void SetLayerOfColliders(std::string_view layer, const Ref<Collider>& except = nullptr);

private:
    double nextCut = 0;  // game time
};
