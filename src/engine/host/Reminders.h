#pragma once
// Calls the player back while the game is minimised: at a set time the desktop shows a text, and the game's
// entry among the windows flashes. Once the program has ended, the session shows the text while it lasts.

#include <string>

#include "engine/core/DateTime.h"

namespace Reminders {
void Schedule(DateTime local, const std::string& title, const std::string& text);
void CancelAll();  // also what is shown
int Count();
void LeaveToSession();   // at the end of the program
void TakeFromSession();  // at its next start
void Step();             // while the game is in the background
}  // namespace Reminders
