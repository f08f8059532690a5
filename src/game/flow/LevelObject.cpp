/*
 * Puts an object into one of two sorting layers for fatalities, front or back; without a target,
 * the component's own object is used.
 */
#include "game/flow/LevelObject.h"

#include "engine/render/Renderer.h"

void LevelObject::Describe(Class<LevelObject>& c) {
    c.Extends<Component>();
    c.Field("type", &LevelObject::type);
}

void LevelObject::SetFatalityIgnoreLayer(const Ref<SceneObject>& target) {
    Renderer::SetSortingLayerBelow(target ? *target : Object(), "FatalityDimIgnore");
}

void LevelObject::SetFatalityDimIgnoreLayerBack(const Ref<SceneObject>& target) {
    Renderer::SetSortingLayerBelow(target ? *target : Object(), "FatalityDimIgnore_Back");
}
