#pragma once
// What is found after the game has died by a fault: crash.txt among the player's data, and the same on
// standard error, tells by which one, what had happened last, and where it was. Nothing in it tells who
// played.

#include <string>

#include "engine/core/Json.h"

namespace Crash {
void Listen(const std::string& program, const std::string& file);  // in place of the last one's
void Remember(std::string_view event, const Json& details);
}  // namespace Crash
