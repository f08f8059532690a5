/*
 * Keeps the scene's object tree and runs the components' hooks through their life. New objects and
 * components start out asleep; UpdateLiveState then sets the live flags of a tree and wakes and
 * enables its components, or disables them. UpdateRunning enters running components in the hook
 * lists, which Call goes through, and those waiting for OnStart in toStart, which StartAll
 * empties. Destruction runs OnDisable and OnDestroy, invalidates the references and queues the
 * memory, which EndFrame frees in a later frame. Hooks may change the tree at any moment, so loops
 * that call them use indexes or Refs and check again before the next call.
 */
#include "engine/scene/Keeper.h"

namespace {

// The enabled components that have a certain hook, in the order in which they were enabled. A component that
// is disabled leaves a null behind, so that the others keep their index while the list is being called.
struct HookList {
    std::vector<Component*> components;
    int holes = 0;
    // Depth of the Call runs now going through this list. The nulls may be squeezed out only at 0,
    // or a running loop would skip components.
    int calls = 0;
};

struct PendingDelete {
    Referable* thing;
    // Value of KeeperState::frame at the time of destruction; EndFrame compares it with the
    // current one.
    long frame;
};

struct KeeperState {
    std::vector<SceneObject*> roots;
    HookList lists[SceneKeeper::LISTS];
    std::vector<Ref<Component>> toStart;
    std::vector<PendingDelete> pendingDeletes;
    long frame = 0;
};

KeeperState& TheKeeperState() {
    static auto* state = new KeeperState;  // outlives every static object
    return *state;
}

// Indexed by SceneKeeper::List, so the order must match that enum.
constexpr unsigned HOOK_OF_LIST[] = {Component::HOOK_STEP, Component::HOOK_FRAME, Component::HOOK_AFTER_FRAME,
                                     Component::HOOK_DEBUG_GUI};

}  // namespace

// ----------------------------------------------------------------------------------------------- creating

SceneObject* SceneKeeper::NewObject(std::string name, SceneObject* parent) {
    auto* object = new SceneObject(std::move(name));
    object->isBlueprint = parent && parent->isBlueprint;
    Attach(*object, parent);
    return object;
}

// The top of a blueprint has no parent and isn't among the roots either. UpdateLiveState therefore
// never makes it live, and its components don't wake.
SceneObject* SceneKeeper::NewBlueprint(std::string name) {
    auto* object = new SceneObject(std::move(name));
    object->isBlueprint = true;
    return object;
}

Component* SceneKeeper::NewComponent(SceneObject& object, const ClassInfo& type) {
    Referable* made = type.create ? type.create() : nullptr;
    auto* component = dynamic_cast<Component*>(made);
    // The class may have made something that isn't a component. It is deleted here, because nobody
    // else owns it; if nothing was made, deleting null does nothing.
    if (!component) {
        delete made;
        Log::Error("{} can't be added to {}: it is abstract or not a component", type.name, object.Path());
        return nullptr;
    }
    component->object = &object;
    component->type = &type;
    component->hooks = type.hooks;
    object.components.push_back(component);
    return component;
}

void SceneKeeper::RemoveFromBlueprint(SceneObject& object) {
    Detach(object);
    delete &object;
}

void SceneKeeper::RemoveFromBlueprint(Component& component) {
    std::erase(component.object->components, &component);
    delete &component;
}

// First pass of Copy: builds the whole tree and notes which copy belongs to which original. The
// components' fields must wait, because a field may refer to an object that is copied later in the
// tree.
void SceneKeeper::CollectCopies(const SceneObject& original, SceneObject& copy, CopyMap& copies,
                                std::vector<std::pair<const Component*, Component*>>& components) {
    copies.Add(original, copy);
    copy.tag = original.tag;
    copy.layer = original.layer;
    copy.isActive = original.isActive;
    copy.localPosition = original.localPosition;
    copy.localRotation = original.localRotation;
    copy.localScale = original.localScale;
    for (const Component* component : original.components) {
        Component* made = NewComponent(copy, *component->type);
        made->isEnabled = component->isEnabled;
        copies.Add(*component, *made);
        components.emplace_back(component, made);
    }
    for (const SceneObject* child : original.children)
        CollectCopies(*child, *NewObject(child->name, &copy), copies, components);
}

