// Backstage, the screen where developers start any match.

#include "engine/core/Random.h"
#include "engine/input/Input.h"
#include "flow/GameManager.h"
#include "flow/WholeGame.h"
#include "flow/backstage/GameSettings.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "game/world/CameraController.h"
#include "meta/StatisticsManager.h"

namespace {

// Drives the developers' screen as a person would, with text commands for presses, taps and waits,
// and compares the game's state as Json with what the buttons promise. SetUp begins a game, and
// most tests then open the screen with "debug Backstage", choose fighters or a place, and press a
// start button. The tests also cover what surrounds that screen: hiding the developer buttons,
// reading settings, hit stops and rehearsals. Commands run in order and many need a wait before
// them, since a screen has to be open before its buttons can be pressed.
class Backstage : public WholeGame {
protected:
    void SetUp() override { Begin(); }

    // Hides the inherited Do within these tests and takes a whole list. An empty answer from the
    // host means success, so any other text fails the test together with the command that caused
    // it.
    static void Do(std::initializer_list<const char*> commands) {
        for (const char* command : commands) EXPECT_EQ(Host::Do(command), "") << command;
    }
};

TEST_F(Backstage, StartsEveryKindOfDuel) {
    struct Case {
        const char *button, *type;
        bool playsItself;
    };
    for (const Case& each : {Case{"startCustomGameButton", "VSHuman", false},
                             Case{"startComputerGameButton", "VSComputer", false},
                             Case{"startFatalityTestButton", "VSComputer", false},
                             Case{"startTwoComputersGameButton", "ComputerVsComputer", true},
                             Case{"startStageAutoTestButton", "ComputerVsComputer", true}}) {
        SCOPED_TRACE(each.button);
        Do({"wait 1.5", "debug Backstage", "until ScreenOpened", "wait 1", "press firstTeamCharacterSelector",
            "press SelectorList/Magician", "press secondTeamCountSelector", "press SelectorList/3",
            "press placeSelector", "press SelectorList/Volcano"});
        // The temporary string lives until the end of this statement, so its pointer stays valid
        // while Do runs.
        Do({("press " + std::string(each.button)).c_str(), "until OnStageLevelStart"});
        const Json level = Host::State()["level"];
        EXPECT_EQ(level["type"], each.type);
        // The automatic stage test is not held to the fighters selected above.
        if (std::string_view(each.button) != "startStageAutoTestButton") {
            EXPECT_EQ(level["teams"][0][0]["character"], "Magician");
            EXPECT_EQ(level["teams"][1].size(), 3u);
        }
        Do({"until OnTurnStart"});
        // An empty answer means that someone threw within the limit. That happens when two
        // computer players fight; in the other duels the first throw waits for a person.
        EXPECT_EQ(Host::Do("until OnPlayerShoot 15").empty(), each.playsItself);
    }
}

TEST_F(Backstage, OpensWheneverItIsPressed) {
    for (const char* moment : {"wait 0.02", "wait 0.5", "wait 1.2"}) {
        SCOPED_TRACE(moment);
        // SetUp has already begun a game, so it is ended first; the moment is then counted from a
        // fresh start.
        End();
        Begin();
        Do({moment, "debug Backstage", "wait 4"});
        EXPECT_EQ(Host::State()["screens"], Json({"KestrevDebugMenuScreen"}));
        EXPECT_TRUE(Host::State()["level"].is_null());
    }
}

// Quitting a match in the middle of a throw has no effect on the next match.
TEST_F(Backstage, StartsAfreshWhateverWasLeft) {
    constexpr float NEAR = 12;  // tolerance, as frames and physics steps may be timed differently
    auto start = [](const char* button) {
        // The fixed seeds and the date of the last box make two starts comparable. Without them,
        // random choices would differ even if nothing was left over.
        StatisticsManager::Instance()->SetLastMisteryBox(DateTime::Now());
        Random().Seed(7);
        CosmeticRandom().Seed(7);
        Do({("press " + std::string(button)).c_str(), "until OnStageLevelStart", "wait 3.5"});
        Json state = Host::State()["level"];
        const Ref<CameraController> camera = LevelsManager::Instance()->CurrentLevel()->CameraController;
        // The camera joins the level's state, so a zoom or shift left over from the previous match
        // is compared too.
        state["picture"] = {camera->Position().x, camera->Position().y, camera->RelativeViewSize() * 540};
        // Flattening turns the nested state into pairs of path and value, which the loop below can
        // compare one by one.
        return state.flatten();
    };
    Do({"wait 1.5", "debug Backstage", "wait 2", "press placeSelector", "press SelectorList/Volcano"});
    for (const char* button : {"startComputerGameButton", "startCustomGameButton", "startAppleShootButton",
                               "startBirdsHuntButton", "startZombiesButton"}) {
        SCOPED_TRACE(button);
        const Json fresh = start(button);
        Do({"debug Backstage", "wait 2"});
        start("startComputerGameButton");
        // The match is left while the finger still pulls, and the finger is lifted only
        // afterwards, so the throw never gets its usual end.
        Do({"down 900 500", "move 640 376", "wait 0.5", "debug Backstage", "up", "wait 2"});
        const Json again = start(button);
        Do({"debug Backstage", "wait 2"});
        // The loop goes through the keys of the first state, so it would not notice additional
        // ones in the second.
        ASSERT_EQ(fresh.size(), again.size());
        for (const auto& [key, value] : fresh.items())
            if (value.is_number_float())
                EXPECT_NEAR(value.get<float>(), again[key].get<float>(), NEAR) << key;
            else
                EXPECT_EQ(value, again[key]) << key;
    }
}

// With two players or two computer players, "you" and "they" would be wrong, so texts name the sides.
TEST_F(Backstage, CallsBothSidesByNameNamesTheWinnerAndComesBack) {
    auto textOf = [](std::string_view path) {
        const Json state = Host::State();
        for (const Json& element : state["ui"])
            if (element["path"] == path) return element["text"].get<std::string>();
        return std::string();
    };
    Do({"wait 1.5", "debug Backstage", "until ScreenOpened", "wait 1", "press firstTeamCharacterSelector",
        "press SelectorList/ThorOdinson", "press secondTeamCharacterSelector", "press SelectorList/Magician",
        "press startCustomGameButton", "until OnTurnStart", "wait 0.5"});
    // Thor's hammer has a second stage, so a hint appears before the first throw.
    EXPECT_EQ(textOf("Game/turnsLabel/newsPanel/newsTitle"), "Player 1 throws");
    EXPECT_EQ(textOf("Game/turnsLabel/newsPanel/newsLine"), "Click in flight to set it off");

    // The next match starts with one press.
    Do({"debug Lose", "until ScreenOpened", "wait 1", "press startTwoComputersGameButton",
        "until OnStageLevelEnd 600"});
    // The computer players decide the outcome, so the expected name follows from who still has
    // health.
    const bool hasLeftWon = Host::State()["level"]["teams"][0][0]["health"].get<float>() > 0;
    EXPECT_EQ(textOf("Game/winnerContainer/winnerImage/winnerLabel"),
              hasLeftWon ? "Clang wins" : "Fold wins");
    Do({"until ScreenOpened"});
    EXPECT_EQ(Host::State()["screens"], Json({"KestrevDebugMenuScreen"}));
}

// A right click or five quick taps in the corner hide all developer buttons, and show them again.
TEST_F(Backstage, DeveloperButtonsCanBeHiddenAndShown) {
    const std::initializer_list<const char*> switches[] = {
        {"key MouseRight"},
        {"tap 20 1060", "tap 20 1060", "tap 20 1060", "tap 20 1060", "tap 20 1060"},
    };
    for (const auto& one : switches) {
        Do({"wait 1", "debug Backstage", "wait 1"});
        Do(one);
        // An answer that isn't empty means that the command failed, here because the buttons are
        // hidden.
        EXPECT_NE(Host::Do("debug Backstage"), "");
        Do(one);
        Do({"debug Backstage"});
    }
    // Four quick taps, a pause of 2 seconds and a fifth tap must not add up to five.
    Do({"wait 1", "tap 20 1060", "tap 20 1060", "tap 20 1060", "tap 20 1060", "wait 2", "tap 20 1060"});
    Do({"debug Backstage"});  // still there: those taps were too slow
    for (int finger = 0; finger < 4; ++finger)
        Input::SendTouch(finger, TouchPhase::Began, Vector2(900 + 40 * finger, 1000));
    Do({"wait 0.5"});  // held down, four fingers switch only once
    // If the held fingers switched again and again, the buttons might be visible by now.
    EXPECT_NE(Host::Do("debug Backstage"), "");
}

TEST_F(Backstage, SettingsAreReadUpToTheFirstError) {
    Logged log;
    // The value 3 counts as on, despite the spaces and the carriage return around it. The line
    // without a name and the unknown name are skipped silently, and NeedShowDebug with a capital N
    // doesn't match needshowdebug, which stays 0.
    GameSettings::Read("needshowdebug,0\nunlockWeapons, 3 \r\n,1\nNeedShowDebug,1\nother,x\n");
    EXPECT_TRUE(GameSettings::IsAllWeaponsUnlocked());
    EXPECT_FALSE(GameSettings::NeedShowDebug());
    EXPECT_THAT(log.messages, testing::IsEmpty());
    // The line before the error takes effect, the one after it doesn't: skipIntro is on,
    // needshowdebug stays off.
    GameSettings::Read("skipIntro,1\nunlockWeapons,yes\nneedshowdebug,1\n");
    EXPECT_TRUE(GameSettings::NeedSkipIntroScene());
    EXPECT_FALSE(GameSettings::NeedShowDebug());
    EXPECT_TRUE(log.Has("unlockWeapons must be a number, not \"yes\""));
    GameSettings::Read("needshowdebug,1\n");
    Do({"wait 0.1", "debug Show", "wait 0.1", "debug destroy debug", "wait 0.1"});
    EXPECT_NE(Host::Do("debug Hide"), "");
    GameSettings::Read("");
}

TEST_F(Backstage, HitStopsLastOnlyAMoment) {
    // Two players, neither of whom throws: no hit causes a hit stop of its own, and no tutorial pauses the
    // game.
    Do({"wait 1.5", "debug Backstage", "until ScreenOpened", "wait 1", "press startCustomGameButton",
        "until OnTurnStart"});
    // A stop of 0.05 seconds is over after 0.1. A stop of zero must not freeze the game, nor spoil
    // the stop after it.
    for (float seconds : {0.05f, 0.f, 0.05f}) {
        GameTime::StartHitStop(seconds);
        Do({"wait 0.1"});
        EXPECT_EQ(Host::State()["timeScale"], 1) << seconds;
    }
    // With a second argument, time speeds up again gradually: 0.05 seconds of stop and 0.4 of
    // recovery end after 0.45. The samples at 0.1 and 0.25 seconds fall into the recovery, the one
    // at 0.55 after it.
    GameTime::StartHitStop(0.05f, 0.4f);
    Do({"wait 0.1"});
    const float slow = Host::State()["timeScale"];
    Do({"wait 0.15"});
    const float faster = Host::State()["timeScale"];
    EXPECT_TRUE(0.2f < slow && slow < faster && faster < 1) << slow << ' ' << faster;
    Do({"wait 0.3"});
    EXPECT_EQ(Host::State()["timeScale"], 1);
}

// A wrong name ends the rehearsal, which then stops listening to the log.
TEST_F(Backstage, RejectsARehearsalWithAnUnknownFighter) {
    Pass(1.5);
    EXPECT_EQ(Host::Do("rehearse Spear Nobody"), "unknown name Nobody");
    Log::Warning("who hears this?");
}

}  // namespace
