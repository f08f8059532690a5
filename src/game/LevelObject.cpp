/*
 * Moves whole trees of renderers to the sorting layers of finishing scenes; a null target stands
 * for the object itself.
 */
#include "game/LevelObject.h"

#include "engine/render/Renderer.h"

DEFINE_FIELDS(LevelObject)

void LevelObject::SetFatalityIgnoreLayer(const Ref<SceneObject>& target) {
    Renderer::SetSortingLayerRecursively(target ? *target : Object(), "FatalityDimIgnore");
}

void LevelObject::SetFatalityDimIgnoreLayerBack(const Ref<SceneObject>& target) {
    Renderer::SetSortingLayerRecursively(target ? *target : Object(), "FatalityDimIgnore_Back");
}
