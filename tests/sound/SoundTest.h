/*
 * Starts the host anew for each test, clears the stored preferences so that no switch carries
 * over, and creates the service with sounds and music on. Tests then drive time with Pass and
 * Frame. Derived fixtures must call SetUp first.
 */
#pragma once
// A headless run with the sound service as the game creates it.

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/Logged.h"
#include "engine/core/Clock.h"
#include "engine/host/Host.h"
#include "engine/host/Preferences.h"
#include "sound/AudioManager.h"
#include "sound/SoundDecorator.h"

class SoundTest : public testing::Test {
protected:
    void SetUp() override {
        ResetSingletons();
        Host::Game game;
        game.name = "Sounding";
        ASSERT_TRUE(Host::Begin({"--headless"}, game));
        Preferences::DeleteAll();
        service = Create<SoundDecorator>("managers/SoundDecorator");
        service->SetIsSoundEnabled(true);
        service->SetIsMusicEnabled(true);
    }
    void TearDown() override { Host::End(); }

    template <class T>
    static Ref<T> Create(const char* blueprint) {
        return Scene::Instantiate(Resources::Blueprint(blueprint))->template Get<T>();
    }
    // An empty answer means success, so a failed wait shows up in the test.
    static void Pass(double seconds) { EXPECT_EQ(Host::Do("wait " + ToText(seconds)), ""); }
    static void Frame() { Host::NextFrame(); }

    Ref<SoundDecorator> service;
};
