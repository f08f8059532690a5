/*
 * Starts the game from its "Game" blueprint and drives it frame by frame, as a player would. Each
 * test begins with empty preferences in a temporary folder. StartMatch must come first, since the
 * helpers that look things up on the screen need a running match. Tests then press buttons by
 * path, let frames pass and read labels, popups and the level through the managers' instances.
 */
#pragma once
// Base of tests that play a real match of the whole game.

#include <gtest/gtest.h>

#include "engine/TemporaryFolder.h"
#include "engine/host/Files.h"
#include "engine/host/Overlay.h"
#include "engine/host/Preferences.h"
#include "engine/scene/Resources.h"
#include "engine/ui/Layout.h"
#include "engine/ui/PlayedFrames.h"
#include "flow/GameManager.h"
#include "flow/Kestrev.h"
#include "flow/campaign/StagesManager.h"
#include "game/IGameScreen.h"
#include "game/characters/Character.h"
#include "game/match/LevelsManager.h"
#include "game/world/EffectsManager.h"
#include "game/world/LocationsManager.h"
#include "game/world/TouchManager.h"
#include "meta/AbilitiesManager.h"
#include "meta/AchievementsManager.h"
#include "meta/RewardsManager.h"
#include "meta/StatisticsManager.h"
#include "meta/TutorialManager.h"
#include "services/ads/CustomAdvertisingManager.h"
#include "services/device/VibrationManager.h"
#include "sound/AudioManager.h"
#include "ui/BaseKestrevPopup.h"
#include "ui/PopupManager.h"
#include "ui/ScreenManager.h"
#include "ui/toolkit/LocalisationManager.h"

class MatchTest : public testing::Test, protected PlayedFrames {
protected:
    void SetUp() override {
        // Global state is reset before and after a test, so that neither leftovers from elsewhere
        // nor this match can affect the next test.
        ResetGlobalState();
        setenv("LC_ALL", "C", 1);  // the game starts in the system's language
        Files::SetUserFolder(folder.Path());
        Preferences::Open("");
        Preferences::DeleteAll();
        Input::SetIsMouse(false);
    }
    void TearDown() override {
        Overlay::CloseAll();
        Scene::Close();
        Tween::Clear();
        Clock::Reset();
        ResetGlobalState();
    }

    TemporaryFolder folder;

    // By default the player's second match, as the first one has a tutorial.
    void StartMatch(int matchesBefore = 1) {
        // Must be stored before the scene is created, as the game starts from what it finds there.
        Preferences::SetInt("matches_count", matchesBefore);
        Scene::Instantiate(Resources::Blueprint("Game"));
        // A failed assertion leaves this function but not the calling test, which goes on unless
        // it checks for fatal failures.
        ASSERT_TRUE(Until([] { return GameScreen() && GetLevel(); }));
        Pass(0.5);
    }

    // Asks before each frame, so no frame runs if the condition already holds, and once more at
    // the end, so that the last frame still counts.
    static bool Until(const std::function<bool()>& isSo, double seconds = 20) {
        for (double end = Clock::RealTime() + seconds; Clock::RealTime() < end && !isSo();) Frame();
        return isSo();
    }
    static void Press(const std::string& path) {
        std::string why;
        EXPECT_TRUE(Ui::Press(path, why)) << path << ": " << why;
        Frame();
        Frame();
    }

    // Checks for an instance first, so it can be polled while the game is still loading; it
    // returns null until then.
    static Ref<Level> GetLevel() {
        return LevelsManager::HasFoundInstance() ? LevelsManager::Instance()->CurrentLevel() : nullptr;
    }
    static IGameScreen* GameScreen() {
        return ScreenManager::HasFoundInstance() ? ScreenManager::Instance()->GameScreen() : nullptr;
    }
    // Needs a game screen: call it after StartMatch has succeeded.
    static Ref<SceneObject> Find(std::string_view name) {
        return GameScreen()->CurrentSceneObject()->Find(name);
    }
    static std::string TextOf(std::string_view name) { return Find(name)->Get<Label>()->Text(); }
    static PopupType OpenPopup() {
        Ref<BaseKestrevPopup> popup = PopupManager::Instance()->ActivePopup();
        return popup ? popup->TypePopup() : PopupType::None;
    }
    static bool IsPaused() { return GameManager::Instance()->IsGamePaused(); }
};
