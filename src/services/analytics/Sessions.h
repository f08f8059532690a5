#pragma once
// Tells analytics about sessions, the days on which somebody comes back, and how long he has played.

#include <string>

namespace CommonGameAnalyticsTracker {
void Initialize();          // once the back ends have started
int CurrentRetentionDay();  // 1, 2, 3, 5 or 7 days after the first start; else -1
}  // namespace CommonGameAnalyticsTracker
