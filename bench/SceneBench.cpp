// Overhead of the scene: OnFrame of 10,000 components, called by the scene and called directly.

#include "Benchmarks.h"
#include "engine/scene/Scene.h"

namespace {

constexpr int COUNT = 10'000;

class Counter : public Component {
public:
    static void Describe(Class<Counter>& c) { c.Extends<Component>(); }
    // DoNotOptimize keeps the compiler from dropping the increments, which would leave nothing to
    // time.
    void OnFrame() override { benchmark::DoNotOptimize(++frames); }
    long frames = 0;
};

void HooksOfAFrame(benchmark::State& state) {
    std::vector<Component*> bare;
    for (int i = 0; i < COUNT; ++i) bare.push_back(Scene::Create("Counter")->Add<Counter>().Get());
    // Runs one frame untimed, so that whatever happens only in a component's first frame isn't
    // measured.
    Scene::RunFrame({});
    double scene = 1000, calls = 1000;
    for (auto _ : state) {
        // The fastest run of each kind counts, because other programs can only make a run slower.
        scene = std::min(scene, MillisecondsOf([] { Scene::RunFrame({}); }));
        calls = std::min(calls, MillisecondsOf([&] {
                             for (Component* component : bare) component->OnFrame();
                         }));
    }
    Scene::Close();
    ReportAtMost(state, scene / calls, 3);
}
BENCHMARK(HooksOfAFrame)->Name("scene_frame_to_direct_calls")->Iterations(200);

}  // namespace
