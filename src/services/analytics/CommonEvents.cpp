#include "services/analytics/CommonEvents.h"

#include "engine/core/DateTime.h"

namespace {

// Tells the sessions of one player apart.
const std::string& SessionId() {
    static const std::string id = ToText(DateTime::UtcNow().UnixSeconds());
    return id;
}

void Send(const std::string& event, AnalyticsParameters parameters, const std::string& levelId,
          const AnalyticsParameters& optional = {}) {
    parameters["session_id"] = SessionId();
    if (!levelId.empty()) parameters["level_id"] = levelId;
    for (const auto& [name, value] : optional) parameters[name] = value;
    EventLog::Send(EventLog::ANALYTICS, event, parameters);
}

}  // namespace

void CommonEvents::SendLevelStart(int levelNumber, const std::string& levelId,
                                  const AnalyticsParameters& optional) {
    Send("level_start", {{"level_number", ToText(levelNumber)}}, levelId, optional);
}

void CommonEvents::SendLevelFinish(int levelNumber, int levelTimeInSeconds, LevelResult result,
                                   const std::string& levelId, const AnalyticsParameters& optional) {
    Send("level_finish",
         {{"level_number", ToText(levelNumber)},
          {"time", ToText(levelTimeInSeconds)},
          {"status", ToText(result)}},
         levelId, optional);
}

void CommonEvents::SendSubLevelStart(int levelNumber, int subLevelNumber, const std::string& levelId) {
    Send("sublevel_start",
         {{"sublevel_number", ToText(subLevelNumber)}, {"level_number", ToText(levelNumber)}}, levelId);
}

void CommonEvents::SendSubLevelFinish(int levelNumber, int subLevelNumber, int matchTimeInSeconds,
                                      LevelResult result, const std::string& levelId) {
    Send("sublevel_finish",
         {{"sublevel_number", ToText(subLevelNumber)},
          {"time", ToText(matchTimeInSeconds)},
          {"status", ToText(result)},
          {"level_number", ToText(levelNumber)}},
         levelId);
}
