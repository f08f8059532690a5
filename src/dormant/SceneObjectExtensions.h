#pragma once
// Shortcuts for scene objects: finding components, playing effects on a whole subtree, setting single
// coordinates, and running tasks that belong to no component.

#include "engine/scene/Resources.h"
#include "utils/SingletonSceneBehaviour.h"

namespace SceneObjectExtension {

// Searches the object and all below it, also inactive ones, depth first. Null for an empty reference.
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
template <class T>  // starts with the object itself
Ref<T> FindComponentInParent(const Ref<SceneObject>& object) {
    return object ? object->GetAbove<T>() : nullptr;
}
template <class T>  // only searches active objects
bool TryGetComponentInChildren(const Ref<SceneObject>& object, Ref<T>& component) {
    component = object->GetBelow<T>();
    return bool(component);
}
template <class T>  // skips the object itself and inactive parents
Ref<T> GetComponentOnlyInParent(const Ref<SceneObject>& object) {
    for (Ref<SceneObject> at = object->Parent(); at; at = at->Parent())
        if (at->IsLive())
            if (Ref<T> found = at->Get<T>()) return found;
    return {};
}
// Returns the component in `cache`. If that is empty, first fills it with the object's component, which is
// added if missing.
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

// These play or stop all particle effects of an object and its descendants, except on inactive objects.
namespace SceneObjectAnimationExtension {
void PlayFX(const Ref<SceneObject>& object);
void StopFX(const Ref<SceneObject>& object, bool clear);  // clear: removes existing particles, too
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

// Searches the whole scene, first in active objects, then also in inactive ones.
template <class T>
Ref<T> GetRootComponent() {
    for (bool includeInactive : {false, true})
        for (SceneObject* root : Scene::Roots())
            if (Ref<T> found = root->GetBelow<T>(includeInactive)) return found;
    return {};
}
template <class T>
Ref<T> Instantiate(const std::string& path, const Ref<SceneObject>& parent) {
    return Scene::Instantiate(Resources::Blueprint<T>(path), parent);
}
void FillParent(const Ref<SceneObject>& object);  // for canvas elements; ignores other objects
inline void SafeDestroy(const Ref<SceneObject>& object) {
    Scene::Destroy(object);
}
// Reset position, rotation and scale. `z` is the new depth.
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

class TimedTask {  // a task started by StartTimedTask
public:
    TimedTask() = default;
    explicit TimedTask(RoutineHandle handle) : handle(std::move(handle)) {}
    bool IsRunning() const { return handle.IsRunning(); }

private:
    friend void StopTimedTask(TimedTask& task);
    RoutineHandle handle;
};

// Runs the routine, then calls onFinish. If the routine never waits, onFinish is called before this returns.
TimedTask StartTimedTask(Routine routine, std::function<void()> onFinish = {});
// Calls isDone every frame until it returns true, then calls onFinish.
TimedTask StartTimedTask(std::function<bool()> isDone, std::function<void()> onFinish = {});
void StopTimedTask(TimedTask& task);

}  // namespace AsyncOperationExtension

namespace ObjectExtension {
template <class T>  // also true for destroyed objects
bool IsNull(const Ref<T>& object) {
    return !object;
}
}  // namespace ObjectExtension
