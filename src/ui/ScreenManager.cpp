/*
 * Keeps the open screens in a map sorted by type, so the top screen is the one with the highest
 * type number, not the one opened last. A request first waits for the transition plane if it asks
 * for it, then for the end of the frame, and ends in Open or CloseTop. Open reuses or creates the
 * screen and then settles the extra screen that goes with it. OnWake has to run before that, since
 * it fills the dictionary and finds the elements under which screens are created.
 */
#include "ui/ScreenManager.h"

#include "engine/host/Host.h"
#include "engine/ui/Layout.h"
#include "services/device/VibrationManager.h"
#include "ui/BaseKestrevScreen.h"
#include "ui/CoinsRewardSettings.h"
#include "utils/CustomDebug.h"

REGISTER(ScreenManager)

void ScreenManager::OnWake() {
    SingletonSceneBehaviour::OnWake();
    Ref<SceneObject> root = Layouts::Root();
    mainCanvasRectTransform = root->Get<Element>();
    safeAreaRectTransform = root->Find("safeAreaRectTransform")->Get<Element>();
    uiCamera = root->Find("uiCamera")->Get<Camera>();
    Button::OnAnyClick.Connect(
        this, [](const Button&) { VibrationManager::Instance()->Vibrate(HapticKind::Selection); });
    for (const ScreensSettings& one : screens) {
        if (screensDictionary.Contains(one.type))
            throw std::logic_error(Format("ScreenManager.json lists the screen {} twice", one.type));
        screensDictionary.Set(one.type, one.blueprintLink);
    }
}

void ScreenManager::OnStart() {
    if (loaderScreen.IsEmpty()) return;
    // IsLoading becomes true only once this has run, and stays false if no loader screen is set.
    NextFrameExecution(
        [this] { loader = Scene::Instantiate(loaderScreen.GetAsset(), &mainCanvasRectTransform->Object()); });
}

// Waits for the end of the frame, so the caller, perhaps a button of the screen to be closed, has
// returned before the action hides or destroys anything.
void ScreenManager::NextFrameExecution(Action action) {
    StartRoutine([then = std::move(action)]() -> Routine {
        co_await EndOfFrame();
        then();
    });
}

Ref<::CoinsRewardSettings> ScreenManager::CoinsRewardSettings() const {
    return Resources::Settings<::CoinsRewardSettings>();
}

// -------------------------------------------------------------------------------------------------- opening

void ScreenManager::ShowScreen(GUIScreenType type, Action onFinished, bool needForceTransitionPlane,
                               bool needAutoBackTransitionPlane) {
    auto open = [this, type, onFinished = std::move(onFinished)] {
        NextFrameExecution([=, this] { Open(type, onFinished); });
    };
    if (needForceTransitionPlane)
        CachedTransitionPlane()->ChangeTransitionScale(true, open, TransitionPlane::SCALE_ANIMATION_DURATION,
                                                       needAutoBackTransitionPlane);
    else
        open();
    // Both branches only schedule the opening, so listeners are called before Open runs, even for
    // a type that turns out to have no blueprint.
    ScreenChangeInited(type);
}

bool ScreenManager::HasScreen(GUIScreenType type) const {
    const AssetLink* link = screensDictionary.Find(type);
    return link && link->GetAsset<BaseKestrevScreen>();
}

Ref<BaseKestrevScreen> ScreenManager::Create(GUIScreenType type) {
    const AssetLink* link = screensDictionary.Find(type);
    Ref<SceneObject> blueprint = link ? link->GetAsset() : nullptr;
    if (!blueprint) {
        CustomDebug::LogErrorFormat("there is no screen {}", type);
        return {};
    }
    Ref<SceneObject> made = Scene::Instantiate(blueprint, &safeAreaRectTransform->Object());
    Ref<BaseKestrevScreen> screen = made->Get<BaseKestrevScreen>();
    if (screen) {
        // UpdateExtraScreen compares this type to tell whether the right extra screen is already
        // there.
        screen->type = type;
    } else {
        Scene::Destroy(made);
        CustomDebug::LogErrorFormat("the blueprint of {} is no screen", type);
    }
    return screen;
}

