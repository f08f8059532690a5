/*
 * Drives coroutines frame by frame with a clock that moves only when told, and checks when they
 * resume and what they free. Most routines here append marks to one string, so a comparison shows
 * both which of them ran and in what order. A routine starts under an owner, runs at once to its
 * first wait, and goes on in the pass that its wait belongs to: physics, frame or end of frame. An
 * instance counter shows whether stopped, failed and finished routines release what they held.
 */
#include "engine/core/Routine.h"

#include <gtest/gtest.h>

#include "engine/HeapCalls.h"
#include "engine/Logged.h"
#include "engine/core/Clock.h"
#include "engine/core/Event.h"

namespace {

struct Owner : Referable {};

// Counts its instances: whatever a routine holds must be destroyed exactly once.
struct Held {
    static inline int living = 0;
    std::string text = "long enough to lie on the heap, where errors show";
    Held() { ++living; }
    Held(const Held& other) : text(other.text) { ++living; }
    // A moved-from object is still destroyed, so a move counts as well.
    Held(Held&& other) noexcept : text(std::move(other.text)) { ++living; }
    ~Held() { --living; }
};

class RoutineTest : public testing::Test {
protected:
    RoutineTest() { Clock::Reset(); }
    // Clears the routines while notes and owner, which they refer to, still exist; whatever their
    // frames held must then be gone.
    ~RoutineTest() override {
        Routines::Clear();
        EXPECT_EQ(Held::living, 0);
    }
    // One whole frame. The clock moves first, so the passes see the new time.
    void Frame(double seconds = 0.1) {
        Clock::Advance(seconds);
        Routines::StepPhysics();
        Routines::StepFrame();
        Routines::StepEndOfFrame();
    }
    std::string TakeNotes() { return std::exchange(notes, ""); }
    RoutineHandle Start(Routine routine) { return Routines::Start(std::move(routine), owner.get()); }

    // The opening mark is written on start and the closing one on resumption. The parameters are
    // taken by value because the coroutine outlives the call.
    template <class T>  // a Wait or a Condition
    Routine Note(std::string what, T wait) {
        notes += what + "(";
        co_await wait;
        notes += what + ")";
    }

    Routine StartNoteAfter(Wait wait) {
        co_await wait;
        Start(Note("inner", wait));
    }

