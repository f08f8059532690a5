#pragma once
// Base class of all popups: a panel above the screens, animated in real time. Close a popup with Hide, which
// also destroys its object.

#include "engine/tween/Tween.h"
#include "ui/BaseScreenView.h"
#include "ui/ScreenTypes.h"

class BaseKestrevPopup : public BaseScreenView {
public:
    using Action = std::function<void()>;
    FIELDS(BaseKestrevPopup, BaseScreenView, typePopup, mainCanvasGroup, popupTransform,
           backgroundCloseButton, needScale, buttonDelay)

    Event<BaseKestrevPopup*> OnPopupHide;  // called when hiding begins

    virtual void Show(Action onFinished = {}, bool immediately = false, float delay = 0);
    // Disables the popup's buttons at once, and calls onFinished when the popup has gone, even if it was
    // hiding already.
    void Hide(Action onFinished = {}, bool immediately = false);
    void HideImmediately() { Hide({}, true); }
    void ResetRect();  // fills the parent, unscaled
    bool IsHiding() const { return isHiding; }
    PopupType TypePopup() const { return typePopup; }

    // Called for the back key and for a tap outside the panel. Every open popup gets the back key, so check
    // IsActivePopup.
    virtual void OnAndroidBackButtonClicked() {}

    void OnWake() override;
    void OnEnable() override;  // overrides must call it
    void OnStart() override { ResetRect(); }

protected:
    // True if the popup is on top and its buttons work. Check this before acting on the back key.
    bool IsActivePopup() const;
    void Move(bool appears);  // animates the panel and the dark background

    Ref<Element> rectTransform;
    Ref<CanvasGroup> mainCanvasGroup;  // fades the whole popup
    Ref<Element> popupTransform;       // the panel
    Ref<Button> backgroundCloseButton;
    bool needScale = true;  // the panel grows and shrinks instead of falling and rising
    float buttonDelay = 0;  // until the buttons work: taps meant for the match must not press them

private:
    friend class PopupManager;
    void Finish();

    PopupType typePopup = PopupType::None;
    Vector2 restingPlace{0};
    std::vector<Action> whenHidden;
    TweenHandle fade, move;
    bool isHiding = false;
};
