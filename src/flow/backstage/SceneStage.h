#pragma once
// The stage for finishing scenes: any weapon ends a duel with anybody, anywhere, at once. For scripts; by
// hand it is the button "Finishing" behind "Backstage".

#include "engine/host/Host.h"

std::vector<Host::Command> SceneCommands();
