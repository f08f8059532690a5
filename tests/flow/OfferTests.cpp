// What the beaten player is offered, and how the match goes on with each answer.

#include "game/MatchTest.h"

namespace {

class Offers : public MatchTest {
protected:
    void SetUp() override {
        MatchTest::SetUp();
        StartMatch();
        TutorialManager::Instance()->TurnOffTutorials();
    }
    // All of that team are down when its turn comes.
    static void Beat(int team) {
        Ref<Level> match = GetLevel();
        ASSERT_TRUE(Until([&] {
            if (match->NumberPlayer() == team) match->TurnFinished(0);
            return match->NumberPlayer() != team && match->ActiveWeapon();
        }));
        for (const Ref<Character>& one : Level::CharacterList(match->InactiveCharacters()))
            one->ForceHealth(0);
        match->TurnFinished(0);
    }
};

TEST_F(Offers, WhoDeclinesHisTeamsReturnIsFinishedOff) {
    Beat(1);
    ASSERT_TRUE(Until([] { return OpenPopup() == PopupType::Resurrection; }));
    EXPECT_TRUE(IsPaused());
    Pass(1);
    EXPECT_EQ(GetLevel()->GetFinishHimCharacter(), nullptr) << "it is his own turn";

    Press("Resurrection/noButton");
    EXPECT_FALSE(IsPaused());
    EXPECT_TRUE(Until([] { return GetLevel()->IsFatalityExecutingReady(); }));
    EXPECT_TRUE(Until([] { return GetLevel()->IsLevelFinished; }, 60));
    EXPECT_FALSE(GetLevel()->IsFirstTeamWin);
}

TEST_F(Offers, WhoMissesTheLastBlowMayTryAgainOnce) {
    Beat(2);
    auto miss = [] {
        ASSERT_TRUE(
            Until([] { return GetLevel()->IsFatalityExecutingReady() && GetLevel()->ActiveWeapon(); }));
        GetLevel()->TurnFinished(0);
    };
    miss();
    ASSERT_TRUE(Until([] { return OpenPopup() == PopupType::SecondChance; }));
    GetLevel()->IsSecondChanceUsed = true;  // the video was watched
    PopupManager::Instance()->HideActivePopup();
    miss();
    EXPECT_TRUE(Until([] { return GetLevel()->IsLevelFinished; }));
    EXPECT_TRUE(GetLevel()->IsFirstTeamWin);
    EXPECT_EQ(OpenPopup(), PopupType::None);
}

}  // namespace
