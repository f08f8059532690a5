// Which element gets a touch: a button, a blocker, a scroll view, or none.

#include "engine/Logged.h"
#include "engine/render/DrawRecorder.h"
#include "engine/ui/CanvasTest.h"

namespace {

class TouchTest : public CanvasTest {
protected:
    // The buttons pressed since the last call.
    std::string Pressed() { return std::exchange(pressed, ""); }
    // Connects the buttons that exist now, so it must be called after Show. Each press adds the
    // name and a space, which is why the tests expect "top " and not "top".
    void Listen() {
        for (const Ref<Button>& button : Scene::FindAll<Button>(true)) {
            std::string name = button->Name();
            button->OnClick.Connect(button, [this, name] { pressed += name + " "; });
        }
    }
    std::string pressed;
};

// A higher order wins over the place in the list, and among equals the later element lies on top.
// The half widths are 50, 100 and 150, so 75 to the right of the centre only "middle" and "low"
// are hit, and at 125 only "low".
TEST_F(TouchTest, TheTopmostElementGetsTheTouch) {
    Show(R"({"anchor": [0, 0, 1, 1], "children": [
        {"name": "high", "order": 5, "children": [{"name": "top", "touch": "button", "size": [100, 100]}]},
        {"name": "low", "touch": "button", "size": [300, 300]},
        {"name": "middle", "touch": "button", "size": [200, 200]},
        {"name": "picture", "text": "above all", "size": [400, 400]}]})");
    Listen();
    Tap({960, 540});
    EXPECT_EQ(Pressed(), "top ");
    Tap({1035, 540});
    EXPECT_EQ(Pressed(), "middle ");
    Tap({1085, 540});
    EXPECT_EQ(Pressed(), "low ");
    EXPECT_TRUE(Ui::IsOverUi({1085, 540}));
    // Only the picture reaches as far as 175 from the centre, and a text alone takes no touches.
    EXPECT_FALSE(Ui::IsOverUi({1135, 540}));

    Ui::FindElement("high")->Get<Canvas>()->SetOrder(-1);
    Tap({960, 540});
    EXPECT_EQ(Pressed(), "middle ");
}

// A group that isn't interactable still stops the touch, so nothing is pressed. Only without
// blocksTouches does the touch fall through to the button below.
TEST_F(TouchTest, GroupsAndBlockersCanStopTouches) {
    Show(R"({"anchor": [0, 0, 1, 1], "children": [
        {"name": "under", "touch": "button", "size": [300, 300]},
        {"name": "group", "group": true, "children": [{"name": "over", "touch": "button", "size": [100, 100]}]},
        {"name": "curtain", "off": true, "anchor": [0, 0, 1, 1], "touch": "block", "hole": [40, 40]}]})");
    Listen();
    Ref<CanvasGroup> group = Ui::FindElement("group")->Get<CanvasGroup>();
    group->interactable = false;
    Tap({960, 540});
    EXPECT_EQ(Pressed(), "");
    group->blocksTouches = false;
    Tap({925, 540});
    EXPECT_EQ(Pressed(), "under ");

    group->interactable = group->blocksTouches = true;
    // This tap follows the last one at the same spot within a few frames, and "over" has only just
    // begun to take touches.
    Tap({925, 540});
    EXPECT_EQ(Pressed(), "") << "a double click must not press a button that has only just appeared";
    Ui::FindElement("group")->Object().Parent()->Find("curtain")->SetActive(true);
    // The hole is 40 wide and reaches from 940 to 980, so 960 passes through it and 985 hits the
    // curtain.
    Tap({960, 540});
    EXPECT_EQ(Pressed(), "over ");
    Tap({985, 540});
    EXPECT_EQ(Pressed(), "");
    EXPECT_TRUE(Ui::IsOverUi({5, 5}));
}

