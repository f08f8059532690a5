#pragma once
// For effects that hang on nothing: they take on a fighter's size or build, and begin when they are made.

#include "engine/render/Particles.h"
#include "game/characters/CharacterBase.h"

// All lengths of an effect follow the scale of its object.
class GUIEffectsScale : public Component {
public:
    FIELDS(GUIEffectsScale, Component, isZScale, isChildrenPositionScale, isParentTransformScale)
    void SetScalingTranform(const Ref<SceneObject>& fighter);  // the first one counts

private:
    bool isZScale = true;                 // in depth too
    bool isChildrenPositionScale = true;  // else what is below stays where it is
    bool isParentTransformScale = false;  // else it keeps its size
    Ref<SceneObject> scalingTranform;
};

// Ice and the like, as wide as who is in it.
class FreezeEffectMeshSelector : public Component {
public:
    FIELDS(FreezeEffectMeshSelector, Component, particlesObject, particleSystems, meshesDictionary)
    void SetMesh(CharacterType build);  // and shows it

private:
    Ref<SceneObject> particlesObject;
    std::vector<Ref<ParticleEffect>> particleSystems;
    Dictionary<CharacterType, std::string> meshesDictionary;  // names of effects
};
