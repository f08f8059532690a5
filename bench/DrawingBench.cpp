// What a picture of a match costs before the driver gets it, and what cutting its drawings costs.

#include <GLES3/gl3.h>
#include <SDL.h>

#include <cstdlib>
#include <ctime>

#include "Figure.h"
#include "engine/core/Clock.h"
#include "engine/render/Device.h"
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

// What the processor pays for a picture of a match where no graphics card draws it.
double SecondsOfAPicture(int samples) {
    constexpr int PICTURES = 10;
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_MULTISAMPLEBUFFERS, samples > 0);
    SDL_GL_SetAttribute(SDL_GL_MULTISAMPLESAMPLES, samples);
    SDL_Window* window = SDL_CreateWindow("", 0, 0, 1920, 1080, SDL_WINDOW_OPENGL);
    double seconds = 0;
    if (window && Device::Start(1920, 1080, false, window)) {
        Device::DrawFrame();                      // cuts the drawings
        const std::clock_t start = std::clock();  // of all cores
        for (int i = 0; i < PICTURES; ++i) {
            Device::DrawFrame();
            glFinish();  // this driver may leave undone what nobody sees
        }
        seconds = double(std::clock() - start) / CLOCKS_PER_SEC / PICTURES;
    }
    Device::Stop();
    SDL_DestroyWindow(window);
    return seconds;
}

void WithoutSamples(benchmark::State& state) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    setenv("LIBGL_ALWAYS_SOFTWARE", "1", 1);
    SDL_Init(SDL_INIT_VIDEO);
    BuildMatch();
    Scene::RunFrame({});
    for (auto _ : state) {
        const double smooth = SecondsOfAPicture(4), plain = SecondsOfAPicture(0);
        if (smooth == 0 || plain == 0) state.SkipWithError("nothing can be drawn");
        Figure(state, plain / smooth, 0.5);
    }
    Scene::Close();
    SDL_Quit();
}
BENCHMARK(WithoutSamples)->Name("software_picture_without_samples_share")->Iterations(1);

}  // namespace
