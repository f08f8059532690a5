// The first tutorial, as a new player goes through it, and the ways to leave it.

#include "engine/core/Class.h"
#include "flow/WholeGame.h"
#include "game/GameTime.h"
#include "game/characters/Character.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "meta/AbilitiesManager.h"
#include "meta/StatisticsManager.h"
#include "meta/TutorialManager.h"

namespace {

// Replaces the steps of the tutorial in the running game, and then plays through the pages with
// text commands. Most tests start from PassFirstPages() or WaitForPage(), so they depend on the
// pages coming in the order given in SetUp().
class TutorialPages : public WholeGame {
protected:
    // Starts the game with all pages of the tutorial. Players see only the first two.
    void SetUp() override {
        Begin();
        SetTutorialSteps(
            R"(["Shoot", "AbilityFirstClick", "RerollClick", "ChooseRerollSkill", "RerollApplyClick",
                  "AbilitySecondClick"])");
    }
    static void SetTutorialSteps(const char* steps) {
        // Runs frame by frame until the manager exists, or until the game is over. Waiting any
        // longer would risk that the first page opens with the steps the game normally uses.
        while (!TutorialManager::InstanceIfExist() && Host::NextFrame()) {
        }
        Reader reader("tutorials of a test");
        const Json fields{{"tutorialSettings", {{"Fight", ParseJson(steps)}}}};
        // Fills only the named field of the live manager, the way stored content is read. The
        // check for complaints makes the test fail here if the reader rejects the field or a step,
        // and not later in a puzzling way.
        ClassOf<TutorialManager>().Read(Tutorials().Get(), fields, reader);
        ASSERT_EQ(reader.Complaints(), 0);
    }

    static void Do(std::initializer_list<const char*> commands) {
        // Stops at the first command that returns an error text. The assertion leaves only this
        // function, so the calling test goes on, with the failure recorded. This overload also
        // hides the Do() that takes a single text, hence the braces even around one command.
        for (const char* command : commands) ASSERT_EQ(Host::Do(command), "") << command;
    }
    static Json Popups() { return Host::State()["popups"]; }
    static Ref<TutorialManager> Tutorials() { return TutorialManager::Instance(); }
    static bool IsFightTutorialComplete() { return Tutorials()->IsTutorialComplete(TutorialType::Fight); }

    // Tutorial pages open at the start of a turn. Throw() is too weak to hit anybody.
    static void WaitForPage() { Do({"until PopupOpened", "wait 0.8"}); }
    static void Throw() { Do({"wait 0.3", "drag 960 560 860 520 0.5"}); }
    // Goes through "Shoot" and "AbilityFirstClick", each finished by a throw, and returns with the
    // third page, "RerollClick", open.
    static void PassFirstPages() {
        WaitForPage();
        Throw();
        WaitForPage();
        Do({"press abilityButtons[0]", "wait 2.5"});
        Throw();
        WaitForPage();
    }
};

TEST_F(TutorialPages, LeadFromTheFirstThrowToNewAbilities) {
    PassFirstPages();
    // Taken before the reroll, to be compared with the first ability afterwards. Only the first is
    // compared, as it is the one the following steps use.
    const AbilityType before = AbilitiesManager::Instance()->AvailablePlayerAbilities().front();
    Do({"press rerollAbilitiesButton", "wait 1.5"});
    EXPECT_EQ(Host::State()["screens"].back(), "AbilityRerollKestrev") << "this reroll needs no ad";
    Do({"tap 960 560", "wait 1", "press confirmButton", "wait 1.5"});
    EXPECT_NE(AbilitiesManager::Instance()->AvailablePlayerAbilities().front(), before);
    EXPECT_EQ(StatisticsManager::Instance()->Coins(), 0) << "the reroll costs all that a new player has";
    // Back in the duel, the last page, "AbilitySecondClick", must be open and asks for the new
    // ability.
    EXPECT_EQ(Popups(), Json({"Tutorial"}));
    Do({"press abilityButtons[0]", "wait 2.5"});
    EXPECT_FALSE(GameTime::IsPaused());
    Throw();
    Do({"debug Win", "until PopupOpened"});
    EXPECT_TRUE(IsFightTutorialComplete());
}

TEST_F(TutorialPages, AreNotRepeatedAfterOkAndAThrow) {
    // Closes three pages with OK instead of doing what they ask. A throw after OK counts as an
    // answer, so each turn brings the next page, and the turn after the third has none.
    for (int page = 0; page < 3; ++page) {
        WaitForPage();
        Do({"press okButton", "wait 0.2"});
        EXPECT_FALSE(GameTime::IsPaused());
        Throw();
    }
    Do({"until OnCameraReachedPlayerOnTurnStart", "wait 2"});
    EXPECT_EQ(Popups(), Json::array());
}

