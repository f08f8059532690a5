#pragma once
// The one scene: making, copying, finding and destroying objects, and the order of a frame.

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace Scene {

// A new empty object, alive at once. In a blueprint it is a part of the blueprint, and never wakes.
Ref<SceneObject> Create(std::string name, const Ref<SceneObject>& parent = nullptr);

// A deep copy of a blueprint or of a live object: links inside it point into the copy, links to anything else
// are shared. It has the plain name of its original. OnWake and OnEnable have run when this returns; OnStart
// comes later. Without a parent it stands at the top of the scene. The local place is kept.
Ref<SceneObject> Instantiate(const Ref<SceneObject>& original, const Ref<SceneObject>& parent = nullptr);
Ref<SceneObject> Instantiate(const Ref<SceneObject>& original, Vector3 position, float angle = 0,
                             const Ref<SceneObject>& parent = nullptr);
// The same for the object of a component; answers the component of the copy.
template <class T>
Ref<T> Instantiate(const Ref<T>& original, const Ref<SceneObject>& parent = nullptr);

// Takes effect at the end of the frame: disable hooks, destroy hooks, then every reference is empty. Until
// then the object works on. An empty reference is no error.
void Destroy(const Ref<SceneObject>& object, float afterGameSeconds = 0);
void Destroy(const Ref<Component>& component);
void DestroyNow(const Ref<SceneObject>& object);

Ref<SceneObject> FindLive(std::string_view name);  // the first live object of that name
const std::vector<SceneObject*>& Roots();
template <class T>
std::vector<Ref<T>> FindAll(bool inactiveToo = false);

// --- The frame; the host calls it.
struct Frame {
    double realSeconds = 1.0 / 60;
    std::function<void()> input;  // samples input and gives the canvas its touches
    std::function<void()> draw;   // may be empty
};
void RunFrame(const Frame& frame);
float StepFraction();  // how far drawing is between the last two physics steps, 0 to 1

// Extra work at fixed places of the frame, for engine parts; in order of `order`, then of adding. It stays
// for good. Components come first in BeforeStep (OnStep), Frame (OnFrame) and AfterFrame (OnAfterFrame); work
// with an order below 0 comes before them. In Frame, routines run at ROUTINES and tweens at TWEENS.
enum class Phase { BeforeSteps, BeforeStep, Solve, AfterStep, Frame, AfterFrame, Layout, Sounds, EndOfFrame };
inline constexpr int ROUTINES = 100, TWEENS = 200;
void AddWork(Phase phase, int order, std::function<void()> work);
void TellDebugGui();  // OnDebugGui of all; the canvas calls it while it draws

void TellPause(bool paused);
void TellFocus(bool focused);
// Quit hooks of all, disable all, destroy all.
void Close();
bool IsClosing();

}  // namespace Scene

template <class T>
Ref<T> Scene::Instantiate(const Ref<T>& original, const Ref<SceneObject>& parent) {
    // The same component of the copy: by its place in the list.
    SceneObject& from = original->Object();
    std::size_t index = 0;
    while (from.Components()[index] != static_cast<Component*>(original.Get())) ++index;
    Ref<SceneObject> copy = Instantiate(Ref<SceneObject>(&from), parent);
    if (!copy) return {};  // it destroyed itself while it woke
    return Ref<T>(static_cast<T*>(copy->Components()[index]));
}
template <class T>
std::vector<Ref<T>> Scene::FindAll(bool inactiveToo) {
    std::vector<Ref<T>> found;
    for (SceneObject* root : Roots())
        for (Ref<T> one : root->GetAllBelow<T>(inactiveToo)) found.push_back(one);
    return found;
}
