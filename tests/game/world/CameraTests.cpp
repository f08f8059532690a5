/*
 * Drives a camera controller through following, moving, zooming and shaking, and checks where it
 * ends up. The fixture hangs a lens below the controller's object, so the tests read the place
 * from the controller and the visible size from the lens. A test gives an order, lets Run advance
 * the scene and the controller together, then compares. Waits shorter than an order's duration
 * look at it halfway, longer ones at its result.
 */
#include "game/world/CameraController.h"

#include "engine/SceneTest.h"

namespace {

class MatchCamera : public SceneTest {
protected:
    MatchCamera() {
        Ref<SceneObject> object = Scene::Create("camera");
        lens = Scene::Create("lens", object.Get())->Add<Camera>();
        camera = object->Add<CameraController>();
        settings.minX = settings.minY = -1000;
        settings.maxX = settings.maxY = 1000;
        camera->SetLevelSettings(settings);
        camera->SetMinOrthographicSize(540);
        camera->SetMaxOrthographicSize(1080);
    }
    // Fifty steps count as one second, so Run(0.1) makes 5. The controller is updated by hand
    // after each frame.
    void Run(double seconds) {
        for (int step = 0; step < seconds * 50; ++step) {
            Frame();
            camera->UpdateCameraController(Clock::STEP);
        }
    }
    LevelCameraSettings settings;
    Ref<Camera> lens;
    Ref<CameraController> camera;
};

TEST_F(MatchCamera, FollowsWithinItsBoundsAndStopsForAMove) {
    Ref<SceneObject> weapon = Scene::Create("weapon");
    weapon->SetPosition({400, 100, 0});
    // The offset is added to the target's position: a weapon at y = 100 puts the camera at 150.
    camera->SetTarget(weapon, {}, {0, 50}, 0.5f, false);
    Run(0.1);
    EXPECT_LT(camera->Position().x, 399);
    Run(0.6);
    EXPECT_NEAR(camera->Position().x, 400, 1);
    EXPECT_NEAR(camera->Position().y, 150, 1);
    // The weapon is far outside the level, so the camera must stop at maxX = 1000.
    weapon->SetPosition({5000, 100, 0});
    Run(0.2);
    EXPECT_FLOAT_EQ(camera->Position().x, 1000);
    // Losing the target must neither move the camera nor break its updates.
    Scene::Destroy(weapon);
    Run(0.2);
    EXPECT_FLOAT_EQ(camera->Position().x, 1000);

    int arrived = 0;
    camera->TweenMoveToPosition({-200, 0}, 0.4f, [&] { ++arrived; });
    Run(0.6);
    EXPECT_NEAR(camera->Position().x, -200, 1);
    EXPECT_EQ(arrived, 1);
}

TEST_F(MatchCamera, StaysWhereANewMatchPutsIt) {
    const std::function<void()> lastMatch[] = {
        [&] { camera->MoveAndZoomTo({500, 0}, 700, 0.3f); },
        [&] { camera->Show({500, 0}, 900, 0.3f); },
    };
    // Either order takes 0.3 s and is cut off after 0.1 s. Running a full second afterwards would
    // reveal a leftover that still pulls at the new position or size.
    for (const auto& move : lastMatch) {
        move();
        Run(0.1);
        camera->SetLevelSettings(settings);
        camera->SetScaleImmediately(1);
        camera->SetPosition({-300, 0});
        Run(1);
        EXPECT_EQ(camera->Position(), Vector2(-300, 0));
        EXPECT_FLOAT_EQ(lens->OrthographicSize(), 540);
    }
}

TEST_F(MatchCamera, KeepsGroundAndHighWeaponInThePicture) {
    for (float height : {100, 600, 950}) {
        camera->MoveAndZoomTo(300, std::max(camera->SizeToShow(height), 300.f), 0.1f);
        Run(0.5);
        const Rect seen = lens->VisibleArea();
        EXPECT_LT(seen.min.y, 0) << height;
        EXPECT_GT(seen.max.y, height + 0.2f * seen.Size().y) << height;
    }
}

TEST_F(MatchCamera, ComesCloserThanUsualAndBackWithoutALeap) {
    camera->SetScaleImmediately(1);
    camera->MoveAndZoomTo(0, 300, 0.3f);
    Run(1);
    EXPECT_NEAR(lens->OrthographicSize(), 300, 1);
    camera->SetScaleWithDuration(1, 0.4f);
    // Two steps into the way from 300 back to 540, the size must still be near 300; a jump to the
    // usual minimum would fail here.
    Run(0.04);
    EXPECT_LT(lens->OrthographicSize(), 320);
    Run(0.5);
    EXPECT_FLOAT_EQ(lens->OrthographicSize(), 540);
}

TEST_F(MatchCamera, ShowsNoMoreThanItsScalesAllow) {
    // The size is the scale times 540, kept within 540 and 1080: 1.5 gives 810, while 9 would give
    // 4860 and is cut to 1080.
    const std::pair<float, float> cases[] = {{1, 540}, {1.5f, 810}, {2, 1080}, {9, 1080}, {0, 540}};
    for (auto [scale, size] : cases) {
        camera->SetScaleImmediately(scale);
        EXPECT_FLOAT_EQ(lens->OrthographicSize(), size) << scale;
    }
    camera->SetScaleWithDuration(1, 0.5f);
    Run(0.6);
    EXPECT_FLOAT_EQ(camera->Scale(), 1);
}

TEST_F(MatchCamera, ReturnsToItsPlaceAfterShaking) {
    camera->SetPosition({300, 0});
    Run(0.1);
    const Vector3 still = lens->Object().Position();
    camera->ApplyShakeWithDuration(0.5f, 20);
    Run(0.3);
    EXPECT_NE(lens->Object().Position(), still);
    EXPECT_LT(glm::distance(lens->Object().Position(), still), 150);
    // The shake is over by now, and the exact comparison leaves no room for a remaining offset.
    Run(1);
    EXPECT_EQ(lens->Object().Position(), still);
    EXPECT_FLOAT_EQ(camera->Position().x, 300);

    camera->ApplyShakeWithDuration(0.5f, 20, CameraController::ShakeAxis::Horizontal);
    Run(0.3);
    EXPECT_NE(lens->Object().Position().x, still.x);
    EXPECT_EQ(lens->Object().Position().y, still.y);
}

}  // namespace
