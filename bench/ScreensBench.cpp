// How long a player waits after a press until the next screen is there.

#include <ctime>

#include "Figure.h"
#include "engine/host/Host.h"
#include "flow/GameManager.h"
#include "meta/TutorialManager.h"
#include "ui/ScreenManager.h"

namespace {

void Pass(int frames) {
    for (int i = 0; i < frames; ++i) {
        Host::NextFrame();
        Host::DrawNow();
    }
}

// Milliseconds that the slowest one takes, as it opens for the first time and its drawings are cut.
void OpenScreens(benchmark::State& state) {
    using enum GUIScreenType;
    constexpr int UNTIL_SHOWN = 3, SECOND = 60;  // frames
    double slowest = 0;
    for (auto _ : state) {
        BeginGame();
        TutorialManager::Instance()->TurnOffTutorials();
        GameManager::Instance()->LeaveMatch();
        Pass(3 * SECOND);
        for (GUIScreenType screen : {Settings, AchievementsKestrev, StartLevelKestrev, MenuKestrev,
                                     UpgradeAbilitiesKestrev, GiftKestrev, StartStageKestrev}) {
            const std::clock_t start = std::clock();  // whatever else the machine does
            ScreenManager::Instance()->HideCurrentAndShow(screen);
            Pass(UNTIL_SHOWN);
            slowest = std::max(slowest, 1000.0 * double(std::clock() - start) / CLOCKS_PER_SEC);
            Pass(SECOND);
        }
        Host::End();
    }
    Figure(state, slowest, 100);
}
BENCHMARK(OpenScreens)->Name("milliseconds_until_a_screen_opens")->Iterations(1);

}  // namespace
