#pragma once
// A value that goes from one end to the other in a given time, as its curve says.

#include "engine/core/Curve.h"

class SimpleChangedOverTimeValue {
public:
    RECORD(SimpleChangedOverTimeValue, secondsToReachMaxValue, changeCurve, minValue, maxValue)
    SimpleChangedOverTimeValue() = default;
    SimpleChangedOverTimeValue(float min, float max, float seconds, Curve curve = {})
        : secondsToReachMaxValue(seconds), changeCurve(std::move(curve)), minValue(min), maxValue(max) {}
    virtual ~SimpleChangedOverTimeValue() = default;

    float GetInterpolationCoefficient(float timePassed) const {
        const bool isOver = timePassed >= secondsToReachMaxValue;  // at once, when it has no time
        return changeCurve.At(isOver ? 1 : std::max(0.f, timePassed / secondsToReachMaxValue));
    }
    virtual float GetCurrentValue(float timePassed) const {
        return Lerp(minValue, maxValue, GetInterpolationCoefficient(timePassed));
    }

private:
    float secondsToReachMaxValue = 1;
    Curve changeCurve;
    float minValue = 0, maxValue = 0;
};
