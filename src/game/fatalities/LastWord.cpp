#include "game/fatalities/LastWord.h"

UNNAMED(FatalityLastWord)
