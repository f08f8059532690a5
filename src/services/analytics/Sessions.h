#pragma once
// Reports sessions, playing time and retention: the days after the first start on which players return.

#include <string>

namespace CommonGameAnalyticsTracker {
void Initialize();          // call it once the back ends have started
int CurrentRetentionDay();  // 1, 2, 3, 5 or 7 days after the first start; else -1
}  // namespace CommonGameAnalyticsTracker
