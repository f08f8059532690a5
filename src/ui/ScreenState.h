#pragma once
// Lists the visible screens and the open popups by name, the top one last, for tests and tools that observe
// the game.

#include "engine/core/Json.h"

void DumpScreens(Json& state);  // fills "screens" and "popups"
