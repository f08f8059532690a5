/*
 * Runs tweens frame by frame: StepFrame walks one shared list and gives each entry the time that
 * has passed. Advance turns this time into a loop number and a progress from 0 to 1, Show sends
 * the progress through the curve to the callbacks, and Complete shows the end value and reports
 * it. The list and the handles share each state, so a tween can be killed or rewound from outside.
 * A sequence is an entry of its own, which passes its time on to its steps. Ended entries are only
 * marked at first and leave the list when no step is running.
 */
#include "engine/tween/Tween.h"

#include <algorithm>
#include <vector>

#include "engine/core/Clock.h"
#include "engine/core/Curve.h"
#include "engine/core/Log.h"

namespace {
constexpr double TOLERANCE = 1e-6;  // seconds; sums of frame times are never exact
}

struct TweenState {
    Tween::Owner owner;
    double seconds = 0, delay = 0;
    double elapsed = 0;  // seconds, including the delay
    std::function<void(float)> step;
    std::function<void()> onUpdate, onComplete;
    Curve curve = Ease::OutQuad;
    int loops = 1;
    bool yoyo = false, isRealTime = false;
    bool hasStarted = false, isPaused = false, hasEnded = false;
    bool isInSequence = false;                // advanced by the sequence instead of StepFrame
    long begunInFrame = Clock::FrameCount();  // the tween advances from the next frame on
    // For sequences: advances the steps. Returns the seconds left over after the end, or less than 0 if it
    // hasn't ended.
    std::function<double(double)> advanceSteps;

    // An id of 0 means that there never was an owner. Any other id with an empty Ref means that
    // the owner has been destroyed.
    bool CanRun() const { return owner.GetObjectId() == 0 || owner; }

    // `loop` counts from 0. With yoyo, odd loops run backwards: loop 1 with part 0.4 shows 0.6.
    // The part is scaled by the length of the curve, so that each loop covers the whole curve.
    void Show(double loop, double part) {
        hasStarted = true;
        if (yoyo && int(loop) % 2 == 1) part = 1 - part;
        if (step) TryRun("tween", [&] { step(curve.At(float(part) * curve.Duration())); });
        if (onUpdate && !hasEnded) TryRun("tween", onUpdate);
    }

    void Complete() {
        if (hasEnded) return;
        if (advanceSteps) {
            advanceSteps(INFINITE);
        } else {
            Show(std::max(loops, 1) - 1, 1);
        }
        // A callback above may have killed the tween. Then it has already ended, and onComplete
        // isn't called.
        if (std::exchange(hasEnded, true)) return;
        if (onComplete) TryRun("tween", onComplete);
    }

    // Returns the seconds left over after the end, or less than 0 if the tween hasn't ended.
    double Advance(double time) {
        // A tween that has lost its owner ends here and returns all of the time, so it doesn't
        // hold up a sequence.
        if (hasEnded || !CanRun()) {
            hasEnded = true;
            return time;
        }
        // A time of 0 gets through once, so that a new tween can set its start value. A paused
        // tween returns -1, which also makes its sequence wait.
        if (isPaused || (time == 0 && hasStarted)) return -1;
        if (advanceSteps) {
            double left = advanceSteps(time);
            if (left >= 0 && !hasEnded) {
                hasEnded = true;
                if (onComplete) TryRun("tween", onComplete);
            }
            return left;
        }
        elapsed += time;
        double moving = elapsed - delay;
        if (moving < -TOLERANCE) return -1;
        // With seconds 0.5, loops 2 and no delay, 0.7 s gives loop 1 and part 0.4. At 1.1 s the
        // loop is 2, so the tween completes and returns the 0.1 s left over.
        double loop = seconds > 0 ? std::floor((moving + TOLERANCE) / seconds) : std::max(loops, 1);
        if (loops >= 0 && loop >= std::max(loops, 1)) {
            Complete();
            return std::max(0.0, moving - seconds * std::max(loops, 1));
        }
        // The tolerance can start a loop slightly early, which would make the part negative
        // without the max.
        Show(loop, seconds > 0 ? std::max(0.0, moving / seconds - loop) : 1);
        return hasEnded ? 0 : -1;
    }
};

// ---------------------------------------------------------------------------------------------------- tweens

