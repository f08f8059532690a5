#pragma once
// A bar that moves to its value at constant speed, and ticks while it grows.

#include "engine/ui/Widgets.h"

class ProgressBar : public Component {
public:
    FIELDS(ProgressBar, Component, healthSlider, fillTime, unfillTime, minFill, maxFill, fillBar)
    static Event<> OnProgressBarEnded;  // when a bar has reached its value in a match

    void SetFillAmount(float fill, bool immediately, const std::function<void()>& onFinished = {});
    void UpdateFill(float fill, bool isIntermediateValue);
    float ActualFill() const { return (healthSlider->Value() - minFill) / (maxFill - minFill); }
    float SpeedFill() const;  // slider value per second
    bool IsIgnoreTimeScale = false;

    void OnEnable() override;

private:
    Routine FillTimedTask(float fill, std::function<void()> onFinished);
    void Start(float fill, const std::function<void()>& onFinished);
    float UsedTime() const;
    bool IsFastFillerUsed() const;

    Ref<Slider> healthSlider;
    float fillTime = 1, unfillTime = 0;    // seconds for the full length; unfillTime 0: same as fillTime
    float minFill = 0.1f, maxFill = 0.9f;  // slider values of an empty and a full bar
    float fillBar = 1;                     // target value
    float currentFillTime = 0;
};
