#pragma once
// Gore in finishing scenes: effects for each character type, pieces that fly, and wounds on the body.

#include <map>

#include "game/characters/CharacterBase.h"
#include "game/characters/MaskManager.h"
#include "utils/AssetLink.h"

class FatalityManager;

ENUM(BrutalityEffectType, None = 0, Started = 1, Finished = 2)

// An effect on the game screen, not in the scene.
struct BrutalityEffectInfo {
    BrutalityEffectType type = BrutalityEffectType::None;
    AssetLink effectBlueprint;
    RECORD(BrutalityEffectInfo, type, effectBlueprint)
};

// An effect that looks different for each character type. Types that aren't listed don't show it.
using FatalityEffects = Dictionary<CharacterType, AssetLink>;

class FatalityEffect : public Component {
public:
    FIELDS(FatalityEffect, Component, explodeEffects, bloodEffects, acidEffects, shockEffects, fireEffects,
           freezeEffects, brainEffects, gutsEffects, fatalityGUICameraEffects, gutsBlueprint, brainBlueprint,
           eyeBlueprint, minForceGuts, maxForceGuts, minForceBrain, maxForceBrain, minForceEye, maxForceEye,
           angularVelosityParts)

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
    static void Light(const Ref<SceneObject>& effect);  // draws the effect undimmed, in front of the fighters
    void EmitGUICameraEffects(BrutalityEffectType type);
    Ref<SceneObject> EmitObject(const AssetLink& blueprint, const Ref<SceneObject>& parent, Vector3 position,
                                Vector3 velocity);

private:
    void Emit(const FatalityEffects& effects, CharacterType type, const Ref<SceneObject>& parent,
              Vector3 position, float angle);

    FatalityEffects explodeEffects, bloodEffects, acidEffects, shockEffects, fireEffects, freezeEffects,
        brainEffects, gutsEffects;
    std::vector<BrutalityEffectInfo> fatalityGUICameraEffects;
    AssetLink gutsBlueprint, brainBlueprint, eyeBlueprint;
    float minForceGuts = 0, maxForceGuts = 0, minForceBrain = 0, maxForceBrain = 0, minForceEye = 0,
          maxForceEye = 0;
    float angularVelosityParts = 0;  // radians per second
};

// Changes the looks of the victim's body: one strategy hides parts, another one adds wounds. Blueprints name
// a strategy by its method.
class FatalityMask : public Component {
public:
    FIELDS(FatalityMask, Component, maskMethodName, decalMethodName, decalType, fatalityManager)
    void Activate(const Ref<Collider>& collider, const Ref<BoneFollower>& bone);
    void Deactivate();  // undoes Activate

private:
    using Bone = const Ref<BoneFollower>&;
    using Strategy = void (FatalityMask::*)(Bone hit);
    static const std::map<std::string_view, Strategy> STRATEGIES;

    void MaskRemoveAll(Bone hit);
    void MaskRemoveHeadByHitHead(Bone hit);
    void MaskRemoveBodyByHitBody(Bone hit);
    void MaskRemoveHeadOrBodyByHitHeadOrBody(Bone hit);
    void MaskRemovePartByHitPart(Bone hit);
    void DecalOnAll(Bone hit);
    void DecalOnBody(Bone hit);
    void DecalOnBodyX3(Bone hit);
    void DecalOnBodyByHitHead(Bone hit);
    void DecalOnBodyOrHeadByHitBodyOrHead(Bone hit);

    Ref<FatalityManager> CachedManager() const;
    std::vector<Ref<MaskBase>> GetCurrentMaks() const;
    Ref<MaskBase> MaskOf(Bone bone) const;
    void FadeOut(const Ref<MaskBase>& mask);
    void AddDecal(const Ref<MaskBase>& mask, Vector3 place);

    std::string maskMethodName, decalMethodName;
    ::DecalType decalType = ::DecalType::None;
    Ref<FatalityManager> fatalityManager;  // used if this object has no FatalityBase
    std::vector<Ref<MaskBase>> currentMasks, currentDecals;
};
