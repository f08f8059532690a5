#pragma once
// Base of tests that run the whole game, without a window.

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>

#include "engine/Logged.h"
#include "engine/TemporaryFolder.h"
#include "engine/host/Preferences.h"
#include "engine/host/Signals.h"
#include "flow/Kestrev.h"

class WholeGame : public testing::Test {
protected:
    ~WholeGame() override { End(); }

    // `stored`: content for the player's file. If empty, the file stays as it is.
    void Begin(const std::string& stored = "") {
        if (!stored.empty()) {
            std::filesystem::create_directories(Profile());
            std::ofstream(File()) << stored;
        }
        setenv("LC_ALL", "C", 1);  // the game starts in the system's language
        isRunning = Host::Begin(
            {"--headless", "--debug", "--seed", "1", "--profile", Profile(), "--script", "-"}, Kestrev());
        ASSERT_TRUE(isRunning);
        Signals::RestoreDefaults();  // Ctrl+C ends the whole run, not only this game
    }
    int End() {
        if (!std::exchange(isRunning, false)) return 0;
        const int status = Host::End();
        Preferences::Open("");  // without the player's data
        ResetGlobalState();
        return status;
    }
    static void Do(const std::string& command) { EXPECT_EQ(Host::Do(command), ""); }
    static void Pass(double seconds) {
        for (int frame = 0; frame < seconds * 60 && Host::NextFrame(); ++frame) {
        }
    }
    std::string Profile() const { return folder / "profile"; }
    std::string File() const { return Profile() + "/player.json"; }

    TemporaryFolder folder;
    bool isRunning = false;
};
