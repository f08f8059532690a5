#pragma once
// Writes a crash report: the signal that ended the game, the last events and the call stack. The report goes
// to standard error and to crash.txt in the player's data folder. It doesn't reveal who played.

#include <string>

#include "engine/core/Json.h"

namespace Crash {
// A new report replaces the old one in `file`. `program`: name and version, for the first line.
void InstallHandler(const std::string& program, const std::string& file);
void RecordEvent(std::string_view event, const Json& details);
}  // namespace Crash
