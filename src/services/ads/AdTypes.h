/*
 * Kinds of ads, combinable as bit flags, and results of showing one.
 */
#pragma once

#include "engine/core/Enum.h"

FLAGS(AdModule, None = 0, RewardedVideo = 1, Interstitial = 2, Banner = 4)
ENUM(AdActionResultType, Error = 0, Success = 1, Skip = 2, NoInternet = 3, NotAvailable = 4)
