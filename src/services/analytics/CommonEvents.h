#pragma once
// The events that every game sends: sessions, stages and duels begun and ended, and how adverts fare.

#include "services/ads/AdTypes.h"
#include "services/analytics/EventLog.h"

ENUM(LevelResult, Complete = 0, Fail = 1, Exit = 2, Reload = 3, Skip = 4)

namespace CommonEvents {
void SendSessionStart();  // under a new number, which the events after it carry
std::string SessionId();
void SendSessionFinish(int sessionLengthInSeconds);
void SendPlaytime(int minutes);  // of all sessions

void SendLevelStart(int levelNumber, const std::string& levelId, const AnalyticsParameters& optional = {});
void SendLevelFinish(int levelNumber, int levelTimeInSeconds, LevelResult result, const std::string& levelId,
                     const AnalyticsParameters& optional = {});
void SendSubLevelStart(int levelNumber, int subLevelNumber, const std::string& levelId);
void SendSubLevelFinish(int levelNumber, int subLevelNumber, int matchTimeInSeconds, LevelResult result,
                        const std::string& levelId);

// "editor_video_show": what happened to one kind of advert of one network. The counter is that of the
// attempts to show one.
void SendAd(const std::string& serviceName, AdModule adModule, const std::string& what,
            AnalyticsParameters parameters, int adCounter);
}  // namespace CommonEvents
