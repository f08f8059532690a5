#pragma once
// Script commands that start a finishing scene at once, with any weapon, victim and place. To do that by
// hand, use the button "Finishing" in the debug menu ("Backstage").

#include "engine/host/Host.h"

std::vector<Host::Command> FatalityCommands();
