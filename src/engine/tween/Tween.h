#pragma once
// Values that move by themselves.
//
//     Tween::To(this, 0.3f, [this](float a) { group->SetAlpha(a); }, 0, 1).SetEase(Ease::OutQuad).RealTime();
//
// A tween belongs to something and ends with it, without a last call. It runs on inactive objects too. Its
// first values are set in the frame in which it was made.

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
    TweenHandle& SetEase(Ease ease);  // quadratic ease-out when nothing is said
    TweenHandle& SetCurve(const Curve& curve);
    TweenHandle& RealTime(bool real = true);           // runs on while the game is paused
    TweenHandle& Loops(int count, bool yoyo = false);  // -1: endless
    TweenHandle& OnUpdate(std::function<void()> callback);
    TweenHandle& OnComplete(std::function<void()> callback);

    bool IsPlaying() const;
    void Kill(bool complete = false);  // complete: jumps to its end and calls back
    void Rewind();                     // to its start, paused; one that has ended can play again
    void Pause();
    void Resume();

private:
    friend class TweenSequence;
    std::shared_ptr<TweenState> state;
};

namespace Tween {
using Owner = Ref<const Referable>;  // empty from the start: belongs to nobody

// What lies between two values; t goes below 0 and above 1 with some easings.
template <class T>
T Between(const T& a, const T& b, float t) {
    if constexpr (std::is_integral_v<T>)
        return T(std::llround(double(a) + (double(b) - double(a)) * t));
    else
        return a + (b - a) * t;
}
Color Between(const Color& a, const Color& b, float t);
Quaternion Between(const Quaternion& a, const Quaternion& b, float t);

// The type of the one argument that a function takes.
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
using Moved = typename std::conditional_t<std::is_void_v<T>, ArgumentOf<Set>, std::type_identity<T>>;

// Calls with the eased 0 to 1.
TweenHandle Run(const Owner& owner, float seconds, std::function<void(float)> step);

// Calls `set` with values on the way, of the type that it takes. `start` is a value, or a function that reads
// it when the tween really starts, after its delay.
template <class T = void, class Set, class Start = typename Moved<T, Set>::type,
          class End = typename Moved<T, Set>::type>
TweenHandle To(const Owner& owner, float seconds, Set set, Start start, End end) {
    using Value = typename Moved<T, Set>::type;
    return Run(owner, seconds,
               [set = std::move(set), start = std::move(start), end = Value(end),
                from = std::optional<Value>()](float t) mutable {
                   if (!from) {
                       if constexpr (std::is_invocable_v<Start>)
                           from = Value(start());
                       else
                           from = Value(start);
                   }
                   set(t == 1 ? end : Between(*from, end, t));
               });
}
TweenHandle Call(const Owner& owner, float afterSeconds, std::function<void()> callback);
// Calls with the distance from the resting value: swings to `amount`, beyond zero and back, ever less, and
// ends at 0. Elasticity: how far it goes beyond, 0 to 1.
TweenHandle Punch(const Owner& owner, float seconds, std::function<void(float)> step, float amount,
                  int swingsPerSecond = 10, float elasticity = 1);

void KillAllOf(const Owner& owner, bool complete = false);
int Count();
void StepFrame();  // the frame calls it
void Clear();
}  // namespace Tween

// Several tweens one after another or at once; it starts by itself.
class TweenSequence {
public:
    explicit TweenSequence(const Tween::Owner& owner);
    TweenSequence& Append(const TweenHandle& tween);  // after all so far
    TweenSequence& Join(const TweenHandle& tween);    // together with the last one
    TweenSequence& Wait(float seconds);
    TweenSequence& Then(std::function<void()> callback);
    TweenSequence& RealTime(bool real = true);
    void Kill(bool complete = false);
    bool IsPlaying() const;

private:
    struct Steps;
    std::shared_ptr<TweenState> whole;  // moves the others
    std::shared_ptr<Steps> steps;
};
