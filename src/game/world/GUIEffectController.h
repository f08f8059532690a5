#pragma once
// Small effects that fighters carry, in time with what their puppets play: a flame on a hat, a drink that
// spills. They hang on bones, which mirror and scale them.

#include "engine/skeleton/Skeleton.h"
#include "utils/AssetLink.h"

// Beside the puppet. Shows one effect: always, while "idle" plays, or between two events of the animations.
class GUIEffectController : public Component {
public:
    FIELDS(GUIEffectController, Component, effectBlueprint, effectParentTransform, isRegularEffect,
           isNeedForceRotation, shouldBeInFrontOfCharacter, additionalOrderForEffects, eventDataStart,
           eventDataEnd)
    static constexpr std::string_view IDLE_ANIMATION = "idle";

    void PlayEffect();
    void StopEffect();
    // One that runs already goes on.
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
    Ref<SceneObject> effectParentTransform;  // none: among the effects of the match
    bool isRegularEffect = false;            // always there
    bool isNeedForceRotation = false;        // stays upright
    bool shouldBeInFrontOfCharacter = false;
    int additionalOrderForEffects = 0;         // then
    std::string eventDataStart, eventDataEnd;  // both empty: it shows while "idle" plays
    Ref<SceneObject> effect;
};
