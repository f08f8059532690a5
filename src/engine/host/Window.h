#pragma once
// The game's window, and what the system reports about it: mouse, touches, keys, controllers, closing and
// minimising.

#include <string>

#include "engine/core/Math.h"

namespace Window {
// Returns the error, or "". The icon is a PNG file, and may be missing.
std::string Open(const std::string& title, const std::string& icon);
void Close();
void* Handle();
void ShowMessage(const std::string& title, const std::string& text);  // waits until closed; needs no window
Vector2 Size();                                                       // in real pixels
double SecondsPerFrame();                                             // 1 / refresh rate of the display

// Passes the events since the last call on to Input.
void Poll();
// The name under which Input gets that key: "Escape" for "escape", "MouseRight", "WheelUp". "" if there is
// none.
std::string KeyName(const std::string& name);
void WaitForEvent(double seconds);
bool IsClosing();       // the player has closed it
bool IsHidden();        // minimised
bool IsPointerDrawn();  // true if the game has to draw the cursor itself, e.g. while a controller is used

bool Rumble(float strength, float seconds);
void RequestAttention();
void BringToFront();
bool CopyToClipboard(const std::string& text);
bool OpenInBrowser(const std::string& address);
}  // namespace Window
