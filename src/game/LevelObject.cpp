#include "game/LevelObject.h"

#include "engine/render/Renderer.h"

UNNAMED(LevelObject)

void LevelObject::SetFatalityIgnoreLayer(const Ref<SceneObject>& target) {
    Renderer::SetSortingLayerBelow(target ? *target : Object(), "FatalityDimIgnore");
}

void LevelObject::SetFatalityDimIgnoreLayerBack(const Ref<SceneObject>& target) {
    Renderer::SetSortingLayerBelow(target ? *target : Object(), "FatalityDimIgnore_Back");
}
