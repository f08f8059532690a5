// Input that arrives between two frames reaches the game in order.

#include "engine/input/Input.h"

#include <gtest/gtest.h>

namespace {

// Checks how queued touch and key events are spread over frames. The tests send events into the
// shared, static Input and then take frames from it. SampleTouches starts a new frame and returns
// its touches as finger, phase and whole x, such as "0Began5 ". Because the call itself advances
// Input, its place in a test matters, and queries after it refer to the frame it started.
std::string SampleTouches() {
    Input::Sample();
    std::string text;
    for (const Touch& touch : Input::Touches())
        text +=
            std::to_string(touch.finger) + ToText(touch.phase) + std::to_string(int(touch.position.x)) + " ";
    return text;
}

class InputTest : public testing::Test {
protected:
    // Input outlives a test, and some tests end with a finger or key still down, so it is cleared
    // on both sides.
    void SetUp() override { Input::Clear(); }
    void TearDown() override { Input::Clear(); }
};

// Four events wait before the first frame. A finger gets one phase per frame, so the two taps fill
// four frames.
TEST_F(InputTest, ATapWithinOneFrameBeginsAndEnds) {
    for (int tap = 0; tap < 2; ++tap) {
        Input::SendTouch(0, TouchPhase::Began, {5, 5});
        Input::SendTouch(0, TouchPhase::Ended, {5, 5});
    }
    EXPECT_EQ(SampleTouches(), "0Began5 ");
    EXPECT_TRUE(Input::WasPointerPressed());
    EXPECT_EQ(SampleTouches(), "0Ended5 ");
    EXPECT_TRUE(Input::WasPointerReleased());
    EXPECT_FALSE(Input::IsPointerHeld());
    EXPECT_EQ(SampleTouches(), "0Began5 ");
    EXPECT_TRUE(Input::HasPending());
    EXPECT_EQ(SampleTouches(), "0Ended5 ");
    EXPECT_EQ(SampleTouches(), "");
    EXPECT_FALSE(Input::HasPending());
}

TEST_F(InputTest, MovesAreMergedAndReleasesComeAFrameLater) {
    Input::SendTouch(0, TouchPhase::Began, {1, 0});
    Input::SendTouch(1, TouchPhase::Began, {9, 0});
    EXPECT_EQ(SampleTouches(), "0Began1 1Began9 ");
    Input::SendTouch(0, TouchPhase::Moved, {2, 0});
    Input::SendTouch(0, TouchPhase::Moved, {3, 0});
    Input::SendTouch(0, TouchPhase::Ended, {3, 0});
    // The moves to 2 and 3 collapse into the later one, and Ended waits a frame so that the move
    // isn't lost. Finger 1 sent nothing and is listed as Stationary.
    EXPECT_EQ(SampleTouches(), "0Moved3 1Stationary9 ");
    EXPECT_EQ(SampleTouches(), "0Ended3 1Stationary9 ");
    EXPECT_EQ(SampleTouches(), "1Stationary9 ");
}

TEST_F(InputTest, HidingTheWindowCancelsAllTouches) {
    Input::SendTouch(0, TouchPhase::Began, {1, 0});
    SampleTouches();
    Input::SendTouch(1, TouchPhase::Began, {2, 0});  // hasn't reached a frame yet
    Input::CancelTouches();
    // Finger 1 still gets its Began first, so the game sees a complete touch.
    EXPECT_EQ(SampleTouches(), "0Cancelled1 1Began2 ");
    EXPECT_EQ(SampleTouches(), "1Cancelled2 ");
    EXPECT_EQ(SampleTouches(), "");
}

TEST_F(InputTest, ACapturedFingerIsHiddenFromTheGameUntilLifted) {
    Input::SendTouch(0, TouchPhase::Began, {1, 0});
    SampleTouches();
    Input::Sample();
    Input::CaptureFinger(0);
    // Capturing rewrites the current frame: the game already knows the touch, so it sees it end.
    // Later events go to CapturedTouches until the finger is lifted.
    EXPECT_EQ(Input::Touches()[0].phase, TouchPhase::Cancelled);
    Input::SendTouch(0, TouchPhase::Moved, {4, 0});
    EXPECT_EQ(SampleTouches(), "");
    EXPECT_EQ(Input::CapturedTouches()[0].position.x, 4);
    Input::SendTouch(0, TouchPhase::Ended, {4, 0});
    EXPECT_EQ(SampleTouches(), "");
    Input::SendTouch(0, TouchPhase::Began, {6, 0});
    EXPECT_EQ(SampleTouches(), "0Began6 ");
    Input::CaptureFinger(0);  // in the frame in which the touch began
    EXPECT_TRUE(Input::Touches().empty());
}

TEST_F(InputTest, AKeyPressedWithinOneFrameIsReported) {
    Input::SendKey("Escape", true);
    Input::SendKey("Escape", false);
    Input::SendKey("Escape", true);
    Input::Sample();
    EXPECT_TRUE(Input::WasKeyPressed("Escape") && Input::IsKeyHeld("Escape"));
    Input::Sample();  // the release and the second press
    EXPECT_TRUE(Input::WasKeyPressed("Escape"));
    Input::Sample();
    EXPECT_FALSE(Input::WasKeyPressed("Escape"));
    EXPECT_TRUE(Input::IsKeyHeld("Escape"));
}

}  // namespace
