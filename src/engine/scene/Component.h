#pragma once
// Base class of components, which give the scene's objects their behaviour. Override the hooks that you need.

#include <type_traits>

#include "engine/core/Class.h"
#include "engine/core/Event.h"
#include "engine/core/Routine.h"
#include "engine/scene/SceneObject.h"

struct Contact;  // engine/physics/Physics.h

class Component : public Referable {
public:
    ~Component() override;
    static void Describe(Class<Component>& c);

    SceneObject& Object() const { return *object; }  // always there while the component lives
    bool IsEnabled() const { return isEnabled; }
    void SetEnabled(bool enabled);
    // Enabled, awake, and on a live object.
    bool IsRunning() const { return isRunning; }
    const ClassInfo& Type() const { return *type; }

    // Shorthands for methods of Object().
    const std::string& Name() const { return object->Name(); }
    Vector3 Position() const { return object->Position(); }
    template <class T>
    Ref<T> Get() const {
        return object->Get<T>();
    }

    // Starts a routine that belongs to this component. If the object isn't live, nothing starts and the
    // handle is empty.
    RoutineHandle StartRoutine(Routine routine);
    template <class Lambda>
    requires std::is_invocable_r_v<Routine, Lambda&>
    RoutineHandle StartRoutine(Lambda lambda) {
        return StartRoutine(KeepCaptures(std::move(lambda)));
    }
    void StopRoutines();

    // Subscribes to an event until this component is disabled. Call it in OnEnable, with a method of this
    // class or any other function.
    template <class... Args, class Handler>
    void Subscribe(Event<Args...>& event, Handler handler) {
        AddSubscription(event.Connect(this, std::move(handler)));
    }
    template <class... Args, class Self>
    void Subscribe(Event<Args...>& event, void (Self::*method)(Args...)) {
        Subscribe(event,
                  [self = static_cast<Self*>(this), method](Args... args) { (self->*method)(args...); });
    }

    // --- Life cycle. If a hook throws, the error is logged and the game goes on.
    virtual void OnWake() {}        // once, as soon as the object is live; before OnEnable
    virtual void OnEnable() {}      // whenever IsRunning() becomes true, inside the call that caused it
    virtual void OnStart() {}       // once, before its first step or frame
    virtual void OnStep() {}        // before each physics step of Clock::STEP; not at time scale 0
    virtual void OnFrame() {}       // each frame, also at time scale 0
    virtual void OnAfterFrame() {}  // after all OnFrame, tweens and routines
    virtual void OnDisable() {}
    virtual void OnDestroy() {}   // after OnDisable; the whole object still exists
    virtual void OnDebugGui() {}  // developer buttons, engine/ui/DebugGui.h

    // --- The app. It is paused while it is minimised or in the background.
    virtual void OnAppPause(bool /*paused*/) {}
    virtual void OnAppFocus(bool /*focused*/) {}
    virtual void OnAppQuit() {}

    // --- Contacts. Called after the physics step, on the components of the object that has the body, or of
    // the collider's own object if there is no body. The Stay hooks are called in every step, even for
    // sleeping bodies.
    virtual void OnContactBegin(const Contact&) {}
    virtual void OnContactStay(const Contact&) {}
    virtual void OnContactEnd(const Contact&) {}
    virtual void OnTriggerBegin(const Contact&) {}
    virtual void OnTriggerStay(const Contact&) {}
    virtual void OnTriggerEnd(const Contact&) {}