TEST_F(TutorialPages, ReturnIfNoThrowFollowsOk) {
    WaitForPage();
    for (int i = 0; i < 2; ++i) {
        // Together the two waits narrow down when the page returns: not yet after 4 seconds
        // without a throw, but at the latest after 6. The second round shows that this happens
        // again and not just once.
        Do({"press okButton", "wait 4"});
        EXPECT_EQ(Popups(), Json::array());
        Do({"wait 2"});
        EXPECT_EQ(Popups(), Json({"Tutorial"}));
    }
    Throw();
    Do({"wait 1"});
    EXPECT_EQ(Popups(), Json::array());
}

TEST_F(TutorialPages, DontOpenWhileThePlayerAims) {
    // Holds the finger down at the start of the turn, when the page would normally open. Moving
    // back to 960 560 before letting go takes the pull away, so no arrow flies and the turn goes
    // on.
    Do({"until OnTurnStart", "wait 0.2", "down 960 560", "move 860 520", "wait 1"});
    EXPECT_EQ(Popups(), Json::array());
    Do({"move 960 560", "up", "wait 0.5"});
    EXPECT_EQ(Popups(), Json({"Tutorial"})) << "let go without throwing, so the page opens";
}

TEST_F(TutorialPages, AreRepeatedAfterAThrowInTheWrongDirection) {
    // The first pull goes right, from 960 to 1160, and shoots the wrong way. The second goes left,
    // to 860. Step 0 is therefore expected in both rounds, and step 1 only after the second throw.
    for (const char* pull : {"drag 960 560 1160 560 0.5", "drag 960 560 860 520 0.5"}) {
        WaitForPage();
        EXPECT_EQ(Tutorials()->StepIndex(), 0);
        EXPECT_FALSE(LevelsManager::Instance()->CurrentLevel()->teams.ActiveCharacter()->IsFlipped())
            << "the hand on the page drags to the left, as for a fighter who faces right";
        Do({"wait 0.3", pull});
    }
    WaitForPage();
    EXPECT_EQ(Tutorials()->StepIndex(), 1);
}

// Opens the reroll screen, closes the page there, and leaves without choosing an ability.
TEST_F(TutorialPages, EndWhenThePlayerLeavesTheRerollScreen) {
    PassFirstPages();
    Do({"press rerollAbilitiesButton", "wait 1.5", "press okButton", "wait 0.2"});
    EXPECT_TRUE(GameTime::IsPaused()) << "the match stays paused on the reroll screen";
    Do({"key Escape", "wait 1.5"});
    EXPECT_EQ(Host::State()["screens"], Json({"Game"}));
    EXPECT_EQ(Popups(), Json::array());
    EXPECT_FALSE(GameTime::IsPaused());
    Throw();
    Do({"until OnCameraReachedPlayerOnTurnStart", "wait 2"});
    EXPECT_EQ(Popups(), Json::array());
}

TEST_F(TutorialPages, ContinueInTheSecondDuelIfTheFirstWasShort) {
    WaitForPage();
    Throw();
    Do({"debug Win", "until PopupOpened", "wait 2"});
    // One throw and a win leave the tutorial unfinished. The next duel has to go on with step 1,
    // the page after the one already done, and not begin again at 0.
    EXPECT_FALSE(IsFightTutorialComplete());
    Do({"key Escape", "until OnStageLevelStart"});
    WaitForPage();
    EXPECT_EQ(Tutorials()->StepIndex(), 1);
    Do({"press okButton", "wait 0.3", "debug Lose", "until PopupOpened"});
    EXPECT_TRUE(IsFightTutorialComplete()) << "the second duel ends the tutorial, even with pages left";
}

TEST_F(TutorialPages, StartAgainAfterTheGameWasKilled) {
    PassFirstPages();
    End();
    // Calls SetUp() and not just Begin(), because the new game has a new manager, which needs the
    // steps of the test again. Progress inside a duel isn't kept, so the first page returns.
    SetUp();
    WaitForPage();
    EXPECT_EQ(Tutorials()->StepIndex(), 0);
    Throw();
    EXPECT_FALSE(GameTime::IsPaused());
}

// New players don't see the pages about new abilities, as they have hardly used their first ones.
TEST_F(TutorialPages, ANewPlayerSeesTwoPages) {
    // Ends the game that SetUp() has begun with all pages. Begin() alone then starts one with the
    // steps that players really get.
    End();
    Begin();
    WaitForPage();
    Throw();
    WaitForPage();
    Do({"press abilityButtons[0]", "wait 2.5"});
    Throw();
    Do({"until OnCameraReachedPlayerOnTurnStart", "wait 2"});
    EXPECT_EQ(Popups(), Json::array());
    Do({"debug Win", "until PopupOpened"});
    EXPECT_TRUE(IsFightTutorialComplete());
}

}  // namespace
