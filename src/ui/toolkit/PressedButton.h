#pragma once
// Buttons that act while they are held, and one that can look as if it were out of use.

#include "engine/core/Curve.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Widgets.h"

// OnPress and OnRelease tell of it, also when code presses.
class PressedButton : public Button {
public:
    FIELDS(PressedButton, Button)
    void EmulatePointerDown() { SetPressed(true); }
    void EmulatePointerUp() { SetPressed(false); }
    void UnpressForced() { SetPressed(false); }
};

// For leafing through many: while it is held, it is pressed again and again.
class LeafButton : public Button {
public:
    FIELDS(LeafButton, Button)
    void OnFrame() override;
    void TouchEnded(int finger, Vector2 screen, bool inside) override;

private:
    float heldSeconds = 0;
    int leaves = 0;  // turned since it is held
};

// Shrinks something while the button on the same object is held.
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

class ActiveButton : public Component {
public:
    FIELDS(ActiveButton, Component, button, backgroundImage, mainText, activeSprite, inactiveSprite,
           activeOutlineMaterial, inactiveOutlineMaterial)
    Ref<::Button> Button() const { return button; }
    void UpdateButton(bool isUnlocked);  // locked, it is seen but doesn't answer

private:
    Ref<::Button> button;
    Ref<Image> backgroundImage;
    Ref<Label> mainText;
    std::string activeSprite, inactiveSprite;
    TextStyle activeOutlineMaterial, inactiveOutlineMaterial;
};
