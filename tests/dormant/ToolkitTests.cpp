// Animations, buttons and strips that no screen uses.

#include "dormant/toolkit/Animations.h"
#include "dormant/toolkit/LocalisationTools.h"
#include "dormant/toolkit/PressedButton.h"
#include "dormant/toolkit/Strips.h"
#include "engine/host/Files.h"
#include "engine/ui/CanvasTest.h"

namespace {

class SpareToolkit : public CanvasTest {};

TEST_F(SpareToolkit, AGroupEndsWithItsLastMember) {
    Ref<SceneObject> shown = Show(
        R"({"class": "AnimationBehaviourGroup",
        "children": [{"name": "a", "group": true}, {"name": "b", "group": true}]})");
    Ref<AnimationBehaviourGroup> group = shown->Get<AnimationBehaviourGroup>();
    std::string events;
    // Without members there is nothing to wait for, so the callback comes before the fades below
    // are even started.
    group->Play([&] { events += "empty "; });
    for (const char* name : {"a", "b"}) {
        Ref<SceneObject> member = shown->Find(name);
        Ref<TweenerFadeAnimationBehaviour> fade = member->Add<TweenerFadeAnimationBehaviour>();
        fade->target = member->Get<CanvasGroup>();
        fade->duration = 0.2f;
        // The first value is the delay of the member. With fades of 0.2 seconds, "a" ends at 0.2
        // and "b" at 0.7, so at 0.3 one has vanished and the other hasn't begun. The group reports
        // its end after the later one.
        group->elements.push_back({name[0] == 'a' ? 0 : 0.5f, fade});
    }
    auto alpha = [&](const char* name) { return shown->Find(name)->Get<CanvasGroup>()->Alpha(); };
    Frame();
    group->Play([&] { events += "whole "; });
    Pass(0.3);
    EXPECT_EQ(alpha("a"), 0);
    EXPECT_EQ(alpha("b"), 1);
    EXPECT_EQ(events, "empty ");
    Pass(0.5);
    EXPECT_EQ(alpha("b"), 0);
    EXPECT_EQ(events, "empty whole ");

    group->Play([&] { events += "never "; });
    // Stopping drops the callback for good: the pass that follows is longer than the 0.7 seconds a
    // full run takes.
    group->Stop();
    Pass(1);
    EXPECT_EQ(events, "empty whole ");
}

TEST_F(SpareToolkit, AHeldButtonShrinksItsTarget) {
    Ref<SceneObject> shown = Show(
        R"({"class": "PressedButton PressedButtonAnimationEase", "name": "targetAnimation", "size": [100, 100]})");
    Ref<PressedButton> button = shown->Get<PressedButton>();
    std::string events;
    button->OnPress.Connect(button, [&] { events += "press "; });
    button->OnRelease.Connect(button, [&] { events += "release "; });
    button->OnClick.Connect(button, [&] { events += "click "; });
    Touch(TouchPhase::Began, {960, 540});
    // The finger is already down, so this second way of pressing must not raise another press.
    // Likewise, the forced release after the finger has left adds no second release.
    button->EmulatePointerDown();
    Pass(0.1);
    EXPECT_NEAR(shown->LocalScale().x, 0.95f, 0.001f);
    Touch(TouchPhase::Ended, {960, 540});
    button->UnpressForced();
    EXPECT_EQ(events, "press release click ");
    Pass(0.1);
    EXPECT_EQ(shown->LocalScale().x, 1);
}

