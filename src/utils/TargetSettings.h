#pragma once
// What this build of the game is.

#include <string>

namespace TargetSettings {
std::string VersionName();
}
