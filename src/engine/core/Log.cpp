/*
 * Puts a prefix for the level before each message and sends it to standard error and the log file,
 * then passes it to the listener without the prefix. The functions share one Sink, whose lock
 * guards its fields. The mutex isn't recursive, so WriteOnce and SetFile release it before they
 * log through Write.
 */
#include "engine/core/Log.h"

#include <cstdio>
#include <exception>
#include <memory>
#include <mutex>
#include <set>

namespace Log {
namespace {

struct Sink {
    std::mutex lock;
    std::unique_ptr<std::FILE, int (*)(std::FILE*)> file{nullptr, std::fclose};
    std::function<void(Level, const std::string&)> listener;
    std::set<std::string, std::less<>> once;
    bool onlyErrors = false;
};

Sink& TheSink() {
    static auto* sink = new Sink;  // never freed: static objects may still log while the program ends
    return *sink;
}

// Indexed by Level, so the order must match the enum: Warning is 1 and gives "warning: ".
constexpr const char* PREFIX[] = {"", "warning: ", "error: "};

}  // namespace

void Write(Level level, std::string_view message) {
    Sink& sink = TheSink();
    std::function<void(Level, const std::string&)> listener;
    {
        std::lock_guard guard(sink.lock);
        for (std::FILE* out :
             {sink.onlyErrors && level != Level::Error ? nullptr : stderr, sink.file.get()}) {
            if (!out) continue;
            // A string_view needn't end with a zero byte, so its length is passed as the
            // precision.
            std::fprintf(out, "%s%.*s\n", PREFIX[int(level)], int(message.size()), message.data());
            std::fflush(out);
        }
        listener = sink.listener;
    }
    if (listener) listener(level, std::string(message));  // outside the lock, as the listener may log, too
}

void WriteOnce(Level level, std::string_view message) {
    {
        Sink& sink = TheSink();
        std::lock_guard guard(sink.lock);
        if (!sink.once.emplace(message).second) return;
    }
    Write(level, message);
}

void SetFile(const std::string& path) {
    std::FILE* file = path.empty() ? nullptr : std::fopen(path.c_str(), "w");
    {
        Sink& sink = TheSink();
        std::lock_guard guard(sink.lock);
        // Closes the previous file. If the new one couldn't be opened, this stores null and
        // logging to a file stops.
        sink.file.reset(file);
    }
    if (!file && !path.empty()) Warning("the log file {} can't be written", path);
}

void SetListener(std::function<void(Level, const std::string&)> listener) {
    Sink& sink = TheSink();
    std::lock_guard guard(sink.lock);
    sink.listener = std::move(listener);
    sink.once.clear();
}

void SetQuiet(bool onlyErrors) {
    Sink& sink = TheSink();
    std::lock_guard guard(sink.lock);
    sink.onlyErrors = onlyErrors;
}

void CurrentException(std::string_view where) {
    try {
        // Throws the exception being handled again to learn its type. With none, the program would
        // terminate.
        throw;
    } catch (const std::exception& error) {
        Error("{}: {}", where, error.what());
    } catch (...) {
        Error("{}: an unknown error", where);
    }
}

}  // namespace Log
