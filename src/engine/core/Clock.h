#pragma once
// The one clock and its five faces: game time, which the time scale stretches and stops; unscaled frame time;
// real time since the start; the local and the universal date. The host moves it once a frame; in a headless
// run it is virtual and moves as fast as the machine can.

#include "engine/core/DateTime.h"

namespace Clock {

inline constexpr float STEP = 0.02f;  // seconds of one physics step; part of the rules

float DeltaTime();          // game seconds of this frame, or STEP inside a physics step
float UnscaledDeltaTime();  // real seconds of this frame
double GameTime();          // game seconds since the start
double RealTime();          // real seconds since the start
long FrameCount();

float TimeScale();
void SetTimeScale(float scale);  // 0 stops the physics and all game time

// For the host and for tests.
void Advance(double realSeconds);           // begins a frame
void PassWithoutFrame(double realSeconds);  // in the background: real time and the date go on
void Hold(bool held);  // stops game time whatever the game does to the time scale: behind the device's panels
void SetInStep(bool inStep);               // between: a physics step runs, DeltaTime() is STEP
void SetDate(DateTime universal);          // from now on the date is virtual and moves with real time
void SetTimeZone(TimeSpan offsetFromUtc);  // fixed; otherwise the device's, or none with a virtual date
void Reset();                              // as at the start of the program

// For DateTime.
DateTime UniversalDate();
TimeSpan ZoneAt(DateTime date, bool isLocal);  // how far local dates are ahead then

}  // namespace Clock
