#include "game/world/GUIEffectController.h"

#include "game/world/EffectsManager.h"

REGISTER(GUIEffectController)
REGISTER(GUIEffectCreator)

void GUIEffectController::PlayEffect() {
    Ref<EffectsManager> effects = EffectsManager::Instance();
    if (!effect)
        effect =
            effects->CreateEffect(effectBlueprint, effectParentTransform ? effectParentTransform : &Object());
    if (effect) effect->SetActive(true);
}

void GUIEffectController::StopEffect() {
    if (effect) effect->SetActive(false);
}
