/*
 * Registers FatalityPulse, whose code is all in its header.
 */
#include "game/fatalities/Pulse.h"

REGISTER(FatalityPulse)
