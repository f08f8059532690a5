// Screens, popups, and the transition between screens.

#include "engine/Logged.h"
#include "engine/ui/CanvasTest.h"
#include "flow/GameManager.h"
#include "screens/LoaderScreen.h"
#include "services/device/VibrationManager.h"
#include "ui/BaseKestrevPopup.h"
#include "ui/BaseKestrevScreen.h"
#include "ui/BaseScreenView.h"
#include "ui/PopupManager.h"
#include "ui/ScreenManager.h"
#include "ui/ScreenState.h"

namespace {

// The log is global because the scene creates the components below, and these have no way to reach
// the fixture.
std::string events;
std::string TakeEvents() {
    return std::exchange(events, "");
}

class TestScreen : public BaseKestrevScreen {
public:
    static void Describe(Class<TestScreen>& c) { c.Extends<BaseKestrevScreen>(); }
    // Writes to the log before calling the base class, so that "show" comes before anything the
    // base class sets off, such as the callback's "ready".
    void Show(Action onFinished, bool immediately, float delay) override {
        events += "show " + ToText(Type()) + " ";
        BaseKestrevScreen::Show(onFinished, immediately, delay);
    }
    void AndroidBackButtonPressed() override { events += "back " + ToText(Type()) + " "; }
    void OnEnable() override { events += "enable "; }
    void OnDestroy() override { events += "destroy " + ToText(Type()) + " "; }
};
// The layouts below refer to the class by name, which works only if it is registered.
REGISTER(TestScreen)

class TestPopup : public BaseKestrevPopup {
public:
    static void Describe(Class<TestPopup>& c) { c.Extends<BaseKestrevPopup>(); }
    // An exclamation mark in the log means that the popup considered itself the active one when
    // the key arrived.
    void OnAndroidBackButtonClicked() override {
        events += "back " + ToText(TypePopup()) + (IsActivePopup() ? "! " : " ");
    }
    float Alpha() const { return mainCanvasGroup->Alpha(); }
    void OnDestroy() override { events += "destroy " + ToText(TypePopup()) + " "; }
};
REGISTER(TestPopup)

class TestCounter : public BaseOneButtonView {
public:
    static void Describe(Class<TestCounter>& c) { c.Extends<BaseOneButtonView>(); }

protected:
    void OnClick() override { events += "click "; }
};
REGISTER(TestCounter)

class Screens : public CanvasTest {
protected:
    // Writes small layouts in place of the game's own and builds both managers from them. The
    // names in the layouts, such as "curtains[0]" or "popupTransform", tie the elements to the
    // fields of their classes.
    void SetUp() override {
        CanvasTest::SetUp();
        ResetSingletons();
        WritePiece("p", {10, 10});
        Write("Plain", R"({"anchor": [0, 0, 1, 1], "class": "TestScreen"})");
        // The same as Plain, except that it brings a second screen with it, IslandsKestrev.
        Write("Menu", R"({"copy": "Plain", "set": {"extraScreen": "IslandsKestrev"}})");
        Write(
            "Curtain",
            R"({"name": "canvasGroup", "anchor": [0, 0, 1, 1], "class": "TransitionPlane", "order": 2000, "group": true, "touch": "block",
            "children": [{"name": "curtains[0]", "anchor": [0, 0, 0.5, 1]}, {"name": "curtains[1]", "anchor": [0.5, 0, 1, 1]}, {"name": "finalBit", "off": true}]})");
        Write(
            "Sheet",
            R"({"name": "mainCanvasGroup", "anchor": [0, 0, 1, 1], "class": "TestPopup", "set": {"needScale": false}, "group": true,
            "children": [{"name": "backgroundCloseButton", "anchor": [0, 0, 1, 1], "touch": "button", "sound": ""},
                         {"name": "popupTransform", "size": [400, 300], "position": [0, 50]}]})");
        // GiftKestrev points to a layout that doesn't exist, and Shop isn't listed at all, so that
        // both kinds of failure can be tested. MenuKestrev and Game close whatever was open before
        // them.
        screens = Scene::Instantiate(
                      Resources::MakeBlueprint(ParseJson(R"({"components": [{"component": "ScreenManager",
            "screens": [{"type": "MenuKestrev", "blueprintLink": "ui/Menu"}, {"type": "Game", "blueprintLink": "ui/Plain"},
                        {"type": "Settings", "blueprintLink": "ui/Plain"}, {"type": "IslandsKestrev", "blueprintLink": "ui/Plain"},
                        {"type": "GiftKestrev", "blueprintLink": "ui/Missing"}],
            "screensClearingHistory": ["MenuKestrev", "Game"], "transitionPlaneBlueprint": "ui/Curtain"}]})")))
                      ->Get<ScreenManager>();
        popups = Scene::Instantiate(
                     Resources::MakeBlueprint(ParseJson(R"({"components": [{"component": "PopupManager",
            "popups": [{"type": "Pause", "blueprintLink": "ui/Sheet"}, {"type": "NoVideo", "blueprintLink": "ui/Sheet"}]}]})")))
                     ->Get<PopupManager>();
        Frame();
        // Drops what was logged while the managers were being built, so that each test starts with
        // an empty log.
        events.clear();
    }
    void TearDown() override {
        CanvasTest::TearDown();
        // Tweens live outside the scene, so any that are left over would run on into the next
        // test.
        Tween::Clear();
    }
    // Requests a screen and lets the frame end, since a screen doesn't open before that.
    void Open(GUIScreenType type) {
        screens->ShowScreen(type, [] { events += "ready "; });
        Frame();
    }
    Ref<TestPopup> Popup(PopupType type) { return popups->ShowPopup(type).As<TestPopup>(); }

    Ref<ScreenManager> screens;
    Ref<PopupManager> popups;
};

