/*
 * Runs delayed and repeated calls once their time has come, from OnFrame. New tasks wait in
 * addList, under a lock, until the next OnFrame moves them to schedulers. Cancelling and pausing
 * only set flags on the shared task, which OnFrame checks before each call; it removes cancelled
 * tasks at the start of a later frame.
 */
#include "utils/Scheduler.h"

#include "engine/core/Clock.h"
#include "utils/CustomDebug.h"
#include "utils/ThreadDispatcher.h"

Ref<Scheduler> Scheduler::Instance() {
    // While the scene is closing, no new scheduler is created, so the result may be empty.
    if (instance || Scene::IsClosing()) return instance;
    if (!ThreadDispatcher::IsMainThread(std::this_thread::get_id()))
        throw std::logic_error("the scheduler must first be used on the main thread, which creates it");
    // OnWake sets the instance, so it has to run within Add for the return below to give the new
    // scheduler.
    Scene::Create("Scheduler")->Add<Scheduler>();
    return instance;
}

Ref<Scheduler> Scheduler::InstanceIfExist() {
    return instance;
}

void Scheduler::OnWake() {
    if (!instance) instance = this;
}

// Searches both lists, so that tasks added since the last frame are found too. A null selector
// stands for all methods of the target. ScheduleMethod already holds the lock when it calls this,
// so the mutex must be recursive.
template <class Change>
void Scheduler::ForEach(const Owner& target, const Selector* selector, Change change) {
    std::lock_guard lock(lockobj);
    for (auto* list : {&schedulers, &addList})
        for (const Task& task : *list)
            if (task->Target == target && (!selector || task->Method == *selector)) change(*task);
}

void Scheduler::ScheduleMethod(const Owner& target, Selector selector, float interval,
                               bool isNeedUnscaledDeltaTime) {
    // Held over the search and the insertion, so that two threads can't both add the same method.
    std::lock_guard lock(lockobj);
    bool isThere = false;
    ForEach(target, &selector, [&](SchedulerTask& task) {
        CustomDebug::LogFormat("Scheduler: update interval for method {} from: {} to: {}", task.Method.Text(),
                               task.Interval.load(), interval);
        task.Interval = interval;
        task.Elapsed = 0;
        isThere = true;
    });
    if (!isThere)
        addList.push_back(
            std::make_shared<SchedulerTask>(target, std::move(selector), interval, isNeedUnscaledDeltaTime));
}

// Doesn't look for an equal task: each call adds another one, which runs once. The returned task
// can be passed to UnscheduleTask.
IScheduler::Task Scheduler::CallMethodWithDelay(const Owner& target, Selector selector, float delay,
                                                bool isNeedUnscaledDeltaTime) {
    auto task =
        std::make_shared<SchedulerTask>(target, std::move(selector), delay, isNeedUnscaledDeltaTime, true);
    std::lock_guard lock(lockobj);
    addList.push_back(task);
    return task;
}

// With no delay, the method runs from OnFrame instead of on the calling thread.
IScheduler::Task Scheduler::CallMethodFromLoomThread(const Owner& target, Selector selector) {
    return CallMethodWithDelay(target, std::move(selector), 0, false);
}

void Scheduler::UnscheduleAllMethodForTarget(const Owner& target) {
    ForEach(target, nullptr, [](SchedulerTask& task) { task.IsCancelled = true; });
}

void Scheduler::UnscheduleMethod(const Owner& target, const Selector& selector) {
    ForEach(target, &selector, [](SchedulerTask& task) { task.IsCancelled = true; });
}

void Scheduler::UnscheduleTask(const Task& task) {
    if (task) task->IsCancelled = true;
}

void Scheduler::PauseMethod(const Owner& target, const Selector& selector) {
    // A paused task gathers no time, so it later goes on with the time that it had left.
    ForEach(target, &selector, [](SchedulerTask& task) { task.Paused = true; });
}

void Scheduler::UnpauseMethod(const Owner& target, const Selector& selector) {
    ForEach(target, &selector, [](SchedulerTask& task) { task.Paused = false; });
}

void Scheduler::PauseAllMethodForTarget(const Owner& target) {
    ForEach(target, nullptr, [](SchedulerTask& task) { task.Paused = true; });
}

void Scheduler::UnpauseAllMethodForTarget(const Owner& target) {
    ForEach(target, nullptr, [](SchedulerTask& task) { task.Paused = false; });
}

void Scheduler::OnFrame() {
    {
        // The lock covers only the change of the lists. It is released before the calls, so a slow
        // one doesn't block other threads that schedule.
        std::lock_guard lock(lockobj);
        schedulers.insert(schedulers.end(), addList.begin(), addList.end());
        addList.clear();
        std::erase_if(schedulers, [](const Task& task) { return task->IsCancelled || !task->Target; });
    }
    const float game = Clock::DeltaTime(), real = Clock::UnscaledDeltaTime();
    // Only this function changes the list, so the calls may schedule and cancel others.
    for (const Task& task : schedulers) {
        // Checked again here, because an earlier call in this loop may have cancelled the task or
        // destroyed its target.
        if (task->IsCancelled || task->Paused || !task->Target || !task->Method) continue;
        task->Elapsed += task->IsNeedUnscaledDeltaTime ? real : game;
        if (task->Elapsed < task->Interval) continue;
        // Keeping the remainder prevents drift: with an interval of 1 and 1.25 elapsed, the next
        // round starts at 0.25.
        task->Elapsed -= task->Interval;  // at most one call per frame, however late it is
        // Marked before the call, so a single call isn't repeated whatever the method does.
        if (task->AutoRemove) task->IsCancelled = true;
        TryRun("scheduled call", [&] { task->Method(); });
    }
}

// The call is dropped if the target is gone by then.
void Later(const Ref<const Referable>& target, float seconds, std::function<void()> call) {
    Scheduler::Instance()->CallMethodWithDelay(target, std::move(call), seconds);
}
void LaterInRealTime(const Ref<const Referable>& target, float seconds, std::function<void()> call) {
    Scheduler::Instance()->CallMethodWithDelay(target, std::move(call), seconds, true);
}
