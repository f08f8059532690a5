#pragma once
// A calendar date in settings.

#include "engine/core/Class.h"

struct SerializableDate {
    RECORD(SerializableDate, day, month, year)
    DateTime ToDateTime() const { return {year, month, day}; }  // throws if there is no such day
    int day = 1, month = 1, year = 1;
};