SceneObject* SceneKeeper::Copy(const SceneObject& original, SceneObject* parent) {
    CopyMap copies;
    std::vector<std::pair<const Component*, Component*>> components;
    auto* copy = new SceneObject(original.name);
    copy->isBlueprint = parent && parent->isBlueprint;
    CollectCopies(original, *copy, copies, components);
    Attach(*copy, parent);  // only now, or a parent inside the original would lead to endless copying
    // Second pass: now that the map is complete, references within the original can be turned into
    // references to the copies.
    for (auto [from, to] : components) {
        auto* source = const_cast<Component*>(from);
        from->type->Copy(from->type->fromReferable(to), from->type->fromReferable(source), copies);
    }
    return copy;
}

// ---------------------------------------------------------------------------------------------- hierarchy

std::vector<SceneObject*>& SceneKeeper::SiblingsOf(const SceneObject& object) {
    return object.parent ? object.parent->children : TheKeeperState().roots;
}

void SceneKeeper::Attach(SceneObject& object, SceneObject* parent) {
    object.parent = parent;
    // A blueprint without a parent is put in no list, which keeps it out of the scene.
    if (parent || !object.isBlueprint) SiblingsOf(object).push_back(&object);
}

void SceneKeeper::Detach(SceneObject& object) {
    // Has to come before the parent is cleared, because SiblingsOf uses the parent to choose the
    // list.
    std::erase(SiblingsOf(object), &object);
    object.parent = nullptr;
}

void SceneKeeper::CollectTree(SceneObject& object, std::vector<Ref<SceneObject>>& tree) {
    tree.push_back(&object);
    for (SceneObject* child : object.children) CollectTree(*child, tree);
}

// --------------------------------------------------------------------------------------------------- life

bool SceneKeeper::MayLive(const SceneObject& object) {
    return object.isActive && !object.isDestroying;
}

// Sets the flags of the whole tree before any hook runs, and notes the objects that changed. An
// inactive child is left out together with everything below it, so a later change of its own state
// has to go through UpdateLiveState.
void SceneKeeper::SetLive(SceneObject& object, bool live, std::vector<Ref<SceneObject>>& changed) {
    object.isLive = live;
    changed.push_back(&object);
    for (SceneObject* child : object.children)
        if (child->isLive != live && MayLive(*child)) SetLive(*child, live, changed);
}

// Hooks may change anything, even the objects in `changed`, so each is checked again before its turn.
void SceneKeeper::UpdateLiveState(SceneObject& object) {
    // An object without a parent is live if it is active and not a blueprint; below a parent, the
    // parent must be live too. An active child of an inactive parent thus stays asleep.
    bool live = MayLive(object) && (object.parent ? object.parent->isLive : !object.isBlueprint);
    if (live == object.isLive) return;
    std::vector<Ref<SceneObject>> changed;
    SetLive(object, live, changed);
    for (const Ref<SceneObject>& one : changed) {
        if (!one || one->isLive != live) continue;
        if (live)
            WakeAll(*one);
        else
            DisableAll(*one);
    }
}

void SceneKeeper::WakeAll(SceneObject& object) {
    // Two loops, so that the components present at the start are awake before the first OnEnable
    // and can rely on each other. The size is read again in each turn, as a hook may add or remove
    // components.
    for (std::size_t i = 0; i < object.components.size() && object.isLive; ++i) Wake(*object.components[i]);
    for (std::size_t i = 0; i < object.components.size() && object.isLive; ++i)
        UpdateRunning(*object.components[i]);
}

void SceneKeeper::DisableAll(SceneObject& object) {
    for (std::size_t i = 0; i < object.components.size() && !object.isLive; ++i) {
        Component& component = *object.components[i];
        // UpdateRunning leaves routines alone, so they are ended here, before OnDisable is called.
        component.StopRoutines();
        UpdateRunning(component);
    }
}

void SceneKeeper::Wake(Component& component) {
    if (component.isAwake || component.isBeingRemoved || !component.object->isLive) return;
    // Set before the hook, so that a nested call can't wake the component twice. If OnWake throws,
    // the component still counts as awake.
    component.isAwake = true;
    CallHook(component, "OnWake", [&] { component.OnWake(); });
}

