// The first tutorial, as somebody goes through it who has never seen the game, and the ways out of it.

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

// Every step goes through Host, as text commands that move the game and as JSON state that is read
// back. The helpers use ASSERT, which leaves only the helper itself, so after a failure the
// calling test still runs on.
class Lessons : public WholeGame {
protected:
    // The whole tutorial. Players are taught the first two pages of it.
    void SetUp() override {
        Begin();
        // Teach comes after Begin because it needs a running game, whose frames bring the
        // TutorialManager into being. The order of this list is what StepIndex counts, so "Shoot"
        // is 0 and "AbilityFirstClick" is 1.
        Teach(R"(["Shoot", "AbilityFirstClick", "RerollClick", "ChooseRerollSkill", "RerollApplyClick",
                  "AbilitySecondClick"])");
    }
    static void Teach(const char* steps) {
        // Frames run until the manager exists, as the steps are read into that live object. The
        // loop also ends when the host has no next frame.
        while (!TutorialManager::InstanceIfExist() && Host::NextFrame()) {
        }
        Reader reader("tutorials of a test");
        const Json fields{{"tutorialSettings", {{"Fight", ParseJson(steps)}}}};
        ClassOf<TutorialManager>().Read(Teacher().Get(), fields, reader);
        ASSERT_EQ(reader.Complaints(), 0);
    }

    static void Do(std::initializer_list<const char*> commands) {
        // An empty answer means that the command succeeded; any other text fails the test along
        // with the command's name, and the rest of the list is dropped.
        for (const char* command : commands) ASSERT_EQ(Host::Do(command), "") << command;
    }
    static Json Popups() { return Host::State()["popups"]; }
    static Ref<TutorialManager> Teacher() { return TutorialManager::Instance(); }
    static bool KnowsHowToFight() { return Teacher()->IsTutorialComplete(TutorialType::Fight); }

    // The pages come at the start of a turn; a short pull hits nobody.
    static void WaitForPage() { Do({"until PopupOpened", "wait 0.8"}); }
    static void Throw() { Do({"wait 0.3", "drag 960 560 860 520 0.5"}); }
    // Goes through steps 0 and 1 and returns with the page of step 2, "RerollClick", still open.
    // The second page needs the ability pressed before the throw.
    static void PassFirstPages() {
        WaitForPage();
        Throw();
        WaitForPage();
        Do({"press abilityButtons[0]", "wait 2.5"});
        Throw();
        WaitForPage();
    }
};

TEST_F(Lessons, LeadFromTheFirstThrowToNewTricks) {
    PassFirstPages();
    // Remembered before the reroll, since the first ability is the one replaced below.
    const AbilityType before = AbilitiesManager::Instance()->AvailablePlayerAbilities().front();
    Do({"press rerollAbilitiesButton", "wait 1.5"});
    EXPECT_EQ(Host::State()["screens"].back(), "AbilityRerollKestrev") << "without an advert";
    Do({"tap 960 560", "wait 1", "press confirmButton", "wait 1.5"});
    EXPECT_NE(AbilitiesManager::Instance()->AvailablePlayerAbilities().front(), before);
    EXPECT_EQ(StatisticsManager::Instance()->Coins(), 0) << "it cost all that there was";
    EXPECT_EQ(Popups(), Json({"Tutorial"}));
    Do({"press abilityButtons[0]", "wait 2.5"});
    EXPECT_FALSE(GameTime::IsPaused());
    Throw();
    // The last step ended with the throw, but the tutorial is checked as complete only once the
    // match is over and its popup is open.
    Do({"debug Win", "until PopupOpened"});
    EXPECT_TRUE(KnowsHowToFight());
}

TEST_F(Lessons, WhoAgreesAndThrowsIsToldNothingTwice) {
    // Six steps are taught but only three pages appear: agreeing to the reroll page and throwing
    // leaves nothing to show of the other three.
    for (int page = 0; page < 3; ++page) {
        WaitForPage();
        Do({"press okButton", "wait 0.2"});
        EXPECT_FALSE(GameTime::IsPaused());
        Throw();
    }
    // WaitForPage can't be used here, as it waits for a popup that must not come. The next turn is
    // awaited instead, with more time than a page takes.
    Do({"until OnCameraReachedPlayerOnTurnStart", "wait 2"});
    EXPECT_EQ(Popups(), Json::array());
}

