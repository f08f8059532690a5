#pragma once
// A box that turns up in a match. Somebody has to strike it first; then it opens for a video, and whoever
// brought it says what is inside.

#include "engine/physics/Physics.h"
#include "engine/skeleton/Skeleton.h"

class MisteryBox : public Component {
public:
    FIELDS(MisteryBox, Component, misteryBoxAppearDelay, misteryBoxCollider, misteryBoxRigidBody,
           misteryBoxAnimation, effectTransform)
    Event<> OnStruck;   // by a weapon
    Event<> OnOpenEnd;  // the lid is up

    void Appear();    // on the ground, where it has come down
    void GetAward();  // opens, once a video has been watched
    bool IsOpen() const { return isOpen; }

    void OnWake() override;
    void OnEnable() override;
    void OnContactBegin(const Contact& contact) override;
    void OnTriggerBegin(const Contact& contact) override;

private:
    void Open();

    float misteryBoxAppearDelay = 2.7f;  // from the puff of smoke on
    Ref<Collider> misteryBoxCollider;
    Ref<RigidBody> misteryBoxRigidBody;
    Ref<Skeleton> misteryBoxAnimation;
    Ref<SceneObject> effectTransform;
    bool isOpen = false;
};
