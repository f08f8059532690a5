/*
 * Checks when scheduled calls run, by moving the game on in frames and looking at how often a
 * method was counted or which named calls were recorded. The fixture gives each test a counter
 * that serves both as the target to which calls belong and as the receiver of the counted method;
 * tests that must tell these roles apart create a second one. The last test schedules from real
 * threads while the test's own thread keeps running frames.
 */
#include "utils/Scheduler.h"

#include <thread>

#include "engine/SceneTest.h"
#include "utils/ThreadDispatcher.h"

namespace {

class Counter : public Component {
public:
    static void Describe(Class<Counter>& c) { c.Extends<Component>(); }
    void Count() { ++count; }
    int count = 0;
};

class SchedulerTest : public SceneTest {
protected:
    Ref<Scheduler> scheduler = Scheduler::Instance();
    Ref<Counter> counter = Scene::Create("counter")->Add<Counter>();
    // Names the receiver along with the method, so it still counts on this counter when it is
    // scheduled for another target.
    Selector count{counter.Get(), &Counter::Count};
    std::vector<std::string> calls;
    std::function<void()> Call(std::string name) {
        // The name is copied, as the parameter is gone by the time the scheduler runs the call.
        return [this, name] { calls.push_back(name); };
    }
};

}  // namespace

TEST_F(SchedulerTest, GoesOnWhileTheGameIsPaused) {
    Clock::SetTimeScale(0);
    scheduler->ScheduleMethod(counter, count);
    scheduler->CallMethodWithDelay(counter, Call("game"), 0.1f);
    scheduler->CallMethodWithDelay(counter, Call("real"), 0.1f, true);
    // These are ten frames of 0.02 s, hence the count of 10. Only the call with true as its last
    // argument goes by real time and runs while the time scale is 0.
    Pass(0.2);
    EXPECT_EQ(counter->count, 10);  // an interval of 0 is every frame
    EXPECT_EQ(calls, (Texts{"real"}));
    Clock::SetTimeScale(1);
    Pass(0.2);
    EXPECT_EQ(calls, (Texts{"real", "game"}));
}

TEST_F(SchedulerTest, CallsOnceAFrameHoweverLate) {
    scheduler->CallMethodWithDelay(counter, Call("once"), 0.05f);
    scheduler->ScheduleMethod(counter, count, 0.05f);
    // Each frame is as long as four intervals, but missed ones aren't made up for: three frames
    // give 3 calls, not 12.
    for (int i = 0; i < 3; ++i) Frame(0.2);
    EXPECT_EQ(calls, (Texts{"once"}));
    EXPECT_EQ(counter->count, 3);
}

TEST_F(SchedulerTest, SchedulingAgainChangesTheInterval) {
    scheduler->ScheduleMethod(counter, count, 0.1f);
    Pass(0.08);
    // The time starts again from zero. If the first 0.08 s counted, 0.26 s would have passed at
    // the next check and the call would have run; it comes only after 0.22 s.
    scheduler->ScheduleMethod(counter, count, 0.2f);
    Pass(0.18);
    EXPECT_EQ(counter->count, 0);
    Pass(0.04);
    EXPECT_EQ(counter->count, 1);

    // The same method of another receiver is another call.
    Ref<Counter> other = Scene::Create("other")->Add<Counter>();
    scheduler->ScheduleMethod(counter, {other.Get(), &Counter::Count});
    Frame();
    EXPECT_EQ(other->count, 1);
    EXPECT_EQ(counter->count, 1);

    // A call that was cancelled can't be scheduled again before the next step.
    scheduler->UnscheduleMethod(counter, {other.Get(), &Counter::Count});
    scheduler->ScheduleMethod(counter, {other.Get(), &Counter::Count});
    Frame();
    EXPECT_EQ(other->count, 1);
    scheduler->ScheduleMethod(counter, {other.Get(), &Counter::Count});
    Frame();
    EXPECT_EQ(other->count, 2);
}

