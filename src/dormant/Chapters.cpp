/*
 * Registers the two settings classes, whose members are defined inline.
 */
#include "dormant/Chapters.h"

REGISTER(AccessCharactersInfo)
REGISTER(LevelSequencesData)
