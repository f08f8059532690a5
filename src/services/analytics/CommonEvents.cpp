/*
 * Builds the names and parameters of the common events and passes them to AnalyticsManager. Most
 * functions go through the local Send, which adds the session ID and, if there is one, the level
 * ID. SendSessionStart must run before the others, since it sets the ID that they share.
 */
#include "services/analytics/CommonEvents.h"

#include <cstdio>

#include "engine/core/DateTime.h"
#include "services/analytics/AnalyticsManager.h"

// Empty until SendSessionStart; an event sent earlier carries an empty session_id.
static std::string sessionId;

static void Send(const std::string& event, AnalyticsParameters parameters, const std::string& levelId = "",
                 const AnalyticsParameters& optional = {}) {
    parameters["session_id"] = sessionId;
    if (!levelId.empty()) parameters["level_id"] = levelId;
    // Added last, so an optional value replaces a parameter of the same name, even level_id or
    // session_id.
    for (const auto& [name, value] : optional) parameters[name] = value;
    AnalyticsManager::Instance()->SendEvent(event, parameters);
}

// The session ID is the start time in milliseconds, with the clock's full precision.
void CommonEvents::SendSessionStart() {
    char text[64];
    // The division is done in double to keep the fraction of a millisecond. With 17 decimals, the
    // point and the closing null, the buffer has room for 45 digits before the point.
    std::snprintf(text, sizeof(text), "%.17f", double(DateTime::Now().Ticks()) / 10'000);
    sessionId = text;
    Send("session_start", {});
}
std::string CommonEvents::SessionId() {
    return sessionId;
}
void CommonEvents::SendSessionFinish(int sessionLengthInSeconds) {
    Send("session_finish", {{"time", ToText(sessionLengthInSeconds)}});
}
void CommonEvents::SendPlaytime(int minutes) {
    // Bypasses Send, so this event has no session_id; its count isn't tied to one session.
    AnalyticsManager::Instance()->SendEvent("playtime", {{"count", ToText(minutes)}});
}

// For example, "editor", RewardedVideo and "click" give "editor_video_click", without send_time,
// ad_counter or eventId. With "show" the event also gets the last two, and send_time if the caller
// has passed a placement.
void CommonEvents::SendAd(const std::string& serviceName, AdModule adModule, const std::string& action,
                          AnalyticsParameters parameters, int adCounter) {
    if (action != "click" && action != "expire") {  // these two aren't attempts to show an ad
        if (parameters.Contains("placement"))
            parameters["send_time"] = DateTime::UtcNow().ToText("MM/dd/yyyy HH:mm:ss");
        // Banners report 0, whatever adCounter the caller passes.
        parameters["ad_counter"] = ToText(adModule == AdModule::Banner ? 0 : adCounter);
        parameters["eventId"] = ToText(DateTime::Now().Millisecond());
    }
    const std::string module = adModule == AdModule::RewardedVideo ? "video" : ToLower(ToText(adModule));
    Send(serviceName + "_" + module + "_" + action, parameters);
}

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

// The match time is sent as "time", the key that SendLevelFinish uses for the whole level; only
// the event name tells them apart. As in the other level events, an empty levelId leaves level_id
// out.
void CommonEvents::SendSubLevelFinish(int levelNumber, int subLevelNumber, int matchTimeInSeconds,
                                      LevelResult result, const std::string& levelId) {
    Send("sublevel_finish",
         {{"sublevel_number", ToText(subLevelNumber)},
          {"time", ToText(matchTimeInSeconds)},
          {"status", ToText(result)},
          {"level_number", ToText(levelNumber)}},
         levelId);
}
