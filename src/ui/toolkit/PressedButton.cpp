/*
 * Repeats clicks while a button is held, scales an element down and up with a press, and switches
 * a button between its locked and unlocked look. The scaling tweens are made here, while
 * subclasses add their curve or ease.
 */
#include "ui/toolkit/PressedButton.h"

#include "engine/core/Clock.h"
#include "engine/scene/Resources.h"

REGISTER(PressedButton)
REGISTER(LeafButton)
REGISTER(PressedButtonAnimationCurve)
REGISTER(PressedButtonAnimationEase)
REGISTER(ActiveButton)
UNNAMED(PressedButtonAnimation)

void LeafButton::OnFrame() {
    constexpr float BEFORE = 0.4f, APART = 0.1f;  // seconds
    heldSeconds = IsPressed() ? heldSeconds + Clock::UnscaledDeltaTime() : 0;
    // Clicks fall due after 0.4, 0.5, 0.6 seconds and so on, at most one per frame.
    if (heldSeconds < BEFORE + APART * float(leaves)) return;
    ++leaves;
    Click();
}

void LeafButton::TouchEnded(int finger, Vector2 screen, bool inside) {
    const bool hasLeafed = std::exchange(leaves, 0) > 0;
    // After leafing, the release is passed on as if outside, so that it doesn't click once more.
    Button::TouchEnded(finger, screen, inside && !hasLeafed);
}

void PressedButtonAnimation::OnEnable() {
    if (!pressedButton) return;
    Hear(pressedButton->OnPress, &PressedButtonAnimation::PointerDown);
    Hear(pressedButton->OnRelease, &PressedButtonAnimation::PointerUp);
}

void PressedButtonAnimation::PointerDown() {
    if (!targetAnimation) return;
    Tween::KillAllOf(targetAnimation);
    // A press during the release animation starts again from full size; PointerUp instead
    // continues from the current scale.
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

void ActiveButton::UpdateButton(bool isUnlocked) {
    backgroundImage->SetPiece(isUnlocked ? activeSprite : inactiveSprite);
    button->SetEnabled(isUnlocked);
    mainText->SetInks(isUnlocked ? activeOutlineMaterial : inactiveOutlineMaterial);
}
