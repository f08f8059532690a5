// Which objects are drawn, in which order, and where between two physics steps.

#include "../SceneTest.h"
#include "engine/render/FrameList.h"
#include "engine/render/RenderScene.h"

namespace {

// Records where and in which order it is drawn.
class Spy : public Renderer {
public:
    static void Describe(Class<Spy>& c) { c.Extends<Renderer>(); }
    Rect Bounds() const override { return Rect::Nothing(); }
    void Draw(DrawList&) const override {
        drawn.push_back(Name());
        // Column 3 holds the translation. This is the place shown between two physics steps, which
        // can differ from the object's own position.
        places.push_back(InterpolatedTransform()[3].x);
    }
    // Only counts, so that a test can compare how often a parent and its child were asked.
    void RememberPose() override { ++remembered; }
    // Mutable because Draw is const but has to record.
    mutable std::vector<float> places;
    int remembered = 0;
    // Shared by all spies, since the order between different objects is what matters. It outlives
    // a test, so the fixture clears it.
    static inline std::vector<std::string> drawn;
};

class Mover : public Component {
public:
    static void Describe(Class<Mover>& c) { c.Extends<Component>(); }
    // Each is optional and checked before its call, because calling an empty std::function throws.
    std::function<void(SceneObject&)> inStep, inFrame, afterFrame;
    void OnStep() override {
        if (inStep) inStep(Object());
    }
    void OnFrame() override {
        if (inFrame) inFrame(Object());
    }
    void OnAfterFrame() override {
        if (afterFrame) afterFrame(Object());
    }
};

void Shift(SceneObject& object, float by) {
    object.SetPosition(object.Position() + Vector3(by, 0, 0));
}

class StageTest : public SceneTest {
protected:
    StageTest() {
        Spy::drawn.clear();
        camera = Scene::Create("Camera");
        camera->Add<Camera>();
    }
    static Ref<Spy> Add(const std::string& name, const Ref<SceneObject>& parent = nullptr) {
        return Scene::Create(name, parent)->Add<Spy>();
    }
    // Runs and draws frames. By default there are more of them than physics steps.
    void Show(int frames, double rate = 60) {
        for (int i = 0; i < frames; ++i) {
            Scene::Frame frame;
            frame.realSeconds = 1 / rate;
            frame.draw = [this] {
                // Begin starts the list over in each frame, so after Show it holds the last frame
                // only.
                list.Begin({1920, 1080}, 1);
                RenderScene::Draw(list, {1920, 1080});
            };
            Scene::RunFrame(frame);
        }
    }
    // The largest change of speed from one frame to the next, without the first frames.
    static float Jerk(const std::vector<float>& places) {
        float worst = 0;
        // The second difference is 0 at constant speed: 0, 10, 20 gives 0, while 0, 10, 25 gives
        // 5. Fewer than 14 places leave nothing to measure, and the result is 0.
        for (std::size_t i = 12; i + 1 < places.size(); ++i)
            worst = std::max(worst, std::abs(places[i + 1] - 2 * places[i] + places[i - 1]));
        return worst;
    }
    Ref<SceneObject> camera;
    FrameList list;
};

}  // namespace

