/*
 * Checks tweens against a clock that is moved by hand: a frame advances the clock and then steps
 * the tweens, so values and callbacks come at known times. Tweens are kept in one list for the
 * whole program, so the fixture resets the clock before a test and clears the list after it. A
 * helper makes the usual tween, which writes to a shared value and logs its end in a shared
 * string. The tests then kill, rewind, loop or chain tweens, or destroy their owner, and compare
 * the value and the log.
 */
#include "engine/tween/Tween.h"

#include <gtest/gtest.h>

#include "engine/HeapCalls.h"
#include "engine/Logged.h"
#include "engine/core/Clock.h"

namespace {

struct Holder : Referable {};

class TweenTest : public testing::Test {
protected:
    TweenTest() { Clock::Reset(); }
    ~TweenTest() override { Tween::Clear(); }
    // The clock must move first. A tween made between the two calls gets none of that frame's time
    // and only sets its start value.
    void Frame(double seconds = 0.1) {
        Clock::Advance(seconds);
        Tween::StepFrame();
    }
    void Frames(int count) {
        while (count-- > 0) Frame();
    }
    // The start value isn't given but read through the getter, so it depends on `value` when the
    // tween really starts.
    TweenHandle Move(float seconds, float end) {
        return Tween::To(
                   holder.get(), seconds, [this](float v) { value = v; }, [this] { return value; }, end)
            .SetEase(Ease::Linear)
            .OnComplete([this, end] { calls += ToText(end) + ";"; });
    }
    // Owns the tweens in the eyes of the engine. Setting it to null plays the death of an owner.
    std::unique_ptr<Holder> holder = std::make_unique<Holder>();
    float value = 0;
    std::string calls;
};

TEST_F(TweenTest, MovesFromTheValueOfItsRealStartToTheEnd) {
    Move(0.2f, 10).Delay(0.15f);
    value = 2;
    Frame();
    EXPECT_EQ(value, 2);
    value = 4;  // the tween reads its start value after the delay
    Frame();
    // The second frame ends at 0.2, which is 0.05 after the delay and a quarter of the way: 4 + 6
    // / 4.
    EXPECT_FLOAT_EQ(value, 5.5f);
    Frames(2);
    EXPECT_EQ(value, 10);
    EXPECT_EQ(calls, "10;");
    EXPECT_EQ(Tween::Count(), 0);
}

TEST_F(TweenTest, TakesTheTypeOfItsSetter) {
    std::vector<int> counts;
    Color color;
    float alpha = -1;
    Tween::To(holder.get(), 0.4f, [&](int n) { counts.push_back(n); }, 0, 10).SetEase(Ease::Linear);
    Tween::To(holder.get(), 0.4f, [&](const Color& c) { color = c; }, Color{0, 0, 0, 0}, Color{1, 1, 1, 1});
    Tween::To(holder.get(), 0.4f, [&](float a) { alpha = a; }, 0, 1);  // float setter: no rounding
    Vector2 place(0);
    Tween::To<Vector2>(holder.get(), 0.4f, [&](Vector2 p) { place = p; }, [&] { return place; }, {4, 8});
    Frame();
    // The default ease slows down towards the end: after a quarter of the time it is at 1 - 0.75 *
    // 0.75.
    EXPECT_FLOAT_EQ(alpha, 0.4375f);
    EXPECT_FLOAT_EQ(color.a, 0.4375f);
    EXPECT_FLOAT_EQ(place.y, 3.5f);
    Frames(3);
    // An int setter gets rounded values: 2.5, 5, 7.5 and 10.
    EXPECT_EQ(counts, (std::vector{3, 5, 8, 10}));
}

TEST_F(TweenTest, ANewTweenSetsItsStartValueInTheSameFrame) {
    Clock::Advance(0.1);
    value = 5;
    Tween::To(holder.get(), 0.2f, [this](float v) { value = v; }, 1, 2).SetEase(Ease::Linear);
    Tween::StepFrame();
    EXPECT_EQ(value, 1);
    Frame();
    EXPECT_FLOAT_EQ(value, 1.5f);
}

TEST_F(TweenTest, RunsInGameOrRealTime) {
    Move(1, 10);
    float real = 0;
    Tween::To(holder.get(), 1, [&](float v) { real = v; }, 0, 10).SetEase(Ease::Linear).RealTime();
    Clock::SetTimeScale(0);
    Frames(5);
    EXPECT_EQ(value, 0);
    EXPECT_FLOAT_EQ(real, 5);
}

TEST_F(TweenTest, IsKilledWithOrWithoutCompletion) {
    TweenHandle tween = Move(1, 10);
    Frame();
    tween.Kill();
    Frame();
    EXPECT_FLOAT_EQ(value, 1);
    EXPECT_EQ(calls, "");

    tween = Move(1, 20).Delay(1);
    // Completion jumps to the end even during the delay. The second call finds nothing to do, so
    // the callback comes once.
    tween.Kill(true);
    tween.Kill(true);
    EXPECT_EQ(value, 20);
    EXPECT_EQ(calls, "20;");

    Move(1, 30);
    Move(1, 40);
    Tween::KillAllOf(holder.get(), true);
    EXPECT_EQ(calls, "20;30;40;");
    EXPECT_EQ(Tween::Count(), 0);
}

TEST_F(TweenTest, EndsWithItsOwnerWithoutALastCall) {
    TweenHandle tween = Move(0.2f, 10);
    Frame();
    holder = nullptr;
    EXPECT_FALSE(tween.IsPlaying());
    // The handle outlives the tween, and even a kill with completion must not call anything for a
    // dead owner.
    tween.Kill(true);
    Frames(3);
    EXPECT_FLOAT_EQ(value, 5);
    EXPECT_EQ(calls, "");
}

TEST_F(TweenTest, RewindsAndPlaysAgain) {
    value = 2;
    TweenHandle tween = Move(0.2f, 4);
    Frame();
    // Goes back to the start value and pauses there until Resume.
    tween.Rewind();
    Frames(2);
    EXPECT_EQ(value, 2);
    EXPECT_FALSE(tween.IsPlaying());
    tween.Resume();
    Frames(2);
    EXPECT_EQ(calls, "4;");
    // A finished tween can be rewound through its handle too, and it reports its end again.
    tween.Rewind();
    EXPECT_EQ(value, 2);
    tween.Resume();
    Frames(2);
    EXPECT_EQ(calls, "4;4;");
}

TEST_F(TweenTest, LoopsForthAndBack) {
    TweenHandle tween = Move(0.2f, 2).Loops(3, true);
    std::string way;
    tween.OnUpdate([&] { way += ToText(std::round(value)) + " "; });
    Frames(7);
    // Three runs of two frames each: up, down, up. The seventh frame adds no update, and the end
    // is reported once for all the runs.
    EXPECT_EQ(way, "1 2 1 0 1 2 ");
    EXPECT_EQ(calls, "2;");
    tween = Move(0.2f, 9).Loops(-1);
    Frames(50);
    EXPECT_TRUE(tween.IsPlaying());
}

TEST_F(TweenTest, CallbacksMayKillEverything) {
    Logged log;
    TweenHandle first = Move(1, 1);
    // The callback removes its own tween and handle, adds many tweens while the list is being
    // stepped, and finally destroys the owner. Neither the tween of 5 nor the new ones may still
    // report.
    first.OnUpdate([&] {
        first.Kill();
        first = {};
        Tween::KillAllOf(holder.get());
        for (int i = 0; i < 100; ++i) Move(0, 7);
        holder = nullptr;
    });
    Move(0.1f, 5);
    // An exception in a callback is logged and doesn't stop the frame.
    Tween::Call(nullptr, 0, [] { throw std::runtime_error("burst"); });
    Frames(2);
    EXPECT_EQ(calls, "");
    EXPECT_TRUE(log.Has("burst"));
    EXPECT_EQ(Tween::Count(), 0);
}

TEST_F(TweenTest, AllocatesNothingWhileItMoves) {
    for (int i = 0; i < 10; ++i) Move(100, 1);
    // The first frame is left out of the count, since tweens start in it.
    Frame();
    long before = HeapCalls();
    Frames(100);
    EXPECT_EQ(HeapCalls(), before);
    EXPECT_EQ(Tween::Count(), 10);
}

TEST_F(TweenTest, PunchGoesBeyondAndReturns) {
    // `last` starts at 1, so the final 0 must come from the setter.
    float most = 0, least = 0, last = 1;
    Tween::Punch(
        holder.get(), 0.2f,
        [&](float v) {
            most = std::max(most, v);
            least = std::min(least, v);
            last = v;
        },
        1);
    for (int i = 0; i < 21; ++i) Frame(0.01);
    EXPECT_GT(most, 0.5f);
    EXPECT_LT(least, -0.1f);
    EXPECT_EQ(last, 0);
}

TEST_F(TweenTest, SequencesRunStepByStep) {
    auto note = [this](const char* what) { return [this, what] { calls += what; }; };
    TweenSequence sequence(holder.get());
    sequence.Append(Move(0.2f, 1))
        .Join(Tween::Call(holder.get(), 0.1f, note("joined;")))
        .Wait(0.1f)
        .Then(note("then;"));
    sequence.Append(Move(0.1f, 2));
    // The joined call runs beside the first move and is due at 0.1, the move at 0.2, the note
    // after the wait at 0.3 and the second move at 0.4.
    Frame();
    EXPECT_EQ(calls, "joined;");
    Frames(2);
    EXPECT_EQ(calls, "joined;1;then;");
    EXPECT_TRUE(sequence.IsPlaying());
    Frame();
    EXPECT_EQ(calls, "joined;1;then;2;");
    EXPECT_FALSE(sequence.IsPlaying());

    calls.clear();
    TweenSequence other(holder.get());
    other.Append(Move(1, 1)).Wait(5).Then(note("then;")).Append(Move(1, 2));
    Frame();
    // Completes the remaining steps in their order, without waiting the 5 seconds.
    other.Kill(true);
    EXPECT_EQ(calls, "1;then;2;");
    EXPECT_EQ(value, 2);

    calls.clear();
    TweenSequence paused(holder.get());
    paused.RealTime().Wait(0.1f).Then(note("real;"));
    TweenSequence orphan(holder.get());
    orphan.Wait(0.2f).Then(note("never;"));
    Clock::SetTimeScale(0);
    Frames(1);
    EXPECT_EQ(calls, "real;");
    Clock::SetTimeScale(1);
    // The waiting sequence stood still at time scale 0. Now time runs again, but it ends with its
    // owner and must not call its note.
    holder = nullptr;
    Frames(5);
    EXPECT_EQ(calls, "real;");
    EXPECT_EQ(Tween::Count(), 0);
}

}  // namespace
