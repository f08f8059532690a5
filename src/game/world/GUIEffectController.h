#pragma once
// Small effects that fighters carry, in time with what their puppets play: a flame on a hat, a drink that
// spills. They hang on bones, which mirror and scale them.

#include "engine/skeleton/Skeleton.h"
#include "utils/AssetLink.h"

class EmissionCharacter;

// Beside the puppet. Shows one effect: always, while "idle" plays, or between two events of the animations.
class GUIEffectController : public Component {
public:
    FIELDS(GUIEffectController, Component, effectBlueprint, effectParentTransform, isRegularEffect,
           isNeedForceRotation, shouldBeInFrontOfCharacter, additionalOrderForEffects, eventDataStart,
           eventDataEnd)
    void PlayEffect();
    void StopEffect();
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;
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

// On the fighter. Shows what EmissionCharacter has for his far hand: one effect while "idle" plays, and what
// he spills or throws about between the events that name it.
class GUIEffectCreator : public Component {
public:
    FIELDS(GUIEffectCreator, Component, skeletonAnimation, bodyTransform)
    Ref<SceneObject> BodyTransform() const { return bodyTransform; }
    void OnEnable() override;
    void OnDisable() override;
    void OnAfterFrame() override;

private:
    enum Hand { IDLE, BY_EVENT, BY_EVENT_SECOND, EFFECTS };
    void Show(Hand which, bool isShown);
    void TrackChanged(TrackEntry* entry);
    void EventCame(const std::string& name);

    Ref<Skeleton> skeletonAnimation;
    Ref<SceneObject> bodyTransform;
    Ref<SceneObject> effects[EFFECTS];
};
