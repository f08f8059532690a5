#pragma once
// A day of the calendar, as content gives it.

#include "engine/core/Class.h"

struct SerializableDate {
    RECORD(SerializableDate, day, month, year)
    DateTime ToDateTime() const { return {year, month, day}; }  // an error when there is no such day
    int day = 1, month = 1, year = 1;
};
