// Random input never reaches a dead end: there is always something to press, and a way back to the menu.

#include "WholeGame.h"
#include "engine/ChosenSeed.h"
#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/host/Overlay.h"
#include "engine/host/Screen.h"
#include "engine/input/Input.h"
#include "engine/ui/Widgets.h"
#include "flow/GameManager.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "sound/AudioSourceWrapper.h"
#include "ui/toolkit/LocalisationManager.h"

namespace {

// Plays with random input and keeps two records for the tests: the errors that were logged, and
// the way that led to the current state. The random choices made here come from one source, so a
// seed decides them.
class RandomInput : public WholeGame {
protected:
    // A player who has finished the tutorials, and has coins.
    static constexpr const char* STORED = R"({"Coins": 90000, "matches_count": 5, "wins_count": 4,
        "world_index": 1, "tutorial_enabled": 0,
        "worlds_data": "{\"worlds\": [{\"stageIndex\": 0, \"isOpen\": true}, {\"stageIndex\": 1, \"isOpen\": true}, {\"stageIndex\": 0, \"isOpen\": true}]}"})";

    // Listens from the constructor on, so that errors during the start of the game are collected
    // too.
    RandomInput() {
        Log::SetListener([this](Log::Level level, const std::string& message) {
            if (level == Log::Level::Error) errors.push_back(message);
        });
    }
    // The listener holds a pointer to this fixture. Left in place, it would write into a destroyed
    // object when the next test logs an error.
    ~RandomInput() override { Log::SetListener(nullptr); }

    void BeginStage() {
        Begin(STORED);
        Pass(4);
        Do("key Escape");  // closes today's gift
        Pass(2);
        Do("press MenuKestrev/startButton");
        Pass(1);
        Do("press StartStageKestrev/freeCharacterButton");
        Pass(8);
    }
    static bool IsOpen(const char* screen) {
        // The list is kept in a variable because both iterators must come from the same object,
        // and each call of State() returns a new one.
        const Json screens = Host::State()["screens"];
        return std::find(screens.begin(), screens.end(), screen) != screens.end();
    }
    void Act(const std::string& command, const std::string& what = "") {
        // Noted before the command runs, so the step that breaks something is in the record. The
        // time is cut to hundredths: 12.3456 becomes 1234, then 12.34. Taps are noted by the path
        // of their button, as coordinates would tell a reader little.
        way.push_back(
            Format("{} s: {}", int(Clock::RealTime() * 100) / 100.f, what.empty() ? command : what));
        Host::Do(command);  // may fail, as the button can be gone by now
    }
    std::string Way() const {  // the last steps, for failure messages
        constexpr std::size_t STEPS = 12;
        std::string text;
        // Starts at most 12 steps before the end: 38 for 50 steps, and 0 for 5. Taking the smaller
        // number first keeps the unsigned subtraction from going below zero.
        for (std::size_t i = way.size() - std::min(way.size(), STEPS); i < way.size(); ++i)
            text += "\n" + way[i];
        const Json state = Host::State();
        return text + Format("\nto screens {}, popups {}", state["screens"].dump(), state["popups"].dump());
    }

    // Presses both buttons at once, with two fingers.
    void PressBoth(const Json& one, const Json& other) {
        way.push_back(Format("{} s: {} and {}", int(Clock::RealTime() * 100) / 100.f,
                             one["path"].get<std::string>(), other["path"].get<std::string>()));
        // Both fingers go down before either is lifted, which is what makes the presses overlap.
        // Both arguments may be the same button, as they are chosen independently.
        for (TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {
            int finger = 0;
            for (const Json* button : {&one, &other})
                Input::SendTouch(finger++, phase, {(*button)["x"].get<float>(), (*button)["y"].get<float>()});
            Pass(0.05);
        }
    }
    // Presses a random button. Returns false if there is none.
    bool PressAny() {
        std::vector<Json> buttons;
        // Only elements that can be touched at this moment count. This is what makes an empty list
        // mean a dead end, or a transition that has to be waited for.
        for (const Json& one : Ui::Dump())
            if (one["touchable"].get<bool>()) buttons.push_back(one);
        if (buttons.empty()) return false;
        if (randomSource.Chance(0.1f)) {
            PressBoth(randomSource.Element(buttons), randomSource.Element(buttons));
            return true;
        }
        const Json& chosen = randomSource.Element(buttons);
        // One time in five, the same place is tapped twice. The second tap uses the old
        // coordinates, so it can hit whatever the first one has opened there.
        for (int taps = randomSource.Chance(0.2f) ? 2 : 1; taps > 0; --taps)
            Act(Format("tap {} {}", chosen["x"].get<float>(), chosen["y"].get<float>()), chosen["path"]);
        return true;
    }
    // Other random input: throws, wins or loses a duel, presses the back key, turns the mouse wheel, resizes
    // the window, changes the language, or switches to another program and back.
    void DoSomethingElse() {
        // The state is read once, before any input. A duel counts as running only if there is a
        // level and no popup covers it, and only then does the player throw or end it.
        const Json state = Host::State();
        if (!state["level"].is_null() && state["popups"].empty()) {
            if (randomSource.Chance(0.4f))
                Act(Format("drag 960 560 {} {} 0.3", randomSource.Number(600, 900),
                           randomSource.Number(200, 540)));
            // The two chances multiply: in a running duel, about 6 in 100 calls win it and 4 in
            // 100 lose it. Without this, the walk would rarely see a result screen.
            if (randomSource.Chance(0.1f)) Act(randomSource.Chance(0.6f) ? "debug Win" : "debug Lose");
        }
        if (randomSource.Chance(0.05f)) Act("key Escape");
        if (randomSource.Chance(0.05f)) Act(randomSource.Chance(0.5f) ? "key WheelDown" : "key WheelUp");
        // Only the width varies, so the layout is tried from narrower than high, at 900 by 1080,
        // to very wide.
        if (randomSource.Chance(0.05f)) Host::SetWindowSize({randomSource.Number(900, 2700), 1080});
        if (randomSource.Chance(0.02f))
            LocalisationManager::Instance()->ChangeLanguage(
                randomSource.Chance(0.5f) ? DeviceLanguage::English : DeviceLanguage::Chinese);
        // Leaves early so that the two commands below always run as a pair. A game left in the
        // background would spoil all steps that follow.
        if (!randomSource.Chance(0.05f)) return;
        Act("background");
        Act("foreground");
    }

    static std::vector<std::string> MusicThatIsHeard() {
        std::vector<std::string> heard;
        for (const Ref<AudioSourceWrapper>& one : Scene::FindAll<AudioSourceWrapper>())
            if (one->TypeOfSound() == SoundType::Music && one->IsPlaying() && one->Volume() > 0)
                heard.push_back(one->key);
        return heard;
    }
    // The music that belongs to the current screen. Empty on the versus screen, where the previous music goes
    // on.
    static std::string MusicOfPlace() {
        const Json state = Host::State();
        auto isOpen = [&](const char* popup) {
            return std::find(state["popups"].begin(), state["popups"].end(), popup) != state["popups"].end();
        };
        // The popups have to be checked before the level: Pause and Result open over a duel that
        // still exists, and the next line would otherwise answer with the music of the duel.
        if (isOpen("Pause") || isOpen("Result") || state["screens"] == Json({"LiveOpsResult"}))
            return "theme_result_screen";
        if (!state["level"].is_null()) return "theme_main";
        return state["screens"] == Json({"Versus"}) ? "" : "theme_menu_screen";
    }

    // Watches ads to their end, or closes them early.
    void CloseAds() {
        // Loops because a press too early may not close the ad, and another may follow. A wait of
        // 1 second tries to leave early, one of 40 is meant to reach the end.
        while (Overlay::IsOpen()) {
            Pass(randomSource.Chance(0.5f) ? 1 : 40);
            Host::Do("press Panel/0");
            Pass(0.1);
        }
    }

    std::vector<std::string> errors, way;
    RandomSource randomSource{5 + ChosenSeed()};
};