    enum Hook : unsigned {
        HOOK_STEP = 1,
        HOOK_FRAME = 2,
        HOOK_AFTER_FRAME = 4,
        HOOK_DEBUG_GUI = 8,
        HOOK_CONTACT = 16,
        HOOK_CONTACT_STAY = 32,
        HOOK_TRIGGER = 64,
        HOOK_TRIGGER_STAY = 128,
        HOOK_START = 256
    };
    // The flags of all hooks that a class overrides. ClassInfo::hooks stores them.
    template <class T>
    static constexpr unsigned HooksOf() {
        using PlainHook = void (Component::*)();
        using ContactHook = void (Component::*)(const Contact&);
        unsigned hooks = 0;
        if (!std::is_same_v<decltype(&T::OnStart), PlainHook>) hooks |= HOOK_START;
        if (!std::is_same_v<decltype(&T::OnStep), PlainHook>) hooks |= HOOK_STEP;
        if (!std::is_same_v<decltype(&T::OnFrame), PlainHook>) hooks |= HOOK_FRAME;
        if (!std::is_same_v<decltype(&T::OnAfterFrame), PlainHook>) hooks |= HOOK_AFTER_FRAME;
        if (!std::is_same_v<decltype(&T::OnDebugGui), PlainHook>) hooks |= HOOK_DEBUG_GUI;
        if (!std::is_same_v<decltype(&T::OnContactBegin), ContactHook> ||
            !std::is_same_v<decltype(&T::OnContactEnd), ContactHook>)
            hooks |= HOOK_CONTACT;
        if (!std::is_same_v<decltype(&T::OnContactStay), ContactHook>) hooks |= HOOK_CONTACT_STAY;
        if (!std::is_same_v<decltype(&T::OnTriggerBegin), ContactHook> ||
            !std::is_same_v<decltype(&T::OnTriggerEnd), ContactHook>)
            hooks |= HOOK_TRIGGER;
        if (!std::is_same_v<decltype(&T::OnTriggerStay), ContactHook>) hooks |= HOOK_TRIGGER_STAY;
        return hooks;
    }
    unsigned Hooks() const { return hooks; }

protected:
    Component() = default;

private:
    friend class SceneKeeper;
    friend class SceneObject;
    void AddSubscription(Connection connection);

    SceneObject* object = nullptr;
    const ClassInfo* type = nullptr;
    unsigned hooks = 0;
    int places[4] = {-1, -1, -1, -1};  // index in each of the scene's hook lists; -1: not in it
    std::vector<Connection> subscriptions;
    bool isEnabled = true, isRunning = false, isAwake = false, hasStarted = false, hasRoutines = false,
         isBeingRemoved = false;
};

// ---------------------------------------------------------------------------------------------------------

template <class T>
Ref<T> SceneObject::Add() {
    return Ref<T>(static_cast<T*>(Add(ClassOf<T>()).Get()));
}
template <class T>
Ref<T> SceneObject::Get() const {
    for (Component* component : components)
        if (T* found = dynamic_cast<T*>(component)) return found;
    return {};
}
template <class T>
std::vector<Ref<T>> SceneObject::GetAll() const {
    std::vector<Ref<T>> found;
    for (Component* component : components)
        if (T* one = dynamic_cast<T*>(component)) found.push_back(one);
    return found;
}
template <class T>
Ref<T> SceneObject::GetBelow(bool includeInactive) const {
    if (!includeInactive && !isActive) return {};
    if (Ref<T> own = Get<T>()) return own;
    for (SceneObject* child : children)
        if (Ref<T> found = child->GetBelow<T>(includeInactive)) return found;
    return {};
}
template <class T>
void SceneObject::Collect(std::vector<Ref<T>>& found, bool includeInactive) const {
    if (!includeInactive && !isActive) return;
    for (Component* component : components)
        if (T* one = dynamic_cast<T*>(component)) found.push_back(one);
    for (SceneObject* child : children) child->Collect(found, includeInactive);
}
template <class T>
std::vector<Ref<T>> SceneObject::GetAllBelow(bool includeInactive) const {
    std::vector<Ref<T>> found;
    Collect(found, includeInactive);
    return found;
}
template <class T>
Ref<T> SceneObject::GetAbove(bool includeInactive) const {
    for (const SceneObject* at = this; at; at = at->parent)
        if (includeInactive || at->isActive)
            if (Ref<T> found = at->Get<T>()) return found;
    return {};
}
template <class T>
std::vector<Ref<T>> SceneObject::GetAllAbove(bool includeInactive) const {
    std::vector<Ref<T>> found;
    for (const SceneObject* at = this; at; at = at->parent)
        if (includeInactive || at->isActive)
            for (Ref<T> one : at->GetAll<T>()) found.push_back(one);
    return found;
}
