/*
 * Registers the settings asset, whose defaults stand in the header.
 */
#include "ui/CoinsRewardSettings.h"

REGISTER(CoinsRewardSettings)
