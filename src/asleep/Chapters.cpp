/*
 * Registers two classes, AccessCharactersInfo and LevelSequencesData, once for the program.
 */
#include "asleep/Chapters.h"

REGISTER(AccessCharactersInfo)
REGISTER(LevelSequencesData)