// Compares what the flags ask for with isRunning and acts only on a difference, so it may be
// called after any change. A component that isn't awake yet is skipped; WakeAll comes back to it
// after OnWake.
void SceneKeeper::UpdateRunning(Component& component) {
    if (!component.isAwake) return;
    bool runs = component.isEnabled && component.object->isLive && !component.isBeingRemoved;
    if (runs == component.isRunning) return;
    // Changed before the hooks run, so that a nested call sees the new state and doesn't repeat
    // the hook.
    component.isRunning = runs;
    KeeperState& state = TheKeeperState();
    if (runs) {
        if (!component.hasStarted) {
            // Without an OnStart there is nothing to wait for, and Call may include the component
            // at once. One that is enabled twice before StartAll is in toStart twice; hasStarted
            // then stops the second start.
            if (component.hooks & Component::HOOK_START)
                state.toStart.push_back(&component);
            else
                component.hasStarted = true;
        }
        // Entered before OnEnable, so that a component that disables itself in that hook already
        // has places to give up.
        for (int i = 0; i < LISTS; ++i) {
            if (!(component.hooks & HOOK_OF_LIST[i])) continue;
            component.places[i] = int(state.lists[i].components.size());
            state.lists[i].components.push_back(&component);
        }
        CallHook(component, "OnEnable", [&] { component.OnEnable(); });
    } else {
        for (int i = 0; i < LISTS; ++i) {
            if (component.places[i] < 0) continue;
            // With three components at 0, 1 and 2, disabling the second leaves a null at 1, and
            // the third keeps place 2 until Call closes the hole.
            state.lists[i].components[std::size_t(component.places[i])] = nullptr;
            ++state.lists[i].holes;
            component.places[i] = -1;
        }
        CallHook(component, "OnDisable", [&] { component.OnDisable(); });
        // The list is emptied first, so that disconnecting doesn't work on a list that might
        // change meanwhile. During OnDisable the subscriptions are still connected.
        for (Connection& connection : std::exchange(component.subscriptions, {})) connection.Disconnect();
    }
}

void SceneKeeper::DestroyNow(SceneObject& object) {
    if (object.isDestroying) return;
    // Makes MayLive return false, which is what lets UpdateLiveState disable the tree. It also
    // stops a second call from a hook.
    object.isDestroying = true;
    UpdateLiveState(object);
    FinishDestroying(object);
}

// Objects that OnDisable has moved to another parent survive. From here on, the others can't be moved out of
// the tree any more.
void SceneKeeper::FinishDestroying(SceneObject& object) {
    for (bool haveHooksRun = true; haveHooksRun;) {  // repeated, because hooks may add objects to the tree
        // Even after a hook has destroyed the object its id can be read, because the memory is
        // kept until a later frame.
        if (!Referable::IsAlive(object.GetObjectId())) return;  // a hook destroyed it, along with its parent
        haveHooksRun = false;
        std::vector<Ref<SceneObject>> tree;
        CollectTree(object, tree);
        for (const Ref<SceneObject>& one : tree) one->isDestroying = true;
        // A tree with awake components takes at least two rounds: the first calls their OnDestroy,
        // and the last finds none awake and ends the loop.
        for (const Ref<SceneObject>& one : tree)
            for (std::size_t i = 0; one && i < one->components.size(); ++i)
                haveHooksRun |= CallOnDestroy(*one->components[i]);
    }
    InvalidateRefsInTree(object);
    Detach(object);
    TheKeeperState().pendingDeletes.push_back({&object, TheKeeperState().frame});
}

// Returns whether hooks may have run, in which case FinishDestroying has to look at the tree
// again.
bool SceneKeeper::CallOnDestroy(Component& component) {
    if (!component.isAwake) return false;
    UpdateRunning(component);  // calls OnDisable now if a running DisableAll hasn't got to this component yet
    // OnDisable itself may have led to the destruction of this component, and OnDestroy must not
    // be called twice.
    if (!component.isAwake) return true;
    component.isAwake = false;
    CallHook(component, "OnDestroy", [&] { component.OnDestroy(); });
    return true;
}

void SceneKeeper::InvalidateRefsInTree(SceneObject& object) {
    for (Component* component : object.components) {
        component->StopRoutines();
        component->InvalidateRefs();
    }
    for (SceneObject* child : object.children) InvalidateRefsInTree(*child);
    object.InvalidateRefs();
}

void SceneKeeper::DestroyNow(Component& component) {
    // Components of an object that is being destroyed are left to FinishDestroying, which is going
    // through that list.
    if (component.isBeingRemoved || component.object->isDestroying) return;
    // Makes UpdateRunning see the component as not running, so that OnDisable comes before
    // OnDestroy.
    component.isBeingRemoved = true;
    component.StopRoutines();
    UpdateRunning(component);
    CallOnDestroy(component);
    component.StopRoutines();
    component.InvalidateRefs();
    std::erase(component.object->components, &component);
    TheKeeperState().pendingDeletes.push_back({&component, TheKeeperState().frame});
}

