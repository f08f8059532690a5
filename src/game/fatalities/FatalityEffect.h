#pragma once
// The gore of a scene: effects for each build, pieces that fly, and what becomes of the body's looks.

#include "game/characters/CharacterBase.h"
#include "game/characters/MaskManager.h"
#include "utils/AssetLink.h"

ENUM(BrutalityEffectType, None = 0, Started = 1, Finished = 2)

// One effect for each build that has it.
using FatalityEffects = Dictionary<CharacterType, AssetLink>;

class FatalityEffect : public Component {
public:
    static void Describe(Class<FatalityEffect>& c);

    void EmitExplodeEffect(CharacterType type, const Ref<SceneObject>& parent, Vector3 position, float angle);
    void EmitBloodEffect(CharacterType type, const Ref<SceneObject>& parent, Vector3 position, float angle);
    void EmitAcidEffect(CharacterType type, const Ref<SceneObject>& parent, Vector3 position, float angle);
    void EmitShockEffect(CharacterType type, const Ref<SceneObject>& parent, Vector3 position, float angle);
    void EmitFireEffect(CharacterType type, const Ref<SceneObject>& parent, Vector3 position, float angle);
    void EmitFreezeEffect(CharacterType type, const Ref<SceneObject>& parent, Vector3 position, float angle);
    void EmitBrainEffect(CharacterType type, const Ref<SceneObject>& parent, Vector3 position, float angle);
    void EmitGutsEffect(CharacterType type, const Ref<SceneObject>& parent, Vector3 position, float angle);

    void EmitBrain(const Ref<SceneObject>& parent, Vector3 position, Vector3 direction);  // with both eyes
    void EmitGuts(const Ref<SceneObject>& parent, Vector3 position, Vector3 direction);
    Ref<SceneObject> EmitObject(const AssetLink& blueprint, const Ref<SceneObject>& parent, Vector3 position,
                                Vector3 velocity);

private:
    void Emit(const FatalityEffects& effects, CharacterType type, const Ref<SceneObject>& parent,
              Vector3 position, float angle);

    FatalityEffects explodeEffects, bloodEffects, acidEffects, shockEffects, fireEffects, freezeEffects,
        brainEffects, gutsEffects;
    AssetLink gutsBlueprint, brainBlueprint, eyeBlueprint;
    float minForceGuts = 0, maxForceGuts = 0, minForceBrain = 0, maxForceBrain = 0, minForceEye = 0,
          maxForceEye = 0;
    float angularVelosityParts = 0;  // radians a second
};

// Which parts of the victim vanish or get wounds, by the name of a strategy.
class FatalityMask : public Component {
public:
    static void Describe(Class<FatalityMask>& c);
    void Activate(const Ref<Collider>& collider, const Ref<BoneFollower>& bone);

private:
    void FadeFirstMaskOf(const Ref<BoneFollower>& bone);
    void AddDecal(const Ref<MaskBase>& mask, Vector3 place);
    std::vector<Ref<MaskBase>> Masks() const;

    std::string maskMethodName, decalMethodName;
    ::DecalType decalType = ::DecalType::None;
};
