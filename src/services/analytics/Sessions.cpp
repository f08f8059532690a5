/*
 * Sends the analytics events for sessions, playing time and day-N returns. Initialize() reports a
 * return if one is due, stores the date of the first start, then brings up a timer component that
 * adds up playing time and turns pause, resume and quit into session events. Saved preferences
 * carry the totals and flags from one start to the next.
 */
#include "services/analytics/Sessions.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/host/Host.h"
#include "framework/storage/CustomPlayerPrefs.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/analytics/CommonEvents.h"
#include "utils/SingletonSceneBehaviour.h"

static constexpr const char *FIRST_LAUNCH = "first_launch", *PLAYTIME = "analytics.playtime_seconds";
static constexpr int RETENTION_DAYS[] = {1, 2, 3, 5, 7};
static constexpr double MIN_RETENTION_HOURS = 4;         // after the first start; earlier returns don't count
static constexpr int SAVE_EVERY = 30, SEND_EVERY = 300;  // seconds

namespace {

class PlaytimeTimer : public SingletonSceneBehaviour<PlaytimeTimer> {
public:
    FIELDS(PlaytimeTimer, SingletonSceneBehaviour<PlaytimeTimer>)

    void OnFrame() override {
        timer += Clock::UnscaledDeltaTime();
        if (timer < float(SAVE_EVERY)) return;
        timer = 0;
        // The total is saved in steps of 30 seconds and continues across sessions, so it stays a
        // multiple of 30 and meets each multiple of 300 exactly: 270 + 30 = 300 sends 5 minutes.
        const int played = CustomPlayerPrefs::GetCount(PLAYTIME) + SAVE_EVERY;
        CustomPlayerPrefs::SetInt(PLAYTIME, played);
        if (played % SEND_EVERY == 0) CommonEvents::SendPlaytime(played / 60);
    }
    void OnAppPause(bool isPaused) override {
        if (isPaused) return Finish();
        sessionStart = Clock::RealTime();
        CommonEvents::SendSessionStart();
    }
    void OnAppQuit() override {
        // In the background, the pause has already finished the session; a second event would
        // count it twice.
        if (!Host::IsInBackground()) Finish();
    }

private:
    void Finish() { CommonEvents::SendSessionFinish(int(Clock::RealTime() - sessionStart)); }

    float timer = 0;
    double sessionStart = 0;
};
REGISTER(PlaytimeTimer)

}  // namespace

int CommonGameAnalyticsTracker::CurrentRetentionDay() {
    const DateTime first = CustomPlayerPrefs::GetDateTime(FIRST_LAUNCH), now = DateTime::Now();
    if (first == DateTime() || now - first < TimeSpan::FromHours(MIN_RETENTION_HOURS)) return -1;
    // Counts from the midnight before the first start: after a start on Monday at 23:00, Tuesday
    // at 09:00 is 33 hours past that midnight, so it is day 1.
    const int day = (now - first.Date()).Days();
    return std::ranges::find(RETENTION_DAYS, day) == std::end(RETENTION_DAYS) ? -1 : day;
}

void CommonGameAnalyticsTracker::Initialize() {
    if (PlaytimeTimer::HasFoundInstance()) return;  // called again, as a back end has reported late
    const int day = CurrentRetentionDay();
    const std::string event = "retention_" + ToText(day);
    // The saved flag keeps a second start on the same day from sending the event again.
    if (day > 0 && !CustomPlayerPrefs::GetBool(event)) {
        AnalyticsManager::Instance()->SendEvent(event);
        CustomPlayerPrefs::SetBool(event, true);
    }
    if (!CustomPlayerPrefs::HasKey(FIRST_LAUNCH))
        CustomPlayerPrefs::SetDateTime(FIRST_LAUNCH, DateTime::Now(), true);
    PlaytimeTimer::Instance();
    CommonEvents::SendSessionStart();
}
