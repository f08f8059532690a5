#pragma once
// Small effects on fighters, in time with their animations: a flame on a hat, a spilled drink. Their parents
// are bones, which mirror and scale them.

#include "engine/skeleton/Skeleton.h"
#include "utils/AssetLink.h"

// Belongs on the object with the Skeleton. Shows one effect: always, while "idle" plays, or between two
// animation events.
class GUIEffectController : public Component {
public:
    FIELDS(GUIEffectController, Component, effectBlueprint, effectParentTransform, isRegularEffect,
           isNeedForceRotation, shouldBeInFrontOfCharacter, additionalOrderForEffects, eventDataStart,
           eventDataEnd)
    static constexpr std::string_view IDLE_ANIMATION = "idle";

    void PlayEffect();
    void StopEffect();
    // Starts or stops an effect. Does nothing if it is already running or stopped.
    static void Switch(const Ref<SceneObject>& effect, bool isShown);
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;
    void OnDestroy() override { Scene::Destroy(effect); }
    void OnAfterFrame() override;

private:
    Ref<SceneObject> Effect();  // made on first use
    void TrackChanged(TrackEntry* entry);
    void EventCame(const std::string& name);

    AssetLink effectBlueprint;
    Ref<SceneObject> effectParentTransform;  // null: the MatchParent of EffectsManager
    bool isRegularEffect = false;            // always there
    bool isNeedForceRotation = false;        // stays upright
    bool shouldBeInFrontOfCharacter = false;
    int additionalOrderForEffects = 0;         // added to the sorting order if shouldBeInFrontOfCharacter
    std::string eventDataStart, eventDataEnd;  // both empty: it shows while "idle" plays
    Ref<SceneObject> effect;
};
