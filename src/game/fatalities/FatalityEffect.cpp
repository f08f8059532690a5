#include "game/fatalities/FatalityEffect.h"

#include "engine/core/Random.h"
#include "game/fatalities/FatalityBase.h"
#include "game/flow/GameManager.h"
#include "game/world/CameraController.h"
#include "game/world/EffectsManager.h"

REGISTER(FatalityEffect)
REGISTER(FatalityMask)

void FatalityEffect::Describe(Class<FatalityEffect>& c) {
    using F = FatalityEffect;
    c.Extends<Component>();
    c.Field("explodeEffects", &F::explodeEffects);
    c.Field("bloodEffects", &F::bloodEffects);
    c.Field("acidEffects", &F::acidEffects);
    c.Field("shockEffects", &F::shockEffects);
    c.Field("fireEffects", &F::fireEffects);
    c.Field("freezeEffects", &F::freezeEffects);
    c.Field("brainEffects", &F::brainEffects);
    c.Field("gutsEffects", &F::gutsEffects);
    c.Field("gutsBlueprint", &F::gutsBlueprint);
    c.Field("brainBlueprint", &F::brainBlueprint);
    c.Field("eyeBlueprint", &F::eyeBlueprint);
    c.Field("minForceGuts", &F::minForceGuts);
    c.Field("maxForceGuts", &F::maxForceGuts);
    c.Field("minForceBrain", &F::minForceBrain);
    c.Field("maxForceBrain", &F::maxForceBrain);
    c.Field("minForceEye", &F::minForceEye);
    c.Field("maxForceEye", &F::maxForceEye);
    c.Field("angularVelosityParts", &F::angularVelosityParts);
}

void FatalityEffect::Emit(const FatalityEffects& effects, CharacterType type, const Ref<SceneObject>& parent,
                          Vector3 position, float angle) {
    if (const AssetLink* link = effects.Find(type))
        EffectsManager::Instance()->CreateEffect(*link, parent, position, {0, 0, angle});
}

static void ShakeShortly() {
    if (Ref<CameraController> camera = GameManager::Instance()->CameraController())
        camera->ApplyShakeWithDuration(0.1f, 5, false, true, true);
}

#define EMIT(NAME, LIST)                                                                            \
    void FatalityEffect::NAME(CharacterType type, const Ref<SceneObject>& parent, Vector3 position, \
                              float angle) {                                                        \
        Emit(LIST, type, parent, position, angle);                                                  \
    }
EMIT(EmitExplodeEffect, explodeEffects)
EMIT(EmitBloodEffect, bloodEffects)
EMIT(EmitAcidEffect, acidEffects)
EMIT(EmitShockEffect, shockEffects)
EMIT(EmitFireEffect, fireEffects)
EMIT(EmitFreezeEffect, freezeEffects)
#undef EMIT

void FatalityEffect::EmitBrainEffect(CharacterType type, const Ref<SceneObject>& parent, Vector3 position,
                                     float angle) {
    ShakeShortly();
    Emit(brainEffects, type, parent, position, angle);
}
void FatalityEffect::EmitGutsEffect(CharacterType type, const Ref<SceneObject>& parent, Vector3 position,
                                    float angle) {
    ShakeShortly();
    Emit(gutsEffects, type, parent, position, angle);
}

void FatalityEffect::EmitBrain(const Ref<SceneObject>& parent, Vector3 position, Vector3 direction) {
    EmitObject(brainBlueprint, parent, position, direction * Random().Number(minForceBrain, maxForceBrain));
    for (int eye = 0; eye < 2; ++eye)
        EmitObject(eyeBlueprint, parent, position, direction * Random().Number(minForceEye, maxForceEye));
}
void FatalityEffect::EmitGuts(const Ref<SceneObject>& parent, Vector3 position, Vector3 direction) {
    EmitObject(gutsBlueprint, parent, position, direction * Random().Number(minForceGuts, maxForceGuts));
}

