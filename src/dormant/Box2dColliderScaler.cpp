/*
 * After each frame, compares the element's local rectangle with the box collider and copies it
 * over only when size or centre differs.
 */
#include "dormant/Box2dColliderScaler.h"

REGISTER(Box2dColliderScaler)

void Box2dColliderScaler::OnWake() {
    // A reference that is already set is kept.
    if (!rootTransform) rootTransform = Get<Element>();
    if (!rootCollider) rootCollider = Get<BoxCollider>();
}

void Box2dColliderScaler::OnAfterFrame() {
    if (!rootTransform || !rootCollider) return;
    const Rect rect = rootTransform->LocalRect();
    if (rect.Size() != rootCollider->Size() || rect.Center() != rootCollider->Center())
        rootCollider->Set(rect.Size(), rect.Center());
}
