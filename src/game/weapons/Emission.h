#pragma once
// What a weapon sends out: an effect at each event of its life, an effect that stays on it, its trails, and
// smaller weapons and objects.

#include "game/HitRecords.h"
#include "game/LevelObject.h"
#include "utils/AssetLink.h"

enum class AbilityType : int;
class Match;
class WeaponGeneral;

// On the blueprint of an effect: at which event it may start, and whether it moves with the weapon.
class EmittedSystemInfo : public Component {
public:
    FIELDS(EmittedSystemInfo, Component, activationType, isEmitAtLocaleSpace, emitType)

    WeaponActivationType activationType = WeaponActivationType::None;
    bool isEmitAtLocaleSpace = false;  // an activation effect rides on the match's active weapon
    ::EmitType emitType = ::EmitType::None;
};

// How one of the smaller weapons or objects leaves.
struct EmissionSettings {
    Vector3 emissionPosition{0};
    float emissionAngle = 0;  // degrees from +x
    float emissionVelocity = 0;
};

class Emission : public LevelObject {
public:
    FIELDS(Emission, LevelObject, onShootEffect, onActivateEffect, onCollisionEffect, onHitEffect,
           onHitDriveIntoEffect, onExplosionEffect, idleEffect, trailEffect, anotherTrailEffect,
           frozenTrailEffect, vampirismTrailEffect, criticalDamageTrailEffect, ricochetTrailEffect,
           preciseShotTrailEffect, emittedObjectsBlueprints, angle, velocity, spreadAngle, isEvenlySpread,
           isRandomEmitAngle, isDependentByEmitAngle, minTimeBetweenCollisions)

    // --- Effects at an event. Without a parent they stay where they are.
    void EmitOnShoot(Vector3 position, const Ref<SceneObject>& parent = nullptr);
    void EmitOnActivate(Vector3 position, const Ref<SceneObject>& parent = nullptr);
    void EmitOnCollision(Vector3 position, const Ref<SceneObject>& parent = nullptr);  // not too often
    void EmitOnHit(Vector3 position, const Ref<SceneObject>& parent = nullptr);
    void EmitOnHitDriveInto(Vector3 position, const Ref<SceneObject>& parent = nullptr);
    void EmitOnExplosion(Vector3 position, const Ref<SceneObject>& parent = nullptr);

    // --- What stays on the weapon.
    Ref<SceneObject> StartIdleEffect(const Ref<SceneObject>& parent, Vector3 position, EmitType emitType);
    void StartTrails(const Ref<SceneObject>& parent, Vector3 position, EmitType emitType,
                     bool ignoreFatalityDim);
    void StopTrails();

    // --- Smaller weapons and objects. Angle and velocity are those of the weapon; the blueprint says what it
    // takes from them.
    virtual void EmitObjects(const Ref<Match>& level, Vector3 position, float angle, float speed);
    virtual std::vector<EmissionSettings> CreateEmissionObjectsSettings(Vector3 position, float angle,
                                                                        float speed);
    virtual void CreateEmittedObjects(const Ref<Match>& level, const std::vector<EmissionSettings>& settings);
    void CreateEmittedObjects(const Ref<Match>& level, const std::vector<Ref<SceneObject>>& blueprints,
                              const std::vector<EmissionSettings>& settings);
    const std::vector<Ref<SceneObject>>& EmittedObjectsBlueprints() const { return emittedObjectsBlueprints; }

    void OnEnable() override;

protected:
    // Makes one of them and sends it off; `prepare` may change a weapon before.
    void Launch(const Ref<Match>& level, const Ref<SceneObject>& blueprint, const EmissionSettings& settings,
                const std::function<void(WeaponGeneral&)>& prepare = {});
    void Emit(const AssetLink& effect, bool isActivatable, Vector3 position, const Ref<SceneObject>& parent);
    Ref<SceneObject> StartTrail(const Ref<SceneObject>& blueprint, const Ref<SceneObject>& parent,
                                Vector3 position, EmitType emitType, bool ignoreFatalityDim);
    // The first ability of the turn changes the trail; later ones don't.
    void SelectTrailBasedOnSelectedAbility(AbilityType ability);

    AssetLink onShootEffect, onActivateEffect, onCollisionEffect, onHitEffect, onHitDriveIntoEffect,
        onExplosionEffect, idleEffect;
    AssetLink trailEffect, anotherTrailEffect;
    AssetLink frozenTrailEffect, vampirismTrailEffect, criticalDamageTrailEffect, ricochetTrailEffect,
        preciseShotTrailEffect;
    std::vector<Ref<SceneObject>> emittedObjectsBlueprints;
    float angle = 0;        // degrees
    float velocity = 0;     // below 0: the speed of the weapon
    float spreadAngle = 0;  // width of the fan, degrees
    bool isEvenlySpread = false, isRandomEmitAngle = false, isDependentByEmitAngle = false;
    float minTimeBetweenCollisions = 1;

    double nextCollisionEffect = -1;  // game time
    Ref<SceneObject> trail, secondTrail, idle, selectedTrail;
    bool hasChosenTrail = false;  // by an ability, for this turn
};
