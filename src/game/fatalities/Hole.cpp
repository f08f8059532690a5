/*
 * Registers the hole scene, whose steps all run in the header.
 */
#include "game/fatalities/Hole.h"

REGISTER(FatalityHole)
