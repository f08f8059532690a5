#pragma once
// Components for effects on fighters: they adapt an effect to the fighter's size or build, or play it as soon
// as it is created.

#include "engine/render/Particles.h"
#include "game/characters/CharacterBase.h"

// Scales an effect, and all lengths in it, by a fighter's scale.
class GUIEffectsScale : public Component {
public:
    FIELDS(GUIEffectsScale, Component, isZScale, isChildrenPositionScale, isParentTransformScale)
    void SetScalingTranform(const Ref<SceneObject>& fighter);  // only the first fighter counts

private:
    bool isZScale = true;                 // scales the depth too
    bool isChildrenPositionScale = true;  // if false, child effects keep their positions
    bool isParentTransformScale = false;  // if false, nothing is scaled
    Ref<SceneObject> scalingTranform;
};

// An effect that covers a fighter, such as ice. There is a variant for each body type (CharacterType).
class FreezeEffectMeshSelector : public Component {
public:
    FIELDS(FreezeEffectMeshSelector, Component, particlesObject, particleSystems, meshesDictionary)
    void SetMesh(CharacterType build);  // also shows the effect

private:
    Ref<SceneObject> particlesObject;
    std::vector<Ref<ParticleEffect>> particleSystems;
    Dictionary<CharacterType, std::string> meshesDictionary;  // names of effects, by body type
};
