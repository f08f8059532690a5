#pragma once
// Runs scripts: commands that act as the player, the device or the clock, and commands that inspect the game.

#include <string>
#include <vector>

#include "engine/host/Host.h"

namespace Script {
void SetGameCommands(std::vector<Host::Command> gameCommands);
void PrintHelp();
void Prepare();  // called before the game starts, so that `until` sees all events
// Runs one command; returns the error, or "".
std::string Do(const std::string& line);
// Runs a script file up to its first error. "-" stands for standard input: each line is answered with "ok" or
// the error. Returns false if anything has failed.
bool Play(const std::string& file);
}  // namespace Script
