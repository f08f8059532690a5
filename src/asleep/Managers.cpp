/*
 * Registers Managers from this single source file, so that it happens once.
 */
#include "asleep/Managers.h"

REGISTER(Managers)
