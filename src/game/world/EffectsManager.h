#pragma once
// The factory of all effects of a match.

#include "game/world/EffectType.h"
#include "utils/AssetLink.h"
#include "utils/ObjectPool.h"
#include "utils/SingletonSceneBehaviour.h"

enum class AbilityType : int;

class EffectsManager : public SingletonSceneBehaviour<EffectsManager> {
public:
    FIELDS(EffectsManager, SingletonSceneBehaviour<EffectsManager>, availableEffects, abilityEffects)

    Ref<SceneObject> EffectBlueprintByType(EffectType type);  // if missing, logs it and returns an empty one
    Ref<SceneObject> AbilityEffectByType(AbilityType type);
    Ref<SceneObject> CreateAbiltyEffect(AbilityType type, const Ref<SceneObject>& parent);

    Ref<SceneObject> MatchParent;  // parent of the running match's effects

    // Creates an effect at the parent's position. Without a parent, it is at the top level of the scene.
    Ref<SceneObject> CreateEffect(EffectType type, const Ref<SceneObject>& parent,
                                  std::vector<Ref<SceneObject>>* effectsList = nullptr);
    Ref<SceneObject> CreateEffect(const AssetLink& link, const Ref<SceneObject>& parent);
    Ref<SceneObject> CreateEffect(const AssetLink& link, const Ref<SceneObject>& parent, Vector3 position,
                                  Vector3 eulerAngles);
    // Takes the effect from its pool. With mustDestroy, it returns there after timeToDestroy seconds.
    Ref<SceneObject> CreateEffect(const Ref<SceneObject>& blueprint, const Ref<SceneObject>& parent,
                                  Vector3 position, float timeToDestroy, bool mustDestroy);
    // The same, with MatchParent as its parent.
    static Ref<SceneObject> ShowAt(const Ref<SceneObject>& blueprint, Vector3 place, float seconds = 5);
    static void ReturnLater(const Ref<SceneObject>& effect, float seconds);  // into its pool

    // Shows a random emotion of a fighter whom the opponents have missed.
    void ShowRandomMissedEmotionEffect(Vector3 position, bool isLeft);

    // Starts the particles anew. Call it after moving an effect: particles emitted before would stay where
    // they were.
    static void Restart(const Ref<SceneObject>& object);
    // The next three also reset the object's local transform: place it afterwards.
    static void ResetTrail(const Ref<SceneObject>& object);
    static void ResetEffect(const Ref<SceneObject>& object);
    static void StopEffect(const Ref<SceneObject>& object);
    static void PlayEffect(const Ref<class ParticleSystemHandler>& effect);

private:
    Dictionary<EffectType, AssetLink> availableEffects;  // only for effects whose blueprint has another name
    Dictionary<AbilityType, AssetLink> abilityEffects;
};

// Creates an effect as a child of its object.
class EffectSpawner : public Component {
public:
    FIELDS(EffectSpawner, Component, effectType, effect, localPosition)
    void OnWake() override;

private:
    EffectType effectType = EffectType::None;
    AssetLink effect;
    Vector3 localPosition{0};
};

// Returns its object to the pool after lifeTime seconds.
class AutoReturnToPool : public Component {
public:
    FIELDS(AutoReturnToPool, Component, lifeTime)
    void OnEnable() override;

private:
    float lifeTime = 0;
};

// Stops the particles after lifeTime seconds, and returns the object to the pool a little later.
class AutoReturnToPoolEffect : public Component {
public:
    FIELDS(AutoReturnToPoolEffect, Component, moveToPoolOnStart, clearsAtOnce, lifeTime,
           beforeMoveToPoolDelay)
    void StartMoveToPool();
    void OnEnable() override;

private:
    bool moveToPoolOnStart = true, clearsAtOnce = false;
    float lifeTime = 0, beforeMoveToPoolDelay = 0;
};
