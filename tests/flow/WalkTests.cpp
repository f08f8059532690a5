// Whoever presses everything, in any order, always finds something to press next, and a way back.

#include "WholeGame.h"
#include "engine/core/Random.h"
#include "engine/host/Overlay.h"
#include "engine/ui/Widgets.h"
#include "flow/GameManager.h"
#include "game/match/LevelsManager.h"

namespace {

// Presses random buttons only, without the other kinds of input, and gathers logged errors along
// the way. The tests check those at their end, so an error early in the walk still makes them
// fail.
class Walk : public WholeGame {
protected:
    // Somebody who has seen the lessons, and has coins.
    static constexpr const char* STORED = R"({"Coins": 90000, "matches_count": 5, "wins_count": 4,
        "world_index": 1, "tutorial_enabled": 0,
        "worlds_data": "{\"worlds\": [{\"stageIndex\": 0, \"isOpen\": true}, {\"stageIndex\": 1, \"isOpen\": true}, {\"stageIndex\": 0, \"isOpen\": true}]}"})";

    Walk() {
        Log::SetListener([this](Log::Level level, const std::string& message) {
            if (level == Log::Level::Error) errors.push_back(message);
        });
    }
    // Has to clear the listener, which captured this object, before the object is gone.
    ~Walk() override { Log::SetListener(nullptr); }

    static bool IsOpen(const char* screen) {
        const Json screens = Host::State()["screens"];
        return std::find(screens.begin(), screens.end(), screen) != screens.end();
    }
    // Presses any button that can be pressed; its path, or "" when there is none.
    std::string PressAny() {
        std::vector<Json> buttons;
        for (const Json& one : Ui::Dump())
            if (one["touchable"].get<bool>()) buttons.push_back(one);
        if (buttons.empty()) return "";
        // Refers to an element of the local list. The path is returned as a string of its own, so
        // it stays valid after the list is destroyed.
        const Json& chosen = whim.Element(buttons);
        Do(Format("tap {} {}", chosen["x"].get<float>(), chosen["y"].get<float>()));
        return chosen["path"];
    }

    // Or closes them at once.
    void SeeAdvertsThrough() {
        while (Overlay::IsOpen()) {
            Pass(whim.Chance(0.5f) ? 1 : 40);
            // The press may come before the advert can be closed, so its failure is ignored and
            // the loop asks again whether the overlay is still open.
            Host::Do("press Panel/0");
            Pass(0.1);
        }
    }

    std::vector<std::string> errors;
    // Another way for each --gtest_random_seed; --gtest_repeat=80 --gtest_shuffle takes ten thousand steps.
    RandomSource whim{std::uint64_t(5 + testing::UnitTest::GetInstance()->random_seed())};
};

TEST_F(Walk, FindsNoDeadEnd) {
    constexpr int PRESSES = 120, PATIENCE = 30;  // seconds
    Begin(STORED);
    Pass(5);
    // Keeps the paths of all presses, not only the last ones, since a failure may have its cause
    // much earlier.
    std::string way;
    for (int press = 0; press < PRESSES; ++press) {
        std::string pressed;
        // An empty path means that nothing could be pressed. Each such try costs a second of game
        // time, and after 30 the walk counts as stuck. The condition itself does the pressing, so
        // the loop ends right after the first success.
        for (int waited = 0; waited < PATIENCE && (pressed = PressAny()).empty(); ++waited) Pass(1);
        ASSERT_FALSE(pressed.empty()) << "nothing can be pressed after" << way;
        way += " " + pressed;
        // The pause lies between 0 and 1.5 seconds, so some presses fall into the middle of a
        // transition and others come after it.
        Pass(whim.Number(0, 1.5f));
        SeeAdvertsThrough();
        ASSERT_LE(Scene::FindAll<Level>(true).size(), 1u) << way;
    }
    EXPECT_THAT(errors, testing::IsEmpty()) << way;

    // And back.
    for (int tries = 0; tries < 12 && !IsOpen("MenuKestrev"); ++tries) {
        SeeAdvertsThrough();
        Host::Do("key Escape");
        Pass(2);
        Host::Do("press Pause/menuButton");
        Pass(4);
    }
    EXPECT_TRUE(IsOpen("MenuKestrev")) << way;
}

TEST_F(Walk, LeadsFromTheMenuToAStageAndBack) {
    Begin(STORED);
    Pass(5);
    EXPECT_TRUE(IsOpen("GiftKestrev"));  // today's waits
    Do("key Escape");
    Pass(2);
    ASSERT_TRUE(IsOpen("MenuKestrev"));
    Do("press MenuKestrev/startButton");
    Pass(1);
    Do("press StartStageKestrev/freeCharacterButton");
    Pass(8);
    // Doesn't keep the level alive: after the return to the menu it must be empty, or the duel
    // would still be running unseen.
    Ref<Level> match = LevelsManager::Instance()->CurrentLevel();
    ASSERT_TRUE(match);
    Do("press Game/pauseButton");
    Pass(1);
    Do("press Pause/menuButton");
    Pass(3);
    EXPECT_FALSE(match);
    // Compares the whole list, so a screen left open beneath the menu makes this fail too.
    EXPECT_EQ(Host::State()["screens"], Json({"MenuKestrev"}));
    EXPECT_THAT(errors, testing::IsEmpty());
}

}  // namespace
