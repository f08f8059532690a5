#pragma once
// The log goes to standard error and, after SetFile, to a file as well.

#include <functional>
#include <string>
#include <string_view>

#include "engine/core/Text.h"

namespace Log {

enum class Level { Info, Warning, Error };

void Write(Level level, std::string_view message);
// Writes each message only once, for example about a missing sound or image. A new listener gets it again.
void WriteOnce(Level level, std::string_view message);
void SetFile(const std::string& path);
// The listener is called with every message, for tests and scripts. Null removes it.
void SetListener(std::function<void(Level, const std::string&)> listener);
void SetQuiet(bool onlyErrors);  // on standard error; the file still gets every message

template <class... Values>
void Info(std::string_view pattern, const Values&... values) {
    Write(Level::Info, Format(pattern, values...));
}
template <class... Values>
void Warning(std::string_view pattern, const Values&... values) {
    Write(Level::Warning, Format(pattern, values...));
}
template <class... Values>
void Error(std::string_view pattern, const Values&... values) {
    Write(Level::Error, Format(pattern, values...));
}

void CurrentException(std::string_view where);  // logs the current exception: call it in a catch block

}  // namespace Log

// Runs a callback. If it throws, logs the error with `where` and returns false, so the game goes on.
template <class F>
bool TryRun(std::string_view where, F&& callback) {
    try {
        callback();
        return true;
    } catch (...) {
        Log::CurrentException(where);
        return false;
    }
}