// Frees objects that were destroyed in an earlier frame. In the same frame, their methods may still be
// running.
void SceneKeeper::EndFrame() {
    KeeperState& state = TheKeeperState();
    std::vector<Referable*> old;
    std::erase_if(state.pendingDeletes, [&](const PendingDelete& one) {
        // Something destroyed in frame 5 stays at the EndFrame of frame 5, since 5 >= 5, and is
        // freed at that of frame 6.
        if (one.frame >= state.frame) return false;
        old.push_back(one.thing);
        return true;
    });
    ++state.frame;
    // Deleted only after the list is finished, so that a destructor can't disturb the erasing.
    for (Referable* thing : old) delete thing;
}

void SceneKeeper::Close() {
    ForAllRunning("OnAppQuit", [](Component& component) { component.OnAppQuit(); });
    // Hooks may create new objects, which are destroyed in the next round. The rounds are limited.
    KeeperState& state = TheKeeperState();
    // In each round the roots are first disabled and then destroyed, so OnDisable still finds the
    // other roots whole unless a hook has destroyed them. The memory is only queued here, not
    // freed.
    for (int round = 0; !state.roots.empty() && round < 100; ++round) {
        std::vector<Ref<SceneObject>> roots(state.roots.begin(), state.roots.end());
        for (const Ref<SceneObject>& root : roots) {
            if (!root || root->isDestroying) continue;
            root->isDestroying = true;
            UpdateLiveState(*root);
        }
        for (const Ref<SceneObject>& root : roots)
            if (root) FinishDestroying(*root);
    }
    state.toStart.clear();
}

// -------------------------------------------------------------------------------------------------- hooks

const std::vector<SceneObject*>& SceneKeeper::Roots() {
    return TheKeeperState().roots;
}

void SceneKeeper::StartAll() {
    std::vector<Ref<Component>>& toStart = TheKeeperState().toStart;
    // Components that are created in OnStart are added to the list, and start in the same loop.
    for (std::size_t i = 0; i < toStart.size(); ++i) {
        // A copy, because OnStart may make the list grow and move its elements.
        Ref<Component> component = toStart[i];
        // A component that has been disabled meanwhile is dropped here. As hasStarted is still
        // false, UpdateRunning adds it again when it is next enabled.
        if (!component || !component->isRunning || component->hasStarted) continue;
        component->hasStarted = true;
        CallHook(*component, "OnStart", [&] { component->OnStart(); });
    }
    toStart.clear();
}

void SceneKeeper::Call(List which, const char* name, void (Component::*hook)()) {
    HookList& list = TheKeeperState().lists[which];
    std::vector<Component*>& components = list.components;
    // Closes the holes if no outer Call is using the list. A list of A, null, C becomes A, C, and
    // the place of C changes from 2 to 1; without that, disabling C would clear the wrong entry.
    if (list.holes && !list.calls) {
        std::erase(components, nullptr);
        for (std::size_t i = 0; i < components.size(); ++i) components[i]->places[which] = int(i);
        list.holes = 0;
    }
    ++list.calls;
    // While components wait for OnStart, the loop checks hasStarted, so that no step or frame
    // comes before it. Asking once is enough, as components enabled during the loop lie beyond its
    // count.
    const bool haveAllStarted = TheKeeperState().toStart.empty();
    // Components that are enabled by these hooks are called the next time.
    for (std::size_t i = 0, count = components.size(); i < count; ++i)
        if (Component* component = components[i]; component && (haveAllStarted || component->hasStarted))
            CallHook(*component, name, [&] { (component->*hook)(); });
    --list.calls;
}

void SceneKeeper::ForAllRunning(const char* name, const std::function<void(Component&)>& call) {
    // Collected first, so that the hooks may change the tree. Refs let the second loop skip
    // components that a hook has destroyed.
    std::vector<Ref<Component>> all;
    for (SceneObject* root : TheKeeperState().roots) root->Collect<Component>(all, false);
    for (const Ref<Component>& component : all)
        if (component && component->isRunning) CallHook(*component, name, [&] { call(*component); });
}

// Must be called from a catch block, since it logs the exception being handled.
void SceneKeeper::Complain(Component& component, const char* hook) {
    Log::CurrentException(Format("{}.{} of {}", component.type->name, hook, component.object->Path()));
}
