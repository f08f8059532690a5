#pragma once
// What the game says about itself: on standard error, and in a file beside the player's data when one is set.

#include <functional>
#include <string>
#include <string_view>

#include "engine/core/Text.h"

namespace Log {

enum class Level { Info, Warning, Error };

void Write(Level level, std::string_view message);
// The same message once a run: for missing sounds, pictures and the like.
void WriteOnce(Level level, std::string_view message);
void SetFile(const std::string& path);
// Sees every message too; tests and the headless run listen here. Null removes it.
void SetListener(std::function<void(Level, const std::string&)> listener);
void SetQuiet(bool onlyErrors);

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

void CaughtError(std::string_view where);  // call inside a catch block

}  // namespace Log

// Runs a callback; an error it raises ends it alone, is logged with where it happened, and the game goes on.
// Answers whether it ran to its end.
template <class F>
bool Guarded(std::string_view where, F&& callback) {
    try {
        callback();
        return true;
    } catch (...) {
        Log::CaughtError(where);
        return false;
    }
}