TEST_F(SpareToolkit, StripsStopAtTheItemThatTheirMomentumReaches) {
    Ref<SceneObject> shown = Show(
        R"({"class": "AutoScrollRect", "size": [400, 100], "children": [{"size": [100, 100], "children": [
        {"name": "a", "size": [300, 100]}, {"name": "b", "size": [300, 100], "position": [400, 0]}, {"name": "c", "size": [300, 100], "position": [800, 0]}]}]})");
    Ref<AutoScrollRect> strip = shown->Get<AutoScrollRect>();
    for (const char* name : {"a", "b", "c"}) strip->AddItem(shown->Find(name)->Get<Element>());
    auto place = [&] { return strip->Content()->AnchoredPosition(); };
    // With true the strip jumps, so the place is right without a frame. Items are 400 apart, which
    // puts the content at 0, -400 and -800.
    strip->ScrollToItem(1, true);
    EXPECT_EQ(place(), Vector2(-400, 0));
    // Two steps from item 1 would lead past the end; the index stops at the last item, 2. It
    // changes at once, while the content takes time to follow.
    strip->ScrollToNextItem(false);
    strip->ScrollToNextItem(false);
    EXPECT_EQ(strip->CurrentIndex(), 2);
    Pass(4);
    EXPECT_EQ(place(), Vector2(-800, 0));

    // A fling from the last item, released between two others, goes on to the first.
    int ends = 0;
    strip->OnScrollEnd.Connect(strip, [&] { ++ends; });
    Touch(TouchPhase::Began, {900, 540});
    Touch(TouchPhase::Moved, {920, 540});
    // The finger travels 440 to the right in all, which brings the content from -800 to about
    // -360. The nearest item there is "b" at -400, so arriving at item 0 shows that the speed is
    // taken into account.
    for (float x : {980.f, 1040.f, 1100.f, 1160.f, 1220.f, 1280.f, 1340.f})
        Touch(TouchPhase::Moved, {x, 540});
    EXPECT_TRUE(strip->IsDragging());
    Touch(TouchPhase::Ended, {1340, 540});
    // The end of scrolling is reported on release, before the strip has come to rest.
    EXPECT_EQ(ends, 1);
    Pass(6);
    EXPECT_EQ(strip->CurrentIndex(), 0);
    EXPECT_EQ(place(), Vector2(0, 0));
    EXPECT_EQ(strip->GetItemIndex(shown->Find("c")->Get<Element>()), 2);
    strip->ClearItems();
    EXPECT_EQ(strip->GetNearestPositionItemIndex(0), -1);
}

TEST_F(SpareToolkit, PinsToTheSafeAreaAndReversesRows) {
    Show(R"({"anchor": [0, 0, 1, 1], "children": [
        {"name": "row", "class": "ReverseHorizontalLayoutGroup", "size": [200, 100], "children": [{"name": "first", "size": [100, 10]}, {"size": [100, 10]}]},
        {"name": "left", "anchor": [0, 0.5], "class": "PinToSafeArea"}, {"name": "right", "anchor": [1, 0.5], "class": "PinToSafeArea"},
        {"name": "all", "anchor": [0, 0, 1, 1], "class": "PinToSafeArea"}]})");
    // The row is 200 wide around the middle of the screen, from 860 to 1060. The first child takes
    // the right half because the order is reversed.
    EXPECT_EQ(Place("first"), "960 535 1060 545");
    Frame();
    for (const char* name : {"left", "right", "all"})
        Ui::FindElement(name)->Get<PinToSafeArea>()->ApplySafeArea({{96, 0}, {1824, 1080}});
    EXPECT_EQ(Place("left"), "96 540 96 540");
    EXPECT_EQ(Place("right"), "1824 540 1824 540");
    EXPECT_EQ(Place("all"), "96 0 1824 1080");
}

TEST_F(SpareToolkit, CollectsTheSignsThatAFontNeeds) {
    // The row without a key is skipped, so none of the letters of "lost" turn up. The comma tag
    // becomes a comma, and the line tag adds no sign. Signs are listed once, in order of
    // appearance, followed by those default symbols that are still absent: of "c9好" this is just
    // the 9.
    std::ofstream(folder / "signs.csv") << "a,好ab%tag_line%\n,lost\nb,b%tag_comma%好c\n";
    Ref<TextGetter> getter = Scene::Create("tool")->Add<TextGetter>();
    getter->csvFile = "signs.csv";
    getter->path = folder / "signs.txt";
    getter->defaultSymbols = "c9好";
    getter->GetText();
    EXPECT_EQ(Files::Read(getter->path), "好ab,c9");
}

}  // namespace
