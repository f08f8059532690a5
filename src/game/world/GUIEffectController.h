#pragma once
// Small effects that a fighter carries: a flame on a torch, a drink that spills.

#include "utils/AssetLink.h"

class GUIEffectController : public Component {
public:
    RECORD(GUIEffectController, effectBlueprint, effectParentTransform)
    void PlayEffect();
    void StopEffect();
    void OnEnable() override { PlayEffect(); }
    void OnDisable() override { StopEffect(); }

private:
    AssetLink effectBlueprint;
    Ref<SceneObject> effectParentTransform;  // none: on the fighter itself
    Ref<SceneObject> effect;
};

// Knows the body on which the effects of a fighter's hands are shown.
class GUIEffectCreator : public Component {
public:
    RECORD(GUIEffectCreator, bodyTransform)
    Ref<SceneObject> BodyTransform() const { return bodyTransform; }

private:
    Ref<SceneObject> bodyTransform;
};
