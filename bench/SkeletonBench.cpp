// Milliseconds to pose twelve fighters and add them to the list of what is drawn in a frame.

#include "Benchmarks.h"
#include "engine/render/FrameList.h"
#include "engine/skeleton/Skeleton.h"

namespace {

std::vector<Ref<Skeleton>> Fighters() {
    std::vector<Ref<Skeleton>> fighters;
    for (const char* name : {"RobinHood", "ThorOdinson", "MadameCrumb", "KingKelp"})
        for (const char* animation : {"idle", "bow_draw", "fire"}) {
            Ref<Skeleton> fighter = Scene::Create(name)->Add<Skeleton>();
            fighter->SetUp("", "", std::string("figures/") + name);
            fighter->SetManual(true);
            fighter->Play(0, animation, true);
            fighter->Play(1, "aim", true);
            fighters.push_back(fighter);
        }
    return fighters;
}

void TwelveFighters(benchmark::State& state) {
    std::vector<Ref<Skeleton>> fighters = Fighters();
    FrameList list;
    Matrix4 middle(1);
    middle[3] = {900, 500, 0, 1};
    double fastest = INFINITE;  // the minimum counts, as other programs only add time
    for (auto _ : state) {
        const double took = MillisecondsOf([&] {
            list.Begin({1920, 1080}, 1);
            list.View(middle);
            for (const Ref<Skeleton>& fighter : fighters) {
                fighter->Step(0.02f);
                fighter->DrawAt(list, Matrix4(1), {});
            }
        });
        fastest = std::min(fastest, took);
    }
    Scene::Close();
    ReportAtMost(state, fastest, 0.2);
}
BENCHMARK(TwelveFighters);

}  // namespace
