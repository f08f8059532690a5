// Countdown, animations, buttons and scroll strips of the screens.

#include "engine/ui/CanvasTest.h"
#include "ui/toolkit/AnimationBehaviour.h"
#include "ui/toolkit/Buttons.h"
#include "ui/toolkit/GUITimer.h"
#include "ui/toolkit/ScrollSelectBehaviour.h"
#include "ui/toolkit/ScrollUtilities.h"

namespace {

TEST(GUITimerTest, ReportsEachWholeSecondThatIsLeft) {
    GUITimer timer;
    std::vector<int> seconds;
    timer.OnTimerChanged.Connect(&timer, [&](int left) { seconds.push_back(left); });
    timer.InitializeTimer(3, true);
    // 200 steps of 0.02 make 4 seconds, one more than the timer has, so the end is passed and
    // nothing may be reported after 0.
    for (int i = 0; i < 200; ++i) timer.UpdateTimer(0.02f);
    EXPECT_EQ(seconds, (std::vector{3, 2, 1, 0}));
    EXPECT_FALSE(timer.IsTimerActive);

    struct Step {
        double from;
        float by;
        double to;
        std::vector<int> seconds;
    };
    // One step reports at most one number. From 3.2 down to 1.5 it passes both 3 and 2, but
    // reports just 3; from 3.9 to 3.4 it passes no whole second. A step beyond the end stops at 0
    // and reports 0 alone, however large it is.
    const Step steps[] = {{3.2, 1.7f, 1.5, {3}},
                          {3.9, 0.5f, 3.4, {}},
                          {3, 0, 3, {}},
                          {2, 5, 0, {0}},
                          {9, std::numeric_limits<float>::max(), 0, {0}}};
    for (const Step& step : steps) {
        // Cleared before the timer is set, so the expected lists also show that setting it reports
        // nothing.
        seconds.clear();
        timer.InitializeTimer(step.from, true);
        timer.UpdateTimer(step.by);
        EXPECT_NEAR(timer.TimerInSeconds(), step.to, 1e-6);
        EXPECT_EQ(seconds, step.seconds) << step.from;
    }
    // Set as inactive, the timer keeps its value when updated.
    timer.InitializeTimer(5, false);
    timer.UpdateTimer(1);
    EXPECT_EQ(timer.TimerInSeconds(), 5);
}

class Toolkit : public CanvasTest {};

TEST_F(Toolkit, AnimationsPlayRewindAndComplete) {
    Ref<SceneObject> shown = Show(R"({"class": "TweenerMoveAnimationBehaviour"})");
    Ref<Element> element = shown->Get<Element>();
    Ref<TweenerMoveAnimationBehaviour> move = shown->Get<TweenerMoveAnimationBehaviour>();
    auto place = [&] { return element->AnchoredPosition().x; };
    int ended = 0;
    auto end = [&] { ++ended; };
    move->Play(end);  // without a target, it ends at once
    EXPECT_EQ(ended, 1);
    move->target = element;
    element->SetAnchoredPosition({80, 0});
    Frame();
    move->to = {20, 0};
    move->Play(end);
    Pass(0.5);
    // Halfway between 80 and 20; the tolerance allows for the length of a frame.
    EXPECT_NEAR(place(), 50, 2);
    // Stopping leaves the element where it is and doesn't call the end callback, so the count
    // stays at 1.
    move->Stop();
    Pass(1);
    EXPECT_NEAR(place(), 50, 2);
    EXPECT_EQ(ended, 1);
    move->Play(end);
    Frame();
    // Completing jumps to the target position and, unlike stopping, calls the callback.
    move->Complete();
    EXPECT_EQ(place(), 20);
    EXPECT_EQ(ended, 2);

    // While the game is paused, only animations in real time run.
    move->to = {100, 0};
    Clock::SetTimeScale(0);
    move->Play(end);
    Pass(1.1);
    EXPECT_EQ(place(), 20);
    // The paused run is stopped before the mode changes. Its callback is never called, which is
    // why the final count is 3 and not 4.
    move->Stop();
    move->unscaledTime = true;
    move->Play(end);
    Pass(1.1);
    EXPECT_EQ(place(), 100);
    EXPECT_EQ(ended, 3);
}

TEST_F(Toolkit, ShowingDuringHidingEndsTheHidingFirst) {
    Ref<SceneObject> shown = Show(
        R"({"class": "AnimationBehaviourVisibility", "set": {"playOnAwake": false}, "children": [
        {"name": "a", "class": "TweenerMoveAnimationBehaviour"}, {"name": "b", "class": "TweenerMoveAnimationBehaviour"}]})");
    for (const char* name : {"a", "b"}) {
        Ref<TweenerMoveAnimationBehaviour> move = shown->Find(name)->Get<TweenerMoveAnimationBehaviour>();
        move->target = shown->Find(name)->Get<Element>();
        // Shorter than the 0.3 seconds that pass below, so the showing has time to finish.
        move->duration = 0.2f;
    }
    Ref<AnimationBehaviourVisibility> visibility = shown->Get<AnimationBehaviourVisibility>();
    visibility->animationHide = shown->Find("a")->Get<AnimationBehaviourBase>();
    visibility->animationShow = shown->Find("b")->Get<AnimationBehaviourBase>();
    std::string events;
    visibility->Hide(false, [&] { events += "hidden "; });
    Frame();
    // The hiding is still running here. Its callback has to come before Show returns, and the one
    // for showing only after its own animation; otherwise a caller would see the two out of order.
    visibility->Show(false, [&] { events += "shown "; });
    EXPECT_EQ(events, "hidden ");
    Pass(0.3);
    EXPECT_EQ(events, "hidden shown ");
    // With true, the callback runs inside the call, with no time passing.
    visibility->Hide(true, [&] { events += "at once"; });
    EXPECT_EQ(events, "hidden shown at once");
}

