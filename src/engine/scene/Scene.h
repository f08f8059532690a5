#pragma once
// The one scene: creating, copying, finding and destroying objects, and the order of a frame.

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace Scene {

// Creates an empty object, which is live at once. If the parent is part of a blueprint, so is the new object,
// and it never wakes.
Ref<SceneObject> Create(std::string name, const Ref<SceneObject>& parent = nullptr);

// Makes a deep copy of a blueprint or of an object in the scene. References within the original refer to the
// copy; references to other objects are shared. The copy keeps the name and the local place; without a parent
// it becomes a root of the scene. OnWake and OnEnable are called before Instantiate returns, OnStart later.
Ref<SceneObject> Instantiate(const Ref<SceneObject>& original, const Ref<SceneObject>& parent = nullptr);
Ref<SceneObject> Instantiate(const Ref<SceneObject>& original, Vector3 position, float angle = 0,
                             const Ref<SceneObject>& parent = nullptr);
// Copies the object of a component and returns the component's copy.
template <class T>
Ref<T> Instantiate(const Ref<T>& original, const Ref<SceneObject>& parent = nullptr);

// Destroy takes effect at the end of the frame, or later with `afterGameSeconds`: OnDisable and OnDestroy are
// called, then all references become empty. Until then the object works as before. An empty reference is
// ignored.
void Destroy(const Ref<SceneObject>& object, float afterGameSeconds = 0);
void Destroy(const Ref<Component>& component);
void DestroyNow(const Ref<SceneObject>& object);

Ref<SceneObject> FindLive(std::string_view name);  // the first live object of that name
const std::vector<SceneObject*>& Roots();
template <class T>
std::vector<Ref<T>> FindAll(bool includeInactive = false);

// --- The frame. The host calls RunFrame.
struct Frame {
    double realSeconds = 1.0 / 60;
    std::function<void()> input;  // samples the input and sends touches to the canvas
    std::function<void()> draw;   // may be empty
};
void RunFrame(const Frame& frame);
float StepFraction();  // interpolation factor for drawing between the last two physics steps: 0 to 1

// The phases of a frame. Parts of the engine can add work to a phase. From then on it runs whenever the phase
// does, sorted by `order`, then by when it was added. The hooks OnStep, OnFrame and OnAfterFrame are called
// in BeforeStep, Frame and AfterFrame, after work with a negative order and before all other work. In Frame,
// routines run at ROUTINES and tweens at TWEENS.
enum class Phase { BeforeSteps, BeforeStep, Solve, AfterStep, Frame, AfterFrame, Layout, Sounds, EndOfFrame };
inline constexpr int ROUTINES = 100, TWEENS = 200;
void AddWork(Phase phase, int order, std::function<void()> work);
void CallDebugGui();  // calls OnDebugGui of all components; for engine/ui/DebugGui.h

void NotifyPause(bool paused);
void NotifyFocus(bool focused);
// Calls OnAppQuit of all components, then disables and destroys all objects.
void Close();
bool IsClosing();

}  // namespace Scene

template <class T>
Ref<T> Scene::Instantiate(const Ref<T>& original, const Ref<SceneObject>& parent) {
    // Find the component in the copy by its index.
    SceneObject& from = original->Object();
    std::size_t index = 0;
    while (from.Components()[index] != static_cast<Component*>(original.Get())) ++index;
    Ref<SceneObject> copy = Instantiate(Ref<SceneObject>(&from), parent);
    if (!copy) return {};  // the copy destroyed itself in OnWake or OnEnable
    return Ref<T>(static_cast<T*>(copy->Components()[index]));
}
template <class T>
std::vector<Ref<T>> Scene::FindAll(bool includeInactive) {
    std::vector<Ref<T>> found;
    for (SceneObject* root : Roots())
        for (Ref<T> one : root->GetAllBelow<T>(includeInactive)) found.push_back(one);
    return found;
}
