// The game in a window: what SDL reports reaches the game.

#include <SDL.h>
#include <gtest/gtest.h>

#include <utility>

#include "engine/TemporaryFolder.h"
#include "engine/audio/Recording.h"
#include "engine/core/Clock.h"
#include "engine/host/Host.h"
#include "engine/host/Overlay.h"
#include "engine/host/Window.h"
#include "engine/input/Input.h"

namespace {

// A virtual game controller.
class Pad {
public:
    // The controller is already attached and opened by the initialisers of the members. The extra
    // frame lets the game notice it before a test uses it.
    Pad() {
        EXPECT_GE(number, 0) << SDL_GetError();
        Host::NextFrame();
    }
    ~Pad() {
        // After PullOut the pointer is null, so the stick isn't closed twice.
        if (stick) SDL_JoystickClose(stick);
    }
    Pad(const Pad&) = delete;
    Pad& operator=(const Pad&) = delete;

    void Hold(SDL_GameControllerButton button = SDL_CONTROLLER_BUTTON_A) {
        SDL_JoystickSetVirtualButton(stick, button, 1);
    }
    void LetGo(SDL_GameControllerButton button = SDL_CONTROLLER_BUTTON_A) {
        SDL_JoystickSetVirtualButton(stick, button, 0);
    }
    void Tilt(float right) {
        // Maps -1 to 1 onto the range of an SDL axis; 0 lets the stick return to its centre.
        SDL_JoystickSetVirtualAxis(stick, SDL_CONTROLLER_AXIS_LEFTX, Sint16(right * 32767));
    }
    // Call this only on the controller that was added first: removing one changes the device indices of those
    // after it.
    void PullOut() {
        SDL_JoystickClose(std::exchange(stick, nullptr));
        SDL_JoystickDetachVirtual(number);
    }

private:
    // This must be declared before the stick, which is opened with this number while the members
    // are initialised.
    int number = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX,
                                           SDL_CONTROLLER_BUTTON_MAX, 0);
    SDL_Joystick* stick = SDL_JoystickOpen(number);
};

class WindowTest : public testing::Test {
protected:
    // One test calls this a second time after Host::End, to start the game again with the same
    // folder.
    void SetUp() override {
        // SDL reads this variable when its video part starts, so it must be set before
        // Host::Begin.
        setenv("SDL_VIDEODRIVER", "offscreen", 1);
        RecordSound();
        setenv("SDL_JOYSTICK_ALLOW_BACKGROUND_EVENTS", "1", 1);  // this window never has the focus
        Host::Game game;
        game.name = "Tested";
        // The profile lies in the test's own folder, so nothing is carried over from other tests.
        ASSERT_TRUE(Host::Begin({"--profile", folder.Path()}, game));
        window = static_cast<SDL_Window*>(Window::Handle());
        ASSERT_TRUE(window);
        Host::NextFrame();
    }
    void TearDown() override { Host::End(); }

    // Positions are in window pixels, counted from the top left. Motion and button data share the
    // same memory in the event, so only the part that belongs to the type is filled in. Without a
    // relative movement, a motion event stands for a window that has moved under a resting mouse.
    static void Mouse(Uint32 type, int x, int y, bool hasMoved = true) {
        SDL_Event event{};
        event.type = type;
        if (type == SDL_MOUSEMOTION) {
            event.motion.x = x;
            event.motion.y = y;
            event.motion.xrel = hasMoved;
        } else {
            event.button.button = SDL_BUTTON_LEFT;
            event.button.x = x;
            event.button.y = y;
        }
        SDL_PushEvent(&event);
    }
    // The position is a fraction of the window's size, from 0 to 1, unlike the pixels of the
    // mouse.
    static void Finger(Uint32 type, SDL_FingerID finger, float x, float y) {
        SDL_Event event{};
        event.type = type;
        event.tfinger.fingerId = finger;
        event.tfinger.x = x;
        event.tfinger.y = y;
        SDL_PushEvent(&event);
    }
    static void SendWindowEvent(SDL_WindowEventID what) {
        SDL_Event event{};
        event.type = SDL_WINDOWEVENT;
        event.window.event = Uint8(what);
        SDL_PushEvent(&event);
    }

    TemporaryFolder folder;
    SDL_Window* window = nullptr;
};

