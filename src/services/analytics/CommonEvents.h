#pragma once
// Common analytics events: start and end of sessions, stages and matches, and what happens to ads.

#include "services/ads/AdTypes.h"
#include "services/analytics/EventLog.h"

ENUM(LevelResult, Complete = 0, Fail = 1, Exit = 2, Reload = 3, Skip = 4)

namespace CommonEvents {
void SendSessionStart();  // creates the session ID that all later events contain
std::string SessionId();
void SendSessionFinish(int sessionLengthInSeconds);
void SendPlaytime(int minutes);  // total of all sessions

void SendLevelStart(int levelNumber, const std::string& levelId, const AnalyticsParameters& optional = {});
void SendLevelFinish(int levelNumber, int levelTimeInSeconds, LevelResult result, const std::string& levelId,
                     const AnalyticsParameters& optional = {});
void SendSubLevelStart(int levelNumber, int subLevelNumber, const std::string& levelId);
void SendSubLevelFinish(int levelNumber, int subLevelNumber, int matchTimeInSeconds, LevelResult result,
                        const std::string& levelId);

// Sends an event about an ad, such as "editor_video_show": the network, the kind of ad, and what happened to
// it. adCounter is the number of the attempt to show an ad.
void SendAd(const std::string& serviceName, AdModule adModule, const std::string& action,
            AnalyticsParameters parameters, int adCounter);
}  // namespace CommonEvents
