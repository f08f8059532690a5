#pragma once
// Makes delayed and repeated calls on the main thread, at most once per frame. Delays and intervals are in
// game time, or in real time with isNeedUnscaledDeltaTime. Other threads use the scheduler to call code on
// the main thread. Each call belongs to a target, and is dropped when the target is destroyed.

#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

#include "engine/scene/Scene.h"
#include "utils/Callable.h"

using Selector = Callable<>;  // the function to call

// A scheduled call. Other threads may cancel it or change its interval at any time.
class SchedulerTask {
public:
    using Owner = Ref<const Referable>;
    SchedulerTask(const Owner& target, Selector name, float interval, bool isNeedUseUnscaledDeltaTime,
                  bool autoRemove = false)
        : Target(target),
          Method(std::move(name)),
          Interval(interval),
          AutoRemove(autoRemove),
          IsNeedUnscaledDeltaTime(isNeedUseUnscaledDeltaTime) {}

    float GetRemainingTime() const { return std::max(0.f, std::min(Interval - Elapsed, Interval.load())); }

    const Owner Target;
    const Selector Method;
    std::atomic<float> Interval;
    std::atomic<float> Elapsed = 0;
    const bool AutoRemove;
    std::atomic<bool> Paused = false;
    const bool IsNeedUnscaledDeltaTime;
    std::atomic<bool> IsCancelled = false;  // takes effect at once, even if the call is due in this frame
};

class IScheduler {
public:
    using Owner = SchedulerTask::Owner;
    using Task = std::shared_ptr<SchedulerTask>;
    virtual ~IScheduler() = default;

    // Repeats a call every `interval` seconds; 0: every frame, even while the game is paused. If the call is
    // already scheduled, only sets its interval and starts the wait again. A call that was cancelled since
    // the scheduler last ran stays cancelled.
    virtual void ScheduleMethod(const Owner& target, Selector selector, float interval = 0,
                                bool isNeedUnscaledDeltaTime = false) = 0;
    // Makes a call once, after `delay` seconds; 0: when the scheduler next runs. Any thread may use this.
    virtual Task CallMethodWithDelay(const Owner& target, Selector selector, float delay,
                                     bool isNeedUnscaledDeltaTime = false) = 0;
    // Makes a call when the scheduler next runs: for other threads that need the main thread.
    virtual Task CallMethodFromLoomThread(const Owner& target, Selector selector) = 0;
    virtual void UnscheduleAllMethodForTarget(const Owner& target) = 0;
    virtual void UnscheduleMethod(const Owner& target, const Selector& selector) = 0;
    virtual void UnscheduleTask(const Task& task) = 0;
    virtual void PauseMethod(const Owner& target, const Selector& selector) = 0;
    virtual void UnpauseMethod(const Owner& target, const Selector& selector) = 0;
    virtual void PauseAllMethodForTarget(const Owner& target) = 0;
    virtual void UnpauseAllMethodForTarget(const Owner& target) = 0;
};

class Scheduler : public Component, public IScheduler {
public:
    FIELDS(Scheduler, Component)

    // The only scheduler, created on first use, which must be on the main thread. While the program closes,
    // none is created.
    static Ref<Scheduler> Instance();
    static Ref<Scheduler> InstanceIfExist();

    void ScheduleMethod(const Owner& target, Selector selector, float interval = 0,
                        bool isNeedUnscaledDeltaTime = false) override;
    Task CallMethodWithDelay(const Owner& target, Selector selector, float delay,
                             bool isNeedUnscaledDeltaTime = false) override;
    Task CallMethodFromLoomThread(const Owner& target, Selector selector) override;
    void UnscheduleAllMethodForTarget(const Owner& target) override;
    void UnscheduleMethod(const Owner& target, const Selector& selector) override;
    void UnscheduleTask(const Task& task) override;
    void PauseMethod(const Owner& target, const Selector& selector) override;
    void UnpauseMethod(const Owner& target, const Selector& selector) override;
    void PauseAllMethodForTarget(const Owner& target) override;
    void UnpauseAllMethodForTarget(const Owner& target) override;

    void OnWake() override;
    void OnFrame() override;

private:
    template <class Change>
    void ForEach(const Owner& target, const Selector* selector, Change change);

    std::vector<Task> schedulers, addList;
    std::recursive_mutex lockobj;
    static inline Ref<Scheduler> instance;
};

// Calls a function once, after this many seconds of game time (0: when the scheduler next runs), unless the
// target has been destroyed by then. In a routine, wait with Seconds instead.
void Later(const Ref<const Referable>& target, float seconds, std::function<void()> call);
void LaterInRealTime(const Ref<const Referable>& target, float seconds, std::function<void()> call);
