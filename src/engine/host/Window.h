#pragma once
// The window, and what its system tells: pointer, keys, controllers, closing and hiding.

#include <string>

#include "engine/core/Math.h"

namespace Window {
// False, logged, without a display. The icon is a PNG file; without one it has none.
bool Open(const std::string& title, const std::string& icon);
void Close();
void* Handle();
Vector2 Size();            // in real pixels
double SecondsPerFrame();  // of its display

// Passes on to the game's input what came since the last call.
void Poll();
void WaitForNews(double seconds);
bool IsClosing();  // somebody closed it
bool IsHidden();   // minimised

bool Rumble(float strength, float seconds);
void CallAttention();
bool CopyText(const std::string& text);
bool OpenAddress(const std::string& address);
}  // namespace Window
