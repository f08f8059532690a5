#pragma once
// Buttons for developers, which components create in OnDebugGui. They are shown only with --debug or after
// SwitchOn. Scripts can press them by label ("debug LABEL"). Positions are virtual pixels from the top left.

#include <string_view>

#include "engine/core/Math.h"

class DrawList;

namespace DebugGui {
bool IsOn();
void SwitchOn();
// Shows a button in this frame. Returns true if it was pressed.
bool Button(float x, float y, float width, float height, std::string_view label);
void Label(float x, float y, std::string_view text);
bool HoldsPointer();
bool Press(std::string_view label);  // in the next frame; false when there is no such button now

// --- Called every frame.
void CaptureInput();        // right after Input::Sample: hides touches on buttons from the game
void Run();                 // calls OnDebugGui of all components, if the buttons are shown or one is pressed
void Draw(DrawList& list);  // in virtual pixels from the bottom left
}  // namespace DebugGui