namespace Tween {
Color Interpolate(const Color& a, const Color& b, float t) {
    return {Interpolate(a.r, b.r, t), Interpolate(a.g, b.g, t), Interpolate(a.b, b.b, t),
            Interpolate(a.a, b.a, t)};
}

Quaternion Interpolate(const Quaternion& a, const Quaternion& b, float t) {
    return glm::slerp(a, b, t);
}

namespace {

// In the order of creation: if two tweens set the same value, the later one wins. Never freed.
auto& all = *new std::vector<std::shared_ptr<TweenState>>;
int stepsRunning = 0;

std::shared_ptr<TweenState> Add(const Owner& owner, double seconds) {
    auto state = std::make_shared<TweenState>();
    state->owner = owner;
    state->seconds = seconds;
    all.push_back(state);
    return state;
}

}  // namespace

TweenHandle Run(const Owner& owner, float seconds, std::function<void(float)> step) {
    auto state = Add(owner, seconds);
    state->step = std::move(step);
    return TweenHandle(state);
}

TweenHandle Call(const Owner& owner, float afterSeconds, std::function<void()> callback) {
    auto state = Add(owner, afterSeconds);
    state->onComplete = std::move(callback);
    return TweenHandle(state);
}

TweenHandle Punch(const Owner& owner, float seconds, std::function<void(float)> step, float amount,
                  int swingsPerSecond, float elasticity) {
    float swings = std::max(2.f, std::round(float(swingsPerSecond) * seconds));
    auto punch = [step = std::move(step), amount, swings, elasticity](float t) {
        // Each half wave of the sine is one swing. With amount 20, 3 swings and elasticity 0.5, t
        // = 1/6 gives 20 * 5/6 = 16.7, and t = 1/2 gives 20 * -0.5 * 0.5 = -5.
        float swing = t >= 1 ? 0 : std::sin(t * swings * PI) * (1 - t);
        step(amount * swing * (swing < 0 ? elasticity : 1));
    };
    return Run(owner, seconds, std::move(punch)).SetEase(Ease::Linear);
}

void KillAllOf(const Owner& owner, bool complete) {
    // The count is taken first, so that tweens created by completion callbacks survive. The second
    // check is needed because a callback may also shorten the list.
    for (std::size_t i = 0, count = all.size(); i < count && i < all.size(); ++i) {
        TweenHandle tween(all[i]);
        if (all[i]->owner.GetObjectId() == owner.GetObjectId()) tween.Kill(complete);
    }
}

int Count() {
    return int(std::count_if(all.begin(), all.end(), [](const auto& tween) { return !tween->hasEnded; }));
}

void StepFrame() {
    ++stepsRunning;
    for (std::size_t i = 0; i < all.size(); ++i) {  // includes new tweens, which set their start values
        // A copy of the pointer, because a callback that creates tweens may move the list in
        // memory.
        std::shared_ptr<TweenState> tween = all[i];
        if (tween->isInSequence) continue;
        bool isNew = tween->begunInFrame == Clock::FrameCount();
        tween->Advance(isNew ? 0 : tween->isRealTime ? Clock::UnscaledDeltaTime() : Clock::DeltaTime());
    }
    // Only the outermost call removes entries: a callback may call StepFrame again, and erasing
    // there would shift the indices of the loop outside.
    if (--stepsRunning == 0)
        std::erase_if(all, [](const auto& tween) { return tween->hasEnded || tween->isInSequence; });
}

void Clear() {
    for (std::size_t i = 0; i < all.size(); ++i) all[i]->hasEnded = true;
    if (stepsRunning == 0) all.clear();
}

}  // namespace Tween

TweenHandle& TweenHandle::Delay(float seconds) {
    if (state) state->delay = seconds;
    return *this;
}
TweenHandle& TweenHandle::SetEase(Ease ease) {
    return SetCurve(ease);
}
TweenHandle& TweenHandle::SetCurve(const Curve& curve) {
    if (state) state->curve = curve;
    return *this;
}
TweenHandle& TweenHandle::RealTime(bool real) {
    if (state) state->isRealTime = real;
    return *this;
}
TweenHandle& TweenHandle::Loops(int count, bool yoyo) {
    if (state) {
        state->loops = count;
        state->yoyo = yoyo;
    }
    return *this;
}
TweenHandle& TweenHandle::OnUpdate(std::function<void()> callback) {
    if (state) state->onUpdate = std::move(callback);
    return *this;
}
TweenHandle& TweenHandle::OnComplete(std::function<void()> callback) {
    if (state) state->onComplete = std::move(callback);
    return *this;
}

