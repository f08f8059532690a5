// Twelve fighters on the stage: what a step costs, and what it costs to draw them.

#include <benchmark/benchmark.h>

#include "engine/render/DrawList.h"
#include "engine/skeleton/Skeleton.h"

namespace {

class Counter : public DrawList {
public:
    long parts = 0;
    void Part(const Art&, int, const Matrix4&, Color) override { ++parts; }
    void Group(const Art&, int, const Matrix4&, Color) override { ++parts; }
    void Silhouette(const Art&, int, const Matrix4&, Color, std::span<const int>) override { ++parts; }
    void Triangles(std::span<const ArtVertex>, std::span<const std::uint32_t>, const Matrix4&,
                   Color) override {}
    void Glyphs(std::span<const GlyphVertex>, const Matrix4&, Color) override {}
    void Clip(const Rect&) override {}
    void View(const Matrix4&) override {}
    float PixelsPerUnit(const Matrix4&) const override { return 1; }
};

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

void TwelveFightersPosed(benchmark::State& state) {
    std::vector<Ref<Skeleton>> fighters = Fighters();
    for (auto _ : state)
        for (const Ref<Skeleton>& fighter : fighters) fighter->Step(0.02f);
    Scene::Close();
}
BENCHMARK(TwelveFightersPosed)->Unit(benchmark::kMicrosecond);

void TwelveFightersDrawn(benchmark::State& state) {
    std::vector<Ref<Skeleton>> fighters = Fighters();
    Counter list;
    for (auto _ : state)
        for (const Ref<Skeleton>& fighter : fighters) fighter->Draw(list);
    state.counters["parts"] = benchmark::Counter(double(list.parts), benchmark::Counter::kAvgIterations);
    Scene::Close();
}
BENCHMARK(TwelveFightersDrawn)->Unit(benchmark::kMicrosecond);

}  // namespace
