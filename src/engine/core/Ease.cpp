/*
 * Maps progress from 0 to 1 to eased progress. Eased() settles both ends first, then picks a base
 * curve; each base is written in one direction only, and Out() and InOut() derive the others by
 * mirroring. Bounce and Elastic are written as ease-out, so Out() turns them into ease-in.
 */
#include "engine/core/Ease.h"

#include "engine/core/Math.h"

namespace {

float Bounce(float t) {  // ease-out: reaches 1, then bounces back three times, less each time
    constexpr float HEIGHT = 7.5625f, LENGTH = 2.75f;
    // HEIGHT is LENGTH squared, so this parabola reaches 1 exactly at t = 1 / LENGTH. The next
    // ones have their lowest points at 0.75, 0.9375 and 0.984375 and meet at 1.
    if (t < 1 / LENGTH) return HEIGHT * t * t;
    if (t < 2 / LENGTH) return HEIGHT * (t - 1.5f / LENGTH) * (t - 1.5f / LENGTH) + 0.75f;
    if (t < 2.5f / LENGTH) return HEIGHT * (t - 2.25f / LENGTH) * (t - 2.25f / LENGTH) + 0.9375f;
    return HEIGHT * (t - 2.625f / LENGTH) * (t - 2.625f / LENGTH) + 0.984375f;
}

float Elastic(float t) {  // ease-out: oscillates about 1, less and less
    constexpr float PERIOD = 0.3f;
    // At t = 1 the formula would end about 0.0005 above 1.
    if (t <= 0 || t >= 1) return t;
    return std::pow(2.f, -10 * t) * std::sin((t - PERIOD / 4) * 2 * PI / PERIOD) + 1;
}

float Back(float t) {  // ease-in: pulls back below 0 first
    constexpr float OVERSHOOT = 1.70158f;
    // Negative until t is about 0.63; at t = 1 the overshoot cancels out and leaves 1.
    return t * t * ((OVERSHOOT + 1) * t - OVERSHOOT);
}

float Sine(float t) {
    return 1 - std::cos(t * PI / 2);
}

// Turn an ease-in function into ease-out and ease-in-out.
template <class In>
float Out(In in, float t) {
    // For the square at 0.25 this gives 1 - 0.75 * 0.75 = 0.4375.
    return 1 - in(1 - t);
}
template <class In>
float InOut(In in, float t) {
    // Both halves give 0.5 in the middle, provided that in(1) is 1.
    return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
}

}  // namespace

float Eased(Ease ease, float t) {
    // Written as a negation so that NaN gives 0 too.
    if (!(t > 0)) return 0;
    if (t >= 1) return 1;
    auto quad = [](float x) { return x * x; };
    auto cubic = [](float x) { return x * x * x; };
    auto quart = [](float x) { return x * x * x * x; };
    switch (ease) {
        case Ease::Linear:
            return t;
        case Ease::InSine:
            return Sine(t);
        case Ease::OutSine:
            return Out(Sine, t);
        case Ease::InOutSine:
            return InOut(Sine, t);
        case Ease::InQuad:
            return quad(t);
        case Ease::OutQuad:
            return Out(quad, t);
        case Ease::InOutQuad:
            return InOut(quad, t);
        case Ease::InCubic:
            return cubic(t);
        case Ease::OutCubic:
            return Out(cubic, t);
        case Ease::InOutCubic:
            return InOut(cubic, t);
        case Ease::InQuart:
            return quart(t);
        case Ease::OutQuart:
            return Out(quart, t);
        case Ease::InOutQuart:
            return InOut(quart, t);
        case Ease::InBack:
            return Back(t);
        case Ease::OutBack:
            return Out(Back, t);
        case Ease::InOutBack:
            return InOut(Back, t);
        case Ease::InBounce:
            return Out(Bounce, t);
        case Ease::OutBounce:
            return Bounce(t);
        case Ease::InElastic:
            return Out(Elastic, t);
        case Ease::OutElastic:
            return Elastic(t);
        // Rises to 1 at 60 % of the time, dips to 0.7 and returns to 1.
        case Ease::InFlash:
            // Both branches give 1 at t = 0.6, so there is no jump; the half sine wave is lowest
            // at 0.8.
            return t < 0.6f ? t / 0.6f : 1 - 0.3f * std::sin((t - 0.6f) / 0.4f * PI);
    }
    return t;
}
