#pragma once
// The game's clock: game time, which the time scale slows down or stops; real time; and the date, local or
// universal. The host advances it once a frame. In a headless run, all time is virtual and passes as fast as
// frames can be computed.

#include "engine/core/DateTime.h"

namespace Clock {

inline constexpr float STEP = 0.02f;  // seconds per physics step; another value would change the gameplay

float DeltaTime();          // game seconds of this frame, or STEP inside a physics step
float UnscaledDeltaTime();  // real seconds of this frame
double GameTime();          // game seconds since the start
double RealTime();          // real seconds since the start
long FrameCount();

float TimeScale();
void SetTimeScale(float scale);  // 0 stops the physics and all game time

// For the host and for tests.
void Advance(double realSeconds);          // begins a frame
void AdvanceRealTime(double realSeconds);  // advances real time and the date, but not game time
// Stops game time, whatever the time scale is. Used while an Overlay panel is open.
void SetGameTimeStopped(bool stopped);
void SetInPhysicsStep(bool inStep);        // true during a physics step: DeltaTime() is STEP then
void SetDate(DateTime universal);          // from now on the date is virtual and moves with real time
void SetTimeZone(TimeSpan offsetFromUtc);  // default: the device's time zone, or UTC if the date is virtual
void Reset();                              // restores the state at program start

// Used by DateTime. UtcOffsetAt returns local time minus UTC. `isLocal` says whether `date` is given in local
// time or in UTC.
DateTime UniversalDate();
TimeSpan UtcOffsetAt(DateTime date, bool isLocal);

}  // namespace Clock
