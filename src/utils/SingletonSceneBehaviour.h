#pragma once
// Base class of managers: components that exist only once in the scene.

#include "engine/scene/Resources.h"

// Forgets all managers, so that tests can run several games in one process.
void ResetSingletons();
void AddSingletonReset(void (*reset)());

// Creates a manager on an object of its own below "AutoSingletons". Uses the blueprint managers/TypeName, if
// it exists.
Ref<Component> MakeSingleton(const ClassInfo& type);
void WarnOfSingleton(const std::string& message);

// Keeps track of the only component of type T. After it has been destroyed, no new one is created.
template <class T>
class LoomSingleton {
public:
    static Ref<T> GetSingleton(bool autoCreate) {
        if (instance) return instance;
        if (!autoCreate || destroySingletonCalled || Scene::IsClosing()) return {};
        instance = static_cast<T*>(MakeSingleton(ClassOf<T>()).Get());
        return instance;
    }
    static void InternalAwake(T& woken) {
        if (++globalInstanceCount > 1) {
            WarnOfSingleton("More than one awake of SingletonSceneBehaviour " + ClassOf<T>().name);
            return;
        }
        instance = &woken;
    }
    static void InternalDestroy() {
        if (globalInstanceCount <= 0) {
            WarnOfSingleton("More than one destroy of SingletonSceneBehaviour " + ClassOf<T>().name);
            return;
        }
        if (--globalInstanceCount > 0) return;
        destroySingletonCalled = true;
        AddSingletonReset(Reset);
        instance = nullptr;
    }
    static bool HasFoundInstance() { return bool(instance); }
    // Forgets the component, and allows a new one.
    static void Reset() {
        instance = nullptr;
        globalInstanceCount = 0;
        destroySingletonCalled = false;
    }

private:
    static inline Ref<T> instance;
    static inline int globalInstanceCount = 0;
    static inline bool destroySingletonCalled = false;
};

// Subclasses that override OnWake or OnDestroy must also call the base class's version.
template <class T>
class SingletonSceneBehaviour : public Component {
public:
    static void Describe(Class<SingletonSceneBehaviour<T>>& c) { c.template Extends<Component>(); }

    // The manager of this type, created on first use. Empty once it has been destroyed.
    static Ref<T> Instance() { return LoomSingleton<T>::GetSingleton(true); }
    // Never creates the manager. `InstanceIfExist()->` is for managers that certainly exist: it throws if
    // there is none.
    static Ref<T> InstanceIfExist() { return LoomSingleton<T>::GetSingleton(false); }
    static bool HasFoundInstance() { return LoomSingleton<T>::HasFoundInstance(); }

    virtual bool IsSingletonObject() const { return true; }
    void OnWake() override {
        if (IsSingletonObject()) LoomSingleton<T>::InternalAwake(static_cast<T&>(*this));
    }
    void OnDestroy() override {
        if (IsSingletonObject()) LoomSingleton<T>::InternalDestroy();
    }
};
