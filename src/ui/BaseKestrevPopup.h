#pragma once
// Base of every popup: a sheet that is let down over the screen and goes up again, in real time. It closes
// with Hide, which ends its object too.

#include "engine/tween/Tween.h"
#include "ui/BaseScreenView.h"
#include "ui/ScreenTypes.h"

class BaseKestrevPopup : public BaseScreenView {
public:
    using Action = std::function<void()>;
    FIELDS(BaseKestrevPopup, BaseScreenView, typePopup, mainCanvasGroup, popupTransform,
           backgroundCloseButton, needScale, secondsToRead)

    Event<BaseKestrevPopup*> OnPopupHide;  // first of all when it hides

    virtual void Show(Action onFinished = {}, bool immediately = false, float delay = 0);
    // From the first call on nothing in it can be pressed. Who asks again is called back too.
    void Hide(Action onFinished = {}, bool immediately = false);
    void HideImmediately() { Hide({}, true); }
    void ResetRect();  // in its place, filling its parent
    bool IsHiding() const { return isHiding; }
    PopupType TypePopup() const { return typePopup; }

    // The back key, or a tap beside the sheet. Every open popup hears the key.
    virtual void OnAndroidBackButtonClicked() {}

    void OnWake() override;
    void OnEnable() override;  // overrides call it
    void OnStart() override { ResetRect(); }

protected:
    // On top of all others, and it takes answers: asked before acting on the back key.
    bool IsActivePopup() const;
    void Move(bool appears);  // the sheet, and the dark around it

    Ref<Element> rectTransform;
    Ref<CanvasGroup> mainCanvasGroup;  // fades all of it
    Ref<Element> popupTransform;       // the sheet
    Ref<Button> backgroundCloseButton;
    bool needScale = true;    // the sheet grows and shrinks instead of falling and rising
    float secondsToRead = 0;  // until it takes an answer: whoever still fights as it comes hasn't given any

private:
    friend class PopupManager;
    void Finish();

    PopupType typePopup = PopupType::None;
    Vector2 restingPlace{0};
    std::vector<Action> whenHidden;
    TweenHandle fade, move;
    bool isHiding = false;
};