bool TweenHandle::IsPlaying() const {
    return state && !state->hasEnded && !state->isPaused && state->CanRun();
}
void TweenHandle::Kill(bool complete) {
    if (!state) return;
    auto tween = state;  // a callback may drop this handle
    if (complete && tween->CanRun() && tween->loops >= 0) tween->Complete();
    tween->hasEnded = true;
}
void TweenHandle::Rewind() {
    if (!state) return;
    auto tween = state;
    tween->isPaused = true;
    tween->elapsed = 0;
    // An ended tween may have left the list already and must be added again to run. One in a
    // sequence is advanced by its sequence instead.
    if (std::exchange(tween->hasEnded, false) && !tween->isInSequence &&
        std::find(Tween::all.begin(), Tween::all.end(), tween) == Tween::all.end())
        Tween::all.push_back(tween);
    // A tween that hasn't started is left alone, because showing it would make To read its start
    // value too early.
    if (tween->hasStarted && tween->CanRun()) tween->Show(0, 0);
}
void TweenHandle::Pause() {
    if (state) state->isPaused = true;
}
void TweenHandle::Resume() {
    if (!state || !std::exchange(state->isPaused, false)) return;
    state->begunInFrame = Clock::FrameCount();
}

// ------------------------------------------------------------------------------------------- sequences

struct TweenSequence::Steps {
    std::vector<std::vector<std::shared_ptr<TweenState>>> steps;  // all tweens of one step run together
    std::size_t current = 0;

    // Returns the seconds left over after the last step, or less than 0 if the sequence hasn't ended.
    double AdvanceSteps(double time, const TweenState& whole) {
        while (current < steps.size() && !whole.hasEnded) {
            // The slowest tween decides what is left for the next step. If two tweens need 0.03
            // and 0.06 s of a time of 0.1 s, they return 0.07 and 0.04, and the next step gets
            // 0.04.
            double left = time;
            for (std::size_t i = 0; i < steps[current].size(); ++i) {
                std::shared_ptr<TweenState> tween = steps[current][i];
                if (tween->hasEnded) continue;
                if (time == INFINITE)
                    tween->Complete();
                else
                    left = std::min(left, tween->Advance(time));
            }
            if (left < 0) return -1;
            time = left;
            ++current;
        }
        return time;
    }
};

TweenSequence::TweenSequence(const Tween::Owner& owner)
    : whole(Tween::Add(owner, 0)), steps(std::make_shared<Steps>()) {
    // The function is stored in `whole`, so it captures a plain pointer: a shared one would make
    // the state own itself and never be freed.
    whole->advanceSteps = [steps = steps, whole = whole.get()](double time) {
        return steps->AdvanceSteps(time, *whole);
    };
}
TweenSequence& TweenSequence::Append(const TweenHandle& tween) {
    steps->steps.emplace_back();
    return Join(tween);
}
TweenSequence& TweenSequence::Join(const TweenHandle& tween) {
    if (!tween.state) return *this;
    if (steps->steps.empty()) steps->steps.emplace_back();
    // From now on StepFrame skips the tween and drops it from the list, and the step keeps it
    // alive. Its own RealTime setting no longer matters. Add steps before the sequence ends, as an
    // ended one doesn't advance them.
    tween.state->isInSequence = true;
    steps->steps.back().push_back(tween.state);
    return *this;
}
TweenSequence& TweenSequence::Wait(float seconds) {
    return Append(Tween::Call(whole->owner, seconds, {}));
}
TweenSequence& TweenSequence::Then(std::function<void()> callback) {
    return Append(Tween::Call(whole->owner, 0, std::move(callback)));
}
TweenSequence& TweenSequence::RealTime(bool real) {
    whole->isRealTime = real;
    return *this;
}
void TweenSequence::Kill(bool complete) {
    TweenHandle(whole).Kill(complete);
}
bool TweenSequence::IsPlaying() const {
    return TweenHandle(whole).IsPlaying();
}