TEST_F(TouchTest, AButtonIsPressedOnlyIfTheTouchEndsOnIt) {
    Show(R"({"anchor": [0, 0, 1, 1], "children": [
        {"name": "a", "touch": "button", "size": [100, 100]}, {"name": "b", "touch": "button", "size": [100, 100], "position": [200, 0]},
        {"name": "dead", "touch": "button", "disabled": true, "size": [100, 100], "position": [-200, 0]}]})");
    Listen();
    Ref<Button> a = Ui::FindElement("a")->Get<Button>();
    Touch(TouchPhase::Began, {960, 540});
    EXPECT_TRUE(a->IsPressed());
    // The touch ends in the middle of the other button. Neither may be pressed: one has lost the
    // touch, and the other never saw it begin.
    Touch(TouchPhase::Moved, {1160, 540});
    Touch(TouchPhase::Ended, {1160, 540});
    EXPECT_EQ(Pressed(), "");
    EXPECT_FALSE(a->IsPressed());
    Touch(TouchPhase::Began, {960, 540});
    Touch(TouchPhase::Cancelled, {960, 540});
    EXPECT_EQ(Pressed(), "") << "a cancelled touch must not press the button";
    Tap({760, 540});
    EXPECT_EQ(Pressed(), "");

    // Two fingers press two buttons. A button that is hidden meanwhile isn't pressed.
    Touch(TouchPhase::Began, {960, 540}, 0);
    Touch(TouchPhase::Began, {1160, 540}, 1);
    // Hidden while the finger is still down. The button must also forget that it was held, or it
    // would look pressed when it is shown again.
    a->Object().SetActive(false);
    Touch(TouchPhase::Ended, {1160, 540}, 1);
    Touch(TouchPhase::Ended, {960, 540}, 0);
    EXPECT_EQ(Pressed(), "b ");
    EXPECT_FALSE(a->IsPressed());
}

TEST_F(TouchTest, ADragScrollsInsteadOfPressing) {
    Show(
        R"({"anchor": [0, 0, 1, 1], "children": [{"name": "strip", "scroll": true, "size": [400, 100], "children": [
        {"row": 0, "children": [{"name": "one", "touch": "button", "size": [400, 100]}, {"name": "two", "touch": "button", "size": [400, 100]}]}]}]})");
    Listen();
    Ref<ScrollView> strip = Ui::FindElement("strip")->Get<ScrollView>();
    // The row is 800 wide in a strip of 400 and starts centred, hence 0.5.
    EXPECT_EQ(strip->NormalizedPosition(), Vector2(0.5f, 0));
    strip->SetNormalizedPosition({0, 0});
    EXPECT_EQ(Place("one"), "760 490 1160 590");
    Touch(TouchPhase::Began, {1100, 540});
    Touch(TouchPhase::Moved, {1095, 540});
    Touch(TouchPhase::Moved, {1000, 560});
    EXPECT_TRUE(strip->IsDragging());
    // The strip follows from where the drag was recognised, at 1000, and not from the first touch
    // at 1100: 1000 - 900 = 100, so "one" moves from 760 to 660. The 20 upwards are ignored.
    Touch(TouchPhase::Moved, {900, 560});
    EXPECT_EQ(Place("one"), "660 490 1060 590");
    // The finger was put down on "one" and is lifted over it as well, so only the drag keeps it
    // from being pressed.
    Touch(TouchPhase::Ended, {900, 560});
    EXPECT_EQ(Pressed(), "");
    // After the drag, the strip scrolls on, slows down, and stops at its end at the latest.
    EXPECT_LT(strip->Velocity().x, -100);
    // 300 frames are five seconds, enough for the strip to come to rest.
    for (int i = 0; i < 300; ++i) Frame();
    EXPECT_LT(std::abs(strip->Velocity().x), 1);
    EXPECT_NEAR(strip->NormalizedPosition().x, 1, 0.001f);

    // Dragged beyond its end, the strip follows only a little, and springs back when released.
    Touch(TouchPhase::Began, {1100, 540});
    Touch(TouchPhase::Moved, {1080, 540});
    Touch(TouchPhase::Moved, {880, 540});
    // The gap between the strip's right edge at 1160 and the right edge of its last button. The
    // finger moves 200 from 1080 to 880, so a gap below 150 shows that the strip resists.
    const float beyond = 1160 - Ui::FindElement("two")->WorldCorners()[2].x - 960;
    EXPECT_TRUE(beyond > 20 && beyond < 150) << beyond;
    Touch(TouchPhase::Ended, {880, 540});
    for (int i = 0; i < 60; ++i) Frame();
    EXPECT_EQ(Place("two"), "760 490 1160 590");
    Tap({960, 540});
    EXPECT_EQ(Pressed(), "two ");
}

