#include "utils/ObserverPhysics.h"

REGISTER(ObserverPhysics)

// Takes a copy of the handler, because that may replace itself while it runs.
template <class Handler, class Argument>
static void Tell(Handler handler, const Argument& argument) {
    if (handler) handler(argument);
}

void ObserverPhysics::OnContactBegin(const Contact& contact) {
    Tell(EventCollisionEnter, contact);
}
void ObserverPhysics::OnContactStay(const Contact& contact) {
    Tell(EventCollisionStay, contact);
}
void ObserverPhysics::OnContactEnd(const Contact& contact) {
    Tell(EventCollisionExit, contact);
}
void ObserverPhysics::OnTriggerBegin(const Contact& contact) {
    Tell(EventTriggerEnter, contact.other);
}
