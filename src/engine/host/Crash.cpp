#include "engine/host/Crash.h"

#include <execinfo.h>
#include <fcntl.h>
#include <link.h>
#include <ucontext.h>
#include <unistd.h>

#include <cerrno>
#include <charconv>
#include <csignal>
#include <cstring>

namespace {

// The signal handler allocates no memory, as the crash may have happened during an allocation. So all that it
// needs is stored here in advance.
template <std::size_t SIZE>
struct Line {
    char text[SIZE] = {};
    void Set(std::string_view content) { text[content.copy(text, SIZE - 1)] = 0; }
};
Line<100> headline;
Line<4096> reportFile;
Line<160> events[20];  // a ring buffer: the newest event overwrites the oldest
std::size_t next = 0;
int report = -1;

void Say(std::string_view text) {
    for (int to : {report, STDERR_FILENO}) [[maybe_unused]]
        ssize_t written = write(to, text.data(), text.size());
}

// Writes a code address as "kestrev 0x1a2b". Leaves out folders, as they may contain the player's name.
void WriteCodeAddress(char* address) {
    dl_find_object code{};  // dladdr could block: it waits for a thread that is loading a library
    const bool isKnown = _dl_find_object(address, &code) == 0;
    const std::string_view library = isKnown ? code.dlfo_link_map->l_name : "?",
                           path = library.empty() ? program_invocation_short_name : library;
    const std::uintptr_t begin = isKnown ? code.dlfo_link_map->l_addr : 0;
    char number[20];
    const char* end =
        std::to_chars(number, std::end(number), reinterpret_cast<std::uintptr_t>(address) - begin, 16).ptr;
    Say(path.substr(path.rfind('/') + 1));
    Say(" 0x");
    Say({number, end});
    Say("\n");
}

void HandleCrash(int signal, siginfo_t*, void* context) {
    report = open(reportFile.text, O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
    Say(headline.text);
    Say(sigabbrev_np(signal));
    Say(". The last events:\n");
    for (std::size_t i = 0; i < std::size(events); ++i)
        if (const char* event = events[(next + i) % std::size(events)].text; *event) {
            Say(event);
            Say("\n");
        }
    Say("Stack trace (addr2line -Cfpie PROGRAM ADDRESS shows the lines):\n");
    // After a jump to an address without code, backtrace finds no callers, and may crash itself. So the
    // caller is found by its return address, which is on top of the stack or in a register.
    const auto& registers = static_cast<ucontext_t*>(context)->uc_mcontext;
    dl_find_object code{};
#if defined(__x86_64__)
    if (_dl_find_object(reinterpret_cast<void*>(registers.gregs[REG_RIP]), &code) != 0)
        WriteCodeAddress(*reinterpret_cast<char**>(registers.gregs[REG_RSP]) - 1);
#elif defined(__aarch64__)
    if (_dl_find_object(reinterpret_cast<void*>(registers.pc), &code) != 0)
        WriteCodeAddress(reinterpret_cast<char*>(registers.regs[30]) - 1);
#endif
    void* calls[50];
    const int count = backtrace(calls, int(std::size(calls)));
    // Skips this function and the signal frame. The next address is that of the crash. The others are return
    // addresses: subtracting 1 gives an address within the call.
    for (int i = 2; i < count; ++i) WriteCodeAddress(static_cast<char*>(calls[i]) - (i > 2));
    raise(signal);  // the default handler now ends the game
}

}  // namespace

void Crash::InstallHandler(const std::string& program, const std::string& file) {
    headline.Set(program + " crashed with SIG");
    reportFile.Set(file);
    void* call;
    backtrace(&call, 1);        // the first call loads a library, which a signal handler mustn't do
    static char room[1 << 16];  // a stack of our own, in case the usual one has overflowed
    stack_t stack{room, 0, sizeof(room)};
    sigaltstack(&stack, nullptr);
    struct sigaction action{};
    action.sa_sigaction = HandleCrash;
    action.sa_flags = int(SA_RESETHAND | SA_ONSTACK | SA_SIGINFO);
    // A second crash in the handler kills the game at once; the report keeps what was written so far.
    sigfillset(&action.sa_mask);
    for (int signal : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT}) {
        struct sigaction other{};
        sigaction(signal, nullptr, &other);
        if (other.sa_handler == SIG_DFL) sigaction(signal, &action, nullptr);  // a sanitizer has its own
    }
}

void Crash::RecordEvent(std::string_view event, const Json& details) {
    std::string line(event);
    for (const Json& value : details) {  // only names and numbers: free text or a path could reveal who plays
        const std::string text = value.is_string() ? value.get<std::string>() : WriteJson(value);
        if (text.find_first_of(" /{[") == std::string::npos) line += " " + text;
    }
    events[next++ % std::size(events)].Set(line);
}
