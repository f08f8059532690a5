// Time to draw a frame while a player aims, three fighters against three, in a window without a graphics
// card.

#include <SDL.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <ctime>

#include "Benchmarks.h"
#include "engine/host/Host.h"
#include "engine/render/Device.h"
#include "flow/GameManager.h"
#include "flow/campaign/StagesManager.h"
#include "game/characters/Character.h"
#include "game/match/GameType.h"
#include "game/match/LevelsManager.h"
#include "game/match/ObjectsSpawner.h"
#include "game/world/LocationType.h"
#include "meta/TutorialManager.h"

namespace {

struct Costs {        // milliseconds
    double first;     // first frame, which also cuts drawings into triangles
    double gathered;  // without drawing: only collects the triangles
    double painted;   // complete frame, all cores together
};

// Processor time rather than elapsed time: the threads of the process add up, so four that work
// for 3 ms each count as 12 ms, while waiting costs nothing.
double ProcessorMilliseconds() {
    return 1000.0 * double(std::clock()) / CLOCKS_PER_SEC;
}

// Ends the running game and leaves the campaign before it chooses the fighters, because StartGame
// comes last and the match appears only some frames later.
void BeginAim() {
    Ref<LevelsManager> levels = LevelsManager::Instance();
    GameManager::Instance()->StopGame();
    StagesManager::Instance()->DeactivateStages();
    levels->FirstSelectedCharacter = levels->ObjectsSpawner()->GetCharacter(CharacterNameType::RobinHood);
    levels->SecondSelectedCharacter = levels->ObjectsSpawner()->GetCharacter(CharacterNameType::Magician);
    levels->FirstSelectedCount = levels->SecondSelectedCount = 3;
    levels->SelectedPlace = LocationType::Village;
    GameManager::Instance()->CurrentGameType = GameType::VSHuman;
    GameManager::Instance()->StartGame();
    while (!levels->CurrentLevel()) Host::NextFrame();
}

Costs MeasureFrames() {
    constexpr int FRAME_COUNT = 100;
    BeginGame();
    OpenWindow();
    TutorialManager::Instance()->TurnOffTutorials();
    BeginAim();
    // `first` holds the starting time for the moment; the subtraction below turns it into a
    // duration. The other two start at infinity, so the first measurement replaces them.
    Costs costs{ProcessorMilliseconds(), INFINITE, INFINITE};
    Device::DrawFrame();
    costs.first = ProcessorMilliseconds() - costs.first;
    // Presses and drags without letting go, so the player keeps aiming during all measured frames.
    for (const char* command : {"wait 3", "down 960 560", "wait 0.1", "move 700 400", "wait 0.5"})
        Host::Do(command);
    for (int i = 0; i < FRAME_COUNT; ++i) {  // the minimum counts, as other programs only add time
        Host::NextFrame();
        // Taken after NextFrame, so the game's own calculations aren't part of the drawing time.
        const double start = ProcessorMilliseconds();
        Device::DrawFrame();
        costs.painted = std::min(costs.painted, ProcessorMilliseconds() - start);
        costs.gathered = std::min(costs.gathered, 1000 * Device::LastFrameStatistics().cpuSeconds);
    }
    CloseWindow();
    Host::End();
    return costs;
}

void ReportFrameTime(benchmark::State& state, double Costs::* cost, double target) {
    // Measured once, by whichever of the three benchmarks runs first; the others read their field
    // from the same result.
    static const Costs costs = MeasureFrames();
    for (auto _ : state) ReportAtMost(state, costs.*cost, target);
}
BENCHMARK_CAPTURE(ReportFrameTime, first, &Costs::first, 120)
    ->Name("match_first_frame_milliseconds")
    ->Iterations(1);
BENCHMARK_CAPTURE(ReportFrameTime, gathered, &Costs::gathered, 1)
    ->Name("match_frame_without_drawing_milliseconds")
    ->Iterations(1);
BENCHMARK_CAPTURE(ReportFrameTime, painted, &Costs::painted, 11)
    ->Name("match_software_frame_milliseconds")
    ->Iterations(1);

}  // namespace

static SDL_Window* window = nullptr;

void OpenWindow() {
    // SDL reads this variable when its video part starts, so it must be set before SDL_Init.
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    SDL_Init(SDL_INIT_VIDEO);
    window = SDL_CreateWindow("", 0, 0, 1920, 1080, 0);
    // Without a window, Device::Start isn't called. A failure is only printed, and the caller
    // isn't told.
    if (!window || !Device::Start(1920, 1080, false, window))
        std::fputs("Can't open an offscreen window with OpenGL ES 3\n", stderr);
}

void CloseWindow() {
    // The reverse order of OpenWindow: the device draws into the window, and the window belongs to
    // SDL.
    Device::Stop();
    SDL_DestroyWindow(window);
    SDL_Quit();
}
