#pragma once
// Tweens: values that change over time.
//
//     Tween::To(this, 0.3f, [this](float a) { group->SetAlpha(a); }, 0, 1).SetEase(Ease::OutQuad).RealTime();
//
// A tween stops when its owner is destroyed, without reaching its end value or calling OnComplete. It also
// runs on inactive objects. Without a delay, it sets its start value in the frame in which it was created.

#include <functional>
#include <memory>
#include <optional>

#include "engine/core/Ease.h"
#include "engine/core/Ref.h"

class Curve;
struct TweenState;

class TweenHandle {
public:
    TweenHandle() = default;
    explicit TweenHandle(std::shared_ptr<TweenState> state) : state(std::move(state)) {}

    TweenHandle& Delay(float seconds);
    TweenHandle& SetEase(Ease ease);  // default: OutQuad
    TweenHandle& SetCurve(const Curve& curve);
    TweenHandle& RealTime(bool real = true);           // also runs while the game is paused
    TweenHandle& Loops(int count, bool yoyo = false);  // count -1: endless; yoyo: back and forth
    TweenHandle& OnUpdate(std::function<void()> callback);
    TweenHandle& OnComplete(std::function<void()> callback);

    bool IsPlaying() const;
    void Kill(bool complete = false);  // complete: jumps to the end and calls OnComplete
    void Rewind();                     // to the start, paused; Resume() plays it, even if it had ended
    void Pause();
    void Resume();

private:
    friend class TweenSequence;
    std::shared_ptr<TweenState> state;
};

namespace Tween {
using Owner = Ref<const Referable>;  // null: the tween has no owner

// Interpolates between two values. With some easings t goes below 0 or above 1.
template <class T>
T Interpolate(const T& a, const T& b, float t) {
    if constexpr (std::is_integral_v<T>)
        return T(std::llround(double(a) + (double(b) - double(a)) * t));
    else
        return a + (b - a) * t;
}
Color Interpolate(const Color& a, const Color& b, float t);
Quaternion Interpolate(const Quaternion& a, const Quaternion& b, float t);

// The parameter type of a function with one parameter.
template <class F>
struct ArgumentOf : ArgumentOf<decltype(&F::operator())> {};
template <class R, class A>
struct ArgumentOf<R (*)(A)> {
    using type = std::decay_t<A>;
};
template <class R, class C, class A>
struct ArgumentOf<R (C::*)(A)> : ArgumentOf<R (*)(A)> {};
template <class R, class C, class A>
struct ArgumentOf<R (C::*)(A) const> : ArgumentOf<R (*)(A)> {};
template <class T, class Set>
using TweenedType = typename std::conditional_t<std::is_void_v<T>, ArgumentOf<Set>, std::type_identity<T>>;

// Calls `step` in each frame with the eased progress, from 0 to 1.
TweenHandle Run(const Owner& owner, float seconds, std::function<void(float)> step);

// Calls `set` in each frame with a value between `start` and `end`. `start` may also be a function that
// returns the start value: it is called when the tween starts, after its delay.
template <class T = void, class Set, class Start = typename TweenedType<T, Set>::type,
          class End = typename TweenedType<T, Set>::type>
TweenHandle To(const Owner& owner, float seconds, Set set, Start start, End end) {
    using Value = typename TweenedType<T, Set>::type;
    return Run(owner, seconds,
               [set = std::move(set), start = std::move(start), end = Value(end),
                from = std::optional<Value>()](float t) mutable {
                   if (!from) {
                       if constexpr (std::is_invocable_v<Start>)
                           from = Value(start());
                       else
                           from = Value(start);
                   }
                   set(t == 1 ? end : Interpolate(*from, end, t));
               });
}
TweenHandle Call(const Owner& owner, float afterSeconds, std::function<void()> callback);
// Calls `step` with an offset that swings to `amount`, then to the other side and back, less each time, and
// ends at 0. `elasticity` scales the swings to the other side: 0 to 1.
TweenHandle Punch(const Owner& owner, float seconds, std::function<void(float)> step, float amount,
                  int swingsPerSecond = 10, float elasticity = 1);

void KillAllOf(const Owner& owner, bool complete = false);
int Count();
void StepFrame();  // called by the scene in each frame
void Clear();
}  // namespace Tween

// Plays several tweens one after another or at the same time. Starts automatically.
class TweenSequence {
public:
    explicit TweenSequence(const Tween::Owner& owner);
    TweenSequence& Append(const TweenHandle& tween);  // starts after all tweens before it
    TweenSequence& Join(const TweenHandle& tween);    // starts together with the tween before it
    TweenSequence& Wait(float seconds);
    TweenSequence& Then(std::function<void()> callback);
    TweenSequence& RealTime(bool real = true);
    void Kill(bool complete = false);
    bool IsPlaying() const;

private:
    struct Steps;
    std::shared_ptr<TweenState> whole;  // parent tween: advances the steps
    std::shared_ptr<Steps> steps;
};