TEST_F(WindowTest, PositionsAreVirtualPixelsWhateverItsSize) {
    SDL_SetWindowSize(window, 800, 400);
    Host::NextFrame();
    // The height is 1080 and the width follows the window's shape: 800 by 400 is two to one, which
    // gives 2160.
    EXPECT_EQ(Host::ScreenSize(), Vector2(2160, 1080));
    Mouse(SDL_MOUSEMOTION, 400, 100);
    Host::NextFrame();
    // 400 of 800 pixels is half of 2160. The game counts y from the bottom, so 100 pixels below
    // the top gives 300 / 400 * 1080 = 810.
    EXPECT_NEAR(Input::PointerPosition().x, 1080, 3);
    EXPECT_NEAR(Input::PointerPosition().y, 810, 3);
    EXPECT_TRUE(Input::IsMouse());
    EXPECT_TRUE(Input::Touches().empty());

    // All three events arrive before the same frame. The game must still see them in three frames,
    // one phase each, or a quick click would be lost.
    Mouse(SDL_MOUSEBUTTONDOWN, 0, 399);
    Mouse(SDL_MOUSEMOTION, 10, 399);
    Mouse(SDL_MOUSEBUTTONUP, 10, 399);
    std::string phases;
    for (int i = 0; i < 3; ++i) {
        Host::NextFrame();
        for (const Touch& touch : Input::Touches()) phases += ToText(touch.phase) + " ";
    }
    EXPECT_EQ(phases, "Began Moved Ended ");
}

TEST_F(WindowTest, WindowsOfUnusualShapeHaveBlackBars) {
    SDL_SetWindowSize(window, 640, 480);
    Host::NextFrame();
    EXPECT_EQ(Host::ScreenSize(), Vector2(1920, 1080));
    // The picture is never narrower than 16:9, so at a width of 640 it is 360 high. That leaves
    // 120 of the 480 pixels, a bar of 60 at the top and one at the bottom.
    EXPECT_EQ(Host::ViewportArea({640, 480}), (Rect{{0, 60}, {640, 420}}));
    Mouse(SDL_MOUSEMOTION, 320, 60);
    Host::NextFrame();
    EXPECT_NEAR(Input::PointerPosition().y, 1080, 3);
    SDL_SetWindowSize(window, 1200, 360);
    Host::NextFrame();
    EXPECT_EQ(Host::ScreenSize(), Vector2(2520, 1080));
    // The widest picture is 2520 by 1080, which is 840 pixels wide at a height of 360. The bars
    // take (1200 - 840) / 2 = 180 pixels on each side, so this is the picture's left edge.
    Mouse(SDL_MOUSEMOTION, 180, 150);
    Host::NextFrame();
    EXPECT_NEAR(Input::PointerPosition().x, 0, 5);
}

TEST_F(WindowTest, PictureFillsScreensThatAreHardlyTooWide) {
    // Both shapes are just beyond the widest picture of 2.33 to 1, with about 2.37 and 2.39.
    // Instead of thin bars at the sides, a little is cut off above and below: for 2560 by 1080 the
    // picture is about 1097 high, so some 9 pixels stick out at each end.
    for (Vector2 size : {Vector2(2560, 1080), Vector2(3440, 1440)}) {
        SDL_SetWindowSize(window, int(size.x), int(size.y));
        Host::NextFrame();
        const Rect picture = Host::ViewportArea(size);
        EXPECT_NEAR(picture.min.x, 0, 1);
        EXPECT_GT(picture.min.y, -0.02f * size.y);
    }
}

TEST_F(WindowTest, FingersAreNumberedFromZero) {
    Finger(SDL_FINGERDOWN, 771, 0.25f, 0.5f);
    Finger(SDL_FINGERDOWN, 772, 0.5f, 0.5f);
    Host::NextFrame();
    Finger(SDL_FINGERUP, 771, 0.25f, 0.5f);
    Host::NextFrame();
    // The first finger's number 0 is free again, so the new finger gets it, while the second keeps
    // 1. The pointer follows the newest finger.
    Finger(SDL_FINGERDOWN, 773, 0.75f, 0.5f);
    Host::NextFrame();
    ASSERT_EQ(Input::Touches().size(), 2u);
    EXPECT_EQ(Input::Touches()[0].finger, 1);
    EXPECT_EQ(Input::Touches()[1].finger, 0);
    EXPECT_NEAR(Input::PointerPosition().x, Host::ScreenSize().x * 0.75f, 1);
    EXPECT_FALSE(Input::IsMouse());
}

