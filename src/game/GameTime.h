#pragma once
// Game time: the pause, and the hit stop, a short slow motion after strong hits.

#include "engine/core/Event.h"

namespace GameTime {
inline Event<bool> OnPause;

void Begin();  // sets IsPaused without stopping the time
bool IsPaused();
void SetIsPaused(bool isPaused);
// Hit stop: time almost stands still for that many seconds, then returns to normal speed within
// secondsToRecover. Both are real time.
void StartHitStop(float seconds, float secondsToRecover = 0);
// Called every frame. Returns the real seconds that a hit stop has taken from game time in this frame: the
// camera uses them to move on.
float UpdateHitStop();
}  // namespace GameTime