TEST_F(StageTest, SortsByLayerOrderDepthAndAge) {
    Add("older");
    Ref<Spy> old = Add("old"), far = Add("far"), above = Add("above"), top = Add("top");
    // A greater z is farther away and is drawn earlier, so "far" comes before the older objects.
    far->Object().SetPosition({0, 0, 10});
    above->SetOrder(1);
    // By depth alone this would be drawn first of its layer, but its order of 1 counts before
    // depth.
    above->Object().SetPosition({0, 0, 99});
    top->SetSortingLayer("Overlayer");
    Ref<Spy> low = Add("low");
    low->SetSortingLayer("Location");
    // An order of 50 doesn't lift it above the other layers, since the layer counts first.
    low->SetOrder(50);
    Add("off")->Object().SetActive(false);
    Add("disabled")->SetEnabled(false);
    Ref<Spy> held = Add("held");
    // A renderer drawn by another is left out of the sorted list, so "held" is missing from the
    // first result.
    held->SetDrawnBy(old);
    Show(1);
    EXPECT_EQ(Spy::drawn, (Texts{"low", "far", "older", "old", "above", "top"}));

    Spy::drawn.clear();
    // "top" now shares a layer with "low" and comes first, because its order of 0 is below 50.
    Renderer::SetSortingLayerRecursively(top->Object(), "Location");
    Scene::DestroyNow(&old->Object());  // "held" is drawn by itself again
    Show(1);
    EXPECT_EQ(Spy::drawn, (Texts{"top", "low", "far", "older", "held", "above"}));

    Add("lost")->SetSortingLayer("Nowhere");
    Show(1);
    EXPECT_EQ(TakeErrors(), (Texts{"no sorting layer is called \"Nowhere\""}));
}

TEST_F(StageTest, DrawsStepsSmoothly) {
    // The feather has no mover of its own and moves only through its parent, so it's smooth only
    // if the parent's motion is interpolated for it too.
    Ref<Spy> arrow = Add("arrow"), feather = Add("feather", &arrow->Object());
    auto mover = arrow->Object().Add<Mover>();
    mover->inStep = [](SceneObject& object) { Shift(object, 12); };
    for (double rate : {60.0, 144.0, 35.0}) {
        // The objects keep moving from one rate to the next. Places left from the previous rate
        // would show a change of speed where the two runs meet.
        arrow->places.clear();
        feather->places.clear();
        Show(60, rate);
        EXPECT_LT(Jerk(arrow->places), 0.01f) << rate;
        EXPECT_LT(Jerk(feather->places), 0.01f) << rate;
        // A step of 12 at 50 steps a second makes 600 units a second: 10 per frame at 60 frames a
        // second, and about 17.1 at 35.
        EXPECT_NEAR(arrow->places[50] - arrow->places[49], 600 / rate, 0.01) << rate;
    }
    EXPECT_EQ(arrow->remembered, feather->remembered);
    // The three runs last about 1 + 0.42 + 1.71 seconds, which is some 156 physics steps.
    EXPECT_GT(arrow->remembered, 60);
}

TEST_F(StageTest, BackgroundsMoveSmoothlyWithACameraMovedInSteps) {
    Ref<Spy> hill = Add("hill");
    camera->Add<Mover>()->inStep = [](SceneObject& object) { Shift(object, 12); };
    auto follow = hill->Object().Add<Mover>();
    follow->afterFrame = [this](SceneObject& object) {
        // The camera's position jumps by 12 per step, so the hill is set in jumps of 9.6, and some
        // frames set no new place. Drawing has to even this out although the hill is placed after
        // each frame and not in a step.
        object.SetPosition({camera->Position().x * 0.8f, 0, 0});
    };
    Show(60);
    EXPECT_LT(Jerk(hill->places), 0.01f);
}

TEST_F(StageTest, DoesNotInterpolateWhatMovesInEachFrame) {
    Ref<Spy> sign = Add("sign"), cloud = Add("cloud");
    std::vector<float> real, clouds;
    sign->Object().Add<Mover>()->inFrame = [&](SceneObject& object) {
        Shift(object, 300 * Clock::DeltaTime());
        real.push_back(object.Position().x);
    };
    cloud->Object().Add<Mover>()->afterFrame = [&](SceneObject& object) {
        Shift(object, 300 * Clock::DeltaTime());
        clouds.push_back(object.Position().x);
    };
    Show(60);
    // Compares exactly: each drawn place must be the very position set in that frame, with nothing
    // blended in from an earlier one.
    EXPECT_EQ(sign->places, real);
    // Skips the first frames, in which the cloud is still interpolated: only a frame without a physics step
    // shows the renderer that the cloud moves in every frame.
    EXPECT_TRUE(std::equal(cloud->places.begin() + 12, cloud->places.end(), clouds.begin() + 12));
}

