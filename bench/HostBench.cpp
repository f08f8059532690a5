/*
 * Launches the game as a separate process through a shell, times how long it takes to answer its
 * first script command, and reports the fastest of five starts.
 */
#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <filesystem>

#include "Benchmarks.h"
#include "engine/core/Text.h"

namespace {

// Seconds from the start of the program until a frame of the game has been shown, without a graphics card.
void FirstFrame(benchmark::State& state) {
    // Found relative to the benchmark's own binary, so the working directory doesn't matter.
    const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "kestrev";
    // The process number keeps parallel runs out of each other's profile.
    const auto profile = std::filesystem::temp_directory_path() / Format("kestrev-bench-{}", getpid());
    const std::string command = Format(
        "echo wait 0.01 | SDL_VIDEODRIVER=offscreen ALSOFT_DRIVERS=null '{}' --profile '{}' --script - "
        "2>/dev/null",
        program.string(), profile.string());
    double best = 1000;
    for (auto _ : state) {
        auto start = std::chrono::steady_clock::now();
        std::FILE* game = popen(command.c_str(), "r");
        char answer[100] = "";
        if (!std::fgets(answer, sizeof(answer), game) || std::string_view(answer) != "ok\n")
            state.SkipWithError("the game didn't start");
        // The minimum leaves out delays caused by other processes. Waiting for the game to exit,
        // in pclose, isn't timed.
        best =
            std::min(best, std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        pclose(game);
    }
    std::filesystem::remove_all(profile);
    ReportAtMost(state, best, 1);
}
BENCHMARK(FirstFrame)->Name("startup_seconds_to_the_first_frame")->Iterations(5);

}  // namespace
