// The report that is left after a crash.

#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

#include "engine/TemporaryFolder.h"
#include "engine/host/Crash.h"
#include "engine/host/Files.h"

namespace {

int Fall(volatile int* above) {
    // Each call takes some 400 bytes of stack. Adding room[0] after the call, and volatile, keep
    // the recursion from becoming a loop.
    volatile int room[100] = {*above + 1};
    return room[0] < 0 ? 0 : Fall(room) + room[0];
}
void FallForEver() {
    int first = 0;
    Fall(&first);
}

[[clang::no_sanitize("undefined")]] void CallNothing() {
    // Volatile hides the target from the compiler, so the call is really made and fails at run
    // time.
    auto* volatile nothing = reinterpret_cast<void (*)()>(16);
    nothing();
}

// Lets a forked child die and returns the report it left, or an empty string if there is none.
std::string FoundAfter(void (*death)(), int signal) {
    const TemporaryFolder folder;
    const std::string file = folder / "crash.txt";
    const pid_t game = fork();
    if (game == 0) {
        if (!std::freopen("/dev/null", "w", stderr)) _exit(1);
        std::signal(signal, SIG_DFL);  // a sanitizer has a handler of its own
        Crash::InstallHandler("Tested 1", file);
        // More events than the report keeps: with Opened last, 19 of these 30 remain, each cut to
        // 155 of its 999 letters.
        for (int i = 0; i < 30; ++i)
            Crash::RecordEvent("Hit", {{"bone", std::string(999, 'x')}, {"number", i}});
        Crash::RecordEvent(
            "Opened", {{"screen", "Menu"}, {"level", 5}, {"who", {{"id", "\xe9"}}}, {"file", "/home/me"}});
        death();
        // Reached only if death returns; the signal check below then fails.
        _exit(0);
    }
    int status = 0;
    waitpid(game, &status, 0);
    EXPECT_EQ(status & 0x7f, signal) << "the process must still die by the signal";
    return Files::Read(file).value_or("");
}

TEST(Crash, ReportsTheLastEventsAndTheStack) {
    using testing::ContainsRegex;
    EXPECT_THAT(FoundAfter(std::abort, SIGABRT),
                ContainsRegex("^Tested 1 crashed with SIGABRT.*\n(Hit x{155}\n){19}Opened Menu 5\n"));
    for (auto* death : {FallForEver, CallNothing})  // stack overflow; call of an invalid address
        EXPECT_THAT(FoundAfter(death, SIGSEGV), ContainsRegex("SIGSEGV.*\nengine-tests 0x[0-9a-f]+\n"));
}

}  // namespace
