#include "game/fatalities/Elements.h"

UNNAMED(FatalityElement)
REGISTER(FatalityFreeze)
REGISTER(FatalityAcid)
REGISTER(FatalityElectricity)
REGISTER(FatalityFire)