// Handles three cases: a new screen gets Show, a hidden one is activated and plays its entrance,
// and a visible one stays as it is.
void ScreenManager::Open(GUIScreenType type, const Action& onFinished) {
    Ref<BaseKestrevScreen> screen = ScreenFromStackWithType(type);
    const bool isNew = !screen;
    if (isNew) screen = Create(type);
    if (!screen) return;
    // Must be read before SetActive below, after which the screen would always count as visible.
    const bool isBack = !isNew && !screen->Object().IsActive();
    screen->Object().SetActive(true);

    if (std::find(screensClearingHistory.begin(), screensClearingHistory.end(), type) !=
        screensClearingHistory.end()) {
        // The screen being opened may itself be in the map. It is spared here and entered again
        // after the clearing.
        for (const auto& [_, other] : activeScreens)
            if (other && other != screen) Scene::Destroy(&other->Object());
        activeScreens.clear();
    }
    activeScreens[type] = screen;
    Host::Report("ScreenOpened", {{"screen", ToText(type)}});
    if (isNew) {
        screen->Show(onFinished);
        // Show can run outside code through onFinished, so the Ref is checked again before each
        // further use.
        if (screen) screen->Object().SetLocalScale(1);
    }
    if (isBack) screen->PlayEntrance();
    if (screen) UpdateExtraScreen(*screen);
    // Resets the flag while reading it, so the plane left closed by ChangeDuringTransition is
    // opened once, by the first screen that opens after it.
    if (std::exchange(isTransitionKeptClosed, false))
        CachedTransitionPlane()->ChangeTransitionScale(false, {}, TransitionPlane::SCALE_ANIMATION_DURATION,
                                                       true);
}

void ScreenManager::UpdateExtraScreen(const BaseKestrevScreen& shown) {
    const GUIScreenType wanted = shown.ExtraScreen();
    // Two screens in a row that name the same extra screen share it, without a rebuild. If the
    // next one names None, the extra screen is destroyed.
    if (extraScreen && extraScreen->Type() == wanted) return;
    if (extraScreen) Scene::Destroy(&extraScreen->Object());
    extraScreen = nullptr;
    if (wanted == GUIScreenType::None) return;
    extraScreen = ScreenFromStackWithType(wanted);
    const bool isNew = !extraScreen;
    // An extra screen created here isn't entered in activeScreens, so ActiveScreen and the back
    // key pass it by.
    if (isNew) extraScreen = Create(wanted);
    if (!extraScreen) return;
    extraScreen->Object().SetActive(true);
    if (!isNew) return;
    extraScreen->Show({});
    extraScreen->Object().SetLocalScale(1);
}

// -------------------------------------------------------------------------------------------------- closing

void ScreenManager::HideCurrentScreen(bool needRemoveFromStack, Action onFinished,
                                      bool needShowTransitionPlane) {
    auto close = [this, needRemoveFromStack, onFinished = std::move(onFinished)] {
        NextFrameExecution([=, this] { CloseTop(needRemoveFromStack, onFinished); });
    };
    if (needShowTransitionPlane)
        CachedTransitionPlane()->ChangeTransitionScale(true, close, TransitionPlane::SCALE_ANIMATION_DURATION,
                                                       true);
    else
        close();
}

