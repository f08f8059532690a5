#pragma once
// The one runner of delayed and repeating calls, stepped once a frame, also while the game is paused; and the
// way from other threads to the main one. A call belongs to a target: when that is gone, it is dropped.

#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

#include "engine/scene/Scene.h"
#include "utils/Callable.h"

using Selector = Callable<>;  // what is called

// Other threads may cancel a call or change its interval while it is due.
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
    std::atomic<bool> IsCancelled = false;  // at once, even when it is due in the running step
};

class IScheduler {
public:
    using Owner = SchedulerTask::Owner;
    using Task = std::shared_ptr<SchedulerTask>;
    virtual ~IScheduler() = default;

    // Repeats every `interval` seconds (0: every frame). For a call that is scheduled already only the
    // interval changes, and its time begins anew. One that was cancelled since the last step stays cancelled.
    virtual void ScheduleMethod(const Owner& target, Selector selector, float interval = 0,
                                bool isNeedUnscaledDeltaTime = false) = 0;
    // Once, after the delay; 0 is the next step, never inside this call. From any thread.
    virtual Task CallMethodWithDelay(const Owner& target, Selector selector, float delay,
                                     bool isNeedUnscaledDeltaTime = false) = 0;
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

    // There is one scheduler, made on first use, which must be on the main thread; none while the program
    // closes.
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

// One call, so many seconds from now (0: in the next frame), unless the target is gone by then. In a routine,
// wait with Seconds instead.
void Later(const Ref<const Referable>& target, float seconds, std::function<void()> call);
void LaterInRealTime(const Ref<const Referable>& target, float seconds, std::function<void()> call);
