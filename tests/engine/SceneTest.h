#pragma once
// Base class of tests that need the scene. Each test begins with an empty one, and fails if an error is
// logged that it doesn't fetch with TakeErrors.

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/scene/Resources.h"

class SceneTest : public testing::Test {
protected:
    SceneTest() {
        // Each test gets the same random numbers, whichever ran before.
        Random().Seed(1);
        CosmeticRandom().Seed(1);
        Log::SetListener([this](Log::Level level, const std::string& message) {
            if (level == Log::Level::Error) errors.push_back(message);
        });
    }
    ~SceneTest() override {
        Scene::Close();
        Routines::Clear();
        Resources::Clear();
        Clock::Reset();
        EXPECT_THAT(errors, testing::IsEmpty());
        Log::SetListener(nullptr);
    }

    // One frame; by default as long as a physics step.
    static void Frame(double seconds = Clock::STEP) {
        Scene::Frame frame;
        frame.realSeconds = seconds;
        Scene::RunFrame(frame);
    }
    static void Pass(double seconds) {
        for (double end = Clock::RealTime() + seconds - 1e-6; Clock::RealTime() < end;) Frame();
    }
    // Returns the errors logged so far and forgets them: the test expects them.
    std::vector<std::string> TakeErrors() { return std::exchange(errors, {}); }

private:
    std::vector<std::string> errors;
};
