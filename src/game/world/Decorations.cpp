#include "game/world/Decorations.h"

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Resources.h"
#include "engine/skeleton/Skeleton.h"

REGISTER(Lunohod)
REGISTER(FloatingDeadBody)

void Lunohod::OnStart() {
    OnAnimationEvent("Stop_left");
    if (Ref<Skeleton> animation = Get<Skeleton>())
        animation->OnEvent.Subscribe(this, &Lunohod::OnAnimationEvent);
}

void Lunohod::OnAnimationEvent(const std::string& event) {
    const bool isStop = event == "Stop_right" || event == "Stop_left";
    if (dustEffectSpawnerRight && (isStop || event == "Start_right"))
        dustEffectSpawnerRight->SetActive(!isStop);
    if (dustEffectSpawnerLeft && (isStop || event == "Start_left")) dustEffectSpawnerLeft->SetActive(!isStop);
}

void FloatingDeadBody::OnFrame() {
    Object().SetPosition(Position() - Object().Right() * (speed * Clock::DeltaTime()));
    if (Position().x < leftBorder && !IsSeen()) Restart();
}

bool FloatingDeadBody::IsSeen() const {
    Ref<Camera> camera = Camera::Main();
    if (!camera) return false;
    const Rect view = camera->VisibleArea();
    for (const Ref<Renderer>& part : Object().GetAllBelow<Renderer>())
        if (part->Bounds().Overlaps(view)) return true;
    return false;
}

void FloatingDeadBody::Restart() {
    for (const Ref<SceneObject>& particles : particlesToDisableWhenTeleporting)
        if (particles) particles->SetActive(false);
    const float share = LooksRandom().Number();
    Object().SetPosition({rightSideSpawnPoint, Position().y, Position().z});
    Vector3 local = Object().LocalPosition();
    local.y = Lerp(maxPositionY, minPositionY, share);
    Object().SetLocalPosition(local);
    Object().SetLocalScale(Lerp(minBodyScale, maxBodyScale, share));
    for (const Ref<SceneObject>& particles : particlesToDisableWhenTeleporting)
        if (particles) particles->SetActive(true);
}