void ScreenManager::CloseTop(bool needRemoveFromStack, const Action& onFinished) {
    // With nothing to close, onFinished is still called. HideCurrentAndShow relies on this to open
    // the very first screen.
    if (activeScreens.empty()) {
        if (onFinished) onFinished();
        return;
    }
    Ref<BaseKestrevScreen> top = activeScreens.rbegin()->second;
    Host::Report("ScreenClosed", {{"screen", ToText(activeScreens.rbegin()->first)}});
    // Removed before Hide, so code called from there already sees the next screen as the current
    // one. The local Ref still reaches the old one.
    if (needRemoveFromStack) activeScreens.erase(std::prev(activeScreens.end()));
    top->Hide([top, needRemoveFromStack, onFinished] {
        if (!top) return;
        // A screen that isn't removed stays in the map, inactive, and Open can bring it back
        // without creating it again.
        if (needRemoveFromStack)
            Scene::Destroy(&top->Object());
        else
            top->Object().SetActive(false);
        if (onFinished) onFinished();
    });
}

void ScreenManager::HideCurrentAndShow(GUIScreenType type, Action onFinished, bool needShowTransitionPlane) {
    if (!HasScreen(type))
        return CustomDebug::LogErrorFormat("there is no screen {}", type);  // the current screen stays open
    auto show = [this, type, onFinished = std::move(onFinished)] {
        // Asks for no plane of its own: if one was wanted, it has already closed before the old
        // screen was hidden.
        ShowScreen(type);
        if (onFinished) onFinished();
    };
    HideCurrentScreen(false, show, needShowTransitionPlane);
}

// -------------------------------------------------------------------------------------------------- finding

Ref<BaseKestrevScreen> ScreenManager::ScreenFromStackWithType(GUIScreenType type) const {
    auto found = activeScreens.find(type);
    return found == activeScreens.end() ? nullptr : found->second;
}

// Hidden screens count as well. If types 2 and 5 are open and 5 is hidden, this returns 5, while
// ShownScreens lists only 2.
GUIScreenType ScreenManager::ActiveScreen() const {
    return activeScreens.empty() ? GUIScreenType::None : activeScreens.rbegin()->first;
}

// Finds the HUD even while it is hidden.
IGameScreen* ScreenManager::GameScreen() const {
    Ref<BaseKestrevScreen> screen = ScreenFromStackWithType(GUIScreenType::Game);
    return screen ? screen->AsGameScreen() : nullptr;
}

std::vector<GUIScreenType> ScreenManager::ShownScreens() const {
    std::vector<GUIScreenType> shown;
    // The map runs in ascending order of type, which puts the top screen last, as IsOnTop and the
    // back key need it.
    for (const auto& [type, screen] : activeScreens)
        if (screen && screen->Object().IsActive()) shown.push_back(type);
    return shown;
}

bool ScreenManager::IsOnTop(GUIScreenType type) const {
    const std::vector<GUIScreenType> shown = ShownScreens();
    return !shown.empty() && shown.back() == type;
}

void ScreenManager::BackButtonPressedActions() {
    const std::vector<GUIScreenType> shown = ShownScreens();
    if (!shown.empty()) activeScreens.at(shown.back())->AndroidBackButtonPressed();
}

void ScreenManager::ChangeDuringTransition(Action change) {
    auto begin = [this, change = std::move(change)] {
        // Set only when the plane has closed. Set earlier, it could be used up by a screen that
        // opens while the plane is still closing.
        isTransitionKeptClosed = true;
        NextFrameExecution(change);
    };
    CachedTransitionPlane()->ChangeTransitionScale(true, begin, TransitionPlane::SCALE_ANIMATION_DURATION,
                                                   false);
}

Ref<TransitionPlane> ScreenManager::CachedTransitionPlane() {
    // The plane is created on first use and then kept. Its parent is the safe area, as for the
    // screens.
    if (cachedTransitionPlane) return cachedTransitionPlane;
    Ref<SceneObject> plane =
        Scene::Instantiate(transitionPlaneBlueprint.GetAsset(), &safeAreaRectTransform->Object());
    plane->SetLocalPosition(Vector3(0));
    plane->SetLocalScale(1);
    cachedTransitionPlane = plane->Get<TransitionPlane>();
    return cachedTransitionPlane;
}
