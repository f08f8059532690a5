/*
 * Registers FatalityBleeding, whose behaviour is written inline in its header.
 */
#include "game/fatalities/Bleeding.h"

REGISTER(FatalityBleeding)
