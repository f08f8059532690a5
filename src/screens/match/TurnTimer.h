#pragma once
// Shows how much time is left in a turn: a burning fuse, and a clock that starts to move near the end.

#include "engine/skeleton/Skeleton.h"
#include "screens/match/ProgressBar.h"

class TurnTimer : public Component {
public:
    FIELDS(TurnTimer, Component, turnTimerProgressBars, timerAnimations, clockAnimations)

    const std::vector<Ref<ProgressBar>>& TurnTimerProgressBars() const { return turnTimerProgressBars; }
    const std::vector<Ref<Skeleton>>& TimerAnimations() const { return timerAnimations; }
    const std::vector<Ref<Skeleton>>& ClockAnimations() const { return clockAnimations; }
    void SetIsClockRinging(bool isRinging);
    void SetFill(float value, bool immediately);

    void OnWake() override;
    void OnStart() override;

private:
    std::vector<Ref<ProgressBar>> turnTimerProgressBars;
    std::vector<Ref<Skeleton>> timerAnimations, clockAnimations;
};
