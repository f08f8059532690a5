#pragma once
// Desktop notifications that call the player back. While the game is minimised, it shows them itself and
// flashes its taskbar entry. After it has ended, the desktop session shows them, until the user logs out.

#include <string>

#include "engine/core/DateTime.h"

namespace Reminders {
void Schedule(DateTime local, const std::string& title, const std::string& text);
void CancelAll();  // also closes the one that is shown
int Count();
void ScheduleInDesktopSession();  // at the end of the program: the session shows the remaining ones
void CancelInDesktopSession();    // at the next start: removes them from the desktop session
void Step();                      // called while the game is minimised
}  // namespace Reminders
