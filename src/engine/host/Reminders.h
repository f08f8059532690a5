#pragma once
// Calls the player back while the game is minimised: at a set time the desktop shows a text, and the game's
// entry among the windows flashes. Nothing can do so once the program has ended.

#include <string>

#include "engine/core/DateTime.h"

namespace Reminders {
int Schedule(DateTime local, const std::string& title, const std::string& text);  // its number
void Cancel(int number);
void CancelAll();  // also what is shown
int Count();
void Step();  // while the game is in the background
}  // namespace Reminders
