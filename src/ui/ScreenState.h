#pragma once
// What an observer of the game reads about its screens: their names, the top one last.

#include "engine/core/Json.h"

void DumpScreens(Json& state);  // fills "screens" and "popups"
