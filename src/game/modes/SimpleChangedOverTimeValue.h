#pragma once
// A value that changes from minValue to maxValue in a given time, along a curve.

#include "engine/core/Curve.h"

class SimpleChangedOverTimeValue {
public:
    RECORD(SimpleChangedOverTimeValue, secondsToReachMaxValue, changeCurve, minValue, maxValue)
    SimpleChangedOverTimeValue() = default;
    SimpleChangedOverTimeValue(float min, float max, float seconds, Curve curve = {})
        : secondsToReachMaxValue(seconds), changeCurve(std::move(curve)), minValue(min), maxValue(max) {}
    virtual ~SimpleChangedOverTimeValue() = default;

    float GetInterpolationCoefficient(float timePassed) const {
        const bool isOver = timePassed >= secondsToReachMaxValue;  // also if the duration is 0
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
