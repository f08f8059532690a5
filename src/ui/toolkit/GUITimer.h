#pragma once
// A countdown that its owner steps; it tells whenever the whole seconds that are shown change.

#include "engine/core/Event.h"

class GUITimer : public Referable {
public:
    Event<int> OnTimerChanged;  // with the remaining time, rounded up
    bool IsTimerActive = false;

    void InitializeTimer(double defaultTimerStartValue, bool isTimerActive) {
        timerInSeconds = defaultTimerStartValue;
        IsTimerActive = isTimerActive;
    }
    double TimerInSeconds() const { return timerInSeconds; }
    void SetTimerInSeconds(double seconds) { timerInSeconds = seconds; }
    void UpdateTimer(float deltaTime);
    void ForceTimeChangeEvent() const { OnTimerChanged(int(timerInSeconds)); }

private:
    double timerInSeconds = 0;
};
