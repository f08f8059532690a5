#include "engine/host/Signals.h"

#include <fcntl.h>
#include <poll.h>
#include <unistd.h>

#include <cerrno>
#include <csignal>
#include <initializer_list>

namespace {

volatile std::sig_atomic_t hasCome = 0;
int bell[2] = {-1, -1};  // a signal rings it, so that whoever waits wakes up

void Ring(int) {
    int before = errno;
    hasCome = 1;
    [[maybe_unused]] ssize_t written = write(bell[1], "!", 1);
    errno = before;
}

}  // namespace

void Signals::Listen() {
    if (bell[0] < 0 && pipe2(bell, O_CLOEXEC | O_NONBLOCK) != 0) return;
    char old[16];
    while (read(bell[0], old, sizeof(old)) > 0) {
    }
    hasCome = 0;
    struct sigaction action{};
    action.sa_handler = Ring;
    action.sa_flags = int(SA_RESETHAND);
    std::signal(SIGPIPE, SIG_IGN);  // whoever drives the game may go first
    std::signal(SIGXFSZ, SIG_IGN);  // a file that may not grow is a failed writing, no reason to die
    for (int signal : {SIGTERM, SIGINT, SIGHUP}) sigaction(signal, &action, nullptr);
}

void Signals::LetGo() {
    for (int signal : {SIGTERM, SIGINT, SIGHUP}) std::signal(signal, SIG_DFL);
}

bool Signals::HaveCome() {
    return hasCome != 0;
}

bool Signals::WaitToRead(int file, bool block) {
    for (;;) {
        pollfd files[] = {{file, POLLIN, 0}, {bell[0], POLLIN, 0}};
        int ready = poll(files, 2, block ? -1 : 0);
        if (ready < 0 && errno == EINTR) continue;
        return ready > 0 && !files[1].revents;
    }
}
