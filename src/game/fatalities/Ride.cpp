/*
 * Holds the field definitions for FatalityRide, declared in the header.
 */
#include "game/fatalities/Ride.h"

DEFINE_FIELDS(FatalityRide)