TEST_F(SchedulerTest, CancelledCallsAreSkippedInTheSameStep) {
    // The first call cancels the second, and itself, while the scheduler is in the middle of a
    // step in which both are due.
    scheduler->CallMethodWithDelay(counter, [&] { scheduler->UnscheduleAllMethodForTarget(counter); }, 0);
    IScheduler::Task task = scheduler->CallMethodWithDelay(counter, Call("cancelled by another"), 0);
    Frame();
    task = scheduler->CallMethodWithDelay(counter, Call("cancelled before"), 0);
    scheduler->UnscheduleTask(task);
    Frame();
    EXPECT_THAT(calls, testing::IsEmpty());
}

TEST_F(SchedulerTest, CallsToDestroyedObjectsAreDropped) {
    Ref<Counter> keeper = Scene::Create("keeper")->Add<Counter>();
    scheduler->ScheduleMethod(counter, Call("of the gone one"));
    scheduler->ScheduleMethod(keeper, count);  // the target lives, but not the object with the method
    scheduler->ScheduleMethod(keeper, {keeper.Get(), &Counter::Count});
    Scene::DestroyNow(&counter->Object());
    Frame();
    EXPECT_THAT(calls, testing::IsEmpty());
    // The third call has a living target and a living receiver, so it must survive the removal of
    // the other two.
    EXPECT_EQ(keeper->count, 1);
}

TEST_F(SchedulerTest, AnErrorDoesNotStopTheOtherCalls) {
    scheduler->CallMethodWithDelay(counter, [] { throw std::runtime_error("broken"); }, 0);
    scheduler->CallMethodWithDelay(counter, Call("next"), 0);
    Frame();
    // In a second frame, a broken call that was kept would fail again and leave two errors instead
    // of one.
    Frame();
    EXPECT_EQ(calls, (Texts{"next"}));
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("broken")));
}

TEST_F(SchedulerTest, PausedCallsKeepTheirTime) {
    IScheduler::Task task = scheduler->CallMethodWithDelay(counter, count, 0.1f);
    scheduler->PauseMethod(counter, count);  // also works before its first step
    Pass(0.2);
    EXPECT_FLOAT_EQ(task->GetRemainingTime(), 0.1f);
    scheduler->UnpauseAllMethodForTarget(counter);
    Pass(0.12);
    EXPECT_EQ(counter->count, 1);
    // Far beyond the delay, the remaining time is 0 and not 0.1 - 5 = -4.9.
    task->Elapsed = 5;
    EXPECT_EQ(task->GetRemainingTime(), 0);
}

TEST_F(SchedulerTest, OtherThreadsHandWorkToTheMainOne) {
    ThreadDispatcher::Initialize();
    std::vector<std::thread> threads;
    std::atomic<bool> wasMain = false, areDone = false;
    // A plain int will do, because the calls that add to it should all run on the main thread: 4
    // threads with 500 calls each give 2000.
    int onMain = 0;
    for (int i = 0; i < 4; ++i)
        threads.emplace_back([&, target = counter] {
            wasMain = wasMain || ThreadDispatcher::IsMainThread(std::this_thread::get_id());
            for (int k = 0; k < 500; ++k) {
                scheduler->CallMethodFromLoomThread(
                    target, [&] { onMain += ThreadDispatcher::IsMainThread(std::this_thread::get_id()); });
                if (k % 100 == 0) scheduler->ScheduleMethod(target, count, float(k));
            }
        });
    // Joins on a thread of its own, so that this one can go on running frames while the others
    // hand over their calls.
    std::thread waiter([&] {
        for (std::thread& thread : threads) thread.join();
        areDone = true;
    });
    while (!areDone) Frame();
    waiter.join();
    // Runs what was handed over after the last frame of the loop had already taken its calls.
    Frame();
    EXPECT_FALSE(wasMain);
    EXPECT_EQ(onMain, 2000);
}
