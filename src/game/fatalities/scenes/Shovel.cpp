/*
 * Registers the class; its whole code is in the header.
 */
#include "game/fatalities/scenes/Shovel.h"

REGISTER(FatalityShovel)
