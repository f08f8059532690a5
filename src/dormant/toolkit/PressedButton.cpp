/*
 * Turns the press and release events of the button into scale tweens, and leaves it to the
 * subclasses to shape them with a curve or an ease.
 */
#include "dormant/toolkit/PressedButton.h"

#include "engine/scene/Resources.h"

REGISTER(PressedButton)
REGISTER(PressedButtonAnimationCurve)
REGISTER(PressedButtonAnimationEase)
DEFINE_FIELDS(PressedButtonAnimation)

void PressedButtonAnimation::OnEnable() {
    if (!pressedButton) return;
    Subscribe(pressedButton->OnPress, &PressedButtonAnimation::PointerDown);
    Subscribe(pressedButton->OnRelease, &PressedButtonAnimation::PointerUp);
}

void PressedButtonAnimation::PointerDown() {
    if (!targetAnimation) return;
    Tween::KillAllOf(targetAnimation);
    targetAnimation->Object().SetLocalScale(1);
    ApplyAnimationDown(ScaleTo(downScale));
}

// Starts from the current scale, unlike PointerDown: a button released at 0.97 grows from 0.97 to
// 1, without a jump.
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
