// Milliseconds that the canvas takes in each frame: the menu above its companion, and a popup above both.

#include <chrono>

#include "Figure.h"
#include "engine/render/FrameList.h"
#include "engine/ui/Layout.h"

namespace {

void CanvasFrame(benchmark::State& state) {
    for (const char* layout : {"IslandsKestrev", "MenuKestrev", "StartStageKestrev", "Pause"})
        Layouts::Make(layout);
    FrameList list;
    double fastest = INFINITE;  // whatever else the machine does only adds to it
    for (auto _ : state) {
        auto begin = std::chrono::steady_clock::now();
        Ui::LayOut();
        list.Begin({1920, 1080}, 1);
        Ui::Draw(list);
        std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - begin;
        fastest = std::min(fastest, took.count());
    }
    Scene::Close();
    Figure(state, fastest, 0.5);
}
BENCHMARK(CanvasFrame);

}  // namespace
