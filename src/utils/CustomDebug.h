#pragma once
// The game's logging front end: it writes in debug builds and is silent in release builds.

#include "engine/core/Log.h"
#include "utils/BuildInfo.h"

namespace CustomDebug {

inline bool Enable() {
    return BuildInfo::IsDebugBuild();
}

inline void Log(std::string_view message) {
    if (Enable()) ::Log::Write(::Log::Level::Info, message);
}
inline void LogWarning(std::string_view message) {
    if (Enable()) ::Log::Write(::Log::Level::Warning, message);
}
inline void LogError(std::string_view message) {
    if (Enable()) ::Log::Write(::Log::Level::Error, message);
}
template <class... Values>
void LogFormat(std::string_view format, const Values&... values) {
    if (Enable()) Log(Format(format, values...));
}
template <class... Values>
void LogWarningFormat(std::string_view format, const Values&... values) {
    if (Enable()) LogWarning(Format(format, values...));
}
template <class... Values>
void LogErrorFormat(std::string_view format, const Values&... values) {
    if (Enable()) LogError(Format(format, values...));
}

}  // namespace CustomDebug
