#pragma once
// Opens and closes the full screens by their types. Also the place where others find the display of the
// match, the canvas and its camera, and where a screen shuts out all touches for a moment.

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
    Event<GUIScreenType> ScreenChangeInited;  // before the new screen exists

    // All of these act at the end of the frame. The plane is the curtain in front of the change.
    // A screen that is still open is only activated again; onFinished is for new ones.
    void ShowScreen(GUIScreenType type, Action onFinished = {}, bool needForceTransitionPlane = false,
                    bool needAutoBackTransitionPlane = true);
    void HideCurrentScreen(bool needRemoveFromStack, Action onFinished = {},
                           bool needShowTransitionPlane = false);
    // Calls back as soon as the opening has begun, not when the screen is shown.
    void HideCurrentAndShow(GUIScreenType type, Action onFinished = {}, bool needShowTransitionPlane = false);
    void BlockUiInput(bool block) { OnUiInputBlocked(block); }
    bool IsCurtainMoving() const {  // or shut: nothing below can be used
        return cachedTransitionPlane && cachedTransitionPlane->Object().IsActive();
    }
    bool IsLoading() const { return bool(loader); }  // its picture lies in front of everything
    void BackButtonPressedActions();                 // for the top screen among those that are shown

    bool HasScreen(GUIScreenType type) const;
    Ref<BaseKestrevScreen> ScreenFromStackWithType(GUIScreenType type) const;
    GUIScreenType ActiveScreen() const;               // the open one with the largest number, shown or not
    IGameScreen* GameScreen() const;                  // the display of the match, or null
    std::vector<GUIScreenType> ShownScreens() const;  // the top one last
    bool IsOnTop(GUIScreenType type) const;           // of those that are shown

    Ref<TransitionPlane> CachedTransitionPlane();
    // Shuts the curtain, then does that behind it. The next screen opens it.
    void ChangeBehindCurtain(Action change);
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
    void RefreshCompanion(const BaseKestrevScreen& shown);
    Ref<BaseKestrevScreen> Create(GUIScreenType type);

    std::vector<ScreensSettings> screens;
    std::vector<GUIScreenType> screensClearingHistory;  // opening one of these closes all others
    AssetLink transitionPlaneBlueprint, loaderScreen;

    bool isCurtainKeptShut = false;
    Ref<Element> safeAreaRectTransform, mainCanvasRectTransform;
    Ref<Camera> uiCamera;
    Dictionary<GUIScreenType, AssetLink> screensDictionary;
    std::map<GUIScreenType, Ref<BaseKestrevScreen>> activeScreens;  // the top one last
    Ref<SceneObject> loader;
    Ref<BaseKestrevScreen> extraScreen;
    Ref<TransitionPlane> cachedTransitionPlane;
};
