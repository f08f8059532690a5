/*
 * Holds the field definitions for FatalityPaperFigure; its behaviour is in the header.
 */
#include "game/fatalities/PaperFigure.h"

DEFINE_FIELDS(FatalityPaperFigure)