TEST_F(TouchTest, AHeldButtonSinksWithAllThatLiesOnIt) {
    WritePiece("key", {100, 50});
    WritePiece("key_pressed", {100, 50}, "data-sink=\"8\"");
    WritePiece("sign", {20, 20});
    Show(R"({"touch": "button", "name": "key", "piece": "key", "children": [{"piece": "sign"}]})");
    // Records the views among the drawn pieces, because the sinking shows in the view and not in
    // the names of the pieces.
    struct Eye : DrawRecorder {
        void View(const Matrix4& view) override { calls.push_back({"view", view, {}}); }
    };
    // The pieces that are drawn, and how far the sign is above its place at rest.
    auto seen = [] {
        Eye eye;
        Ui::Draw(eye);
        float height = 0;
        std::string names;
        for (const DrawRecorder::Call& call : eye.calls) {
            // The fourth column of the view holds the shift. The last view counts, so the sign has
            // to be drawn last.
            if (call.name == "view")
                height = call.place[3].y - 540;
            else
                names += call.name.substr(call.name.rfind('/') + 1) + " ";
        }
        return names + ToText(std::round(height));
    };
    EXPECT_EQ(seen(), "key sign 0");
    Touch(TouchPhase::Began, {960, 540});
    EXPECT_EQ(seen(), "key_pressed sign -8");
    Touch(TouchPhase::Ended, {960, 540});
    // A released button first springs a little above its place, here by 2, before it comes to
    // rest.
    Frame(0.08);
    EXPECT_EQ(seen(), "key sign 2");
    Frame(0.1);
    EXPECT_EQ(seen(), "key sign 0");
}

TEST_F(TouchTest, ScriptsPressWhatAPlayerCould) {
    Show(R"({"anchor": [0, 0, 1, 1], "children": [
        {"name": "start", "touch": "button", "size": [100, 100], "children": [{"text": "FIGHT"}]},
        {"name": "hidden", "touch": "button", "size": [50, 50], "position": [300, 0]},
        {"name": "dead", "touch": "button", "disabled": true, "size": [50, 50], "position": [-300, 0]},
        {"name": "far", "touch": "button", "size": [50, 50], "position": [3000, 0]},
        {"name": "cover", "touch": "block", "size": [100, 100], "position": [300, 0]}]})",
         "Menu");
    Listen();
    // Gives the reason for a refusal, or an empty text if the press was accepted.
    auto press = [](const char* path) {
        std::string why;
        return Ui::Press(path, why) ? "" : why;
    };
    EXPECT_EQ(press("Menu/start"), "");
    // The press works like a touch that begins and ends, so it needs frames before the button
    // reports it.
    Frame();
    Frame();
    EXPECT_EQ(Pressed(), "start ");
    EXPECT_NE(press("Menu/nothing"), "");
    EXPECT_NE(press("Other/start"), "");
    // Each refusal has another cause: "hidden" lies under the cover, "dead" is disabled, and "far"
    // is off the screen at 960 + 3000.
    EXPECT_NE(press("hidden"), "");
    EXPECT_NE(press("dead"), "");
    EXPECT_NE(press("far"), "");

    const Json dump = Ui::Dump();
    ASSERT_EQ(dump.size(), 4u);
    // x and y are the centre of the button, and the text comes from its child.
    EXPECT_EQ(dump[0], Json({{"path", "Menu/start"},
                             {"text", "FIGHT"},
                             {"x", 960.f},
                             {"y", 540.f},
                             {"width", 100.f},
                             {"height", 100.f},
                             {"touchable", true}}));
    EXPECT_EQ(dump[1]["touchable"], false);
}

}  // namespace
