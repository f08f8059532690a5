#pragma once
// Makes a weapon burst: shakes, sounds, pushes and hurts all around.

#include "game/HitRecords.h"

class Match;
class WeaponGeneral;

// What else an explosion does.
struct ExplosionManner {
    bool withDestroy = true, withDisable = true;  // of the weapon
    bool isFatalityStartedWithDelay = false;
    float fatalityDelay = 0;
    bool isNeedAffectCharacter = true;
};

class ExplodeComponent : public Component {
public:
    FIELDS(ExplodeComponent, Component, explodeForce, minExplodeForce, explodeRadius, explodeDamage,
           zombieModeDamage, decalType, explosionSound, shakeDuration, shakeAmplitude)

    void Explode(WeaponGeneral& weapon, const Ref<Match>& level, const ExplosionManner& manner = {});
    float ExplodeRadius() const { return explodeRadius; }
    float CurrentExplodeDamage(const Ref<Match>& level) const;

    // How much of an explosion reaches a point: 1 in the middle, never less than its least.
    static float GetDamageCoefficient(Vector3 point, const ExplosionInfo& explosion) {
        return explosion.ReachAt(point);
    }
    // Pushes for one physics step and answers the coefficient; 0 without a body.
    static float AddExplodeForce(const Ref<RigidBody>& body, const ExplosionInfo& explosion);

    // --- Asleep: nobody calls this yet.
    void AddExplodeForceFromWeapon(const Ref<RigidBody>& body, WeaponGeneral& weapon);

private:
    ExplosionInfo ExplosionOf(WeaponGeneral& weapon) const;

    float explodeForce = 1;
    float minExplodeForce = 0.3f;
    float explodeRadius = 500;
    float explodeDamage = 10;
    float zombieModeDamage = -1;  // in the zombies mode, when it is above 0
    DecalType decalType = DecalType::None;
    std::string explosionSound;
    float shakeDuration = 0.5f, shakeAmplitude = 5;
};
