/*
 * Switches one particle effect on and off in time with the skeleton on the same object. OnEnable
 * subscribes to the skeleton's signals, whose handlers call PlayEffect or StopEffect; both go
 * through Switch. The effect is made by the first PlayEffect and then only hidden, until OnDestroy
 * removes it.
 */
#include "game/world/GUIEffectController.h"

#include "engine/render/Particles.h"
#include "game/world/EffectsManager.h"

REGISTER(GUIEffectController)

void GUIEffectController::Switch(const Ref<SceneObject>& effect, bool isShown) {
    if (!effect || effect->IsActive() == isShown) return;
    // Activation comes before Play, and deactivation after StopAndClear, so the particles are
    // started and cleared while their object is active.
    if (isShown) effect->SetActive(true);
    for (const Ref<ParticleEffect>& particles : effect->GetAllBelow<ParticleEffect>())
        isShown ? particles->Play() : particles->StopAndClear();
    effect->SetActive(isShown);
}

Ref<SceneObject> GUIEffectController::Effect() {
    if (effect || effectBlueprint.IsEmpty()) return effect;
    Ref<SceneObject> parent =
        effectParentTransform ? effectParentTransform : EffectsManager::Instance()->MatchParent;
    effect = EffectsManager::Instance()->CreateEffect(effectBlueprint, parent);
    Ref<Skeleton> puppet = Get<Skeleton>();
    if (effect && puppet && shouldBeInFrontOfCharacter)
        for (const Ref<Renderer>& part : effect->GetAllBelow<Renderer>(true)) {
            part->SetSortingLayer(puppet->SortingLayer());
            // Adding keeps the parts' order among themselves: a part at 2, on a puppet at 10 with
            // 5 extra, ends at 17.
            part->SetOrder(part->Order() + puppet->Order() + additionalOrderForEffects);
        }
    return effect;
}

void GUIEffectController::PlayEffect() {
    Switch(Effect(), true);
}
void GUIEffectController::StopEffect() {
    // Takes the field, not Effect(), so that stopping never creates an effect.
    Switch(effect, false);
}

void GUIEffectController::OnEnable() {
    Ref<Skeleton> puppet = Get<Skeleton>();
    if (!puppet) return;
    Subscribe(puppet->OnEvent, &GUIEffectController::EventCame);
    if (isRegularEffect) return PlayEffect();
    Subscribe(puppet->OnStart, &GUIEffectController::TrackChanged);
    Subscribe(puppet->OnComplete, &GUIEffectController::TrackChanged);
}

void GUIEffectController::OnStart() {
    Ref<Skeleton> puppet = Get<Skeleton>();
    const bool isIdle = puppet && eventDataStart.empty() && puppet->PlayingName(0) == IDLE_ANIMATION;
    if (isIdle && !isRegularEffect) PlayEffect();
}

void GUIEffectController::OnDisable() {
    StopEffect();
}

// Runs at both the start and the completion of a track. With an event name set, either one hides
// the effect, so it can't linger if its end event never comes.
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
