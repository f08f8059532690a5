/*
 * Adds gore to finishing scenes in two separate ways: one component spawns effects and flying
 * pieces, the other changes the masks on the victim's body. An effect is looked up by character
 * type, created by EffectsManager and passed to Light, while brain, eyes and guts are taken from
 * an object pool and thrown with a velocity. The mask component looks up two strategies by name
 * and runs them with the bone that was hit. What they touch is noted in two lists, and Deactivate
 * undoes just what is in those lists.
 */
#include "game/fatalities/FatalityEffect.h"

#include "engine/core/Random.h"
#include "engine/render/Particles.h"
#include "game/IGameScreen.h"
#include "game/Match.h"
#include "game/fatalities/FatalityBase.h"
#include "game/world/CameraController.h"
#include "game/world/EffectsManager.h"
#include "utils/ObjectPool.h"

REGISTER(FatalityEffect)
REGISTER(FatalityMask)

void FatalityEffect::Emit(const FatalityEffects& effects, CharacterType type, const Ref<SceneObject>& parent,
                          Vector3 position, float angle) {
    if (const AssetLink* link = effects.Find(type))
        Light(EffectsManager::Instance()->CreateEffect(*link, parent, position, {0, 0, angle}));
}

void FatalityEffect::Light(const Ref<SceneObject>& effect) {
    if (!effect) return;
    Renderer::SetSortingLayerRecursively(*effect, "FatalityDimIgnore");
    if (Ref<ParticleEffect> particles = effect->Get<ParticleEffect>()) particles->SetOrder(1);
}

static void ShakeShortly() {
    Ref<Camera> camera = Camera::Main();
    if (Ref<CameraController> moved = camera ? camera->Object().GetAbove<CameraController>() : nullptr)
        moved->ApplyShakeWithDuration(0.1f, 5);
}

// Defines the methods that differ only in their list. Brain and guts are written out below because
// they shake the camera too.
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

// The direction is scaled by a random force, so its length counts as well: (0, 1) with a force of
// 3 gives a velocity of (0, 3). Brain and eyes each draw their own number and so fly apart.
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
    // The piece comes from a pool and may have been used before, so parent, position, speed and
    // spin are all set anew.
    Ref<SceneObject> piece = PoolManager::Instance()->PoolForObject(original)->Pop();
    piece->SetParent(parent);
    piece->SetPosition(position);
    if (Ref<RigidBody> body = piece->Get<RigidBody>()) {
        // The limit comes before the spin, which it could otherwise cut down. It is a magnitude,
        // hence the abs: for -12 the limit is 12 and the spin -12.
        body->SetMaxSpin(std::abs(angularVelosityParts));
        body->SetVelocity(velocity);
        body->SetSpin(angularVelosityParts);
    }
    return piece;
}

void FatalityEffect::EmitGUICameraEffects(BrutalityEffectType type) {
    Ref<Match> match = Match::Running();
    IGameScreen* display = match ? match->GameScreen() : nullptr;
    for (const BrutalityEffectInfo& effect : fatalityGUICameraEffects)
        if (display && effect.type == type) display->ShowGuiCameraEffects(effect.effectBlueprint);
}

// --- FatalityMask

#define STRATEGY(NAME) {#NAME, &FatalityMask::NAME}
// The keys are the method names turned into text by the macro. Renaming a method changes its key,
// and a blueprint with the old name then finds no strategy.
const std::map<std::string_view, FatalityMask::Strategy> FatalityMask::STRATEGIES = {
    STRATEGY(MaskRemoveAll),
    STRATEGY(MaskRemoveHeadByHitHead),
    STRATEGY(MaskRemoveBodyByHitBody),
    STRATEGY(MaskRemoveHeadOrBodyByHitHeadOrBody),
    STRATEGY(MaskRemovePartByHitPart),
    STRATEGY(DecalOnAll),
    STRATEGY(DecalOnBody),
    STRATEGY(DecalOnBodyX3),
    STRATEGY(DecalOnBodyByHitHead),
    STRATEGY(DecalOnBodyOrHeadByHitBodyOrHead),
};
#undef STRATEGY

void FatalityMask::Activate(const Ref<Collider>&, Bone bone) {
    // The strategies use the manager without a test, so this is the one place that guards them.
    if (!CachedManager()) return;
    // Parts are hidden before wounds are added; a name that isn't in the table is skipped.
    for (const std::string& name : {maskMethodName, decalMethodName})
        if (auto strategy = STRATEGIES.find(name); strategy != STRATEGIES.end())
            (this->*strategy->second)(bone);
}

