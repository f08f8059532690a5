/*
 * Registers the type CoinsRewardSettings and holds no other logic.
 */
#include "meta/CoinsRewardSettings.h"

REGISTER(CoinsRewardSettings)
