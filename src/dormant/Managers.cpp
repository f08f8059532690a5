/*
 * Only registers Managers; its methods are all defined in the header.
 */
#include "dormant/Managers.h"

REGISTER(Managers)
