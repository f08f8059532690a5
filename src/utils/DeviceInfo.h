#pragma once
// What is known about the machine that the game runs on.

#include <string>
#include <utility>
#include <vector>

#include "ui/toolkit/LocalisationManager.h"

namespace DeviceInfo {
std::vector<std::pair<std::string, std::string>> Specifications();
DeviceLanguage SystemLanguage();  // that the player has set for the whole machine
}  // namespace DeviceInfo
