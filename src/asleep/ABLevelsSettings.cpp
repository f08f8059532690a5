/*
 * Registers ABLevelsSettings in a source file, since a header would repeat it wherever included.
 */
#include "asleep/ABLevelsSettings.h"

REGISTER(ABLevelsSettings)
