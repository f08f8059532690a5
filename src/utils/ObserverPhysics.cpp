/*
 * Passes the physics callbacks of its object on to handlers that other code may set.
 */
#include "utils/ObserverPhysics.h"

REGISTER(ObserverPhysics)

// Copies the handler, because it may replace itself while it runs.
template <class Handler, class Argument>
static void CallHandler(Handler handler, const Argument& argument) {
    // Calling an empty std::function would throw.
    if (handler) handler(argument);
}

void ObserverPhysics::OnContactBegin(const Contact& contact) {
    CallHandler(EventCollisionEnter, contact);
}
void ObserverPhysics::OnContactStay(const Contact& contact) {
    CallHandler(EventCollisionStay, contact);
}
void ObserverPhysics::OnContactEnd(const Contact& contact) {
    CallHandler(EventCollisionExit, contact);
}
// This handler gets only the other collider, not the whole contact.
void ObserverPhysics::OnTriggerBegin(const Contact& contact) {
    CallHandler(EventTriggerEnter, contact.other);
}