void FatalityMask::Deactivate() {
    // The list is emptied before the loop, so a second call finds nothing to undo.
    for (const Ref<MaskBase>& mask : std::exchange(currentMasks, {}))
        if (mask) mask->FadeIn();
    for (const Ref<MaskBase>& mask : std::exchange(currentDecals, {}))
        if (mask) mask->RemoveDecals();
}

Ref<FatalityManager> FatalityMask::CachedManager() const {
    Ref<FatalityBase> scene = Get<FatalityBase>();
    return scene ? scene->CachedManager() : fatalityManager;
}
// Gives a copy without null entries, so callers can use each mask untested; without a mask manager
// it is empty.
std::vector<Ref<MaskBase>> FatalityMask::GetCurrentMaks() const {
    Ref<MaskManager> masks = CachedManager()->CharacterMaskManager();
    std::vector<Ref<MaskBase>> all = masks ? masks->CurrentMasks() : std::vector<Ref<MaskBase>>();
    std::erase(all, nullptr);
    return all;
}
Ref<MaskBase> FatalityMask::MaskOf(Bone bone) const {
    // A null bone matches nothing, or else masks without a bone would count as hit.
    for (const Ref<MaskBase>& mask : GetCurrentMaks())
        if (bone && mask->CachedUtilityBone() == bone) return mask;
    return {};
}
void FatalityMask::FadeOut(const Ref<MaskBase>& mask) {
    if (!mask) return;
    mask->FadeOut();
    currentMasks.push_back(mask);
}
void FatalityMask::AddDecal(const Ref<MaskBase>& mask, Vector3 place) {
    if (!mask) return;
    mask->AddDecal(decalType, place.x, place.y);
    currentDecals.push_back(mask);
}

void FatalityMask::MaskRemoveAll(Bone) {
    for (const Ref<MaskBase>& mask : GetCurrentMaks()) FadeOut(mask);
}
void FatalityMask::MaskRemovePartByHitPart(Bone hit) {
    FadeOut(MaskOf(hit));
}
void FatalityMask::MaskRemoveHeadByHitHead(Bone hit) {
    if (hit == CachedManager()->GetUtilityBoneHead()) FadeOut(MaskOf(hit));
}
void FatalityMask::MaskRemoveBodyByHitBody(Bone hit) {
    if (hit == CachedManager()->GetUtilityBoneBody()) FadeOut(MaskOf(hit));
}
void FatalityMask::MaskRemoveHeadOrBodyByHitHeadOrBody(Bone hit) {
    MaskRemoveHeadByHitHead(hit);
    MaskRemoveBodyByHitBody(hit);
}

void FatalityMask::DecalOnAll(Bone) {
    for (const Ref<MaskBase>& mask : GetCurrentMaks())
        if (mask->CachedUtilityBone()) AddDecal(mask, mask->Position());
}
void FatalityMask::DecalOnBody(Bone) {
    if (Ref<MaskBase> body = MaskOf(CachedManager()->GetUtilityBoneBody())) AddDecal(body, body->Position());
}
void FatalityMask::DecalOnBodyX3(Bone) {
    Ref<MaskBase> body = MaskOf(CachedManager()->GetUtilityBoneBody());
    if (!body || !body->CachedMaskCollider()) return;
    const Rect area = body->CachedMaskCollider()->Bounds();
    // The points are drawn from the bounding rectangle. The mask enters currentDecals three times
    // and has RemoveDecals called as often.
    for (int i = 0; i < 3; ++i)
        AddDecal(body, {CosmeticRandom().Number(area.min.x, area.max.x),
                        CosmeticRandom().Number(area.min.y, area.max.y), 0});
}
void FatalityMask::DecalOnBodyByHitHead(Bone hit) {
    if (hit && hit == CachedManager()->GetUtilityBoneHead()) DecalOnBody(hit);
}
void FatalityMask::DecalOnBodyOrHeadByHitBodyOrHead(Bone hit) {
    if (!hit) return;
    Ref<BoneFollower> head = CachedManager()->GetUtilityBoneHead();
    if (hit != head && hit != CachedManager()->GetUtilityBoneBody()) return;
    // Compares two answers: is this mask on the head, and was the head hit? A blow to the head
    // marks the head's masks; a blow to the body marks all masks with a bone other than the
    // head's, not only the body's.
    for (const Ref<MaskBase>& mask : GetCurrentMaks())
        if (mask->CachedUtilityBone() && (mask->CachedUtilityBone() == head) == (hit == head))
            AddDecal(mask, mask->Position());
}
