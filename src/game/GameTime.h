#pragma once
// The game's time: who stops it, and how it holds its breath when something has struck.

#include "engine/core/Event.h"

namespace GameTime {
inline Event<bool> OnPause;

void Begin();  // counts as paused, though time runs until somebody changes that
bool IsPaused();
void SetIsPaused(bool isPaused);
// Time all but stops for a moment, and comes back to its speed in so many more real seconds.
void HoldBreath(float seconds, float secondsToRecover = 0);
// Each frame. Answers how many seconds more have passed for those who don't wait.
float Breathe();
}  // namespace GameTime