TEST_F(Toolkit, ScrollsToTheMiddleOfAnElement) {
    using namespace ScrollToItemInScrollRect;
    Ref<SceneObject> shown = Show(
        R"({"scroll": true, "size": [400, 100], "children": [{"name": "content", "size": [1400, 100], "children": [
        {"name": "item", "size": [100, 100], "position": [250, 0]}, {"name": "last", "size": [100, 100], "position": [650, 0]}]}]})");
    ScrollView& view = *shown->Get<ScrollView>();
    Ref<Element> item = shown->Find("item")->Get<Element>(), last = shown->Find("last")->Get<Element>();
    // The content is 1400 wide and the view 400, which leaves 1000 to scroll. The item's middle
    // lies 700 + 250 = 950 from the left edge; less half the view, that is 750, or 0.75.
    EXPECT_FLOAT_EQ(GetNormalizedPosition(view, *item, HORIZONTAL), 0.75f);
    ScrollToCenter(view, *item, HORIZONTAL);
    EXPECT_EQ(Place("item"), "910 490 1010 590");
    // The same value after scrolling: it depends on the item's place in the content, not on the
    // current scroll position.
    EXPECT_FLOAT_EQ(GetNormalizedPosition(view, *item, HORIZONTAL), 0.75f);
    // By the same sum, (700 + 650 - 200) / 1000 gives 1.15, which is limited to 1 because the
    // content ends there.
    EXPECT_EQ(GetNormalizedPosition(view, *last, HORIZONTAL), 1);
    // Content that fits can't be scrolled.
    EXPECT_EQ(NormalizeScrollDistance(view, VERTICAL, 10), 0);
    // Now 300 wide in a view of 400, so there is no distance to divide by.
    view.Content()->SetSizeDelta({300, 100});
    EXPECT_EQ(NormalizeScrollDistance(view, HORIZONTAL, 10), 0);
}

TEST_F(Toolkit, AHeldRepeatButtonKeepsTurningPages) {
    Ref<RepeatButton> button = Show(R"({"class": "RepeatButton", "size": [100, 100]})")->Get<RepeatButton>();
    int leaves = 0;
    button->OnClick.Connect(button, [&] { ++leaves; });
    // Presses the middle of the screen for the given time and returns the clicks it caused,
    // resetting the count for the next hold.
    auto hold = [&](double seconds) {
        Touch(TouchPhase::Began, {960, 540});
        Pass(seconds);
        Touch(TouchPhase::Ended, {960, 540});
        return std::exchange(leaves, 0);
    };
    EXPECT_EQ(hold(0.1), 1);
    EXPECT_NEAR(hold(1), 6, 1) << "no extra page on release";
    // A short press clicks again, so the long hold before it leaves nothing behind that swallows
    // the click on release.
    EXPECT_EQ(hold(0.1), 1);
}

