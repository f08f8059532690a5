#include "ui/toolkit/PressedButton.h"

#include "engine/scene/Resources.h"

REGISTER(PressedButton)
REGISTER(PressedButtonAnimationCurve)
REGISTER(PressedButtonAnimationEase)
REGISTER(ActiveButton)

void PressedButtonAnimation::Describe(Class<PressedButtonAnimation>& c) {
    c.Extends<Component>();
    c.Field("targetAnimation", &PressedButtonAnimation::targetAnimation);
    c.Field("duration", &PressedButtonAnimation::duration);
    c.Field("downScale", &PressedButtonAnimation::downScale);
}

void PressedButtonAnimation::OnEnable() {
    if (!pressedButton) return;
    pressedButton->OnPress.Subscribe(this, &PressedButtonAnimation::PointerDown);
    pressedButton->OnRelease.Subscribe(this, &PressedButtonAnimation::PointerUp);
}

void PressedButtonAnimation::OnDisable() {
    if (!pressedButton) return;
    pressedButton->OnPress.Unsubscribe(this, &PressedButtonAnimation::PointerDown);
    pressedButton->OnRelease.Unsubscribe(this, &PressedButtonAnimation::PointerUp);
}

void PressedButtonAnimation::PointerDown() {
    if (!targetAnimation) return;
    Tween::KillAllOf(targetAnimation);
    targetAnimation->Object().SetLocalScale(1);
    ApplyAnimationDown(ScaleTo(downScale));
}

void PressedButtonAnimation::PointerUp() {
    if (!targetAnimation) return;
    Tween::KillAllOf(targetAnimation);
    ApplyAnimationUp(ScaleTo(1));
}

TweenHandle PressedButtonAnimation::ScaleTo(float scale) {
    SceneObject* object = &targetAnimation->Object();
    return Tween::To(
        targetAnimation, duration, [object](Vector3 value) { object->SetLocalScale(value); },
        object->LocalScale(), Vector3(scale));
}

void PressedButtonAnimationCurve::Describe(Class<PressedButtonAnimationCurve>& c) {
    c.Extends<PressedButtonAnimation>();
    c.Field("curveDown", &PressedButtonAnimationCurve::curveDown);
    c.Field("curveUp", &PressedButtonAnimationCurve::curveUp);
}

void PressedButtonAnimationEase::Describe(Class<PressedButtonAnimationEase>& c) {
    c.Extends<PressedButtonAnimation>();
    c.Field("easeDown", &PressedButtonAnimationEase::easeDown);
    c.Field("easeUp", &PressedButtonAnimationEase::easeUp);
}

void ActiveButton::Describe(Class<ActiveButton>& c) {
    c.Extends<Component>();
    c.Field("button", &ActiveButton::button);
    c.Field("backgroundImage", &ActiveButton::backgroundImage);
    c.Field("mainText", &ActiveButton::mainText);
    c.Field("activeSprite", &ActiveButton::activeSprite);
    c.Field("inactiveSprite", &ActiveButton::inactiveSprite);
    c.Field("activeOutlineMaterial", &ActiveButton::activeOutlineMaterial);
    c.Field("inactiveOutlineMaterial", &ActiveButton::inactiveOutlineMaterial);
}

void ActiveButton::UpdateButton(bool isUnlocked) {
    backgroundImage->SetPiece(isUnlocked ? activeSprite : inactiveSprite);
    button->SetEnabled(isUnlocked);
    mainText->SetInks(isUnlocked ? activeOutlineMaterial : inactiveOutlineMaterial);
}
