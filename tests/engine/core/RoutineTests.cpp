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
    Held(Held&& other) noexcept : text(std::move(other.text)) { ++living; }
    ~Held() { --living; }
};

class RoutineTest : public testing::Test {
protected:
    RoutineTest() { Clock::Reset(); }
    ~RoutineTest() override {
        Routines::Clear();
        EXPECT_EQ(Held::living, 0);
    }
    void Frame(double seconds = 0.1) {
        Clock::Advance(seconds);
        Routines::StepPhysics();
        Routines::StepFrame();
        Routines::StepEndOfFrame();
    }
    std::string Said() { return std::exchange(said, ""); }
    RoutineHandle Start(Routine routine) { return Routines::Start(std::move(routine), owner.get()); }

    template <class T>  // a Wait or a Condition
    Routine Note(std::string what, T wait) {
        said += what + "(";
        co_await wait;
        said += what + ")";
    }

    Routine StartNoteAfter(Wait wait) {
        co_await wait;
        Start(Note("inner", wait));
    }

    std::unique_ptr<Owner> owner = std::make_unique<Owner>();
    std::string said;
    Logged log;
};

TEST_F(RoutineTest, RunsToItsFirstWaitAtOnceAndGoesOnWhenItIsDue) {
    bool isReady = false;
    Start(Note("frame", NextFrame()));
    Start(Note("none", Seconds(0)));
    Start(Note("game", Seconds(0.3)));
    Start(Note("real", RealSeconds(0.2)));
    Start(Note("until", Until([&] { return isReady; })));
    EXPECT_EQ(Said(), "frame(none(game(real(until(");
    Clock::SetTimeScale(0);
    Frame();
    EXPECT_EQ(Said(), "frame)none)");
    Frame();
    EXPECT_EQ(Said(), "real)");
    Clock::SetTimeScale(1);
    Frame();
    isReady = true;
    Frame();
    EXPECT_EQ(Said(), "until)");
    Frame();
    EXPECT_EQ(Said(), "game)");
    EXPECT_EQ(Routines::Count(), 0);
}

TEST_F(RoutineTest, NextFrameIsNeverTheSameOne) {
    // Starts the routine as a hook would: in a new frame, before the routines of that frame run.
    Clock::Advance(0.1);
    Start(Note("hook", NextFrame()));
    Routines::StepFrame();
    EXPECT_EQ(Said(), "hook(");
    Frame();
    EXPECT_EQ(Said(), "hook)");

    for (const Wait& wait : {NextFrame(), EndOfFrame(), NextPhysicsStep()}) {
        Start(StartNoteAfter(wait));
        Frame();
        EXPECT_EQ(Said(), "inner(");
        Frame();
        EXPECT_EQ(Said(), "inner)");
    }
}

TEST_F(RoutineTest, PhysicsStepsAndTheEndOfTheFrameHaveTheirOwnPass) {
    Start(Note("step", NextPhysicsStep()));
    Start(Note("end", EndOfFrame()));
    Said();
    Clock::Advance(0.1);
    Routines::StepFrame();
    EXPECT_EQ(Said(), "");
    Routines::StepEndOfFrame();
    EXPECT_EQ(Said(), "end)");
    Routines::StepPhysics();
    EXPECT_EQ(Said(), "step)");
}

TEST_F(RoutineTest, RunsOthersToTheirEndWithoutLosingAFrame) {
    struct Steps {
        static Routine Inner(std::string& said, std::string name, int frames, Held held) {
            for (int i = 0; i < frames; ++i) {
                said += name;
                co_await NextFrame();
            }
            said += held.text.empty() ? "?" : ".";
        }
        static Routine Outer(std::string& said) {
            Held held;
            co_await Inner(said, "a", 2, held);
            co_await Inner(said, "b", 0, Held());
            Routine kept = Inner(said, "c", 1, std::move(held));
            said += "-";
            co_await kept;
            co_await kept;  // has ended: goes on at once
            co_await Inner(said, "d", 1, Held());
            said += "!";
        }
    };
    Start(Steps::Outer(said));
    EXPECT_EQ(Said(), "a");
    Frame();
    EXPECT_EQ(Said(), "a");
    Frame();
    EXPECT_EQ(Said(), "..-c");
    Frame();
    EXPECT_EQ(Said(), ".d");
    Frame();
    EXPECT_EQ(Said(), ".!");
    EXPECT_EQ(Routines::Count(), 0);
}