TEST_F(Toolkit, StripsSelectWhatComesToTheMiddle) {
    // Written before the screen is shown, because the carousel names this blueprint for its dots.
    Write("Dot",
          R"({"class": "CarouselDotView", "size": [10, 10], "children": [{"name": "fill", "off": true}]})");
    Ref<SceneObject> shown = Show(R"({"anchor": [0, 0, 1, 1], "children": [
        {"name": "scroll", "class": "ScrollSelectBehaviour", "scroll": true, "size": [1000, 100], "children": [{"row": 100, "children": [
            {"name": "a", "size": [400, 100]}, {"name": "b", "size": [400, 100]}, {"name": "c", "size": [400, 100]}]}]},
        {"class": "CarouselView", "set": {"scroll": "scroll", "dotBlueprint": "Dot"}, "children": [
            {"name": "dotsContainer", "row": 0}, {"name": "pageText", "text": ""}]}]})");
    Ref<ScrollSelectBehaviour> strip = Ui::FindElement("scroll")->Get<ScrollSelectBehaviour>();
    std::string events;
    strip->OnSelect.Connect(strip, [&](int index) { events += ToText(index) + " "; });
    strip->OnScrollToNewPosition.Connect(strip, [&] { events += "to "; });
    strip->OnScrollEnd.Connect(strip, [&] { events += "end "; });
    // Drags from the middle of the screen in three moves, waits for the strip to come to rest and
    // returns the events since the last call, leaving the record empty.
    auto drag = [&](float way) {
        Touch(TouchPhase::Began, {960, 540});
        for (float share : {0.3f, 0.6f, 1.f}) Touch(TouchPhase::Moved, {960 + way * share, 540});
        Touch(TouchPhase::Ended, {960 + way, 540});
        Pass(0.6);
        return std::exchange(events, "");
    };
    // The order given here sets the indices that the events report.
    strip->Init({shown->Find("scroll//a")->Get<Element>(), shown->Find("scroll//b")->Get<Element>(),
                 shown->Find("scroll//c")->Get<Element>()});
    strip->ScrollTo(0, true);
    // An immediate scroll selects the item but reports neither a start nor an end of movement.
    EXPECT_EQ(std::exchange(events, ""), "0 ");
    EXPECT_EQ(Place("scroll/a"), "760 490 1160 590");

    // By default, the strip follows the drag and then rests at the nearest item.
    EXPECT_EQ(drag(-18), "");
    // Items are 400 wide with gaps of 100, so their middles are 500 apart. Moving 700 to the left
    // puts b 200 past the middle and c 300 short of it, so b is the nearest.
    EXPECT_EQ(drag(-700), "to 1 end ");
    EXPECT_EQ(Place("scroll/b"), "760 490 1160 590");
    EXPECT_EQ(Ui::FindElement("pageText")->Get<Label>()->Text(), "2/3");

    // With type "swipe", each swipe moves it by one item, but never to the hidden first one.
    Reader reader("test");
    // Changes the fields of the live strip from JSON values, so the scene needn't be built again.
    ClassOf<ScrollSelectBehaviour>().Read(strip.Get(), {{"type", "swipe"}, {"hasHiddenFirstView", true}},
                                          reader);
    // Item 0 is barred, so the strip returns to item 1. A return selects and ends as usual, but
    // "to" is missing because the target hasn't changed.
    EXPECT_EQ(drag(700), "1 end ");
    // 100 is too short for a swipe and 160 is enough. The last drag goes past the final item and
    // returns to it.
    EXPECT_EQ(drag(-100), "1 end ");
    EXPECT_EQ(drag(-160), "to 2 end ");
    EXPECT_EQ(drag(-900), "2 end ");

    // A click on a neighbouring item scrolls to it.
    auto tap = [&](float x) {
        Touch(TouchPhase::Began, {x, 540});
        Touch(TouchPhase::Ended, {x, 540});
        Pass(0.6);
        return std::exchange(events, "");
    };
    // The middle item is already selected, so nothing happens. With c in the middle, b reaches
    // from 260 to 660 and is hit at 500; afterwards c lies from 1260 to 1660 and is hit at 1420.
    EXPECT_EQ(tap(960), "");
    EXPECT_EQ(tap(500), "to 1 end ");
    EXPECT_EQ(tap(1420), "to 2 end ");

    // The mouse wheel scrolls too, unless something covers the strip.
    auto turn = [&](const char* wheel) {
        Input::SendKey(wheel, true);
        Input::SendKey(wheel, false);
        Pass(0.6);
        return std::exchange(events, "");
    };
    EXPECT_EQ(turn("WheelUp"), "to 1 end ");
    EXPECT_EQ(turn("WheelDown"), "to 2 end ");
    Ref<SceneObject> sheet = Show(R"({"anchor": [0, 0, 1, 1], "touch": "block"})");
    EXPECT_EQ(turn("WheelUp"), "");
    // The cover goes first, so that the silence of the last drag comes from the inactive strip
    // alone.
    Scene::Destroy(sheet);
    strip->SetActive(false);
    EXPECT_EQ(drag(700), "");
}

}  // namespace
