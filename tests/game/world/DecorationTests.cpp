#include "game/world/Decorations.h"

#include "engine/SceneTest.h"
#include "engine/render/Renderer.h"

namespace {

class Patch : public Renderer {
public:
    static void Describe(Class<Patch>& c) { c.Extends<Renderer>(); }
    Rect Bounds() const override { return Rect::Around(Flat(Object().Position()), {100, 100}); }
    void Draw(DrawList&) const override {}
};

class Decorations : public SceneTest {};

TEST_F(Decorations, VehicleRaisesDustWhileItDrives) {
    Ref<SceneObject> place = Scene::Instantiate(Resources::Blueprint("locations/Space"));
    Ref<SceneObject> vehicle = &place->GetBelow<Lunohod>()->Object();
    Ref<SceneObject> dust = vehicle->Find("dust_right");
    Frame();
    EXPECT_FALSE(dust->IsActive());
    bool hasRaised = false, hasStopped = false;
    for (int step = 0; step < 3000 && !hasStopped; ++step) {
        Frame();
        hasRaised |= dust->IsActive();
        hasStopped = hasRaised && !dust->IsActive();
    }
    EXPECT_TRUE(hasRaised);
    EXPECT_TRUE(hasStopped);
}

TEST_F(Decorations, BodyComesBackOnlyWhileNobodyLooks) {
    Ref<Camera> camera = Scene::Create("camera")->Add<Camera>();
    camera->Object().SetPosition({-6100, -400, 0});
    Ref<SceneObject> body = Scene::Create("body");
    body->Add<Patch>();
    body->SetPosition({-6050, -400, 0});
    body->Add<FloatingDeadBody>();
    Pass(1);
    EXPECT_NEAR(body->Position().x, -6100, 2);

    camera->Object().SetPosition({0, 0, 0});
    Frame();
    EXPECT_NEAR(body->Position().x, 6000, 2);
    EXPECT_GE(body->Position().y, -550);
    EXPECT_LE(body->Position().y, -340);
}

}  // namespace
