#pragma once
// Plays a script: what a player, the device and the clock do, and looks at the game.

#include <string>
#include <vector>

#include "engine/host/Host.h"

namespace Script {
void Learn(std::vector<Host::Command> ofTheGame);
void TellHelp();
void Prepare();  // before the game starts: `until` hears events from then on
// Runs one command; answers what went wrong, or nothing.
std::string Do(const std::string& line);
// A file, whose first failure ends the run with status 1; or standard input ("-"), where each line is
// answered.
void Play(const std::string& file);
}  // namespace Script
