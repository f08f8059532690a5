#include "dormant/SceneObjectExtensions.h"

#include "engine/render/Particles.h"
#include "engine/ui/Element.h"

// ------------------------------------------------------------------------------------------------- subtrees

void SceneObjectExtension::SetLayerRecursively(const Ref<SceneObject>& object, int layer) {
    if (!object) return;
    object->SetLayer(layer);
    for (SceneObject* child : object->Children()) SetLayerRecursively(child, layer);
}

void SceneObjectExtension::SetSortingLayerRecursively(const Ref<SceneObject>& object,
                                                      const std::string& sortingLayer,
                                                      std::optional<int> order) {
    if (!object) return;
    if (Ref<Renderer> renderer = object->Get<Renderer>()) {
        renderer->SetSortingLayer(sortingLayer);
        if (order) renderer->SetOrder(*order);
    }
    if (Ref<Canvas> canvas = object->Get<Canvas>(); canvas && order) canvas->SetOrder(*order);
    for (SceneObject* child : object->Children()) SetSortingLayerRecursively(child, sortingLayer, order);
}

void SceneObjectAnimationExtension::PlayFX(const Ref<SceneObject>& object) {
    for (const Ref<ParticleEffect>& effect : object->GetAllBelow<ParticleEffect>()) effect->Play();
}

void SceneObjectAnimationExtension::StopFX(const Ref<SceneObject>& object, bool clear) {
    for (const Ref<ParticleEffect>& effect : object->GetAllBelow<ParticleEffect>())
        clear ? effect->StopAndClear() : effect->Stop();
}

// ----------------------------------------------------------------------------------------------- transforms

static void SetLocal(const Ref<SceneObject>& object, int axis, float value) {
    Vector3 position = object->LocalPosition();
    position[axis] = value;
    object->SetLocalPosition(position);
}
static void SetGlobal(const Ref<SceneObject>& object, int axis, float value) {
    Vector3 position = object->Position();
    position[axis] = value;
    object->SetPosition(position);
}

void TransformExtension::SetLocalPositionX(const Ref<SceneObject>& object, float value) {
    SetLocal(object, 0, value);
}
void TransformExtension::SetLocalPositionY(const Ref<SceneObject>& object, float value) {
    SetLocal(object, 1, value);
}
void TransformExtension::SetLocalPositionZ(const Ref<SceneObject>& object, float value) {
    SetLocal(object, 2, value);
}
void TransformExtension::SetGlobalPositionX(const Ref<SceneObject>& object, float value) {
    SetGlobal(object, 0, value);
}
void TransformExtension::SetGlobalPositionY(const Ref<SceneObject>& object, float value) {
    SetGlobal(object, 1, value);
}
void TransformExtension::SetGlobalPositionZ(const Ref<SceneObject>& object, float value) {
    SetGlobal(object, 2, value);
}

std::string TransformExtension::FullTransformName(const Ref<SceneObject>& object) {
    return object ? "/" + object->Path() : "";
}

void LoomClassesExtension::FillParent(const Ref<SceneObject>& object) {
    Ref<Element> element = object->Get<Element>();
    if (!element) return;
    element->SetAnchors({0, 0}, {1, 1});
    element->SetOffsets({0, 0}, {0, 0});
    object->SetLocalScale(1);
}

void LoomClassesExtension::LocalReset(const Ref<SceneObject>& object, float z) {
    object->ResetLocal();
    object->SetLocalPosition({0, 0, z});
}

void LoomClassesExtension::GlobalReset(const Ref<SceneObject>& object, float z) {
    object->SetPosition({0, 0, z});
    object->SetEuler({0, 0, 0});
    SetGlobalScale(object, Vector3(1));
}

void LoomClassesExtension::SetGlobalScale(const Ref<SceneObject>& object, Vector3 scale) {
    object->SetLocalScale(1);
    const Vector3 parentScale = object->Scale();
    for (int axis = 0; axis < 3; ++axis)
        if (parentScale[axis] != 0) scale[axis] /= parentScale[axis];  // at 0 the object is invisible anyway
    object->SetLocalScale(scale);
}

// ---------------------------------------------------------------------------------------------------- tasks

REGISTER(SharedBehaviour)

namespace AsyncOperationExtension {

static Routine RunThenCall(Routine routine, std::function<void()> onFinish) {
    co_await routine;
    if (onFinish) onFinish();
}

static Routine WaitThenCall(std::function<bool()> isDone, std::function<void()> onFinish) {
    while (!isDone()) co_await NextFrame();
    if (onFinish) onFinish();
}

static TimedTask Start(Routine routine) {
    Ref<SharedBehaviour> host = SharedBehaviour::Instance();
    return host ? TimedTask(host->StartRoutine(std::move(routine))) : TimedTask();
}

TimedTask StartTimedTask(Routine routine, std::function<void()> onFinish) {
    return Start(RunThenCall(std::move(routine), std::move(onFinish)));
}

TimedTask StartTimedTask(std::function<bool()> isDone, std::function<void()> onFinish) {
    return Start(WaitThenCall(std::move(isDone), std::move(onFinish)));
}

void StopTimedTask(TimedTask& task) {
    task.handle.Stop();
}

}  // namespace AsyncOperationExtension
