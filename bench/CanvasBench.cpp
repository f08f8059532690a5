// Milliseconds per frame to lay out and draw the canvas, with a match and its first popup, two menu screens
// above these, and another popup on top.

#include "Benchmarks.h"
#include "engine/host/Host.h"
#include "engine/render/FrameList.h"
#include "engine/ui/Layout.h"

namespace {

void CanvasFrame(benchmark::State& state) {
    BeginGame();
    for (const char* layout : {"IslandsKestrev", "MenuKestrev", "StartStageKestrev"}) Layouts::Make(layout);
    FrameList list;
    double fastest = INFINITE;  // the minimum counts, as other programs only add time
    for (auto _ : state) {
        const double took = MillisecondsOf([&] {
            Ui::LayOut();
            list.Begin({1920, 1080}, 1);
            Ui::Draw(list);
        });
        fastest = std::min(fastest, took);
    }
    Host::End();
    ReportAtMost(state, fastest, 0.5);
}
BENCHMARK(CanvasFrame)->Iterations(1000);

}  // namespace
