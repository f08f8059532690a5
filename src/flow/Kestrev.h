#pragma once
// The whole game, as a host runs it.

#include "engine/host/Host.h"

Host::Game Kestrev();
void CutDrawingsAhead();  // as the game does in a window
void ForgetGame();        // that has ended, for programs that run several
