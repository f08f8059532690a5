/*
 * Registers FatalityExplode, whose behaviour is written inline in its header.
 */
#include "game/fatalities/Explode.h"

REGISTER(FatalityExplode)
