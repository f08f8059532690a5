#pragma once
// Everything that a weapon emits: an effect at each event (shot, hit, explosion and so on), an idle effect,
// trails, and smaller weapons and objects.

#include "game/HitRecords.h"
#include "game/LevelObject.h"
#include "utils/AssetLink.h"

enum class AbilityType : int;
class Match;
class WeaponGeneral;

// Settings on an effect's blueprint: when the effect may start, and whether it moves with the weapon.
class EmittedSystemInfo : public Component {
public:
    FIELDS(EmittedSystemInfo, Component, activationType, isEmitAtLocaleSpace, emitType)

    WeaponActivationType activationType = WeaponActivationType::None;
    // If true, an activation effect moves with the match's active weapon, not with the one that emits it.
    bool isEmitAtLocaleSpace = false;
    ::EmitType emitType = ::EmitType::None;
};

// Position, direction and speed with which a weapon or object is emitted.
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

    // --- One-off effects. Without a parent, an effect stays where it starts.
    void EmitOnShoot(Vector3 position, const Ref<SceneObject>& parent = nullptr);
    void EmitOnActivate(Vector3 position, const Ref<SceneObject>& parent = nullptr);
    void EmitOnCollision(Vector3 position, const Ref<SceneObject>& parent = nullptr);  // rate-limited
    void EmitOnHit(Vector3 position, const Ref<SceneObject>& parent = nullptr);
    void EmitOnHitDriveInto(Vector3 position, const Ref<SceneObject>& parent = nullptr);
    void EmitOnExplosion(Vector3 position, const Ref<SceneObject>& parent = nullptr);

    // --- Idle effect and trails, which stay on the weapon.
    Ref<SceneObject> StartIdleEffect(const Ref<SceneObject>& parent, Vector3 position, EmitType emitType);
    void StartTrails(const Ref<SceneObject>& parent, Vector3 position, EmitType emitType,
                     bool ignoreFatalityDim);
    void StopTrails();

    // --- Emitted weapons and objects. `angle` and `speed` are those of the weapon; settings of the blueprint
    // can replace them.
    virtual void EmitObjects(const Ref<Match>& level, Vector3 position, float angle, float speed);
    virtual std::vector<EmissionSettings> CreateEmissionObjectsSettings(Vector3 position, float angle,
                                                                        float speed);
    virtual void CreateEmittedObjects(const Ref<Match>& level, const std::vector<EmissionSettings>& settings);
    void CreateEmittedObjects(const Ref<Match>& level, const std::vector<Ref<SceneObject>>& blueprints,
                              const std::vector<EmissionSettings>& settings);
    const std::vector<Ref<SceneObject>>& EmittedObjectsBlueprints() const { return emittedObjectsBlueprints; }

    void OnEnable() override;

protected:
    // Creates and launches one weapon or object. `prepare` can change a weapon before it is initialised.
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
