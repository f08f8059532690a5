// Hits fighters of each build, on flat ground and beside a step, facing right and left. If KESTREV_PICTURES
// names a folder, images of the fall are saved there.

#include <cstdlib>

#include "Arena.h"
#include "engine/render/Device.h"
#include "engine/render/DrawList.h"

namespace {

// Strikes four fighters at once and follows their hips for 200 steps, through the fall and until
// they are up again. Each HitCase sets the side they face, the bone that is hit and whether a step
// lies behind them. The measurements need no graphics. Only with a picture folder does the fixture
// start a device and a camera, and Take then gives the ground boxes something visible, draws a
// frame and saves it.
class GroundPicture : public Renderer {
public:
    static void Describe(Class<GroundPicture>& c) { c.Extends<Renderer>(); }
    Rect Bounds() const override { return Object().Get<BoxCollider>()->Bounds(); }
    void Draw(DrawList& list) const override {
        const Rect box = Bounds();
        const std::uint32_t ink = PackColor(Color::FromHex("#2B6B5C"));
        const ArtVertex corners[] = {
            {box.min, ink}, {{box.max.x, box.min.y}, ink}, {box.max, ink}, {{box.min.x, box.max.y}, ink}};
        // Both triangles share the diagonal from box.min to box.max, and together they fill the
        // box.
        const std::uint32_t triangles[] = {0, 1, 2, 0, 2, 3};
        list.Triangles(corners, triangles);
    }
};

struct HitCase {
    bool isMirrored, hasStep;
    const char* bone;
};

class Playground : public ArenaTest, public testing::WithParamInterface<HitCase> {
protected:
    Playground() {
        // Without a folder, the test runs the same steps and checks but opens no device.
        if (!folder || !Device::Start(1920, 1080, true)) return;
        Ref<Camera> camera = Scene::Create("Camera")->Add<Camera>();
        camera->background = Color::FromHex("#B8D98F");
        camera->SetOrthographicSize(440);
        camera->Object().SetPosition({0, 250, 0});
    }
    ~Playground() override {
        if (folder) Device::Stop();
    }
    void Take(const std::string& moment) {
        if (!folder) return;
        // Take runs many times in a test, so boxes that already have a picture are skipped.
        for (const Ref<BoxCollider>& box : Scene::FindAll<BoxCollider>())
            if (box->Object().LayerName() == "Ground" && !box->Get<GroundPicture>())
                box->Object().Add<GroundPicture>()->SetSortingLayer("Location");
        Device::DrawFrame();
        const HitCase& p = GetParam();
        Device::SaveScreenshot(Format("{0}/{1}{2}_{3}_{4}.png", folder, p.bone, p.hasStep ? "_step" : "",
                                      p.isMirrored ? "left" : "right", moment));
    }
    // Null if the variable isn't set. As a member initializer it runs before the constructor's
    // body, which already reads it.
    const char* folder = std::getenv("KESTREV_PICTURES");
};

TEST_P(Playground, NothingTwitchesSnapsOrFloats) {
    const HitCase& hitCase = GetParam();
    // Points behind the fighter: those who face right (not mirrored) get their step at x - 150,
    // the others at x + 150.
    const float back = hitCase.isMirrored ? 1 : -1;
    std::vector<Ref<Character>> fighters;
    for (const char* name : {"RobinHood", "ThorOdinson", "MadameCrumb", "KingKelp"}) {
        // Gives x = -560, -185, 190 and 565, so that the fighters fall side by side.
        const float x = -560 + 375 * float(fighters.size());
        fighters.push_back(Join(2, name, x));
        fighters.back()->SetIsFlipped(hitCase.isMirrored);
        if (!hitCase.hasStep) continue;
        Ref<SceneObject> step = Scene::Create("Step");
        step->SetLayer("Ground");
        step->SetPosition({x + back * 150, 0, 0});
        step->Add<BoxCollider>()->Set({80, 60});
    }
    Pass(0.5);
    Take("00");
    for (const Ref<Character>& fighter : fighters) Strike(fighter, hitCase.bone, 20);

    constexpr float FASTEST = 30;  // world units per step; the puppet strings pull fighters up quickly
    std::vector<Vector2> last;
    // Starts at infinity, so a fighter who never goes into ragdoll fails the check after the loop.
    std::vector<float> lowest(fighters.size(), INFINITE);
    for (const Ref<Character>& fighter : fighters) last.push_back(Hips(fighter));
    for (int step = 1; step <= 200; ++step) {
        Frame();
        // Numbers the pictures by tens of steps with two digits: step 10 gives "01", step 130
        // gives "13" and step 200 gives "20".
        if (step % 10 == 0) Take(Format("{0}{1}", step / 100, step / 10 % 10));
        for (std::size_t i = 0; i < fighters.size(); ++i) {
            const Vector2 hips = Hips(fighters[i]);
            EXPECT_LT(Distance(hips, last[i]), FASTEST)
                << fighters[i]->Name() << ": hips jumped too far in step #" << step;
            EXPECT_GT(hips.y, 0) << fighters[i]->Name() << ": hips below the ground in step #" << step;
            last[i] = hips;
            // Only heights during the ragdoll count; a low pose in an animation doesn't prove a
            // fall.
            if (fighters[i]->IsInRagdoll()) lowest[i] = std::min(lowest[i], hips.y);
        }
    }
    for (std::size_t i = 0; i < fighters.size(); ++i) {
        // With a step behind him, a fighter may come to lie on it, so his hips may stay higher.
        EXPECT_LT(lowest[i], hitCase.hasStep ? 120 : 60)
            << fighters[i]->Name() << ": never lay on the ground";
        EXPECT_FALSE(fighters[i]->IsInRagdoll());
    }
    EXPECT_EQ(level->TurnActiveActions(), 0);
}

INSTANTIATE_TEST_SUITE_P(All, Playground,
                         testing::Values(HitCase{false, false, "head"}, HitCase{true, false, "body"},
                                         HitCase{false, false, "thigh_r"}, HitCase{true, false, "thigh_l"},
                                         HitCase{false, true, "body"}, HitCase{true, true, "head"}),
                         [](const auto& info) {
                             // Test names may hold only letters and digits, so both thighs, with
                             // their underscore, become "Legs": "thigh_l" mirrored gives
                             // "LegsLeft". The names must also differ from each other.
                             const HitCase& p = info.param;
                             return Format("{0}{1}{2}", p.bone[0] == 't' ? "Legs" : p.bone,
                                           p.isMirrored ? "Left" : "Right", p.hasStep ? "Step" : "");
                         });

}  // namespace
