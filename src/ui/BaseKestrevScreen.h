#pragma once
// Base of every full screen. Its layout says which companion is shown beside it.
//
// What must be done on every appearance belongs in OnEnable: a screen that is still open is only activated
// again, without Show.

#include "ui/BaseScreenView.h"
#include "ui/ScreenTypes.h"
#include "ui/toolkit/AnimationBehaviour.h"

class IGameScreen;

class BaseKestrevScreen : public BaseScreenView {
public:
    using Action = std::function<void()>;
    FIELDS(BaseKestrevScreen, BaseScreenView, type, extraScreen)

    // Overrides must call back when the screen is ready: a match starts only then.
    virtual void Show(Action onFinished, bool immediately = false, float delay = 0);
    // Overrides must call back when it may go.
    virtual void Hide(Action onFinished = {}, bool immediately = false, float delay = 0);
    void ShowImmediately() { Show({}, true); }
    void Arrive();  // what hangs comes down on its threads
    void HideImmediately() { Hide({}, true); }
    virtual void AndroidBackButtonPressed() {}
    virtual IGameScreen* AsGameScreen() { return nullptr; }  // the one that displays a match

    GUIScreenType Type() const { return type; }
    GUIScreenType ExtraScreen() const { return extraScreen; }                // its companion
    void ResetRect() { rectTransform->SetOffsets(Vector2(0), Vector2(0)); }  // fills its parent
    void RebuildLayout() { rectTransform->MarkForLayout(); }
    Ref<IVisibilityComponent> VisibilityComponent;

    void OnWake() override;

protected:
    // Behind the curtain. There may be an advert on the way, which has its place's name.
    void GoToMenu(const std::string& placement = "") const;
    Ref<Element> rectTransform;

private:
    friend class ScreenManager;
    GUIScreenType type = GUIScreenType::None, extraScreen = GUIScreenType::None;
};

// Covers everything while the screen manager says that nothing may be touched.
class InputBlockerController : public Component {
public:
    FIELDS(InputBlockerController, Component, blocker)
    void BlockInput(bool block) { blocker->SetActive(block); }
    void OnEnable() override;

private:
    Ref<SceneObject> blocker;
};
