#pragma once
// What an observer of the game learns about the duel that is running.

#include "engine/core/Json.h"

void DumpMatch(Json& state);  // fills "level"
void ReportMatches();         // passes the news of the matches on to Host::Report
