#pragma once
// Opens and closes the full screens by type. Also gives access to the match's HUD, the canvas and its camera,
// and can block all input for a moment.

#include "engine/ui/Element.h"
#include "ui/ScreenTypes.h"
#include "ui/TransitionPlane.h"
#include "utils/AssetLink.h"
#include "utils/SingletonSceneBehaviour.h"

class BaseKestrevScreen;
class Camera;
class CoinsRewardSettings;
class IGameScreen;

struct ScreensSettings {
    RECORD(ScreensSettings, type, blueprintLink)
    GUIScreenType type = GUIScreenType::None;
    AssetLink blueprintLink;
};

class ScreenManager : public SingletonSceneBehaviour<ScreenManager> {
public:
    using Action = std::function<void()>;
    FIELDS(ScreenManager, SingletonSceneBehaviour<ScreenManager>, screens, screensClearingHistory,
           transitionPlaneBlueprint, loaderScreen)

    static inline Event<bool> OnUiInputBlocked;
    Event<GUIScreenType> ScreenChangeInited;  // called before the new screen exists

    // ShowScreen, HideCurrentScreen and HideCurrentAndShow act at the end of the frame or, if asked to, once
    // the transition plane covers the screen. A screen that is still open is only activated again: then
    // ShowScreen doesn't call onFinished. The current screen is ActiveScreen().
    void ShowScreen(GUIScreenType type, Action onFinished = {}, bool needForceTransitionPlane = false,
                    bool needAutoBackTransitionPlane = true);
    void HideCurrentScreen(bool needRemoveFromStack, Action onFinished = {},
                           bool needShowTransitionPlane = false);
    // Calls onFinished when the new screen has been requested, not when it is shown.
    void HideCurrentAndShow(GUIScreenType type, Action onFinished = {}, bool needShowTransitionPlane = false);
    void BlockUiInput(bool block) { OnUiInputBlocked(block); }
    bool IsTransitionVisible() const {  // while this is true, the screen below can't be used
        return cachedTransitionPlane && cachedTransitionPlane->Object().IsActive();
    }
    bool IsLoading() const { return bool(loader); }  // the loading screen covers everything
    void BackButtonPressedActions();                 // passes the back key to the top visible screen

    bool HasScreen(GUIScreenType type) const;
    Ref<BaseKestrevScreen> ScreenFromStackWithType(GUIScreenType type) const;
    // The open screen whose type has the highest number, visible or not.
    GUIScreenType ActiveScreen() const;
    IGameScreen* GameScreen() const;                  // the match's HUD, or null
    std::vector<GUIScreenType> ShownScreens() const;  // the top one last
    bool IsOnTop(GUIScreenType type) const;           // of the visible screens

    Ref<TransitionPlane> CachedTransitionPlane();
    // Covers the screen with the transition plane, then calls `change`. The plane stays closed until the next
    // screen opens.
    void ChangeDuringTransition(Action change);
    Ref<Camera> UICamera() const { return uiCamera; }
    Ref<Element> SafeAreaRectTransform() const { return safeAreaRectTransform; }
    Ref<Element> MainCanvasRectTransform() const { return mainCanvasRectTransform; }
    Ref<::CoinsRewardSettings> CoinsRewardSettings() const;

    void OnWake() override;
    void OnStart() override;

private:
    void NextFrameExecution(Action action);
    void Open(GUIScreenType type, const Action& onFinished);
    void CloseTop(bool needRemoveFromStack, const Action& onFinished);
    void UpdateExtraScreen(const BaseKestrevScreen& shown);
    Ref<BaseKestrevScreen> Create(GUIScreenType type);

    std::vector<ScreensSettings> screens;
    std::vector<GUIScreenType> screensClearingHistory;  // opening one of these closes all others
    AssetLink transitionPlaneBlueprint, loaderScreen;

    bool isTransitionKeptClosed = false;
    Ref<Element> safeAreaRectTransform, mainCanvasRectTransform;
    Ref<Camera> uiCamera;
    Dictionary<GUIScreenType, AssetLink> screensDictionary;
    std::map<GUIScreenType, Ref<BaseKestrevScreen>> activeScreens;  // the top one last
    Ref<SceneObject> loader;
    Ref<BaseKestrevScreen> extraScreen;
    Ref<TransitionPlane> cachedTransitionPlane;
};