// --------------------------------------------------------------------------------------------------- screens

TEST_F(Screens, OpenAtTheEndOfTheFrameWithTheirExtraScreen) {
    screens->ScreenChangeInited.Connect(screens,
                                        [](GUIScreenType type) { events += "init " + ToText(type) + " "; });
    screens->ShowScreen(GUIScreenType::MenuKestrev, [] { events += "ready "; });
    // The signal is sent within the call, while the screen itself has to wait for the end of the
    // frame.
    EXPECT_EQ(TakeEvents(), "init MenuKestrev ");
    EXPECT_EQ(screens->ActiveScreen(), GUIScreenType::None);
    Frame();
    // The extra screen comes last, after the callback of the main one, and has no "ready" of its
    // own.
    EXPECT_EQ(TakeEvents(), "enable show MenuKestrev ready enable show IslandsKestrev ");
    EXPECT_EQ(screens->ActiveScreen(), GUIScreenType::MenuKestrev);
    // A screen that is already open is only activated.
    Open(GUIScreenType::MenuKestrev);
    // Neither "show" nor "ready" is logged, so the callback isn't called for a screen that is
    // already open.
    EXPECT_EQ(TakeEvents(), "init MenuKestrev ");

    // The extra screen closes when a screen opens that doesn't have one.
    Open(GUIScreenType::Settings);
    // The old extra screen is destroyed after the new screen has opened, so the test allows one
    // more frame for it.
    Frame();
    EXPECT_EQ(TakeEvents(), "init Settings enable show Settings ready destroy IslandsKestrev ");
}

TEST_F(Screens, TheBackKeyGoesToTheVisibleScreen) {
    Open(GUIScreenType::MenuKestrev);
    // Hides the menu without closing it and opens Settings a frame later. The events of the first
    // frame are dropped below.
    screens->HideCurrentAndShow(GUIScreenType::Settings, [] { events += "begun "; });
    Frame();
    TakeEvents();
    Frame();
    EXPECT_EQ(TakeEvents(), "enable show Settings destroy IslandsKestrev ");
    // ActiveScreen still names the hidden menu, while the dump and the back key go by what is
    // visible.
    EXPECT_EQ(screens->ActiveScreen(), GUIScreenType::MenuKestrev);
    Json state;
    DumpScreens(state);
    EXPECT_EQ(state, Json({{"screens", {"Settings"}}}));
    screens->BackButtonPressedActions();
    EXPECT_EQ(TakeEvents(), "back Settings ");
    screens->HideCurrentAndShow(GUIScreenType::MenuKestrev);
    Frame();
    Frame();
    Frame();
    // The first "enable" is the menu, which comes back without being shown anew. Its extra screen
    // had been destroyed, so it is created and shown again.
    EXPECT_EQ(TakeEvents(), "enable enable show IslandsKestrev destroy Settings ");
    screens->BackButtonPressedActions();
    EXPECT_EQ(TakeEvents(), "back MenuKestrev ");
}

