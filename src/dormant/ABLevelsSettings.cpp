/*
 * Registers the settings class, whose code is all in the header.
 */
#include "dormant/ABLevelsSettings.h"

REGISTER(ABLevelsSettings)