TEST_F(RandomInput, FindsNoDeadEnd) {
    constexpr int PRESSES = 120, PATIENCE = 30;  // number of presses; seconds to wait for a button
    Begin(STORED);
    Pass(5);
    for (int press = 0; press < PRESSES; ++press) {
        bool hasPressed = false;
        // The press happens inside the condition. If there is nothing to press, a second passes
        // and it tries again, 30 times at most, so that loading and transitions aren't taken for
        // dead ends.
        for (int waited = 0; waited < PATIENCE && !(hasPressed = PressAny()); ++waited) {
            Pass(1);
            if (GameManager::Instance()->CurrentGameType == GameType::FatalityTest)
                Act("key Escape");  // this game mode has no buttons
        }
        ASSERT_TRUE(hasPressed) << "nothing can be pressed after" << Way();
        Pass(randomSource.Number(0, 1.5f));
        CloseAds();
        DoSomethingElse();
        // Two levels at once would mean that a new duel began while the old one was never removed.
        ASSERT_LE(Scene::FindAll<Level>(true).size(), 1u) << Way();

        if (randomSource.Chance(0.4f)) continue;  // sometimes goes on before the music changes
        const std::string music = MusicOfPlace();
        Pass(1.5);
        CloseAds();
        // Judges the music only if the place asks for the same piece before and after the wait, as
        // closing ads or the end of a duel can change it meanwhile. Then exactly one piece may be
        // heard, with no remainder of another.
        if (!music.empty() && MusicOfPlace() == music) {
            ASSERT_THAT(MusicThatIsHeard(), testing::ElementsAre(music)) << Way();
        }
    }
    EXPECT_THAT(errors, testing::IsEmpty()) << Way();

    // Finally, back to the menu.
    for (int tries = 0; tries < 12 && !IsOpen("MenuKestrev"); ++tries) {
        CloseAds();
        Host::Do("key Escape");
        Pass(2);
        Host::Do("press Pause/menuButton");
        Pass(4);
    }
    EXPECT_TRUE(IsOpen("MenuKestrev")) << Way();
}