    std::unique_ptr<Owner> owner = std::make_unique<Owner>();
    std::string notes;
    Logged log;
};

TEST_F(RoutineTest, RunsToItsFirstWaitAtOnceAndGoesOnWhenItIsDue) {
    bool isReady = false;
    Start(Note("frame", NextFrame()));
    Start(Note("none", Seconds(0)));
    Start(Note("game", Seconds(0.3)));
    Start(Note("real", RealSeconds(0.2)));
    Start(Note("until", Until([&] { return isReady; })));
    EXPECT_EQ(TakeNotes(), "frame(none(game(real(until(");
    // Game time stands still for two frames while real time reaches 0.2. After that, three frames
    // of 0.1 are needed for the 0.3 of game time.
    Clock::SetTimeScale(0);
    Frame();
    EXPECT_EQ(TakeNotes(), "frame)none)");
    Frame();
    EXPECT_EQ(TakeNotes(), "real)");
    Clock::SetTimeScale(1);
    Frame();
    isReady = true;
    Frame();
    EXPECT_EQ(TakeNotes(), "until)");
    Frame();
    EXPECT_EQ(TakeNotes(), "game)");
    EXPECT_EQ(Routines::Count(), 0);
}

TEST_F(RoutineTest, NextFrameIsNeverTheSameOne) {
    // Starts the routine as a hook would: in a new frame, before the routines of that frame run.
    Clock::Advance(0.1);
    Start(Note("hook", NextFrame()));
    Routines::StepFrame();
    EXPECT_EQ(TakeNotes(), "hook(");
    Frame();
    EXPECT_EQ(TakeNotes(), "hook)");

    // The inner routine starts during the very pass it waits for, so it must be left for the next
    // one.
    for (const Wait& wait : {NextFrame(), EndOfFrame(), NextPhysicsStep()}) {
        Start(StartNoteAfter(wait));
        Frame();
        EXPECT_EQ(TakeNotes(), "inner(");
        Frame();
        EXPECT_EQ(TakeNotes(), "inner)");
    }
}

TEST_F(RoutineTest, PhysicsStepsAndTheEndOfTheFrameHaveTheirOwnPass) {
    Start(Note("step", NextPhysicsStep()));
    Start(Note("end", EndOfFrame()));
    TakeNotes();
    Clock::Advance(0.1);
    Routines::StepFrame();
    EXPECT_EQ(TakeNotes(), "");
    Routines::StepEndOfFrame();
    EXPECT_EQ(TakeNotes(), "end)");
    Routines::StepPhysics();
    EXPECT_EQ(TakeNotes(), "step)");
}

TEST_F(RoutineTest, RunsOthersToTheirEndWithoutLosingAFrame) {
    struct Steps {
        static Routine Inner(std::string& notes, std::string name, int frames, Held held) {
            for (int i = 0; i < frames; ++i) {
                notes += name;
                co_await NextFrame();
            }
            notes += held.text.empty() ? "?" : ".";
        }
        static Routine Outer(std::string& notes) {
            Held held;
            co_await Inner(notes, "a", 2, held);
            co_await Inner(notes, "b", 0, Held());
            // Creating a routine doesn't run it: the dash is written before the c.
            Routine kept = Inner(notes, "c", 1, std::move(held));
            notes += "-";
            co_await kept;
            co_await kept;  // has ended: goes on at once
            co_await Inner(notes, "d", 1, Held());
            notes += "!";
        }
    };
    Start(Steps::Outer(notes));
    EXPECT_EQ(TakeNotes(), "a");
    Frame();
    EXPECT_EQ(TakeNotes(), "a");
    // The first inner routine ends, the second ends without a wait, and the third starts, all in
    // this one frame.
    Frame();
    EXPECT_EQ(TakeNotes(), "..-c");
    Frame();
    EXPECT_EQ(TakeNotes(), ".d");
    Frame();
    EXPECT_EQ(TakeNotes(), ".!");
    EXPECT_EQ(Routines::Count(), 0);
}

TEST_F(RoutineTest, FreesWhatItHoldsOnceWhereverItStops) {
    auto inner = [](Held a, int frames) -> Routine {
        Held b = a;
        for (int i = 0; i < frames; ++i) co_await NextFrame();
    };
    // The inner lambda comes in as a parameter, which the coroutine frame keeps; a capture would
    // stay in the lambda object.
    auto outer = [](auto run, Held) -> Routine {
        Held own;
        while (true) {
            co_await run(Held(), 2);
            co_await Until([&] { return !own.text.empty(); });
        }
    };
    // A lap takes three frames, two in run and one for the condition, so 0 to 6 frames stop at
    // each wait of two laps and at the start of a third.
    for (int frames = 0; frames < 7; ++frames) {
        RoutineHandle routine = Start(outer(inner, Held()));
        for (int i = 0; i < frames; ++i) Frame();
        EXPECT_GE(Held::living, 2);
        routine.Stop();
        EXPECT_FALSE(routine.IsRunning());
        EXPECT_EQ(Held::living, 0) << "after " << frames << " frames";
    }
    // The routine needs three frames: one stops it halfway, nine let it end. By then own and the
    // lambda passed in are gone, so it depends on the captures that were kept.
    for (int frames : {1, 9}) {
        RoutineHandle routine;
        {
            Held own;
            routine = Start(KeepCaptures([this, own]() -> Routine {
                for (int i = 0; i < 3; ++i) co_await NextFrame();
                notes = own.text;
            }));
        }
        for (int i = 0; i < frames; ++i) Frame();
        routine.Stop();
        EXPECT_EQ(Held::living, 0);
    }
    EXPECT_EQ(TakeNotes(), Held().text);
    {
        // Even a routine that hasn't run holds its parameters in its frame.
        Routine neverStarted = outer(inner, Held());
    }
    EXPECT_EQ(Held::living, 0);
}

TEST_F(RoutineTest, MayStopItselfOrDestroyItsOwner) {
    struct Ends {
        static Routine Itself(RoutineHandle& self, std::string& notes) {
            Held held;
            co_await NextFrame();
            // The frame can't be freed while its code runs, so held stays usable until the next
            // wait.
            self.Stop();
            notes += held.text.substr(0, 4);  // runs on to its next wait
            co_await NextFrame();
            notes += "never";
        }
        static Routine TheOwner(std::unique_ptr<Owner>& owner, std::string& notes) {
            Held held;
            co_await NextFrame();
            Routines::StopAllOf(owner.get());
            owner = nullptr;
            notes += held.text.substr(0, 4);
            co_await NextFrame();
            notes += "never";
        }
    };
    RoutineHandle self;
    // Start returns at the first wait, so self is filled before the routine uses it.
    self = Start(Ends::Itself(self, notes));
    Frame();
    Frame();
    EXPECT_EQ(TakeNotes(), "long");
    // The condition holds, as the opening mark is in notes, but it has stopped its own routine, so
    // no closing mark may follow.
    self = Start(Note("condition", Until([&] {
                          self.Stop();
                          return !notes.empty();
                      })));
    Frame();
    EXPECT_EQ(TakeNotes(), "condition(");
    Start(Ends::TheOwner(owner, notes));
    Frame();
    Frame();
    EXPECT_EQ(TakeNotes(), "long");
    EXPECT_EQ(Routines::Count(), 0);
}

TEST_F(RoutineTest, EndsWithItsOwner) {
    RoutineHandle routine = Start(Note("a", NextFrame()));
    owner = nullptr;
    EXPECT_FALSE(routine.IsRunning());
    Frame();
    EXPECT_EQ(TakeNotes(), "a(");

    owner = std::make_unique<Owner>();
    bool isLive = true;
    // One frame with the check false ends the routine for good; turning it true again doesn't
    // revive it.
    routine = Routines::Start(Note("b", Seconds(1)), owner.get(), [&] { return isLive; });
    isLive = false;
    Frame();
    isLive = true;
    EXPECT_FALSE(routine.IsRunning());
    // Without an owner not even the part before the first wait runs: "c(" is missing from the
    // notes.
    EXPECT_FALSE(Routines::Start(Note("c", NextFrame()), nullptr).IsRunning());
    EXPECT_EQ(TakeNotes(), "b(");
}

TEST_F(RoutineTest, ErrorsEndARoutineAndReachTheOneThatWaits) {
    struct Fails {
        static Routine Later(std::string what) {
            co_await NextFrame();
            throw std::runtime_error(what);
        }
        static Routine Outer(std::string& notes) {
            try {
                co_await Later("caught");
            } catch (const std::exception& error) {
                notes += error.what();
            }
            co_await Later("escaped");
        }
    };
    Start(Fails::Outer(notes));
    // The return type is spelled out because a body that only throws would give void.
    Start(Note("condition", Until([]() -> bool { throw std::runtime_error("broken condition"); })));
    RoutineHandle other = Start(Note("other", NextFrame()));
    TakeNotes();
    Frame();
    // The catch runs in the same frame as the throw, ahead of the other routine; the second error
    // comes a frame later.
    EXPECT_EQ(TakeNotes(), "caughtother)");
    EXPECT_TRUE(log.Has("broken condition"));
    EXPECT_FALSE(log.Has("escaped"));
    Frame();
    EXPECT_TRUE(log.Has("escaped"));
    EXPECT_EQ(Routines::Count(), 0);
}

TEST_F(RoutineTest, StoppingAWaitLeavesTheOtherRoutineRunning) {
    RoutineHandle first = Start(Note("first", Seconds(100)));
    RoutineHandle second = Start(Note("second", Until(first)));
    RoutineHandle third = Start(Note("third", Until(first)));
    TakeNotes();
    second.Stop();
    EXPECT_TRUE(first.IsRunning());
    // A stopped routine counts as ended for those that wait for it.
    first.Stop();
    Frame();
    EXPECT_EQ(TakeNotes(), "third)");
}

TEST_F(RoutineTest, AllocatesNothingWhileItRuns) {
    int turns = 0;
    Event<int> event;
    event.Connect(owner.get(), [&](int by) { turns += by; });
    auto endless = [](Event<int>& raised, int& count) -> Routine {
        while (true) {
            co_await NextFrame();
            co_await Until([&count] { return count >= 0; });
            raised(1);
        }
    };
    for (int i = 0; i < 10; ++i) Start(endless(event, turns));
    Frame();
    long before = HeapCalls();
    for (int i = 0; i < 100; ++i) Frame();
    EXPECT_EQ(HeapCalls(), before);
    // A lap takes two frames, since even a condition that holds waits for a pass. 101 frames give
    // 50 laps, times 10 routines.
    EXPECT_EQ(turns, 500);
}

}  // namespace
