// What a picture of a match costs before the driver gets it, and what cutting its drawings costs.

#include "Figure.h"
#include "engine/core/Clock.h"
#include "engine/render/FrameList.h"
#include "engine/render/Stage.h"
#include "engine/scene/Resources.h"
#include "engine/skeleton/Skeleton.h"

namespace {

class Fighter : public Component {
public:
    static void Describe(Class<Fighter>& c) { c.Extends<Component>(); }
    void OnStep() override { Get<Skeleton>()->Step(Clock::STEP); }
};

void BuildMatch() {
    Scene::Create("Camera")->Add<Camera>()->Object().SetPosition({0, 300, -500});
    const Json place = Resources::ReadJson("places/Village/place.json");
    int order = 0;
    for (const Json& layer : place["layers"]) {
        Ref<SceneObject> sheet = Scene::Create(layer["name"]);
        auto picture = sheet->Add<Picture>();
        picture->SetSheet(true);
        picture->SetArt("places/Village/" + sheet->Name());
        picture->SetSortingLayer("Location");
        picture->SetOrder(++order);
        sheet->SetPosition({-float(layer["width"]) / 2, 0, 0});
    }
    for (float side : {-1.f, 1.f}) {
        Ref<SceneObject> fighter = Scene::Create("Fighter");
        auto puppet = fighter->Add<Skeleton>();
        puppet->SetUp("animation/skeleton", "normal", side < 0 ? "figures/RobinHood" : "figures/Magician");
        puppet->SetManual(true);
        puppet->Play(0, "idle", true);
        fighter->Add<Fighter>();
        fighter->SetPosition({600 * side, 0, 0});
    }
}

struct Costs {
    double first, later;  // milliseconds; with cutting all drawings, and without
};

Costs DrawAMatch() {
    FrameList list;
    Costs costs{0, 0};
    int frames = 0;
    Scene::Frame frame;
    frame.draw = [&] {
        double time = MillisecondsOf([&] {
            list.Begin({1920, 1080}, 1);
            Stage::Draw(list, {1920, 1080});
            list.Finish();
        });
        (frames++ ? costs.later : costs.first) += time;
    };
    costs.first += MillisecondsOf(BuildMatch);
    for (int i = 0; i < 200; ++i) Scene::RunFrame(frame);
    costs.later /= frames - 1;
    Scene::Close();
    return costs;
}

// Of the two seconds in which a match must stand.
void FirstPicture(benchmark::State& state) {
    for (auto _ : state) Figure(state, DrawAMatch().first, 300);
}
BENCHMARK(FirstPicture)->Name("match_first_picture_milliseconds")->Iterations(1);

void LaterPicture(benchmark::State& state) {
    for (auto _ : state) Figure(state, DrawAMatch().later, 2);
}
BENCHMARK(LaterPicture)->Name("match_picture_milliseconds")->Iterations(3);

}  // namespace