TEST_F(Lessons, WhoAgreesAndOnlyLooksIsShownAgainHowToPull) {
    WaitForPage();
    // The page must still be away after 4 and back by 6. The second round shows that the reminder
    // comes more than once.
    for (int i = 0; i < 2; ++i) {
        Do({"press okButton", "wait 4"});
        EXPECT_EQ(Popups(), Json::array());
        Do({"wait 2"});
        EXPECT_EQ(Popups(), Json({"Tutorial"}));
    }
    Throw();
    Do({"wait 1"});
    EXPECT_EQ(Popups(), Json::array());
}

TEST_F(Lessons, WhoPullsAlreadyIsInterruptedByNobody) {
    // The finger stays down across the moment when the page would come. Moving back to 960 560
    // before letting go cancels the pull, so the page is still due.
    Do({"until OnTurnStart", "wait 0.2", "down 960 560", "move 860 520", "wait 1"});
    EXPECT_EQ(Popups(), Json::array());
    Do({"move 960 560", "up", "wait 0.5"});
    EXPECT_EQ(Popups(), Json({"Tutorial"})) << "he hasn't thrown";
}

TEST_F(Lessons, WhoPullsTheWrongWayIsShownAgainInHisNextTurn) {
    // The first pull goes 200 to the right and leaves the step at 0, so the second round sees the
    // same page. The second goes 100 to the left, and only then does the step become 1.
    for (const char* pull : {"drag 960 560 1160 560 0.5", "drag 960 560 860 520 0.5"}) {
        WaitForPage();
        EXPECT_EQ(Teacher()->StepIndex(), 0);
        EXPECT_FALSE(LevelsManager::Instance()->CurrentLevel()->teams.ActiveCharacter()->IsFlipped())
            << "the hand pulls behind him";
        Do({"wait 0.3", pull});
    }
    WaitForPage();
    EXPECT_EQ(Teacher()->StepIndex(), 1);
}

// He looks at the cards, agrees to what the page says, and leaves them.
TEST_F(Lessons, WhoComesBackWithoutNewTricksPlaysOn) {
    PassFirstPages();
    Do({"press rerollAbilitiesButton", "wait 1.5", "press okButton", "wait 0.2"});
    EXPECT_TRUE(GameTime::IsPaused()) << "the match waits while he chooses";
    Do({"key Escape", "wait 1.5"});
    EXPECT_EQ(Host::State()["screens"], Json({"Game"}));
    EXPECT_EQ(Popups(), Json::array());
    EXPECT_FALSE(GameTime::IsPaused());
    Throw();
    Do({"until OnCameraReachedPlayerOnTurnStart", "wait 2"});
    EXPECT_EQ(Popups(), Json::array());
}

TEST_F(Lessons, AShortFirstDuelLeavesTheRestToTheSecond) {
    WaitForPage();
    Throw();
    // Only "Shoot" was done, so winning here doesn't complete the tutorial. The next duel goes on
    // from step 1, and its end completes the tutorial even though it is lost.
    Do({"debug Win", "until PopupOpened", "wait 2"});
    EXPECT_FALSE(KnowsHowToFight());
    Do({"key Escape", "until OnStageLevelStart"});
    WaitForPage();
    EXPECT_EQ(Teacher()->StepIndex(), 1);
    Do({"press okButton", "wait 0.3", "debug Lose", "until PopupOpened"});
    EXPECT_TRUE(KnowsHowToFight()) << "whatever was left out";
}

TEST_F(Lessons, BeginAnewWhenTheGameIsKilledAmongThem) {
    PassFirstPages();
    End();
    // SetUp begins the game again and teaches the same steps. Step 2 had been reached, yet the
    // count starts from 0, as progress within an unfinished tutorial isn't kept.
    SetUp();
    WaitForPage();
    EXPECT_EQ(Teacher()->StepIndex(), 0);
    Throw();
    EXPECT_FALSE(GameTime::IsPaused());
}

// Nobody is told about new abilities who has hardly used the old ones.
TEST_F(Lessons, OfANewPlayerAreTwo) {
    // The fixture has already taught all six steps. Beginning again without Teach leaves the game
    // with its own settings, which hold two pages.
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
    EXPECT_TRUE(KnowsHowToFight());
}

}  // namespace
