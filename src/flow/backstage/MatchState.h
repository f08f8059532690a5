#pragma once
// Describes the running match to observers, such as tests and scripts.

#include "engine/core/Json.h"

void DumpMatch(Json& state);  // fills "level"
void ReportMatchEvents();     // passes the events of matches on to Host::Report
