// Gestures: the direction of a swipe, and four fingers at once.

#include "game/world/TouchManager.h"

#include "engine/SceneTest.h"

namespace {

TEST(Swipe, HasTheDirectionThatItIsWithin45DegreesOf) {
    TouchInfo::StationaryDelta = 2;
    struct Case {
        Vector2 to;
        TouchInfo::TouchMoveDirection way;
    };
    // The point (10, 9) lies about 42 degrees above the horizontal, so it still counts as right.
    // The point (0, 1) is a movement of 1, less than the stationary limit of 2, and has no
    // direction.
    for (const Case& each :
         {Case{{3, 10}, TouchInfo::UP}, Case{{-3, -10}, TouchInfo::DOWN}, Case{{10, 9}, TouchInfo::RIGHT},
          Case{{-10, 0}, TouchInfo::LEFT}, Case{{0, 1}, TouchInfo::OTHER}, Case{{0, 0}, TouchInfo::OTHER}}) {
        TouchInfo touch;
        touch.UpdatePosition(each.to);
        EXPECT_EQ(touch.GetTouchMoveDirection(), each.way) << each.to.x << ", " << each.to.y;
    }
}

TEST(FourFingers, AreReportedOnceUntilOneIsLifted) {
    Input::Clear();
    LoomSingleton<TouchManager>::Reset();
    Ref<TouchManager> touches = Scene::Create("touches")->Add<TouchManager>();
    int reports = 0;
    Connection listener = TouchManager::QuadraTouchEvent.Connect(touches, [&] { ++reports; });
    // One event is followed by two updates, so the second sees a finger that is merely held and
    // must not report again.
    auto frame = [&](int finger, TouchPhase phase) {
        Input::SendTouch(finger, phase, {100, 100});
        for (int i = 0; i < 2; ++i) {
            Input::Sample();
            touches->UpdateTouches();
        }
    };
    for (int finger = 0; finger < 4; ++finger) frame(finger, TouchPhase::Began);
    EXPECT_EQ(reports, 1);
    // Lifting and returning a single finger is enough for a second report, while the other three
    // stay down.
    frame(3, TouchPhase::Ended);
    frame(3, TouchPhase::Began);
    EXPECT_EQ(reports, 2);
    Scene::DestroyNow(&touches->Object());
    Input::Clear();
}

}  // namespace
