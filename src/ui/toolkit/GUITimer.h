#pragma once
// A countdown. Its owner calls UpdateTimer; OnTimerChanged is sent when the whole seconds change.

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
