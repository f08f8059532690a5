#pragma once
// What analytics knows about the player at any time.

#include "services/analytics/EventLog.h"

class StatisticsManager;

struct UserPropertiesEventData {
    static AnalyticsParameters GetData(const StatisticsManager& profile);
    static float Rate(int nominator, int denominator);  // 0 of nothing
    static bool IsTester() { return false; }
};
