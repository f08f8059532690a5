#pragma once
// Game time: the pause, and the hit stop, a short slow motion after strong hits.

#include "engine/core/Event.h"

namespace GameTime {
inline Event<bool> OnPause;

void Begin();  // called as the game starts and ends; sets IsPaused, but time goes on
bool IsPaused();
void SetIsPaused(bool isPaused);
// Hit stop: time almost stands still for that many seconds, then returns to normal speed within
// secondsToRecover. Both are real time.
void StartHitStop(float seconds, float secondsToRecover = 0);
// Called every frame. Returns by how many real seconds a hit stop has slowed the game in this frame: the
// camera makes up for them.
float UpdateHitStop();
}  // namespace GameTime