TEST_F(Screens, AScreenThatClearsTheHistoryClosesAllOthers) {
    Open(GUIScreenType::MenuKestrev);
    Open(GUIScreenType::Settings);
    TakeEvents();
    Open(GUIScreenType::Game);
    Frame();
    // Game clears the history, so the other screens are destroyed, the newest first.
    EXPECT_EQ(TakeEvents(), "enable show Game ready destroy Settings destroy MenuKestrev ");
    EXPECT_EQ(screens->ActiveScreen(), GUIScreenType::Game);

    screens->HideCurrentScreen(true, [] { events += "hidden "; });
    Frame();
    Frame();
    EXPECT_EQ(TakeEvents(), "hidden destroy Game ");
    // The callback must run even if there is nothing to hide, or a caller waiting for it would be
    // stuck.
    screens->HideCurrentScreen(true, [] { events += "nothing there "; });
    Frame();
    EXPECT_EQ(TakeEvents(), "nothing there ");

    Logged log;
    Open(GUIScreenType::GiftKestrev);
    Open(GUIScreenType::Shop);
    EXPECT_TRUE(log.Has("GiftKestrev") && log.Has("Shop"));
    // Neither failure may call "ready" or leave a screen half open.
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(Screens, ChangeDuringTheTransitionEvenWhilePaused) {
    // Stops the game's time, so the curtains can move only if the transition runs in real time.
    Clock::SetTimeScale(0);
    screens->ShowScreen(GUIScreenType::Game, {}, true, true);
    Frame();
    Ref<TransitionPlane> plane = screens->CachedTransitionPlane();
    // The plane blocks touches from its first frame, before the curtains have closed.
    EXPECT_TRUE(Ui::IsOverUi({5, 5}));
    Pass(0.25);
    // The curtains need about 0.3 seconds to close. The screen must not appear at 0.25 seconds,
    // when the change would still be visible, but must be there at 0.35.
    EXPECT_EQ(TakeEvents(), "");
    Pass(0.1);
    EXPECT_EQ(TakeEvents(), "enable show Game ");
    EXPECT_GE(Ui::FindElement("curtains[0]")->WorldCorners()[2].x, 0);
    EXPECT_TRUE(plane->Object().Find("finalBit")->IsActive());
    Pass(0.25);
    EXPECT_TRUE(plane->Object().IsActive());
    // This part is seen only around the moment of the change. It is gone while the plane is still
    // active and the curtains are opening.
    EXPECT_FALSE(plane->Object().Find("finalBit")->IsActive());

    // The transition starts again while the curtains are still opening: both callbacks are called, and the
    // curtains open once more.
    plane->ChangeTransitionScale(true, [] { events += "first "; }, 0.3f, true);
    Pass(0.1);
    plane->ChangeTransitionScale(true, [] { events += "second "; }, 0.3f, true);
    // It is now 0.41 seconds since the first call and 0.31 since the second, just over the 0.3
    // that the second one needs.
    Pass(0.31);
    EXPECT_EQ(TakeEvents(), "first second ");
    EXPECT_TRUE(plane->Object().IsActive());
    Pass(0.5);
    EXPECT_FALSE(plane->Object().IsActive());
    // Touches reach the screen again only when the plane has been switched off.
    EXPECT_FALSE(Ui::IsOverUi({5, 5}));
}

TEST_F(Screens, TheTransitionKeepsItsWidthHoweverOftenItRuns) {
    screens->ShowScreen(GUIScreenType::Game, {}, true, true);
    Frame();
    Ref<TransitionPlane> plane = screens->CachedTransitionPlane();
    const float width = Ui::FindElement("curtains[0]")->Size().x;
    // These runs start after the curtains have closed, those of the next loop in the middle of the
    // movement. If a run took its width from the current state, an error would add up with each
    // repetition.
    for (int time = 0; time < 5; ++time) {
        plane->ChangeTransitionScale(true, {}, 0.3f, false);
        Pass(0.35);
    }
    for (int time = 0; time < 5; ++time) {
        plane->ChangeTransitionScale(true, {}, 0.3f, false);
        Pass(0.1);
    }
    Pass(0.5);
    EXPECT_FLOAT_EQ(Ui::FindElement("curtains[0]")->Size().x, width);
}

TEST_F(Screens, BlockTouchesAndHookButtonsUpWhileEnabled) {
    Show(R"({"anchor": [0, 0, 1, 1], "class": "InputBlockerController", "children": [
        {"name": "counter button", "class": "TestCounter", "touch": "button", "size": [100, 100]},
        {"name": "blocker", "anchor": [0, 0, 1, 1], "touch": "block", "off": true}]})");
    Tap({960, 540});
    screens->BlockUiInput(true);
    // The blocker now covers the button, so of the two taps only the first is logged as a click.
    Tap({960, 540});
    EXPECT_EQ(TakeEvents(), "click ");
    screens->BlockUiInput(false);
    Ref<TestCounter> counter = Ui::FindElement("counter")->Get<TestCounter>();
    // Switching the object off and on must connect the button again, but just once: one tap
    // afterwards gives one click, not none or two.
    counter->Object().SetActive(false);
    counter->Object().SetActive(true);
    Tap({960, 540});
    EXPECT_EQ(TakeEvents(), "click ");
}

// ---------------------------------------------------------------------------------------------------- popups

