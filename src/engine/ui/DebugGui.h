#pragma once
// Developer buttons, drawn from a component's OnDebugGui. Rectangles are virtual pixels from the top left.
// Shown only when the game was started with --debug, or somebody has switched them on; scripts may press them
// by label ("debug LABEL").

#include <string_view>

#include "engine/core/Math.h"

class DrawList;

namespace DebugGui {
bool IsOn();
void SwitchOn();
bool Button(float x, float y, float width, float height, std::string_view label);  // pressed in this frame
void Label(float x, float y, std::string_view text);
bool HoldsPointer();
bool Press(std::string_view label);  // in the next frame; false when there is no such button now

// --- For the frame.
void TakeInput();           // right after Input::Sample: a finger on a button isn't the game's
void Run();                 // calls OnDebugGui of all, when somebody would see or press the buttons
void Draw(DrawList& list);  // in virtual pixels from the bottom left
}  // namespace DebugGui