Ref<SceneObject> FatalityEffect::EmitObject(const AssetLink& blueprint, const Ref<SceneObject>& parent,
                                            Vector3 position, Vector3 velocity) {
    Ref<SceneObject> original = blueprint.GetAsset();
    if (!original) return {};
    Ref<SceneObject> piece = PoolManager::Instance()->PoolForObject(original)->Pop();
    piece->SetParent(parent);
    piece->SetPosition(position);
    if (Ref<RigidBody> body = piece->Get<RigidBody>()) {
        body->SetMaxSpin(std::abs(angularVelosityParts));
        body->SetVelocity(velocity);
        body->SetSpin(angularVelosityParts);
    }
    return piece;
}

// --- Looks of the body

void FatalityMask::Describe(Class<FatalityMask>& c) {
    c.Extends<Component>();
    c.Field("maskMethodName", &FatalityMask::maskMethodName);
    c.Field("decalMethodName", &FatalityMask::decalMethodName);
    c.Field("decalType", &FatalityMask::decalType);
}

std::vector<Ref<MaskBase>> FatalityMask::Masks() const {
    Ref<FatalityManager> manager = Object().GetAbove<FatalityManager>();
    Ref<MaskManager> masks = manager ? manager->CharacterMaskManager() : Ref<MaskManager>();
    return masks ? masks->CurrentMasks() : std::vector<Ref<MaskBase>>();
}

void FatalityMask::FadeFirstMaskOf(const Ref<BoneFollower>& bone) {
    for (const Ref<MaskBase>& mask : Masks())
        if (mask && bone && mask->CachedUtilityBone() == bone) return mask->FadeOut();
}

void FatalityMask::AddDecal(const Ref<MaskBase>& mask, Vector3 place) {
    mask->AddDecal(decalType, place.x, place.y);
}

void FatalityMask::Activate(const Ref<Collider>&, const Ref<BoneFollower>& bone) {
    Ref<FatalityManager> manager = Object().GetAbove<FatalityManager>();
    if (!manager) return;
    const bool isHead = bone && bone == manager->GetUtilityBoneHead();
    const bool isBody = bone && bone == manager->GetUtilityBoneBody();

    if (maskMethodName == "MaskRemoveAll") {
        for (const Ref<MaskBase>& mask : Masks())
            if (mask) mask->FadeOut();
    } else if (maskMethodName == "MaskRemovePartByHitPart" ||
               (maskMethodName == "MaskRemoveHeadByHitHead" && isHead) ||
               (maskMethodName == "MaskRemoveBodyByHitBody" && isBody) ||
               (maskMethodName == "MaskRemoveHeadOrBodyByHitHeadOrBody" && (isHead || isBody))) {
        FadeFirstMaskOf(bone);
    }

    if (decalMethodName.empty()) return;
    auto maskOf = [&](const Ref<BoneFollower>& wanted) {
        for (const Ref<MaskBase>& mask : Masks())
            if (mask && wanted && mask->CachedUtilityBone() == wanted) return mask;
        return Ref<MaskBase>();
    };
    Ref<MaskBase> bodyMask = maskOf(manager->GetUtilityBoneBody());
    if (decalMethodName == "DecalOnAll") {
        for (const Ref<MaskBase>& mask : Masks())
            if (mask && mask->CachedUtilityBone()) AddDecal(mask, mask->Position());
    } else if (decalMethodName == "DecalOnBodyX3" && bodyMask && bodyMask->CachedMaskCollider()) {
        const Rect area = bodyMask->CachedMaskCollider()->Bounds();
        for (int i = 0; i < 3; ++i)
            AddDecal(bodyMask, {LooksRandom().Number(area.min.x, area.max.x),
                                LooksRandom().Number(area.min.y, area.max.y), 0});
    } else if (decalMethodName == "DecalOnBody" || (decalMethodName == "DecalOnBodyByHitHead" && isHead)) {
        if (bodyMask) AddDecal(bodyMask, bodyMask->Position());
    } else if (decalMethodName == "DecalOnBodyOrHeadByHitBodyOrHead") {
        if (isHead) {
            if (Ref<MaskBase> headMask = maskOf(bone)) AddDecal(headMask, headMask->Position());
        } else if (isBody) {
            for (const Ref<MaskBase>& mask : Masks())
                if (mask && mask->CachedUtilityBone() &&
                    mask->CachedUtilityBone() != manager->GetUtilityBoneHead())
                    AddDecal(mask, mask->Position());
        }
    }
}
