/*
 * Moves the body each frame and sends it back to the right once it is both past the left border
 * and out of the camera's view.
 */
#include "dormant/duel/FloatingDeadBody.h"

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/render/Renderer.h"

REGISTER(FloatingDeadBody)

void FloatingDeadBody::OnFrame() {
    Object().SetPosition(Position() - Object().Right() * (speed * Clock::DeltaTime()));
    if (Position().x < leftBorder && !IsOnScreen()) Restart();
}

bool FloatingDeadBody::IsOnScreen() const {
    Ref<Camera> camera = Camera::Main();
    // Without a camera, the border alone decides.
    if (!camera) return false;
    const Rect view = camera->VisibleArea();
    for (const Ref<Renderer>& part : Object().GetAllBelow<Renderer>())
        if (part->Bounds().Overlaps(view)) return true;
    return false;
}

void FloatingDeadBody::Restart() {
    // Particles are off during the jump and come back on at the new place.
    for (const Ref<SceneObject>& particles : particlesToDisableWhenTeleporting)
        if (particles) particles->SetActive(false);
    const float share = CosmeticRandom().Number();
    Object().SetPosition({rightSideSpawnPoint, Position().y, Position().z});
    Vector3 local = Object().LocalPosition();
    // One share sets both height and size: with the defaults, 0.5 gives height -445 and scale
    // 1.25.
    local.y = Lerp(maxPositionY, minPositionY, share);
    Object().SetLocalPosition(local);
    Object().SetLocalScale(Lerp(minBodyScale, maxBodyScale, share));
    for (const Ref<SceneObject>& particles : particlesToDisableWhenTeleporting)
        if (particles) particles->SetActive(true);
}
