#pragma once
// The explosion of a weapon: camera shake, effect, sound, and damage to everything within its radius.

#include "game/HitRecords.h"

class Match;
class WeaponGeneral;

struct ExplosionOptions {
    bool withDestroy = true, withDisable = true;  // remove and disable the weapon afterwards
    bool isFatalityStartedWithDelay = false;
    float fatalityDelay = 0;
    bool isNeedAffectCharacter = true;
};

class ExplodeComponent : public Component {
public:
    FIELDS(ExplodeComponent, Component, explodeForce, minExplodeForce, explodeRadius, explodeDamage,
           zombieModeDamage, decalType, explosionSound, shakeDuration, shakeAmplitude)

    void Explode(WeaponGeneral& weapon, const Ref<Match>& level, const ExplosionOptions& options = {});
    float ExplodeRadius() const { return explodeRadius; }
    float CurrentExplodeDamage(const Ref<Match>& level) const;

    // Strength of the explosion at a point: 1 at the centre, never less than its minForce.
    static float GetDamageCoefficient(Vector3 point, const ExplosionInfo& explosion) {
        return explosion.DistanceFactorAt(point);
    }
    // Applies the force for one physics step. Returns the coefficient, or 0 if there is no body.
    static float AddExplodeForce(const Ref<RigidBody>& body, const ExplosionInfo& explosion);

    // --- Not used by the game yet.
    void AddExplodeForceFromWeapon(const Ref<RigidBody>& body, WeaponGeneral& weapon);

private:
    ExplosionInfo ExplosionOf(WeaponGeneral& weapon) const;

    float explodeForce = 1;
    float minExplodeForce = 0.3f;
    float explodeRadius = 500;
    float explodeDamage = 10;
    float zombieModeDamage = -1;  // replaces explodeDamage in the game mode Zombies, if above 0
    DecalType decalType = DecalType::None;
    std::string explosionSound;
    float shakeDuration = 0.5f, shakeAmplitude = 5;
};
