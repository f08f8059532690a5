#pragma once
// Base of managers: components of which there is one in the scene.

#include "engine/scene/Resources.h"

// For tests that run several games in one program: forgets the managers of the last one.
void ResetSingletons();
void ResetWithSingletons(void (*reset)());

// On an object of its own below "AutoSingletons": from the blueprint of its name, if there is one.
Ref<Component> MakeSingleton(const ClassInfo& type);
void WarnOfSingleton(const std::string& message);

// Which component is the one of its type. Kept apart so that it survives the component.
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
        ResetWithSingletons(Reset);
        instance = nullptr;
    }
    static bool HasFoundInstance() { return bool(instance); }
    // As before the first one: for tests that run several games in one program.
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

// Base of every manager component. Subclasses that have their own OnWake or OnDestroy call these first.
template <class T>
class SingletonSceneBehaviour : public Component {
public:
    static void Describe(Class<SingletonSceneBehaviour<T>>& c) { c.template Extends<Component>(); }

    // The one of this type, made on demand; none after it was torn down.
    static Ref<T> Instance() { return LoomSingleton<T>::GetSingleton(true); }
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
