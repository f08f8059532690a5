/*
 * Turns effect types, ability types, asset links and blueprints into effect objects in the scene.
 * Types are first resolved to a blueprint by BlueprintOf. Creation by type or link instantiates a
 * new object, while creation from a blueprint borrows one from that blueprint's pool; ShowAt and
 * the emotion bubbles take this second path. Where a method both places and restarts an effect,
 * placing comes first. The components at the end let a blueprint spawn an effect or return itself
 * to the pool on its own timer.
 */
#include "game/world/EffectsManager.h"

#include "engine/core/Random.h"
#include "engine/render/Particles.h"
#include "game/abilities/AbilityType.h"
#include "game/world/ParticleUtilities.h"
#include "sound/Sounds.h"
#include "utils/Scheduler.h"

REGISTER(EffectsManager)
REGISTER(EffectSpawner)
REGISTER(AutoReturnToPool)
REGISTER(AutoReturnToPoolEffect)

static Ref<SceneObject> BlueprintOf(const AssetLink* link, const std::string& name) {
    // A link decides alone: if it yields no asset, the name isn't tried and the placeholder below
    // is used.
    Ref<SceneObject> blueprint = link ? link->GetAsset() : Resources::Blueprint("effects/" + name);
    if (blueprint) return blueprint;
    Log::WriteOnce(Log::Level::Error, "Effect link for type " + name + " is not exist");
    static Ref<SceneObject> fake;
    // One placeholder is made on first need and shared by all missing effects, so callers can
    // instantiate the result without a null check.
    if (!fake) fake = Resources::NewBlueprint("FakeEffect");
    return fake;
}

Ref<SceneObject> EffectsManager::EffectBlueprintByType(EffectType type) {
    return BlueprintOf(availableEffects.Find(type), ToText(type));
}
Ref<SceneObject> EffectsManager::AbilityEffectByType(AbilityType type) {
    return BlueprintOf(abilityEffects.Find(type), "Skill" + ToText(type));
}

Ref<SceneObject> EffectsManager::CreateAbiltyEffect(AbilityType type, const Ref<SceneObject>& parent) {
    Ref<SceneObject> effect = Scene::Instantiate(AbilityEffectByType(type), parent);
    effect->SetLocalPosition(Vector3(0));
    return effect;
}

Ref<SceneObject> EffectsManager::CreateEffect(EffectType type, const Ref<SceneObject>& parent,
                                              std::vector<Ref<SceneObject>>* effectsList) {
    Ref<SceneObject> effect = Scene::Instantiate(EffectBlueprintByType(type), parent);
    effect->SetLocalPosition(Vector3(0));
    if (effectsList) effectsList->push_back(effect);
    return effect;
}

// Unlike creation by type, a link without an asset gives an empty result instead of a placeholder,
// so callers must check it.
Ref<SceneObject> EffectsManager::CreateEffect(const AssetLink& link, const Ref<SceneObject>& parent) {
    Ref<SceneObject> blueprint = link.GetAsset();
    if (!blueprint) return {};
    Ref<SceneObject> effect = Scene::Instantiate(blueprint, parent);
    effect->ResetLocal();
    return effect;
}

Ref<SceneObject> EffectsManager::CreateEffect(const AssetLink& link, const Ref<SceneObject>& parent,
                                              Vector3 position, Vector3 eulerAngles) {
    Ref<SceneObject> effect = CreateEffect(link, parent);
    if (!effect) return {};
    effect->SetPosition(position);
    effect->SetEuler(eulerAngles);
    Restart(effect);
    return effect;
}

Ref<SceneObject> EffectsManager::CreateEffect(const Ref<SceneObject>& blueprint,
                                              const Ref<SceneObject>& parent, Vector3 position,
                                              float timeToDestroy, bool mustDestroy) {
    if (!blueprint) return {};
    // A reused object may still have the parent and rotation of its last use, so both are set
    // again. The parent comes first, because the local values are relative to it.
    Ref<SceneObject> effect = PoolManager::Instance()->PoolForObject(blueprint)->Pop();
    effect->SetParent(parent);
    effect->SetLocalPosition(Vector3(0));
    effect->SetLocalEuler(Vector3(0));
    effect->SetLocalScale(blueprint->LocalScale());  // its last user may have changed it
    effect->SetPosition(position);
    Restart(effect);
    // Without mustDestroy, timeToDestroy is ignored and the effect stays out of the pool until
    // someone returns it.
    if (mustDestroy) ReturnLater(effect, timeToDestroy);
    return effect;
}

