#pragma once
// A button that code can press too, and animations that shrink an element while it is held.

#include "engine/core/Curve.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Widgets.h"

// Raises OnPress and OnRelease, even if code presses it.
class PressedButton : public Button {
public:
    FIELDS(PressedButton, Button)
    void EmulatePointerDown() { SetPressed(true); }
    void EmulatePointerUp() { SetPressed(false); }
    void UnpressForced() { SetPressed(false); }
};

// Shrinks targetAnimation while the button on the same object is held.
class PressedButtonAnimation : public Component {
public:
    FIELDS(PressedButtonAnimation, Component, targetAnimation, duration, downScale)
    Ref<Element> targetAnimation;
    float duration = 0.07f;
    float downScale = 0.95f;

    void PointerDown();
    void PointerUp();
    void OnWake() override { pressedButton = Get<PressedButton>(); }
    void OnEnable() override;

protected:
    virtual void ApplyAnimationDown(TweenHandle tween) = 0;
    virtual void ApplyAnimationUp(TweenHandle tween) = 0;

private:
    TweenHandle ScaleTo(float scale);
    Ref<PressedButton> pressedButton;
};

class PressedButtonAnimationCurve : public PressedButtonAnimation {
public:
    FIELDS(PressedButtonAnimationCurve, PressedButtonAnimation, curveDown, curveUp)
    Curve curveDown, curveUp;

protected:
    void ApplyAnimationDown(TweenHandle tween) override { tween.SetCurve(curveDown); }
    void ApplyAnimationUp(TweenHandle tween) override { tween.SetCurve(curveUp); }
};

class PressedButtonAnimationEase : public PressedButtonAnimation {
public:
    FIELDS(PressedButtonAnimationEase, PressedButtonAnimation, easeDown, easeUp)
    Ease easeDown = Ease::InSine, easeUp = Ease::InSine;

protected:
    void ApplyAnimationDown(TweenHandle tween) override { tween.SetEase(easeDown); }
    void ApplyAnimationUp(TweenHandle tween) override { tween.SetEase(easeUp); }
};
