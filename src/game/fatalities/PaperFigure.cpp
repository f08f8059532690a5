#include "game/fatalities/PaperFigure.h"

UNNAMED(FatalityPaperFigure)