Ref<SceneObject> EffectsManager::ShowAt(const Ref<SceneObject>& blueprint, Vector3 place, float seconds) {
    Ref<EffectsManager> effects = InstanceIfExist();
    return effects ? effects->CreateEffect(blueprint, effects->MatchParent, place, seconds, true) : nullptr;
}

void EffectsManager::ReturnLater(const Ref<SceneObject>& effect, float seconds) {
    auto giveBack = [effect] { ObjectPoolHelper::ReturnToPool(effect); };
    Later(effect, seconds, giveBack);
}

void EffectsManager::ShowRandomMissedEmotionEffect(Vector3 position, bool isLeft) {
    constexpr float SECONDS = 2;
    // Counts on consecutive enum values: for the right side, 10005 plus an offset of 2 gives
    // 10007, EmotionRight3.
    const int first = int(isLeft ? EffectType::EmotionLeft1 : EffectType::EmotionRight1);
    const Ref<SceneObject> bubble =
        CreateEffect(EffectBlueprintByType(EffectType(first + CosmeticRandom().Integer(0, 4))), nullptr,
                     position, SECONDS, true);
    if (bubble)
        Renderer::SetSortingLayerRecursively(*bubble, "FX_Weapon_Front");  // in front of the held weapons
    Sounds::Play("character_snigger", {.place = position});
}

void EffectsManager::ResetTrail(const Ref<SceneObject>& object) {
    object->ResetLocal();
    // Cleared after the reset, so that the jump to the parent's origin leaves no streak.
    for (const Ref<Trail>& trail : object->GetAllBelow<Trail>(true)) trail->Clear();
}
void EffectsManager::Restart(const Ref<SceneObject>& object) {
    for (const Ref<ParticleEffect>& effect : object->GetAllBelow<ParticleEffect>()) effect->Play();
}
void EffectsManager::ResetEffect(const Ref<SceneObject>& object) {
    object->ResetLocal();
    Restart(object);
}
void EffectsManager::StopEffect(const Ref<SceneObject>& object) {
    object->ResetLocal();
    for (const Ref<ParticleEffect>& effect : object->GetAllBelow<ParticleEffect>(true))
        effect->StopAndClear();
}
void EffectsManager::PlayEffect(const Ref<ParticleSystemHandler>& effect) {
    if (!effect) return;
    effect->Object().SetActive(true);
    effect->Play();
}

// --- Components for blueprints

void EffectSpawner::OnWake() {
    // The type wins over the link, which is read only when the type is None. A missing type yields
    // the placeholder, so the check below is there for an empty link.
    Ref<SceneObject> blueprint = effectType != EffectType::None
                                     ? EffectsManager::Instance()->EffectBlueprintByType(effectType)
                                     : effect.GetAsset();
    if (!blueprint) return;
    Ref<SceneObject> made = Scene::Instantiate(blueprint, &Object());
    made->SetLocalPosition(localPosition);
    made->SetLocalEuler(Vector3(0));
}

void AutoReturnToPool::OnEnable() {
    StartRoutine([this]() -> Routine {
        co_await Seconds(lifeTime);
        ObjectPoolHelper::ReturnToPool(&Object());
    });
}

void AutoReturnToPoolEffect::OnEnable() {
    // With the flag off, nothing happens until other code calls StartMoveToPool.
    if (moveToPoolOnStart) StartMoveToPool();
}

void AutoReturnToPoolEffect::StartMoveToPool() {
    if (!IsRunning()) return;
    StartRoutine([this]() -> Routine {
        // Collected before the wait, so particle effects added during it aren't stopped. The check
        // in the loop skips those that are gone by then.
        std::vector<Ref<ParticleEffect>> effects = Object().GetAllBelow<ParticleEffect>();
        co_await Seconds(lifeTime);
        for (const Ref<ParticleEffect>& effect : effects) {
            if (!effect) continue;
            if (clearsAtOnce)
                effect->StopAndClear();
            else
                effect->Stop();
        }
        // Leaves time for particles that a plain Stop lets live on. With a lifeTime of 3 and a
        // delay of 1, the object returns after about 4 seconds.
        co_await Seconds(beforeMoveToPoolDelay);
        ObjectPoolHelper::ReturnToPool(&Object());
    });
}