TEST_F(Screens, TheLastPopupIsTheActiveOne) {
    Connection sounds = Button::OnSound.Connect(popups, [](const std::string& key) { events += key + " "; });
    Ref<TestPopup> pause = Popup(PopupType::Pause), video = Popup(PopupType::NoVideo);
    EXPECT_EQ(popups->ActivePopup(), video.Get());
    // Showing a popup that is already open returns the same object and moves it to the front,
    // instead of creating a second one.
    EXPECT_EQ(Popup(PopupType::Pause), pause);
    EXPECT_EQ(popups->ActivePopup(), pause.Get());
    EXPECT_EQ(TakeEvents(), "");
    popups->HideActivePopup();
    EXPECT_EQ(popups->ActivePopup(), video.Get());
    // Hiding the active popup plays this sound, whereas showing the popups was silent.
    EXPECT_EQ(TakeEvents(), "proposal_appear ");
    popups->HidePopup(PopupType::NoVideo, true);
    EXPECT_FALSE(popups->ActivePopup());
    // The popup is already hidden, and the next line finds no active one. Both calls must do
    // nothing.
    popups->HidePopup(PopupType::NoVideo);
    popups->HideActivePopup();
    Pass(0.4);
    // NoVideo was hidden immediately and is destroyed first, although Pause began to hide before
    // it: that one still has to fade out.
    EXPECT_EQ(TakeEvents(), "destroy NoVideo destroy Pause ");

    Logged log;
    EXPECT_FALSE(popups->ShowPopup(PopupType::Invite));
    EXPECT_TRUE(log.Has("Invite"));
}

TEST_F(Screens, APopupComesAndGoesInRealTimeAndHidesOnce) {
    Clock::SetTimeScale(0);
    Ref<TestPopup> popup = Popup(PopupType::Pause);
    EXPECT_EQ(popup->Alpha(), 0);
    Pass(0.8);
    EXPECT_EQ(popup->Alpha(), 1);
    // The canvas has its middle at 960, 540. A size of 400 by 300, moved up by 50, gives 760 to
    // 1160 across and 440 to 740 upwards.
    EXPECT_EQ(Place("popupTransform"), "760 440 1160 740");
    // Each finger starts on the background button and moves by 200 before it lifts, which must not
    // count as a click.
    for (int finger : {0, 1}) {
        Touch(TouchPhase::Began, {5, 5}, finger);
        Touch(TouchPhase::Moved, {5, 205}, finger);
        Touch(TouchPhase::Ended, {5, 205}, finger);
        EXPECT_EQ(TakeEvents(), "") << "a drag isn't a tap";
    }
    Tap({5, 5});
    // A tap beside the popup is handled like the back key.
    EXPECT_EQ(TakeEvents(), "back Pause! ");

    popup->Hide([] { events += "gone "; });
    Pass(0.1);
    // The popup is already hiding. The second call must add its callback to the first one's, and
    // the popup must still be destroyed just once.
    popup->Hide([] { events += "too "; });
    // A popup that is on its way out no longer reacts to taps.
    Tap({5, 5});
    EXPECT_EQ(TakeEvents(), "");
    Pass(0.1);
    EXPECT_TRUE(popup);
    Pass(0.2);
    EXPECT_EQ(TakeEvents(), "gone too destroy Pause ");
    EXPECT_FALSE(popup);
}

TEST_F(Screens, EveryPopupGetsTheBackKeyAndKnowsWhetherItIsActive) {
    Popup(PopupType::Pause);
    Popup(PopupType::NoVideo);
    GameManager::OnAndroidBackButtonClicked();
    // The key goes to the popups in the order in which they were opened, and only the last one
    // sees itself as active.
    EXPECT_EQ(TakeEvents(), "back Pause back NoVideo! ");
    popups->HideActivePopupImmediately();
    Frame();
    // Drops the event of the destroyed popup, so that only the answer to the next key press
    // remains.
    TakeEvents();
    GameManager::OnAndroidBackButtonClicked();
    EXPECT_EQ(TakeEvents(), "back Pause! ");
}

TEST_F(Screens, TheLoaderLeavesWhenTheGameHasLoaded) {
    Ref<SceneObject> loader = Show(
        R"({"class": "LoaderScreen", "name": "canvasGroup", "group": true, "children": [{"piece": "p"}]})");
    // Checks at the moment of the signal whether the loader still exists: listeners must be told
    // before it is destroyed, otherwise "too late" is logged.
    LoaderScreen::OnLoaderHide.Connect(screens, [&] { events += loader ? "hidden " : "too late "; });
    Pass(2);
    // Time alone doesn't remove the loader; it waits for the message that the game has loaded.
    EXPECT_TRUE(loader);
    GameManager::OnGameLoaded();
    Pass(0.9);
    // The loader stays for at least 0.9 seconds after the message and must be gone after 1.5.
    EXPECT_EQ(TakeEvents(), "");
    Pass(0.6);
    EXPECT_EQ(TakeEvents(), "hidden ");
    EXPECT_FALSE(loader);
}

}  // namespace
