#include "engine/core/Routine.h"

#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"

namespace {

struct Owner : Referable {};

class RoutineTest : public testing::Test {
protected:
    RoutineTest() {
        Clock::Reset();
        Log::SetListener([this](Log::Level, const std::string& message) { logged.push_back(message); });
    }
    ~RoutineTest() override {
        Routines::Clear();
        Log::SetListener(nullptr);
    }
    void Frame(double seconds = 0.1) {
        Clock::Advance(seconds);
        Routines::StepFrame();
        Routines::StepEndOfFrame();
    }
    RoutineHandle Start(Routine routine) { return Routines::Start(std::move(routine), owner.get()); }

    Routine Note(std::string what, Wait wait) {
        said += what + "(";
        co_await wait;
        said += what + ")";
    }

    std::unique_ptr<Owner> owner = std::make_unique<Owner>();
    std::string said;
    std::vector<std::string> logged;
};

TEST_F(RoutineTest, RunsToItsFirstWaitAtOnceAndGoesOnWhenItIsDue) {
    Start(Note("frame", NextFrame()));
    Start(Note("game", Seconds(0.3)));
    Start(Note("real", RealSeconds(0.2)));
    EXPECT_EQ(said, "frame(game(real(");
    said.clear();
    Clock::SetTimeScale(0);
    Frame();
    EXPECT_EQ(said, "frame)");
    Frame();
    EXPECT_EQ(said, "frame)real)");
    Clock::SetTimeScale(1);
    Frame();
    Frame();
    EXPECT_EQ(said, "frame)real)");
    Frame();
    EXPECT_EQ(said, "frame)real)game)");
    EXPECT_EQ(Routines::Count(), 0);
}

}  // namespace
