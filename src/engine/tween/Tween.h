#pragma once
// Values that move by themselves.
//
//     Tween::To(this, 0.3f, [this](float a) { group->SetAlpha(a); }, 0, 1).SetEase(Ease::OutQuad).RealTime();
//
// A tween belongs to something and ends with it, without a last call. It runs on inactive objects too.

#include <functional>
#include <memory>

#include "engine/core/Curve.h"
#include "engine/core/Ref.h"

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
    void Rewind();                     // to its start, paused
    void Pause();
    void Resume();

private:
    friend class TweenSequence;
    std::shared_ptr<TweenState> state;
};

namespace Tween {
using Owner = Ref<const Referable>;

// Calls `set` with values on the way. The start is read by `get` when the tween really starts.
template <class T>
TweenHandle To(const Owner& owner, float seconds, std::function<void(T)> set, std::function<T()> get, T end);
template <class T, class Set>
TweenHandle To(const Owner& owner, float seconds, Set set, T start, T end) {
    return To<T>(owner, seconds, std::function<void(T)>(set), std::function<T()>([start] { return start; }),
                 end);
}
// Calls with the eased 0 to 1.
TweenHandle Run(const Owner& owner, float seconds, std::function<void(float)> step);
TweenHandle Call(const Owner& owner, float afterSeconds, std::function<void()> callback);
// Swings beyond the value and back: (0.2, 0.2 s, 10 swings, full elasticity).
TweenHandle Punch(const Owner& owner, float seconds, std::function<void(float)> step, float amount,
                  int swings = 10, float elasticity = 1);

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
    struct State;
    std::shared_ptr<State> state;
};
