#pragma once
// What game code does with objects of the scene, under short names: searching up and down, effects of a whole
// subtree, single coordinates, and tasks that belong to nobody. An empty reference finds nothing.

#include "engine/scene/Resources.h"
#include "utils/SingletonSceneBehaviour.h"

namespace SceneObjectExtension {

// Inactive objects too, depth first, the object itself before what is below it.
template <class T>
Ref<T> FindComponentInChildren(const Ref<SceneObject>& object) {
    return object ? object->GetBelow<T>(true) : nullptr;
}
template <class T>  // adds the first T of each object to the list
void FindComponentsInChildren(const Ref<SceneObject>& object, std::vector<Ref<T>>& list) {
    if (!object) return;
    if (Ref<T> own = object->Get<T>()) list.push_back(own);
    for (SceneObject* child : object->Children()) FindComponentsInChildren(Ref(child), list);
}
template <class T>  // the object itself first
Ref<T> FindComponentInParent(const Ref<SceneObject>& object) {
    return object ? object->GetAbove<T>() : nullptr;
}
template <class T>  // active ones alone
bool TryGetComponentInChildren(const Ref<SceneObject>& object, Ref<T>& component) {
    component = object->GetBelow<T>();
    return bool(component);
}
template <class T>  // only above the object, and only on live ones
Ref<T> GetComponentOnlyInParent(const Ref<SceneObject>& object) {
    for (Ref<SceneObject> at = object->Parent(); at; at = at->Parent())
        if (at->IsLive())
            if (Ref<T> found = at->Get<T>()) return found;
    return {};
}
// The component that the cache holds; else the object's own, which is added when it has none.
template <class T>
Ref<T> GetRequiredComponent(const Ref<SceneObject>& object, Ref<T>& cache) {
    if (!cache) cache = object->Get<T>();
    if (!cache) cache = object->Add<T>();
    return cache;
}
template <class T>
std::vector<Ref<T>> GetAllObjectsInScene() {
    return Scene::FindAll<T>(true);
}
void SetLayerRecursively(const Ref<SceneObject>& object, int layer);
void SetSortingLayerRecursively(const Ref<SceneObject>& object, const std::string& sortingLayer,
                                std::optional<int> order = {});

}  // namespace SceneObjectExtension

// All effects on an object and the active ones below it.
namespace SceneObjectAnimationExtension {
void PlayFX(const Ref<SceneObject>& object);
void StopFX(const Ref<SceneObject>& object, bool clear);  // clear: with all that flies already
}  // namespace SceneObjectAnimationExtension

namespace TransformExtension {
void SetLocalPositionX(const Ref<SceneObject>& object, float value);
void SetLocalPositionY(const Ref<SceneObject>& object, float value);
void SetLocalPositionZ(const Ref<SceneObject>& object, float value);
void SetGlobalPositionX(const Ref<SceneObject>& object, float value);
void SetGlobalPositionY(const Ref<SceneObject>& object, float value);
void SetGlobalPositionZ(const Ref<SceneObject>& object, float value);
std::string FullTransformName(const Ref<SceneObject>& object);  // "/root/child"
}  // namespace TransformExtension

namespace LoomClassesExtension {

// An active one first.
template <class T>
Ref<T> GetRootComponent() {
    for (bool inactiveToo : {false, true})
        for (SceneObject* root : Scene::Roots())
            if (Ref<T> found = root->GetBelow<T>(inactiveToo)) return found;
    return {};
}
template <class T>
Ref<T> Instantiate(const std::string& path, const Ref<SceneObject>& parent) {
    return Scene::Instantiate(Resources::Blueprint<T>(path), parent);
}
void FillParent(const Ref<SceneObject>& object);  // for elements of the canvas
inline void SafeDestroy(const Ref<SceneObject>& object) {
    Scene::Destroy(object);
}
// To that depth, not turned, scale 1.
void LocalReset(const Ref<SceneObject>& object, float z = 0);
void GlobalReset(const Ref<SceneObject>& object, float z = 0);
void SetGlobalScale(const Ref<SceneObject>& object, Vector3 scale);

}  // namespace LoomClassesExtension

// Runs the tasks that no component of the game owns.
class SharedBehaviour : public SingletonSceneBehaviour<SharedBehaviour> {
public:
    FIELDS(SharedBehaviour, SingletonSceneBehaviour<SharedBehaviour>)
};

namespace AsyncOperationExtension {

class TimedTask {  // only tasks that were started here
public:
    TimedTask() = default;
    explicit TimedTask(RoutineHandle handle) : handle(std::move(handle)) {}
    bool IsRunning() const { return handle.IsRunning(); }

private:
    friend void StopTimedTask(TimedTask& task);
    RoutineHandle handle;
};

// Runs the routine to its end, then calls back. What is done already calls back inside this call.
TimedTask StartTimedTask(Routine routine, std::function<void()> onFinish = {});
// Asks once a frame whether an operation is done.
TimedTask StartTimedTask(std::function<bool()> isDone, std::function<void()> onFinish = {});
void StopTimedTask(TimedTask& task);

}  // namespace AsyncOperationExtension

namespace ObjectExtension {
template <class T>  // also when it was destroyed
bool IsNull(const Ref<T>& object) {
    return !object;
}
}  // namespace ObjectExtension
