#pragma once
// Logging for the game's code. Does nothing in release builds. `context` is the object that a message is
// about: its path is added.

#include "engine/core/Log.h"
#include "utils/BuildInfo.h"

class SceneObject;

namespace CustomDebug {

inline bool Enable() {
    return BuildInfo::IsDebugBuild();
}

void Write(::Log::Level level, std::string message, const SceneObject* context);

template <class Message>
void Log(const Message& message, const SceneObject* context = nullptr) {
    if (Enable()) Write(::Log::Level::Info, ToText(message), context);
}
template <class Message>
void LogWarning(const Message& message, const SceneObject* context = nullptr) {
    if (Enable()) Write(::Log::Level::Warning, ToText(message), context);
}
template <class Message>
void LogError(const Message& message, const SceneObject* context = nullptr) {
    if (Enable()) Write(::Log::Level::Error, ToText(message), context);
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