TEST_F(StageTest, DoesNotInterpolateJumps) {
    Ref<Spy> wizard = Add("wizard");
    int steps = 0;
    wizard->Object().Add<Mover>()->inStep = [&](SceneObject& object) {
        // Frames between steps 19 and 20 must not show a place on the way from 0 to 900. The 40
        // frames cover about 33 steps, so both this jump and the deactivation at step 30 are
        // reached.
        if (++steps == 20) object.SetPosition({900, 0, 0});
        if (steps == 30) object.SetActive(false);
    };
    Show(40);
    for (float place : wizard->places) EXPECT_TRUE(place == 0 || place == 900) << place;

    // The same holds for an object that was inactive and is activated elsewhere.
    wizard->places.clear();
    // The step count is past 30 by now, so the mover leaves the object alone. Any place between
    // 900 and 1000 would come from interpolating with the pose before it was hidden.
    wizard->Object().SetPosition({1000, 0, 0});
    wizard->Object().SetActive(true);
    Show(5);
    EXPECT_THAT(wizard->places, testing::Each(1000));
}

// If objects weren't interpolated while they turn over, a weapon would leave the hand that spins it.
TEST_F(StageTest, MovesOnSmoothlyWhileItTurnsOver) {
    Ref<Spy> hatchet = Add("hatchet");
    int steps = 0;
    hatchet->Object().Add<Mover>()->inStep = [&](SceneObject& object) {
        Shift(object, 12);
        // Mirrors the object in every third step. The count goes up here, so the next line already
        // uses the new one: its angles run through 170, 340, 510 and 0.
        object.SetLocalScale({++steps % 3 ? 1 : -1, 1, 1});
        object.SetAngle(float(steps % 4) * 170);
    };
    Show(60);
    EXPECT_LT(Jerk(hatchet->places), 0.01f);
}

TEST_F(StageTest, WorldToScreenMatchesWhatIsDrawn) {
    Ref<Camera> eye = camera->Get<Camera>();
    camera->SetPosition({100, 300, -500});
    eye->SetOrthographicSize(1080);
    Rect seen = eye->VisibleArea();
    // The orthographic size is half the visible height, so 1080 shows 2160 units, or 2 units per
    // pixel on a screen 1080 high.
    EXPECT_FLOAT_EQ(seen.Size().y, 2160);
    EXPECT_EQ(seen.Center(), Vector2(100, 300));
    Vector3 corner = eye->WorldToScreen({seen.min, 0});
    EXPECT_EQ(Vector2(corner), Vector2(0));
    // The corner keeps the depth that WorldToScreen gave it, so the way back ends at z = 0 again.
    EXPECT_EQ(eye->ScreenToWorld(corner), Vector3(seen.min, 0));
    EXPECT_EQ(Camera::Main(), eye);

    // Pictures are drawn where WorldToScreen says.
    auto square = Art::FromSvg("<svg viewBox='0 0 10 10'><rect width='10' height='10'/></svg>", "square");
    auto picture = Scene::Create("square")->Add<Picture>();
    picture->SetDrawing(square.get());
    // A shadow would add corners of its own, and the count below expects just the four of the
    // square.
    picture->SetShadow(false);
    picture->Object().SetPosition({400, 200, 0});
    Show(1);
    ASSERT_EQ(list.Corners().size(), 4u);
    Rect drawn = Rect::Nothing();
    for (const ArtVertex& vertex : list.Corners()) drawn.Add(vertex.position);
    Rect bounds = picture->Bounds();
    // In SVG y points down, in the world up: the object's position is the top left corner, and the
    // square reaches from 200 down to 190.
    EXPECT_EQ(bounds, (Rect{{400, 190}, {410, 200}}));
    EXPECT_NEAR(Distance(drawn.min, Vector2(eye->WorldToScreen({bounds.min, 0}))), 0, 0.01f);
    EXPECT_NEAR(Distance(drawn.max, Vector2(eye->WorldToScreen({bounds.max, 0}))), 0, 0.01f);

    eye->SetViewportHeight(0.5f);
    Show(1);
    ASSERT_EQ(list.Corners().size(), 12u) << "two black bands must be added, above and below";
    // Half of 1080 is 540, which leaves 540 for the two bands, so the picture starts 270 above the
    // bottom edge.
    EXPECT_EQ(eye->WorldToScreen({eye->VisibleArea().min, 0}).y, 270);
    EXPECT_NEAR(eye->ScreenToWorld(eye->WorldToScreen({bounds.min, 0})).y, bounds.min.y, 0.01f);
    drawn = Rect::Nothing();
    // The bands come after the picture in the list, so the first four corners are still the
    // square's.
    for (const ArtVertex& vertex : list.Corners().first(4)) drawn.Add(vertex.position);
    EXPECT_NEAR(Distance(drawn.min, Vector2(eye->WorldToScreen({bounds.min, 0}))), 0, 0.01f);

    eye->SetViewportHeight(1);
    // The view is 3840 wide around x = 100 and ends at 2020, so 5000 is well outside.
    picture->Object().SetPosition({5000, 0, 0});
    Show(1);
    EXPECT_TRUE(list.Corners().empty());  // out of sight
}

