/*
 * Registers TargetSettings; its fields and getters are in the header.
 */
#include "utils/TargetSettings.h"

REGISTER(TargetSettings)
