#pragma once
// Developer buttons, drawn from a component's OnDebugGui. Rectangles are virtual pixels from the top left.
// Shown only when the game was started with --debug; scripts may press them by label ("debug LABEL").

#include <string_view>

#include "engine/core/Math.h"

namespace DebugGui {
bool IsOn();
bool Button(float x, float y, float width, float height, std::string_view label);  // pressed in this frame
void Label(float x, float y, std::string_view text);
bool HoldsPointer();
bool Press(std::string_view label);  // false when no such button was shown in the last frame
}  // namespace DebugGui
