#pragma once
// Keeps a box collider at the size and centre of a canvas element.

#include "engine/physics/Physics.h"
#include "engine/scene/Resources.h"
#include "engine/ui/Element.h"

class Box2dColliderScaler : public Component {
public:
    FIELDS(Box2dColliderScaler, Component, rootTransform, rootCollider)
    void OnWake() override;
    void OnAfterFrame() override;

private:
    // If null, the components on the same object are used.
    Ref<Element> rootTransform;
    Ref<BoxCollider> rootCollider;
};