TEST_F(RoutineTest, FreesWhatItHoldsOnceWhereverItStops) {
    auto inner = [](Held a, int frames) -> Routine {
        Held b = a;
        for (int i = 0; i < frames; ++i) co_await NextFrame();
    };
    auto outer = [](auto run, Held) -> Routine {
        Held own;
        while (true) {
            co_await run(Held(), 2);
            co_await Until([&] { return !own.text.empty(); });
        }
    };
    for (int frames = 0; frames < 7; ++frames) {
        RoutineHandle routine = Start(outer(inner, Held()));
        for (int i = 0; i < frames; ++i) Frame();
        EXPECT_GE(Held::living, 2);
        routine.Stop();
        EXPECT_FALSE(routine.IsRunning());
        EXPECT_EQ(Held::living, 0) << "after " << frames << " frames";
    }
    for (int frames : {1, 9}) {
        RoutineHandle routine;
        {
            Held own;
            routine = Start(KeepCaptures([this, own]() -> Routine {
                for (int i = 0; i < 3; ++i) co_await NextFrame();
                said = own.text;
            }));
        }
        for (int i = 0; i < frames; ++i) Frame();
        routine.Stop();
        EXPECT_EQ(Held::living, 0);
    }
    EXPECT_EQ(Said(), Held().text);
    {
        Routine neverStarted = outer(inner, Held());
    }
    EXPECT_EQ(Held::living, 0);
}

TEST_F(RoutineTest, MayStopItselfOrDestroyItsOwner) {
    struct Ends {
        static Routine Itself(RoutineHandle& self, std::string& said) {
            Held held;
            co_await NextFrame();
            self.Stop();
            said += held.text.substr(0, 4);  // runs on to its next wait
            co_await NextFrame();
            said += "never";
        }
        static Routine TheOwner(std::unique_ptr<Owner>& owner, std::string& said) {
            Held held;
            co_await NextFrame();
            Routines::StopAllOf(owner.get());
            owner = nullptr;
            said += held.text.substr(0, 4);
            co_await NextFrame();
            said += "never";
        }
    };
    RoutineHandle self;
    self = Start(Ends::Itself(self, said));
    Frame();
    Frame();
    EXPECT_EQ(Said(), "long");
    self = Start(Note("condition", Until([&] {
                          self.Stop();
                          return !said.empty();
                      })));
    Frame();
    EXPECT_EQ(Said(), "condition(");
    Start(Ends::TheOwner(owner, said));
    Frame();
    Frame();
    EXPECT_EQ(Said(), "long");
    EXPECT_EQ(Routines::Count(), 0);
}

TEST_F(RoutineTest, EndsWithItsOwner) {
    RoutineHandle routine = Start(Note("a", NextFrame()));
    owner = nullptr;
    EXPECT_FALSE(routine.IsRunning());
    Frame();
    EXPECT_EQ(Said(), "a(");

    owner = std::make_unique<Owner>();
    bool isLive = true;
    routine = Routines::Start(Note("b", Seconds(1)), owner.get(), [&] { return isLive; });
    isLive = false;
    Frame();
    isLive = true;
    EXPECT_FALSE(routine.IsRunning());
    EXPECT_FALSE(Routines::Start(Note("c", NextFrame()), nullptr).IsRunning());
    EXPECT_EQ(Said(), "b(");
}

TEST_F(RoutineTest, ErrorsEndARoutineAndReachTheOneThatWaits) {
    struct Fails {
        static Routine Later(std::string what) {
            co_await NextFrame();
            throw std::runtime_error(what);
        }
        static Routine Outer(std::string& said) {
            try {
                co_await Later("caught");
            } catch (const std::exception& error) {
                said += error.what();
            }
            co_await Later("escaped");
        }
    };
    Start(Fails::Outer(said));
    Start(Note("condition", Until([]() -> bool { throw std::runtime_error("broken condition"); })));
    RoutineHandle other = Start(Note("other", NextFrame()));
    Said();
    Frame();
    EXPECT_EQ(Said(), "caughtother)");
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
    Said();
    second.Stop();
    EXPECT_TRUE(first.IsRunning());
    first.Stop();
    Frame();
    EXPECT_EQ(Said(), "third)");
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
    EXPECT_EQ(turns, 500);
}

}  // namespace
