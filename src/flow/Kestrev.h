#pragma once
// The whole game, ready to be run by Host::Run.

#include "engine/host/Host.h"

Host::Game Kestrev();
void PreloadArt();        // prepares drawings in the background, as the game does when it starts
void ResetGlobalState();  // resets all global state after a game, for programs that run several
