#include "game/world/GUIEffectController.h"

#include "game/match/LevelsManager.h"
#include "game/weapons/EmissionCharacter.h"
#include "game/world/EffectsManager.h"
#include "utils/extensions/SceneObjectExtensions.h"

REGISTER(GUIEffectController)
REGISTER(GUIEffectCreator)

namespace {

constexpr std::string_view IDLE_ANIMATION = "idle";

// One that runs already goes on.
void Switch(const Ref<SceneObject>& effect, bool isShown) {
    if (!effect || effect->IsActive() == isShown) return;
    if (!isShown) SceneObjectAnimationExtension::StopFX(effect, true);
    effect->SetActive(isShown);
    if (isShown) SceneObjectAnimationExtension::PlayFX(effect);
}

}  // namespace

// ---------------------------------------------------------------- one effect

Ref<SceneObject> GUIEffectController::Effect() {
    if (effect || effectBlueprint.IsEmpty()) return effect;
    Ref<SceneObject> parent = effectParentTransform;
    if (!parent)
        if (Ref<Level> match =
                LevelsManager::InstanceIfExist() ? LevelsManager::Instance()->CurrentLevel() : Ref<Level>())
            parent = match->FXsTransform();
    effect = EffectsManager::Instance()->CreateEffect(effectBlueprint, parent);
    Ref<Skeleton> puppet = Get<Skeleton>();
    if (effect && puppet && shouldBeInFrontOfCharacter)
        for (const Ref<Renderer>& part : effect->GetAllBelow<Renderer>(true)) {
            part->SetSortingLayer(puppet->SortingLayer());
            part->SetOrder(part->Order() + puppet->Order() + additionalOrderForEffects);
        }
    return effect;
}

void GUIEffectController::PlayEffect() {
    Switch(Effect(), true);
}
void GUIEffectController::StopEffect() {
    Switch(effect, false);
}

void GUIEffectController::OnEnable() {
    Ref<Skeleton> puppet = Get<Skeleton>();
    if (!puppet) return;
    puppet->OnEvent.Subscribe(this, &GUIEffectController::EventCame);
    if (isRegularEffect) return PlayEffect();
    puppet->OnStart.Subscribe(this, &GUIEffectController::TrackChanged);
    puppet->OnComplete.Subscribe(this, &GUIEffectController::TrackChanged);
}

void GUIEffectController::OnStart() {
    Ref<Skeleton> puppet = Get<Skeleton>();
    const bool isIdle = puppet && eventDataStart.empty() && puppet->PlayingName(0) == IDLE_ANIMATION;
    if (isIdle && !isRegularEffect) PlayEffect();
}

void GUIEffectController::OnDisable() {
    if (Ref<Skeleton> puppet = Get<Skeleton>()) {
        puppet->OnEvent.Unsubscribe(this, &GUIEffectController::EventCame);
        puppet->OnStart.Unsubscribe(this, &GUIEffectController::TrackChanged);
        puppet->OnComplete.Unsubscribe(this, &GUIEffectController::TrackChanged);
    }
    StopEffect();
}

void GUIEffectController::TrackChanged(TrackEntry* entry) {
    const bool isIdleEffect = eventDataStart.empty() && eventDataEnd.empty();
    if (isIdleEffect && entry->Animation() == IDLE_ANIMATION)
        PlayEffect();
    else
        StopEffect();
}

void GUIEffectController::EventCame(const std::string& name) {
    if (name == eventDataStart) PlayEffect();
    if (name == eventDataEnd) StopEffect();
}

void GUIEffectController::OnAfterFrame() {
    if (isNeedForceRotation && effect) effect->SetRotation(Quaternion(1, 0, 0, 0));
}

// ---------------------------------------------------------------- the far hand

void GUIEffectCreator::OnEnable() {
    if (!skeletonAnimation) return;
    skeletonAnimation->OnStart.Subscribe(this, &GUIEffectCreator::TrackChanged);
    skeletonAnimation->OnComplete.Subscribe(this, &GUIEffectCreator::TrackChanged);
    skeletonAnimation->OnEvent.Subscribe(this, &GUIEffectCreator::EventCame);
}

void GUIEffectCreator::OnDisable() {
    if (!skeletonAnimation) return;
    skeletonAnimation->OnStart.Unsubscribe(this, &GUIEffectCreator::TrackChanged);
    skeletonAnimation->OnComplete.Unsubscribe(this, &GUIEffectCreator::TrackChanged);
    skeletonAnimation->OnEvent.Unsubscribe(this, &GUIEffectCreator::EventCame);
}

void GUIEffectCreator::Show(Hand which, bool isShown) {
    using Type = EmissionCharacter::IdleEffectPositionType;
    constexpr Type TYPES[] = {Type::LeftArm, Type::LeftArmByEvent, Type::LeftArmByEventSecond};
    Ref<EmissionCharacter> emission = Get<EmissionCharacter>();
    if (!effects[which] && isShown && emission) {
        effects[which] = emission->StartIdleEffect(&Object(), Vector3(0), EmitType::Shoot, TYPES[which]);
        if (effects[which]) effects[which]->SetActive(false);
    }
    Switch(effects[which], isShown);
}

void GUIEffectCreator::TrackChanged(TrackEntry* entry) {
    const bool isIdle = entry->Animation() == IDLE_ANIMATION;
    Show(IDLE, isIdle);
    if (isIdle) return;
    Show(BY_EVENT, false);
    Show(BY_EVENT_SECOND, false);
}

void GUIEffectCreator::EventCame(const std::string& name) {
    struct Spill {
        std::string_view begin, end;
        Hand which;
    };
    constexpr Spill SPILLS[] = {{"Idle_Spill", "Idle_Spill_End", BY_EVENT},
                                {"Idle_Spill_Beer", "Idle_Spill_Beer_End", BY_EVENT},
                                {"Idle_Spill_Fries", "Idle_Spill_Fries_End", BY_EVENT_SECOND},
                                {"Money_start", "Money_end", BY_EVENT}};
    for (const Spill& spill : SPILLS)
        if (name == spill.begin || name == spill.end) Show(spill.which, name == spill.begin);
}

void GUIEffectCreator::OnAfterFrame() {
    for (Hand which : {BY_EVENT, BY_EVENT_SECOND})
        if (effects[which]) effects[which]->SetRotation(Quaternion(1, 0, 0, 0));
}
