#pragma once
// The user properties that are sent to analytics.

#include "services/analytics/EventLog.h"

class StatisticsManager;

struct UserPropertiesEventData {
    static AnalyticsParameters GetData(const StatisticsManager& profile);
    static float Rate(int nominator, int denominator);  // 0 if the denominator is 0
    static bool IsTester() { return false; }
};
