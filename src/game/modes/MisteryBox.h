#pragma once
// A box that appears during a match. When a weapon has hit it, it can be opened for a rewarded ad. The match
// that created it decides what is inside.

#include "engine/physics/Physics.h"
#include "engine/skeleton/Skeleton.h"

class MisteryBox : public Component {
public:
    FIELDS(MisteryBox, Component, misteryBoxAppearDelay, misteryBoxCollider, misteryBoxRigidBody,
           misteryBoxAnimation, effectTransform)
    Event<> OnStruck;   // by a weapon
    Event<> OnOpenEnd;  // the opening animation has ended

    void Appear();    // shows the box where it has landed
    void GetAward();  // shows a rewarded ad, then opens the box
    bool IsOpen() const { return isOpen; }

    void OnWake() override;
    void OnEnable() override;
    void OnContactBegin(const Contact& contact) override;
    void OnTriggerBegin(const Contact& contact) override;

private:
    void Open();

    float misteryBoxAppearDelay = 2.7f;  // seconds after the puff of smoke
    Ref<Collider> misteryBoxCollider;
    Ref<RigidBody> misteryBoxRigidBody;
    Ref<Skeleton> misteryBoxAnimation;
    Ref<SceneObject> effectTransform;
    bool isOpen = false;
};