TEST_F(StageTest, PicturesShowTurnAndHideTheirParts) {
    auto mill = Art::FromSvg(
        "<svg viewBox='-50 -50 100 100'><rect x='-5' y='0' width='10' height='50'/>"
        "<g id='vanes' transform='translate(0 -10)'><rect width='20' height='2'/>"
        "<g id='flag' opacity='0'><rect x='18' width='2' height='2'/></g></g></svg>",
        "mill");
    auto picture = Scene::Create("mill")->Add<Picture>();
    picture->SetDrawing(mill.get());
    picture->SetShadow(false);
    auto drawn = [&] {
        Show(1);
        Rect around = Rect::Nothing();
        // Moves the origin to the middle of the 1920 x 1080 screen, where the object stands, so
        // the results can be compared with the drawing's own coordinates.
        for (const ArtVertex& vertex : list.Corners()) around.Add(vertex.position - Vector2(960, 540));
        return around;
    };
    // The mast covers y from -50 to 0. The vanes are shifted by -10 in SVG, which is 10 up here,
    // and give the right and upper edges, 20 and 10.
    EXPECT_EQ(drawn(), (Rect{{-5, -50}, {20, 10}}));
    picture->TurnPart("vanes", 90);
    Rect turned = drawn();
    // The vane of length 20 now points up from its joint at y = 10 and ends at 30. The right edge
    // falls back to the mast's 5.
    EXPECT_NEAR(turned.max.y, 30, 0.001f);
    EXPECT_NEAR(turned.max.x, 5, 0.001f);
    picture->ShowPart("flag", true);
    // The list still holds the frame before ShowPart: four corners each for the mast and the
    // vanes. The flag's four appear only when the next frame is drawn.
    EXPECT_EQ(list.Corners().size(), 8u);
    drawn();
    EXPECT_EQ(list.Corners().size(), 12u);
    picture->ShowPart("vanes", false);  // also hides the flag, which is part of the vanes
    drawn();
    EXPECT_EQ(list.Corners().size(), 4u);

    picture->SetDrawing(mill.get(), "vanes");  // the vanes alone: their joint is at the object's position
    // Setting a drawing starts its parts afresh: the vanes are visible and unturned again, though
    // they were hidden and turned by 90 before.
    EXPECT_EQ(drawn(), (Rect{{0, -2}, {20, 0}}));
}
