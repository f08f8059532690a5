#pragma once
// The events that every game sends: stages and duels begun and ended.

#include "engine/core/Enum.h"
#include "services/analytics/EventLog.h"

ENUM(LevelResult, Complete = 0, Fail = 1, Exit = 2, Reload = 3, Skip = 4)

namespace CommonEvents {
void SendLevelStart(int levelNumber, const std::string& levelId, const AnalyticsParameters& optional = {});
void SendLevelFinish(int levelNumber, int levelTimeInSeconds, LevelResult result, const std::string& levelId,
                     const AnalyticsParameters& optional = {});
void SendSubLevelStart(int levelNumber, int subLevelNumber, const std::string& levelId);
void SendSubLevelFinish(int levelNumber, int subLevelNumber, int matchTimeInSeconds, LevelResult result,
                        const std::string& levelId);
}  // namespace CommonEvents
