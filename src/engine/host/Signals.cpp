#include "engine/host/Signals.h"

#include <fcntl.h>
#include <poll.h>
#include <unistd.h>

#include <cerrno>
#include <csignal>
#include <initializer_list>

namespace {

volatile std::sig_atomic_t isQuitRequested = 0;
int wakePipe[2] = {-1, -1};  // a pipe: the signal handler writes to it to wake up WaitToRead

void HandleSignal(int) {
    int before = errno;
    isQuitRequested = 1;
    [[maybe_unused]] ssize_t written = write(wakePipe[1], "!", 1);
    errno = before;
}

}  // namespace

void Signals::Listen() {
    if (wakePipe[0] < 0 && pipe2(wakePipe, O_CLOEXEC | O_NONBLOCK) != 0) return;
    char old[16];
    while (read(wakePipe[0], old, sizeof(old)) > 0) {
    }
    isQuitRequested = 0;
    struct sigaction action{};
    action.sa_handler = HandleSignal;
    action.sa_flags = int(SA_RESETHAND);
    std::signal(SIGPIPE, SIG_IGN);  // the program that reads our output may end first
    std::signal(SIGXFSZ, SIG_IGN);  // exceeding the file size limit is a write error, not a crash
    for (int signal : {SIGTERM, SIGINT, SIGHUP}) sigaction(signal, &action, nullptr);
}

void Signals::RestoreDefaults() {
    for (int signal : {SIGTERM, SIGINT, SIGHUP}) std::signal(signal, SIG_DFL);
}

bool Signals::IsQuitRequested() {
    return isQuitRequested != 0;
}

bool Signals::WaitToRead(int file, bool block) {
    for (;;) {
        pollfd files[] = {{file, POLLIN, 0}, {wakePipe[0], POLLIN, 0}};
        int ready = poll(files, 2, block ? -1 : 0);
        if (ready < 0 && errno == EINTR) continue;
        return ready > 0 && !files[1].revents;
    }
}
