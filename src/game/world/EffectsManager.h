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

    Ref<SceneObject> EffectBlueprintByType(EffectType type);  // a missing one is logged and shows nothing
    Ref<SceneObject> AbilityEffectByType(AbilityType type);
    Ref<SceneObject> CreateAbiltyEffect(AbilityType type, const Ref<SceneObject>& parent);

    Ref<SceneObject> MatchParent;  // where the effects of the running match hang

    // A new copy at the parent's place (none: the top of the scene).
    Ref<SceneObject> CreateEffect(EffectType type, const Ref<SceneObject>& parent,
                                  std::vector<Ref<SceneObject>>* effectsList = nullptr);
    Ref<SceneObject> CreateEffect(const AssetLink& link, const Ref<SceneObject>& parent);
    Ref<SceneObject> CreateEffect(const AssetLink& link, const Ref<SceneObject>& parent, Vector3 position,
                                  Vector3 eulerAngles);
    // From its pool, into which it returns after so many seconds of game time.
    Ref<SceneObject> CreateEffect(const Ref<SceneObject>& blueprint, const Ref<SceneObject>& parent,
                                  Vector3 position, float timeToDestroy, bool mustDestroy);
    // The same in the running match, where it belongs to nobody.
    static Ref<SceneObject> ShowAt(const Ref<SceneObject>& blueprint, Vector3 place, float seconds = 5);
    static void ReturnLater(const Ref<SceneObject>& effect, float seconds);  // into its pool

    // Over somebody whom the others have missed.
    void ShowRandomMissedEmotionEffect(Vector3 position, bool isLeft);

    // What an effect throws out at once lies where it began: restart it once it has its place.
    static void Restart(const Ref<SceneObject>& object);
    // These also put the object back to its parent's place: move it afterwards.
    static void ResetTrail(const Ref<SceneObject>& object);
    static void ResetEffect(const Ref<SceneObject>& object);
    static void StopEffect(const Ref<SceneObject>& object);
    static void PlayEffect(const Ref<class ParticleSystemHandler>& effect);

private:
    Dictionary<EffectType, AssetLink> availableEffects;  // where it isn't the effect of the same name
    Dictionary<AbilityType, AssetLink> abilityEffects;
};

// Puts an effect at its own place when it is made.
class EffectSpawner : public Component {
public:
    FIELDS(EffectSpawner, Component, effectType, effect, localPosition)
    void OnWake() override;

private:
    EffectType effectType = EffectType::None;
    AssetLink effect;
    Vector3 localPosition{0};
};

// Gives its object back after a while.
class AutoReturnToPool : public Component {
public:
    FIELDS(AutoReturnToPool, Component, lifeTime)
    void OnEnable() override;

private:
    float lifeTime = 0;
};

// The same, but its particles may end first.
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
