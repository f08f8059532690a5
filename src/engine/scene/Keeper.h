#pragma once
// Internal to engine/scene: keeps track of the objects in the scene, the components whose hooks must be
// called, and the destroyed objects that are still to be freed.

#include "engine/scene/Scene.h"

class SceneKeeper {
public:
    // --- Creating. No component wakes before UpdateLiveState.
    static SceneObject* NewObject(std::string name, SceneObject* parent);
    static SceneObject* NewBlueprint(std::string name);
    static Component* NewComponent(SceneObject& object, const ClassInfo& type);
    static void RemoveFromBlueprint(SceneObject& object);
    static void RemoveFromBlueprint(Component& component);
    // Copies an object with its components and children. References within the original refer to the copy.
    static SceneObject* Copy(const SceneObject& original, SceneObject* parent);

    // --- Hierarchy. Changes only the links between parent and child.
    static void Attach(SceneObject& object, SceneObject* parent);
    static void Detach(SceneObject& object);
    static std::vector<SceneObject*>& SiblingsOf(const SceneObject& object);

    // --- Life. Wakes and enables components, or disables them, depending on whether the object and its
    // parents are active.
    static void UpdateLiveState(SceneObject& object);
    static void Wake(Component& component);
    static void UpdateRunning(Component& component);
    static void DestroyNow(SceneObject& object);
    static void DestroyNow(Component& component);
    static void EndFrame();
    static void Close();

    // --- Hooks.
    enum List { STEP, FRAME, AFTER_FRAME, DEBUG_GUI, LISTS };
    static const std::vector<SceneObject*>& Roots();
    static void StartAll();
    static void Call(List list, const char* name, void (Component::*hook)());
    template <class F>
    static void CallHook(Component& component, const char* hook, F&& call) {
        try {
            call();
        } catch (...) {
            Complain(component, hook);
        }
    }
    static void ForAllRunning(const char* name, const std::function<void(Component&)>& call);

private:
    static void Complain(Component& component, const char* hook);
    static void CollectCopies(const SceneObject& original, SceneObject& copy, CopyMap& copies,
                              std::vector<std::pair<const Component*, Component*>>& components);
    static void CollectTree(SceneObject& object, std::vector<Ref<SceneObject>>& tree);
    static bool MayLive(const SceneObject& object);
    static void SetLive(SceneObject& object, bool live, std::vector<Ref<SceneObject>>& changed);
    static void WakeAll(SceneObject& object);
    static void DisableAll(SceneObject& object);
    static void FinishDestroying(SceneObject& object);
    static bool CallOnDestroy(Component& component);
    static void InvalidateRefsInTree(SceneObject& object);
};
