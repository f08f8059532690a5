/*
 * Defines the fields of the shared base and registers the four scenes built on it.
 */
#include "game/fatalities/Elements.h"

DEFINE_FIELDS(FatalityElement)
REGISTER(FatalityFreeze)
REGISTER(FatalityAcid)
REGISTER(FatalityElectricity)
REGISTER(FatalityFire)
