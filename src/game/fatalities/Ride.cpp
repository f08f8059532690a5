#include "game/fatalities/Ride.h"

UNNAMED(FatalityRide)
