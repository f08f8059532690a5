// Prints one line per benchmark: its name, value and target, and "ok" if the value reaches the target, else
// "short". For a benchmark without a target, prints its name and time.

#include <benchmark/benchmark.h>

#include <cstdio>
#include <string_view>

#include "Benchmarks.h"

namespace {

// Returns why a benchmark was skipped, or "". Version 1.8 of Google Benchmark renamed the field.
const std::string& SkipReason(const auto& run) {
    if constexpr (requires { run.error_message; })
        return run.error_message;
    else
        return run.skip_message;
}

class ResultPrinter : public benchmark::BenchmarkReporter {
public:
    bool ReportContext(const Context&) override { return true; }
    void ReportRuns(const std::vector<Run>& runs) override {
        for (const Run& run : runs) {
            auto value = run.counters.find("value"), target = run.counters.find("target");
            if (!SkipReason(run).empty())
                std::printf("%s - - short: %s\n", run.benchmark_name().c_str(), SkipReason(run).c_str());
            else if (value != run.counters.end() && target != run.counters.end())
                std::printf("%s %.3g %.3g %s\n", run.benchmark_name().c_str(), double(value->second),
                            double(target->second),
                            (run.counters.contains("atLeast") ? value->second >= target->second
                                                              : value->second <= target->second)
                                ? "ok"
                                : "short");
            else
                std::printf("%s %.4g %s\n", run.benchmark_name().c_str(), run.GetAdjustedRealTime(),
                            benchmark::GetTimeUnitString(run.time_unit));
        }
        std::fflush(stdout);  // so that each line appears at once, also in a file
    }
};

}  // namespace

int main(int argc, char** argv) {
    if (argc == 2 && std::string_view(argv[1]) == "--play") return PlayDuels();
    if (argc >= 3 && std::string_view(argv[1]) == "--balance") {
        auto number = [&](int i) { return i < argc ? std::atoi(argv[i]) : 0; };
        return PlayBalance(number(2), number(3), number(4));
    }
    if (argc >= 3 && std::string_view(argv[1]) == "--two-players") {
        auto number = [&](int i) { return i < argc ? std::atoi(argv[i]) : 0; };
        return PlayTwo(number(2), number(3), number(4));
    }
    if (argc >= 3 && std::string_view(argv[1]) == "--campaign") {
        auto number = [&](int i) { return i < argc ? std::atoi(argv[i]) : 0; };
        return PlayCampaign(number(2), number(3), number(4), number(5));
    }
    if (argc == 4 && std::string_view(argv[1]) == "--without-aim")
        return PlayWithoutAim(std::atoi(argv[2]), std::atoi(argv[3]));
    if (argc >= 3 && std::string_view(argv[1]) == "--simulate-player")
        return SimulatePlayer(std::atoi(argv[2]), argc > 3 ? std::atoi(argv[3]) : 1);
    if (argc >= 3 && std::string_view(argv[1]) == "--playthrough")  // more arguments: a worker process
        return RunPlaythrough(std::atoi(argv[2]), argc == 3);
    benchmark::Initialize(&argc, argv);
    if (benchmark::ReportUnrecognizedArguments(argc, argv)) return 1;
    ResultPrinter printer;
    benchmark::RunSpecifiedBenchmarks(&printer);
}
