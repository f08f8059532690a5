/*
 * Changes a component's enabled flag, routines and subscriptions, and leaves it to
 * SceneKeeper::UpdateRunning whether the component runs.
 */
#include "engine/scene/Component.h"

#include "engine/scene/Keeper.h"

Component::~Component() = default;

void Component::Describe(Class<Component>&) {}

void Component::SetEnabled(bool enabled) {
    isEnabled = enabled;
    if (object) SceneKeeper::UpdateRunning(*this);
}

RoutineHandle Component::StartRoutine(Routine routine) {
    // isBeingRemoved also keeps OnDisable and OnDestroy of a removed component from starting new
    // routines.
    if (!object->IsLive() || isBeingRemoved) return {};
    hasRoutines = true;
    return Routines::Start(std::move(routine), this);
}

void Component::AddSubscription(Connection connection) {
    subscriptions.push_back(std::move(connection));
}

void Component::StopRoutines() {
    if (hasRoutines) Routines::StopAllOf(this);
    hasRoutines = false;
}