TEST_F(WindowTest, AControllerAimsLikeTheMouse) {
    Pad pad;
    pad.Hold();
    Host::NextFrame();
    EXPECT_TRUE(Input::WasPointerPressed());
    const float before = Input::PointerPosition().x;
    pad.Tilt(1);
    // The button is still held, so tilting the stick drags the touch along with the cursor.
    for (int i = 0; i < 6; ++i) Host::NextFrame();
    ASSERT_TRUE(Input::IsPointerHeld());
    EXPECT_GT(Input::Touches()[0].position.x, before + 20);
    EXPECT_TRUE(Window::IsPointerDrawn()) << "the game must draw a cursor of its own for a controller";
    pad.LetGo();
    pad.Tilt(0);
    for (int i = 0; i < 3; ++i) Host::NextFrame();
    EXPECT_FALSE(Input::IsPointerHeld());
    EXPECT_NEAR(Input::PointerPosition().x, before, 1) << "the cursor must return to where the press began";
    Mouse(SDL_MOUSEMOTION, 10, 10, false);
    Host::NextFrame();
    EXPECT_TRUE(Window::IsPointerDrawn()) << "the cursor stays: the window has moved, not the mouse";
    // The position is the same as in the event before. Only the relative movement tells that the
    // mouse itself has moved now.
    Mouse(SDL_MOUSEMOTION, 10, 10);
    Host::NextFrame();
    EXPECT_FALSE(Window::IsPointerDrawn());
}

TEST_F(WindowTest, EveryControllerActsAndMayBePulledOut) {
    // The array creates the first controller first, so that is the one which PullOut may remove.
    Pad pads[2];
    // Returns whether the press was seen in the next frame and was over three frames after letting
    // go.
    auto press = [](Pad& pad) {
        pad.Hold();
        Host::NextFrame();
        const bool isSeen = Input::WasPointerPressed();
        pad.LetGo();
        for (int i = 0; i < 3; ++i) Host::NextFrame();
        return isSeen && !Input::IsPointerHeld();
    };
    EXPECT_TRUE(press(pads[0]));
    EXPECT_TRUE(press(pads[1]));
    pads[0].Hold();
    Host::NextFrame();
    const Vector2 aimed = Input::PointerPosition();
    pads[1].Tilt(1);
    // The result is ignored: the first controller still holds the pointer, so this press can't end
    // with the pointer released.
    press(pads[1]);
    EXPECT_TRUE(Input::IsPointerHeld()) << "the other controller must not release this one's button";
    EXPECT_EQ(Input::PointerPosition(), aimed) << "the other controller must not move the cursor";
    pads[1].Tilt(0);
    pads[0].PullOut();  // while its button is held
    for (int i = 0; i < 3; ++i) Host::NextFrame();
    EXPECT_FALSE(Input::IsPointerHeld());
    // The remaining controller must go on working, although its device index has changed.
    EXPECT_TRUE(press(pads[1]));
}

TEST_F(WindowTest, FingersDoNotMoveTheCursorWhileTheMouseAims) {
    Mouse(SDL_MOUSEBUTTONDOWN, 300, 200);
    Host::NextFrame();
    const Vector2 aimed = Input::PointerPosition();
    Finger(SDL_FINGERDOWN, 771, 0.75f, 0.5f);
    Finger(SDL_FINGERMOTION, 771, 0.8f, 0.5f);
    Finger(SDL_FINGERUP, 771, 0.8f, 0.5f);
    // The finger's whole gesture is queued at once, and four frames are enough to play it out
    // while the mouse button stays down.
    for (int i = 0; i < 4; ++i) Host::NextFrame();
    EXPECT_TRUE(Input::IsPointerHeld());
    EXPECT_EQ(Input::PointerPosition(), aimed);
}

