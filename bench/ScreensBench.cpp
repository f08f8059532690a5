/*
 * Measures how much processor time the slowest frame takes while the game's screens open one after
 * another, and reports it against a limit of 60 ms. Loading art and switching off tutorials come
 * before the clock is set, so they don't count. After the match is left, each screen is shown and
 * watched for a second.
 */
#include <ctime>

#include "Benchmarks.h"
#include "engine/host/Host.h"
#include "engine/render/ArtPreloader.h"
#include "flow/GameManager.h"
#include "flow/Kestrev.h"
#include "meta/TutorialManager.h"
#include "ui/ScreenManager.h"

namespace {

// Milliseconds of the slowest frame while screens open for the first time.
void OpenScreens(benchmark::State& state) {
    using enum GUIScreenType;
    double slowest = 0;
    std::clock_t last = 0;  // processor time, so that other programs don't matter
    // `last` survives between calls, so the first frame of a call also includes the work done
    // since the previous one, such as showing the next screen.
    const auto watch = [&](int seconds) {
        for (int i = 0; i < 60 * seconds; ++i) {
            Host::NextFrame();
            Host::DrawNow();
            const std::clock_t now = std::clock();
            slowest = std::max(slowest, 1000.0 * double(now - last) / CLOCKS_PER_SEC);
            last = now;
        }
    };
    for (auto _ : state) {
        BeginGame();
        PreloadArt();
        ArtPreloader::WaitUntilDone();
        TutorialManager::Instance()->TurnOffTutorials();
        Host::DrawNow();
        last = std::clock();
        GameManager::Instance()->LeaveMatch();
        watch(3);
        for (GUIScreenType screen : {Settings, AchievementsKestrev, StartLevelKestrev, MenuKestrev,
                                     UpgradeAbilitiesKestrev, GiftKestrev, StartStageKestrev}) {
            ScreenManager::Instance()->HideCurrentAndShow(screen);
            watch(1);
        }
        Host::End();
    }
    ReportAtMost(state, slowest, 60);
}
BENCHMARK(OpenScreens)->Name("screens_slowest_frame_milliseconds")->Iterations(1);

}  // namespace
