/*
 * Lets a body drift to the left past the edge of the world, first in view of the camera and then
 * out of it. It may jump to the opposite edge in the second case alone.
 */
#include "dormant/duel/FloatingDeadBody.h"

#include "engine/SceneTest.h"
#include "engine/render/Renderer.h"

namespace {

class Patch : public Renderer {
public:
    static void Describe(Class<Patch>& c) { c.Extends<Renderer>(); }
    // Gives the body an extent, so that it can be in or out of view.
    Rect Bounds() const override { return Rect::Around(Flat(Object().Position()), {100, 100}); }
    void Draw(DrawList&) const override {}
};

class FloatingDeadBodyTest : public SceneTest {};

TEST_F(FloatingDeadBodyTest, ReturnsToTheOtherEdgeOnlyWhileOffScreen) {
    Ref<Camera> camera = Scene::Create("camera")->Add<Camera>();
    camera->Object().SetPosition({-6100, -400, 0});
    Ref<SceneObject> body = Scene::Create("body");
    body->Add<Patch>();
    body->SetPosition({-6050, -400, 0});
    body->Add<FloatingDeadBody>();
    Pass(1);
    // It drifts 50 units in a second and isn't moved back while the camera sees it.
    EXPECT_NEAR(body->Position().x, -6100, 2);

    camera->Object().SetPosition({0, 0, 0});
    Frame();
    EXPECT_NEAR(body->Position().x, 6000, 2);
    EXPECT_GE(body->Position().y, -550);
    EXPECT_LE(body->Position().y, -340);
}

}  // namespace