TEST_F(WindowTest, AControllerPressesWhereItsPointerIsDrawn) {
    Pad pad;
    const auto push = [&pad](SDL_GameControllerButton button) {
        pad.Hold(button);
        for (int i = 0; i < 2; ++i) Host::NextFrame();
        pad.LetGo(button);
        for (int i = 0; i < 2; ++i) Host::NextFrame();
    };
    // The directional button hands the pointer to the controller and may move it. The press that
    // follows must then happen exactly where the cursor was drawn, and inside the screen.
    const auto expectAtPointer = [&](const char* when) {
        push(SDL_CONTROLLER_BUTTON_DPAD_LEFT);
        EXPECT_TRUE(Window::IsPointerDrawn()) << when;
        const Vector2 drawn = Input::PointerPosition();
        EXPECT_TRUE((Rect{{0, 0}, Host::ScreenSize()}.Contains(drawn))) << when;
        push(SDL_CONTROLLER_BUTTON_A);
        EXPECT_EQ(Input::PointerPosition(), drawn) << when;
    };
    Mouse(SDL_MOUSEMOTION, 0, 0);  // where the mouse left the window
    Host::NextFrame();
    expectAtPointer("after the mouse");
    Finger(SDL_FINGERDOWN, 771, 0.75f, 0.5f);
    Finger(SDL_FINGERUP, 771, 0.75f, 0.5f);
    for (int i = 0; i < 3; ++i) Host::NextFrame();
    EXPECT_FALSE(Window::IsPointerDrawn());
    expectAtPointer("after a finger");
    SDL_SetWindowSize(window, 1200, 360);
    Host::NextFrame();
    pad.Tilt(1);
    // The screen is 2520 wide now, so the cursor can get beyond 2300. The limit of 300 frames
    // keeps a stuck cursor from looping forever.
    for (int i = 0; i < 300 && Input::PointerPosition().x < 2300; ++i) Host::NextFrame();
    ASSERT_GE(Input::PointerPosition().x, 2300);
    pad.Tilt(0);
    // At 16:9 the screen is only 1920 wide, so the cursor's old place lies outside and it has to
    // be brought back in.
    SDL_SetWindowSize(window, 640, 360);
    Host::NextFrame();
    expectAtPointer("in a narrower window");
}

TEST_F(WindowTest, ADesktopMayTakeTheMouseAwayWhileItIsHeld) {
    Mouse(SDL_MOUSEBUTTONDOWN, 300, 200);
    Host::NextFrame();
    const Vector2 pressed = Input::PointerPosition();
    // Moves away from where the press began, so that the return of the cursor can be told from
    // standing still.
    Mouse(SDL_MOUSEMOTION, 100, 200);
    // Newer versions of SDL give the offscreen window the keyboard focus. A second window takes it away.
    SDL_DestroyWindow(SDL_CreateWindow("", 0, 0, 10, 10, 0));
    // Drops the window events queued so far, so that the game learns of the loss through the event
    // sent below.
    SDL_FlushEvent(SDL_WINDOWEVENT);
    SendWindowEvent(SDL_WINDOWEVENT_LEAVE);
    for (int i = 0; i < 3 && Input::IsPointerHeld(); ++i) {
        Host::NextFrame();
        EXPECT_FALSE(Input::WasPointerReleased()) << "losing the mouse must not count as a release";
    }
    EXPECT_FALSE(Input::IsPointerHeld());
    EXPECT_EQ(Input::PointerPosition(), pressed) << "the cursor must return to where the press began";
}

TEST_F(WindowTest, MinimisingPausesAndCancelsTouches) {
    Mouse(SDL_MOUSEBUTTONDOWN, 10, 10);
    Host::NextFrame();
    SendWindowEvent(SDL_WINDOWEVENT_MINIMIZED);
    SendWindowEvent(SDL_WINDOWEVENT_MAXIMIZED);  // a minimised window may report this too
    const double before = Clock::GameTime();
    // The clock is compared after three frames in the background, during which game time must not
    // advance at all.
    for (int i = 0; i < 3; ++i) Host::NextFrame();
    EXPECT_TRUE(Host::IsInBackground());
    EXPECT_EQ(Clock::GameTime(), before);
    SendWindowEvent(SDL_WINDOWEVENT_RESTORED);
    Host::NextFrame();
    Host::NextFrame();
    EXPECT_FALSE(Host::IsInBackground());
    EXPECT_FALSE(Input::IsPointerHeld());
    EXPECT_LT(Clock::GameTime(), before + 0.5) << "game time must stand still in the background";
}

TEST_F(WindowTest, FullScreenLastsUntilItIsLeft) {
    SDL_Event key{};
    key.type = SDL_KEYDOWN;
    key.key.keysym.sym = SDLK_F11;
    // The key switches to full screen in the first round and back in the second. Each time the
    // game is ended and started again from the same profile, which must have kept the choice.
    for (bool isFull : {true, false}) {
        SDL_PushEvent(&key);
        Host::NextFrame();
        Host::End();
        SetUp();  // starts the game again
        EXPECT_EQ(bool(SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN), isFull);
    }
}

TEST_F(WindowTest, ClosingItEndsTheGame) {
    SDL_Event event{};
    event.type = SDL_QUIT;
    SDL_PushEvent(&event);
    // NextFrame returns false to tell its caller to stop, so a quit event has to come out as its
    // result.
    EXPECT_FALSE(Host::NextFrame());
}

}  // namespace
