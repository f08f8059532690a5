/*
 * Counts down to 0 and stops itself there, sending an event when a step crosses a whole second.
 */
#include "ui/toolkit/GUITimer.h"

void GUITimer::UpdateTimer(float deltaTime) {
    if (!IsTimerActive || timerInSeconds <= 0) return;
    const double before = timerInSeconds;
    timerInSeconds = std::max(0.0, before - deltaTime);
    if (timerInSeconds == 0) {
        IsTimerActive = false;
        OnTimerChanged(0);
    } else if (std::floor(before) != std::floor(timerInSeconds)) {
        // From 2.05 to 1.95 it sends 2.
        OnTimerChanged(int(before));
    }
}
