#pragma once
// Forwards the contacts of an object: add this component to the object, and set the handlers that you need.

#include "engine/physics/Physics.h"

class ObserverPhysics : public Component {
public:
    FIELDS(ObserverPhysics, Component)

    using Handler = std::function<void(const Contact&)>;
    Handler EventCollisionEnter;
    Handler EventCollisionStay;  // called every physics step
    Handler EventCollisionExit;
    std::function<void(const Ref<Collider>& other)> EventTriggerEnter;

    void OnContactBegin(const Contact& contact) override;
    void OnContactStay(const Contact& contact) override;
    void OnContactEnd(const Contact& contact) override;
    void OnTriggerBegin(const Contact& contact) override;
};