TEST_F(RandomInput, LeadsFromTheMenuToAStageAndBack) {
    Begin(STORED);
    Pass(5);
    EXPECT_TRUE(IsOpen("GiftKestrev"));  // today's gift opens by itself
    Do("key Escape");
    Pass(2);
    ASSERT_TRUE(IsOpen("MenuKestrev"));
    Do("press MenuKestrev/startButton");
    Pass(1);
    Do("press StartStageKestrev/freeCharacterButton");
    Pass(8);
    Ref<Level> match = LevelsManager::Instance()->CurrentLevel();
    ASSERT_TRUE(match);
    Do("press Game/pauseButton");
    Pass(1);
    Do("press Pause/menuButton");
    Pass(3);
    // The reference turns empty when its object is destroyed, so this shows that the match is
    // really gone and not just hidden behind the menu.
    EXPECT_FALSE(match);
    EXPECT_EQ(Host::State()["screens"], Json({"MenuKestrev"}));
    EXPECT_THAT(errors, testing::IsEmpty());
}

TEST_F(RandomInput, CantPauseADuelThatIsOver) {
    BeginStage();
    Do("debug Lose");
    Do("key Escape");
    Pass(0.1);
    // Tries the button as well as the key before it. This press may be refused, so its result is
    // ignored, and what counts is that Result is the only popup and time goes on.
    Host::Do("press Game/pauseButton");
    Pass(1);
    EXPECT_EQ(Host::State()["popups"], Json({"Result"}));
    EXPECT_FALSE(GameTime::IsPaused());
}

TEST_F(RandomInput, LeavesTheMusicOfTheResultBehind) {
    BeginStage();
    // A stage can have several duels, and the retry button shows up only at a later result. Each
    // round wins one duel and leaves 8 seconds for the next to begin.
    while (!Ui::FindElement("Result/retryButton")) {
        Do("debug Win");
        Pass(8);
    }
    EXPECT_EQ(MusicThatIsHeard(), (Texts{"theme_result_screen"}));
    Do("press Result/retryButton");
    Pass(3);
    ASSERT_FALSE(IsOpen("Game"));
    EXPECT_EQ(MusicThatIsHeard(), (Texts{"theme_menu_screen"}));
}

TEST_F(RandomInput, TheMenuHandsOverRewardsThatTheResultHasnt) {
    BeginStage();
    Do("debug Win");
    Pass(2);
    // Goes to the settings before the result has handed over its reward, and from there to the
    // menu. The reward must not get lost on this detour, so the menu has to show it.
    Do("press Result/settingsButton");
    Pass(2);
    Do("press Settings/backButton");
    Pass(3);
    EXPECT_EQ(Host::State()["screens"], Json({"MenuKestrev"}));
    EXPECT_TRUE(Ui::FindElement("Rewards/coinsLabel"));
    EXPECT_THAT(errors, testing::IsEmpty());
}

}  // namespace
