#pragma once
// The one runner of delayed and repeating calls, stepped once a frame, also while the game is paused; and the
// way from other threads to the main one. A call belongs to a target: when that is gone, it is dropped.

#include <functional>
#include <memory>
#include <mutex>
#include <vector>

#include "engine/scene/Scene.h"

// What is called: a method of an object, or a function under a name. Equal when both name the same.
class Selector {
public:
    template <class T, class Base>
    Selector(T* receiver, void (Base::*method)()) : call([receiver, method] { (receiver->*method)(); }) {
        static_assert(sizeof(method) <= sizeof(identity));
        std::memcpy(identity.data(), &method, sizeof(method));
    }
    Selector(std::function<void()> function, const char* name = nullptr) : call(std::move(function)) {
        std::memcpy(identity.data(), &name, sizeof(name));
    }
    template <class F>
    requires(std::is_invocable_v<F> && !std::is_same_v<std::decay_t<F>, Selector>) Selector(F function)
        : Selector(std::function<void()>(std::move(function))) {}

    void operator()() const { call(); }
    explicit operator bool() const { return bool(call); }
    // Functions without a name equal nothing.
    friend bool operator==(const Selector& a, const Selector& b) {
        return a.identity == b.identity && a.identity != Identity{};
    }

private:
    using Identity = std::array<unsigned char, 2 * sizeof(void*)>;
    Identity identity{};
    std::function<void()> call;
};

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

    float GetRemainingTime() const { return std::clamp(Interval - Elapsed, 0.f, Interval); }

    Owner Target;
    Selector Method;
    float Interval;
    float Elapsed = 0;
    bool AutoRemove;
    bool Paused = false;
    bool IsNeedUnscaledDeltaTime;
    bool IsCancelled = false;  // at once, even when it is due in the running step
};

class IScheduler {
public:
    using Owner = SchedulerTask::Owner;
    using Task = std::shared_ptr<SchedulerTask>;
    virtual ~IScheduler() = default;

    // Repeats every `interval` seconds (0: every frame). For a call that is scheduled already only the
    // interval changes, and its time begins anew.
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
    static void Describe(Class<Scheduler>& c);

    // There is one scheduler, made on first use; none while the program closes.
    static Ref<Scheduler> Instance();
    static Ref<Scheduler> InstanceIfExist();

    void ScheduleMethod(const Owner& target, Selector selector, float interval,
                        bool isNeedUnscaledDeltaTime) override;
    Task CallMethodWithDelay(const Owner& target, Selector selector, float delay,
                             bool isNeedUnscaledDeltaTime) override;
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
