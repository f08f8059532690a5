#pragma once
// Keeps a box collider as large as the rectangle of the canvas on its object.

#include "engine/physics/Physics.h"
#include "engine/scene/Resources.h"
#include "engine/ui/Element.h"

class Box2dColliderScaler : public Component {
public:
    FIELDS(Box2dColliderScaler, Component, rootTransform, rootCollider)
    void OnWake() override;
    void OnAfterFrame() override;

private:
    Ref<Element> rootTransform;  // by default those of its own object
    Ref<BoxCollider> rootCollider;
};
