/*
 * Keeps one shared state from which frame lengths, scaled game time and the current date are
 * derived. Advance() stores the frame's length and adds it to real and game time, and the getters
 * read what it left. A virtual date isn't moved on each frame: UniversalDate() works it out from
 * the real time passed since SetDate().
 */
#include "engine/core/Clock.h"

#include <chrono>
#include <ctime>
#include <optional>

namespace Clock {
namespace {

struct State {
    double delta = 0, gameTime = 0, realTime = 0;
    long frame = 0;
    float timeScale = 1;
    bool isInStep = false, isGameTimeStopped = false;
    std::optional<DateTime> date;  // virtual date in UTC when RealTime() was `dateSetAt`; empty: real date
    double dateSetAt = 0;
    std::optional<TimeSpan> zone;
};
State state;

double GameDelta() {
    return state.isGameTimeStopped ? 0 : state.delta * state.timeScale;
}

}  // namespace

float DeltaTime() {
    return state.isInStep ? STEP : float(GameDelta());
}
float UnscaledDeltaTime() {
    return float(state.delta);
}
double GameTime() {
    return state.gameTime;
}
double RealTime() {
    return state.realTime;
}
long FrameCount() {
    return state.frame;
}
float TimeScale() {
    return state.timeScale;
}
void SetTimeScale(float scale) {
    // NaN fails this comparison as well as negative scales do, so game time can stop but never run
    // backwards.
    state.timeScale = scale > 0 ? scale : 0;
}

void Advance(double realSeconds) {
    state.delta = realSeconds > 0 ? realSeconds : 0;
    state.realTime += state.delta;
    // GameDelta() reads state.delta, so the delta must be stored first.
    state.gameTime += GameDelta();
    ++state.frame;
}
void AdvanceRealTime(double realSeconds) {
    state.realTime += realSeconds;
}
void SetGameTimeStopped(bool stopped) {
    state.isGameTimeStopped = stopped;
}
void SetInPhysicsStep(bool inStep) {
    state.isInStep = inStep;
}
void SetDate(DateTime universal) {
    state.date = DateTime(universal.Ticks(), DateTime::Kind::Universal);
    state.dateSetAt = state.realTime;
}
void SetTimeZone(TimeSpan offsetFromUtc) {
    state.zone = offsetFromUtc;
}
void Reset() {
    state = {};
}

DateTime UniversalDate() {
    // If the date was set at real time 10 and it is now 25, the result is 15 seconds after the set
    // date.
    if (state.date) return *state.date + TimeSpan::FromSeconds(state.realTime - state.dateSetAt);
    using Ticks = std::chrono::duration<std::int64_t, std::ratio<1, TimeSpan::PER_SECOND>>;
    auto sinceEpoch = std::chrono::system_clock::now().time_since_epoch();
    return DateTime::FromUnixSeconds(0) + TimeSpan(std::chrono::duration_cast<Ticks>(sinceEpoch).count());
}

TimeSpan UtcOffsetAt(DateTime date, bool isLocal) {
    if (state.zone || state.date) return state.zone.value_or(TimeSpan());
    // Marked universal so that UnixSeconds() doesn't convert the date, which would call this
    // function again.
    std::time_t seconds = std::time_t(DateTime(date.Ticks(), DateTime::Kind::Universal).UnixSeconds());
    std::tm parts{};
    if (isLocal) {  // mktime knows the zone's rules, but needs the local date in parts
        gmtime_r(&seconds, &parts);
        parts.tm_isdst = -1;
        std::time_t universal = std::mktime(&parts);
        // `seconds` counts the local date as if it were UTC. For 12:00 in a zone two hours ahead,
        // mktime returns 10:00 UTC, and the difference is +2 hours.
        return TimeSpan((seconds - universal) * TimeSpan::PER_SECOND);
    }
    localtime_r(&seconds, &parts);
    return TimeSpan(parts.tm_gmtoff * TimeSpan::PER_SECOND);
}

}  // namespace Clock
