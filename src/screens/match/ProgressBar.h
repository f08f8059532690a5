#pragma once
// A bar that moves to its value at one speed, ticking while it grows.

#include "engine/ui/Widgets.h"

class ProgressBar : public Component {
public:
    FIELDS(ProgressBar, Component, healthSlider, fillTime, unfillTime, minFill, maxFill, fillBar)
    static Event<> OnProgressBarEnded;  // one that moved during a match stands still

    void SetFillAmount(float fill, bool immediately, const std::function<void()>& onFinished = {});
    void UpdateFill(float fill, bool isIntermediateValue);
    float ActualFill() const { return (healthSlider->Value() - minFill) / (maxFill - minFill); }
    float SpeedFill() const;  // a second
    bool IsIgnoreTimeScale = false;

    void OnEnable() override;

private:
    Routine FillTimedTask(float fill, std::function<void()> onFinished);
    void Start(float fill, const std::function<void()>& onFinished);
    float UsedTime() const;
    bool IsFastFillerUsed() const;

    Ref<Slider> healthSlider;
    float fillTime = 1, unfillTime = 0;    // seconds for the whole way; 0: as it fills
    float minFill = 0.1f, maxFill = 0.9f;  // of the slider
    float fillBar = 1;                     // wanted
    float currentFillTime = 0;
};
