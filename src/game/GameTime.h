#pragma once
// Game time: the pause, and the hit stop, a short slow motion after strong hits.

#include "engine/core/Event.h"

namespace GameTime {
inline Event<bool> OnPause;

void Reset();  // called when the game starts and ends; sets IsPaused, but doesn't stop the clock
bool IsPaused();
void SetIsPaused(bool isPaused);
// Hit stop: time almost stands still for that many seconds, then returns to normal speed within
// secondsToRecover. Both are real time.
void StartHitStop(float seconds, float secondsToRecover = 0);
// Called every frame. Returns how many seconds the match has lost to a hit stop in this frame. The camera is
// then updated by that time as well, so that it moves at full speed.
float UpdateHitStop();
}  // namespace GameTime
