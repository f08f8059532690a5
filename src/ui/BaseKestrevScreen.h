#pragma once
// Base class of all full screens. A screen's layout can name an extra screen that is shown with it.
//
// Whatever must happen on every appearance belongs in OnEnable: a screen that is still open is only activated
// again, without Show.

#include "ui/BaseScreenView.h"
#include "ui/ScreenTypes.h"
#include "ui/toolkit/AnimationBehaviour.h"

class IGameScreen;

class BaseKestrevScreen : public BaseScreenView {
public:
    using Action = std::function<void()>;
    FIELDS(BaseKestrevScreen, BaseScreenView, type, extraScreen)

    // Overrides must call onFinished when the screen is ready: a match starts only then.
    virtual void Show(Action onFinished, bool immediately = false, float delay = 0);
    // Overrides must call onFinished when the screen may be removed.
    virtual void Hide(Action onFinished = {}, bool immediately = false, float delay = 0);
    void ShowImmediately() { Show({}, true); }
    void PlayEntrance();
    void HideImmediately() { Hide({}, true); }
    virtual void AndroidBackButtonPressed() {}
    virtual IGameScreen* AsGameScreen() { return nullptr; }  // not null if this is the match's HUD

    GUIScreenType Type() const { return type; }
    GUIScreenType ExtraScreen() const { return extraScreen; }                // opens with this one, or None
    void ResetRect() { rectTransform->SetOffsets(Vector2(0), Vector2(0)); }  // fills its parent
    void RebuildLayout() { rectTransform->MarkForLayout(); }
    Ref<IVisibilityComponent> VisibilityComponent;

    void OnWake() override;

protected:
    // Opens the main menu with a screen transition. With a placement, an interstitial ad may come first.
    void GoToMenu(const std::string& placement = "") const;
    Ref<Element> rectTransform;

private:
    friend class ScreenManager;
    GUIScreenType type = GUIScreenType::None, extraScreen = GUIScreenType::None;
};

// Blocks all input while ScreenManager::BlockUiInput is on.
class InputBlockerController : public Component {
public:
    FIELDS(InputBlockerController, Component, blocker)
    void BlockInput(bool block) { blocker->SetActive(block); }
    void OnEnable() override;

private:
    Ref<SceneObject> blocker;
};
