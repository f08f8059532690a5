#pragma once
// The window, and what its system tells: pointer, keys, controllers, closing and hiding.

#include <string>

#include "engine/core/Math.h"

namespace Window {
// Answers why there can't be one, or "". The icon is a PNG file; without one it has none.
std::string Open(const std::string& title, const std::string& icon);
void Close();
void* Handle();
void ShowMessage(const std::string& title, const std::string& text);  // and waits; with or without the window
Vector2 Size();                                                       // in real pixels
double SecondsPerFrame();                                             // of its display

// Passes on to the game's input what came since the last call.
void Poll();
void WaitForNews(double seconds);
bool IsClosing();       // somebody closed it
bool IsHidden();        // minimised
bool IsPointerDrawn();  // by the game: whoever points by controller has no other

bool Rumble(float strength, float seconds);
void CallAttention();
void ComeForward();
bool CopyText(const std::string& text);
bool OpenAddress(const std::string& address);
}  // namespace Window
