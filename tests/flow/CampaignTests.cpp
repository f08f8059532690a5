// What a won or lost duel does to the campaign, its rewards and its achievements.

#include "WholeGame.h"
#include "engine/ui/Widgets.h"
#include "flow/GameManager.h"
#include "flow/campaign/StagesManager.h"
#include "game/abilities/AbilityType.h"
#include "game/characters/Character.h"
#include "game/characters/CharacterNameType.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "meta/AbilitiesManager.h"
#include "meta/AchievementsManager.h"
#include "meta/GiftsManager.h"
#include "meta/RewardsManager.h"
#include "meta/StatisticsManager.h"
#include "meta/TutorialManager.h"
#include "sound/AudioManager.h"
#include "ui/ScreenManager.h"

namespace {

// Runs the real game and changes the campaign directly, without playing the duels. Both references
// point to objects of the running game, so they must be dropped or fetched anew whenever a test
// ends it.
class Campaign : public WholeGame {
protected:
    void SetUp() override {
        Begin();
        Pass(0.5);  // the managers exist, but no match has begun
        campaign = StagesManager::Instance();
        profile = StatisticsManager::Instance();
    }
    void TearDown() override { campaign = nullptr; }

    // Quits the game and starts it again, as a player would. SetUp fetches the new managers, and
    // what the tests find afterwards comes from the saved profile.
    void Restart() {
        campaign = nullptr;
        End();
        SetUp();
    }

    int StagesOf(int world) const { return int(campaign->Worlds()[std::size_t(world)]->Stages().size()); }
    void StandAt(int world, int stage) {
        // The world is opened first, so that a test can stand anywhere without winning the worlds
        // before it.
        profile->OpenWorld(world);
        campaign->SetWorld(world);
        campaign->SetStage(world, stage);
    }
    // Wins or loses the last duel of the stage.
    void FinishStage(bool isWon) {
        // Skips to the last duel, because only its result decides the whole stage.
        while (campaign->TrySetNextLevel()) {
        }
        // Marks the duel as part of the campaign. Without this, a win would count like a duel
        // outside of it.
        campaign->IsActive = true;
        // The two events that a real duel would raise, in the same order: first the decision, then
        // the end of the level.
        Level::OnDecided(isWon);
        Level::OnStageLevelEnd(isWon);
    }
    // Presses AGAIN or NEXT in the result, and waits for the next screen.
    static void PressRetry() {
        Do("wait 3");
        Do("press retryButton");
        Do("until ScreenOpened");
    }
    int LastWorld() const {
        // The list can end with worlds that are only announced, so the last one that can be played
        // is searched from the back.
        int last = int(campaign->Worlds().size()) - 1;
        while (campaign->Worlds()[std::size_t(last)]->IsComingSoon()) --last;
        return last;
    }
    static void PressAsSoonAsPossible(const std::string& button) {
        // Asks the host directly because a refusal is normal here: the button may not exist yet or
        // not take touches. The number of tries is limited, so a button that never comes can't
        // hang the test.
        for (int frame = 0; frame < 600 && Host::Do("press " + button) != ""; ++frame) Pass(0.02);
    }
    // The name of the world that the menu shows; waits until the menu is there.
    static std::string SignOfWorld() {
        for (int frame = 0; frame < 600; ++frame) {
            const Json state = Host::State();
            // Only the end of the path is compared, so the name is found whatever screen it
            // belongs to.
            for (const Json& element : state["ui"])
                if (element["path"].get<std::string>().ends_with("/worldNameText"))
                    return element["text"].get<std::string>();
            Pass(0.02);
        }
        return "";
    }
    // Wins the last stage of a world. In the menu, nothing but the world's laurels will be shown: no gift, no
    // tutorial.
    void WinWorld(int world) {
        // The game must have reached its first duel before the stage is changed under it.
        Do("until OnStageLevelStart");
        TutorialManager::Instance()->TurnOffTutorials();
        GiftsManager::Instance()->SetGiftWasSeen();
        profile->SetMatchesCount(9);
        StandAt(world, StagesOf(world) - 1);
        FinishStage(true);
    }
    // Wins a world and goes back to the menu.
    void FinishWorld(int world) {
        WinWorld(world);
        Pass(4);
        Do("press Result/doNotOpenChestButton");
        // The menu's start button is the sign that the way back is complete.
        for (int frame = 0; frame < 600 && !Ui::FindElement("MenuKestrev/startButton"); ++frame) {
            // The button exists only if a fighter has joined the player.
            Host::Do("press Result/confirmReceiveChestRewardButton");
            Pass(0.02);
        }
    }

    Ref<StagesManager> campaign;
    Ref<StatisticsManager> profile;
};

// Pays the same stage twice and compares both payments with its configuration.
TEST_F(Campaign, WonStageLeadsToTheNextAndPaysMoreTheFirstTime) {
    StandAt(1, 2);
    // Kept for the whole test, because winning moves the campaign on and StageConfig would then
    // give the next stage.
    Ref<StageConfiguration> stage = campaign->StageConfig();
    auto paidFor = [&] {
        // Starting from zero, the balance afterwards is exactly what was paid.
        profile->SetCoins(0);
        FinishStage(true);
        RewardsManager::Instance()->EnrollReward();
        return profile->Coins();
    };
    auto coinsIn = [](const std::vector<StageRewardItem>& items) {
        int coins = 0;
        for (const StageRewardItem& item : items)
            if (item.rewardType == RewardType::Coins) coins += item.count / 5 * 5;
        return coins;
    };
    EXPECT_EQ(paidFor(), coinsIn(stage->GetReward(true, true)));
    EXPECT_EQ(campaign->StageIndex(), 3);
    EXPECT_EQ(campaign->LevelIndex(), 0);

    // Back to the stage that was just won, so this time it isn't the first win.
    StandAt(1, 2);
    EXPECT_EQ(paidFor(), coinsIn(stage->GetReward(true, false)));
}

TEST_F(Campaign, AFinishedWorldOpensTheNextAndTheLastRestartsTheCampaign) {
    const int last = int(campaign->Worlds().size()) - 2;  // the world after it is "coming soon"
    StandAt(last - 1, StagesOf(last - 1) - 1);
    FinishStage(true);
    EXPECT_EQ(campaign->CurrentWorldIndex(), last);
    EXPECT_TRUE(profile->IsWorldOpen(last));
    EXPECT_EQ(campaign->StageIndex(), 0);

    // Some progress in another world, which shows that the restart clears all worlds and not only
    // the one just won.
    profile->SetWorldProgress(3, 4);
    StandAt(last, StagesOf(last) - 1);
    FinishStage(true);
    EXPECT_EQ(campaign->CurrentWorldIndex(), 1);
    EXPECT_EQ(profile->GetWorldProgress(3), 0);
    EXPECT_EQ(profile->GetWorldProgress(last), 0);
}

TEST_F(Campaign, WinningAWorldAgainKeepsTheProgressInTheNext) {
    // Leaves progress in the second world, which would be lost if winning the first one entered
    // the second at stage 0.
    StandAt(2, 4);
    StandAt(1, StagesOf(1) - 1);
    FinishStage(true);
    EXPECT_EQ(campaign->CurrentWorldIndex(), 2);
    EXPECT_EQ(campaign->StageIndex(), 4);
    EXPECT_EQ(campaign->StageConfig(), campaign->Worlds()[2]->Stages()[4]);
}

TEST_F(Campaign, LossGoesBackToTheFirstDuelAndEndsTheStreak) {
    std::vector<AchievementType> registered;
    AchievementsManager::OnEventRegistered.Connect(campaign, [&](AchievementType type, int) {
        // The first win of the day is registered too, but says nothing about the streak.
        if (type != AchievementType::FirstWin) registered.push_back(type);
    });
    StandAt(1, 0);
    for (int i = 0; i < 4; ++i) FinishStage(true);
    // The first two wins must register nothing, since the list has to match exactly.
    EXPECT_THAT(registered, testing::ElementsAre(AchievementType::WinARow3, AchievementType::WinARow4));

    FinishStage(false);
    EXPECT_EQ(profile->ConsecutiveWins(), 0);
    // Four wins led from stage 0 to stage 4. The loss keeps the stage, but goes back from its last
    // duel to the first.
    EXPECT_EQ(campaign->StageIndex(), 4);
    EXPECT_EQ(campaign->LevelIndex(), 0);
    EXPECT_EQ(profile->LastSelectedCharacterAccessType(), -1);
}

// A hired fighter stays until the stage is won, even if the player goes on without returning to the menu.
TEST_F(Campaign, AHiredFighterStaysUntilTheStageIsWon) {
    Ref<AbilitiesManager> abilities = AbilitiesManager::Instance();
    profile->SetMatchesCount(5);
    profile->SetUnlockAbility(AbilityType::Freezing);
    StandAt(1, 2);
    campaign->ChooseCharacter(CharacterNameType::Magician, CharacterAccessType::Paid);
    // First a defeat, then a win. The checks come before each result, so the second round shows
    // that the fighter has survived the defeat. A hired fighter has four ability slots, a free one
    // three.
    for (bool isWon : {false, true}) {
        campaign->Activate(false);
        EXPECT_EQ(campaign->CurrentCharacterAccessType(), CharacterAccessType::Paid) << isWon;
        EXPECT_EQ(abilities->MaxSelectedAbilitiesAmount(), 4) << isWon;
        FinishStage(isWon);
    }
    campaign->Activate(false);
    EXPECT_EQ(campaign->CurrentCharacterAccessType(), CharacterAccessType::Free);
    EXPECT_EQ(abilities->MaxSelectedAbilitiesAmount(), 3);
}

TEST_F(Campaign, StartingADuelDuringTheLaurelsLeadsToTheNextWorld) {
    FinishWorld(1);
    // Pressed while the menu still celebrates the finished world. The campaign must be in the
    // second world even though the laurels were cut short.
    PressAsSoonAsPossible("MenuKestrev/startButton");
    Pass(2);
    EXPECT_EQ(campaign->CurrentWorldIndex(), 2);
    EXPECT_EQ(profile->WorldIndex(), 2);
    EXPECT_EQ(Host::State()["screens"].back(), "StartStageKestrev");
}

TEST_F(Campaign, TheEndSignAppearsOnlyAfterTheLastStage) {
    Do("until OnStageLevelStart");
    // The first world stands for all that have a successor.
    for (int world : {1, LastWorld()}) {
        StandAt(world, StagesOf(world) - 1);
        FinishStage(true);
        Pass(2);
        EXPECT_EQ(bool(Ui::FindElement("Result/endSign")), world == LastWorld());
    }
}

TEST_F(Campaign, StartingADuelDuringTheFinaleRestartsTheCampaign) {
    constexpr double UNTIL_THEY_BOW = 3.5;  // seconds after the menu has opened
    FinishWorld(LastWorld());
    Pass(UNTIL_THEY_BOW);
    PressAsSoonAsPossible("MenuKestrev/startButton");
    Pass(2);
    // After the last world the campaign begins again in world 1, also when the finale is
    // interrupted.
    EXPECT_EQ(campaign->CurrentWorldIndex(), 1);
    EXPECT_EQ(Host::State()["screens"].back(), "StartStageKestrev");
}

TEST_F(Campaign, TheMenuShowsAFinishedWorldUntilItHasItsLaurels) {
    FinishWorld(1);
    // The campaign has already moved on, but the menu must show the old world until the laurels
    // are over.
    EXPECT_EQ(SignOfWorld(), "Paper Meadows");
    Pass(4);
    EXPECT_EQ(SignOfWorld(), "Marmalade Bay");
}

TEST_F(Campaign, LaurelsMissedByQuittingAppearAtTheNextStart) {
    // Wins without returning to the menu, so the laurels are still owed when the game ends.
    WinWorld(1);
    campaign = nullptr;
    profile = nullptr;
    End();
    Begin();
    Pass(8);
    EXPECT_EQ(SignOfWorld(), "Paper Meadows") << "the laurels wait while a popup covers the menu";
    // Closes one popup after the other, at most five, so that a popup that won't close can't hang
    // the test.
    for (int page = 0; page < 5 && !Host::State()["popups"].empty(); ++page) {
        Do("key Escape");
        Pass(1);
    }
    Pass(5);
    EXPECT_EQ(SignOfWorld(), "Marmalade Bay");
    // Another start, now without waiting: the menu must show the new world at once.
    End();
    Begin();
    EXPECT_EQ(SignOfWorld(), "Marmalade Bay") << "the laurels appear only once";
}

TEST_F(Campaign, DuelsOutsideTheCampaignDontUseUpTheFirstWinOfTheDay) {
    // This win comes before the first one of the campaign and must leave the achievement for it.
    campaign->IsActive = false;
    Level::OnDecided(true);
    bool isFirst = false;
    // Stays true once the achievement has come, whatever is registered after it.
    AchievementsManager::OnEventRegistered.Connect(
        campaign, [&](AchievementType type, int) { isFirst |= type == AchievementType::FirstWin; });
    StandAt(1, 0);
    FinishStage(true);
    EXPECT_TRUE(isFirst);
}

TEST_F(Campaign, TheStageStaysBehindTheResultOfAFinishedWorld) {
    Do("until OnStageLevelStart");
    StandAt(1, StagesOf(1) - 1);
    FinishStage(true);
    Pass(4);
    // Even after four seconds no other screen may have replaced the game behind the popup.
    EXPECT_EQ(Host::State()["screens"], Json({"Game"}));
    EXPECT_EQ(Host::State()["popups"].back(), "Result");
}

TEST_F(Campaign, TheMusicFadesOutForTheResult) {
    Do("until OnStageLevelStart");
    Pass(0.1);
    EXPECT_EQ(AudioManager::GetMusicVolume(), 1);
    FinishStage(true);
    Pass(1);  // the music fades out
    EXPECT_EQ(AudioManager::GetMusicVolume(), 0);
    Do("wait 3");
    Do("key Escape");
    Do("until OnStageLevelStart");
    // The fade must not last into the next duel.
    EXPECT_EQ(AudioManager::GetMusicVolume(), 1);
}

// "Next" leads from the result straight to the choice of a fighter, and pays out the coins.
TEST_F(Campaign, NextLeadsToTheChoiceOfAFighter) {
    profile->SetMatchesCount(9);
    StandAt(2, 0);
    FinishStage(true);
    // Both are read before the press, because leaving the result pays out the coins.
    const int won = RewardsManager::Instance()->RegisteredCoins(), before = profile->Coins();
    ASSERT_GT(won, 0);
    PressRetry();
    EXPECT_EQ(Host::State()["screens"], Json({"StartStageKestrev"}));
    // At least the coins won; other rewards may come on top.
    EXPECT_GE(profile->Coins(), before + won);
    EXPECT_EQ(campaign->StageIndex(), 1);
    Do("wait 1");
    Do("press freeCharacterButton");
    Do("until OnStageLevelStart");
    EXPECT_EQ(campaign->CurrentCharacterAccessType(), CharacterAccessType::Free);
}

TEST_F(Campaign, NextKeepsAFighterChosenFromTheCast) {
    profile->SetMatchesCount(9);
    StandAt(2, 0);
    // A fighter picked this way is the player's own, so "Next" skips the choice that the test
    // above expects and goes straight to the versus screen.
    campaign->StartDuelAs(CharacterNameType::Bobble, CharacterAccessType::Free);
    Do("until OnStageLevelStart");
    FinishStage(true);
    PressRetry();
    EXPECT_EQ(Host::State()["screens"], Json({"Versus"}));
    EXPECT_EQ(campaign->StageIndex(), 1);
    EXPECT_EQ(campaign->CurrentStagePlayerInfo().nameType, CharacterNameType::Bobble);
    Restart();
    campaign->ResetStageAvailableCharacters();
    EXPECT_EQ(campaign->FreeCharacter(), CharacterNameType::Bobble)
        << "the player's own fighter is remembered after a restart";
    campaign->ChooseCharacter(CharacterNameType::Inkbeard, CharacterAccessType::Paid);
    EXPECT_EQ(profile->OwnFighter(), CharacterNameType::Bobble)
        << "hiring another fighter doesn't replace the player's own fighter";
}

// The key is pressed while the coins are counted, before the new fighter is presented.
TEST_F(Campaign, TheBackKeyLeavesTheResultOnlyOnce) {
    Do("until OnStageLevelStart");
    profile->SetMatchesCount(9);
    StandAt(2, StagesOf(2) - 1);
    FinishStage(true);
    Do("wait 4");
    int times = 0;
    // Connected only now, so that earlier stops don't count. The button and the key both lead out
    // of the result, and only one of them may stop the game.
    GameManager::OnGameStop.Connect(campaign, [&times] { ++times; });
    Do("press Result/doNotOpenChestButton");
    Do("wait 0.6");
    Do("key Escape");
    Do("wait 4");
    EXPECT_EQ(times, 1);
}

TEST_F(Campaign, TheVersusScreenShowsTheSizeOfARevivedTeam) {
    Do("until OnStageLevelStart");
    StandAt(2, 5);
    campaign->SetLevel(1);
    campaign->SetArchersLeftAlive(1);  // survivors of the last duel
    campaign->SetEnemyArchersLeftAlive(1);
    // Without this flag the survivors set above would go on alone. With it the cards must show the
    // full teams, x3 and x4, and not 1.
    campaign->NeedsRessurectingPlayers = true;
    campaign->Activate(false);
    ScreenManager::Instance()->ShowScreen(GUIScreenType::Versus);
    Do("wait 2");
    auto amount = [](const std::string& card) {
        Ref<Element> label = Ui::FindElement("Versus/" + card + "/amountLabel");
        // Tells a missing label, "none", from one that is there but empty, as on the second
        // enemy's card.
        return label ? label->Get<Label>()->Text() : "none";
    };
    EXPECT_EQ(amount("playerCharacterCard"), "x3");
    EXPECT_EQ(amount("rightLineTwoEnemies/enemyCharacterCards[0]"), "x4");
    EXPECT_EQ(amount("rightLineTwoEnemies/enemyCharacterCards[1]"), "");
}

TEST_F(Campaign, AfterTwoDefeatsThePlayerMayChooseAnotherFighter) {
    profile->SetMatchesCount(9);
    StandAt(2, 0);
    auto lose = [this](const char* nextScreen) {
        // Pretends that the stage is under way, so that the check below can show that the defeat
        // has reset it.
        profile->SetLastPlayedLevel(1);
        FinishStage(false);
        EXPECT_FALSE(campaign->IsStageBegun()) << "a lost stage starts again from its first duel";
        PressRetry();
        EXPECT_EQ(Host::State()["screens"].back(), nextScreen);
        Do("wait 1");
    };
    campaign->ResetStageAvailableCharacters();
    const CharacterNameType first = campaign->FreeCharacter();
    campaign->ChooseCharacter(first, CharacterAccessType::Free);
    lose("Versus");
    lose("StartStageKestrev");
    // The fighter who lost twice isn't offered for free again.
    EXPECT_NE(campaign->FreeCharacter(), first);
    campaign->ChooseCharacter(campaign->FreeCharacter(), CharacterAccessType::Free);
    // A newly chosen fighter starts with no defeats, so the first one leads to the versus screen
    // again.
    lose("Versus");

    const CharacterNameType ownFighter = CharacterNameType::AriaFortissima;  // offered for coins
    campaign->ReplaceFighter(ownFighter, CharacterAccessType::Free);
    lose("Versus");
    lose("StartStageKestrev");
    EXPECT_EQ(campaign->FreeCharacter(), ownFighter) << "the player's own fighter is always offered";
    // The fighter would normally be offered for coins, and must not appear in both places.
    EXPECT_NE(campaign->PaidCharacter(), ownFighter);
    StandAt(1, 0);
    EXPECT_FALSE(campaign->HasLostTwice()) << "defeats in another world don't count";
}

TEST_F(Campaign, AFighterIsHiredOnlyOnceForAStage) {
    profile->SetMatchesCount(9);
    StandAt(2, 0);
    campaign->ChooseCharacter(CharacterNameType::Inkbeard, CharacterAccessType::Paid);
    // The second defeat leads to the choice, where the hired fighter must still be available.
    for (const char* screen : {"Versus", "StartStageKestrev"}) {
        FinishStage(false);
        PressRetry();
        EXPECT_EQ(Host::State()["screens"].back(), screen);
        Do("wait 1");
    }
    // The ability has been used twice. The defeat must clear this, since the stage begins anew.
    profile->SetUsedPlayerAbilities({{AbilityType::Hercules, 2}});
    FinishStage(false);
    Restart();
    campaign->ResetStageAvailableCharacters();
    EXPECT_EQ(campaign->PaidCharacter(), CharacterNameType::Inkbeard) << "also after a restart of the game";
    EXPECT_EQ(campaign->CurrentCharacterAccessType(), CharacterAccessType::Paid) << "with a full team";
    EXPECT_TRUE(profile->UsedPlayerAbilities().IsEmpty()) << "and with all abilities";

    // Two others take the hired fighter's place. The offer must then remember all three, each with
    // its own kind of access.
    campaign->ReplaceFighter(CharacterNameType::Magician, CharacterAccessType::Ad);
    campaign->ReplaceFighter(CharacterNameType::Bobble, CharacterAccessType::Free);
    campaign->ResetStageAvailableCharacters();
    EXPECT_EQ(campaign->PaidCharacter(), CharacterNameType::Inkbeard) << "also while others play";
    EXPECT_EQ(campaign->AdCharacter(), CharacterNameType::Magician);
    EXPECT_EQ(campaign->FreeCharacter(), CharacterNameType::Bobble);
    FinishStage(true);
    // A hire lasts for one stage, so the win ends it for everybody.
    EXPECT_TRUE(profile->HiredFighters().IsEmpty());
}

TEST_F(Campaign, AHiredFighterWaitsWhileThePlayerIsInAnotherWorld) {
    profile->SetMatchesCount(9);
    StandAt(2, 3);
    campaign->ChooseCharacter(CharacterNameType::Inkbeard, CharacterAccessType::Paid);
    // Leaves the stage in its second duel, to show that this is remembered for each world
    // separately.
    profile->SetLastPlayedLevel(1);
    StandAt(1, 0);
    EXPECT_FALSE(campaign->IsStageBegun());
    // Another choice in another world, which must not overwrite the one waiting in the second.
    campaign->ChooseCharacter(CharacterNameType::RobinHood, CharacterAccessType::Free);
    Restart();
    campaign->SetWorld(2);
    EXPECT_TRUE(profile->IsHired(CharacterNameType::Inkbeard));
    EXPECT_EQ(campaign->CurrentStagePlayerInfo().nameType, CharacterNameType::Inkbeard);
    EXPECT_EQ(profile->LastPlayedLevel(), 1);

    StandAt(1, 0);
    // Moves the second world from stage 3 to stage 4 while the player is away, so the hire belongs
    // to a stage that is over.
    profile->SetWorldProgress(2, 4);
    campaign->SetWorld(2);
    EXPECT_FALSE(profile->IsHired(CharacterNameType::Inkbeard)) << "this is another stage";
}

// The menu can show a closed world meanwhile.
TEST_F(Campaign, TheGuestStarIsHiredForAnOpenWorld) {
    profile->SetMatchesCount(9);
    StandAt(2, 0);
    // Only the world shown in the menu changes. The hire must go to world 2, where the player
    // stands, and not to the closed one on display.
    campaign->WorldChanged(LastWorld());
    campaign->ReplaceFighter(CharacterNameType::Inkbeard, CharacterAccessType::Paid);
    Restart();
    campaign->SetWorld(2);
    EXPECT_TRUE(profile->IsHired(CharacterNameType::Inkbeard));
    campaign->SetWorld(LastWorld());
    EXPECT_FALSE(profile->IsHired(CharacterNameType::Inkbeard));
}

TEST_F(Campaign, AbilitiesThatWerePaidForStayUntilTheStageIsWon) {
    Ref<AbilitiesManager> abilities = AbilitiesManager::Instance();
    const std::vector chosen{AbilityType::Hercules, AbilityType::CriticalDamage, AbilityType::DoubleArrows};
    profile->SetMatchesCount(9);
    StandAt(2, 0);
    campaign->ChooseCharacter(CharacterNameType::RobinHood, CharacterAccessType::Free);
    campaign->Activate(false);
    abilities->RerollAbilities(chosen);
    for (int defeat = 1; defeat <= 2; ++defeat) {
        // Uses the ability up in each round, so that the price of 0 below shows that the defeat
        // gave it back.
        abilities->ActivatePlayerAbility(AbilityType::Hercules);
        FinishStage(false);
        PressRetry();
        Do("wait 1");
        // After the first defeat there is no choice and so no such button, hence the direct call,
        // which may be refused.
        if (Host::Do("press freeCharacterButton") == "") Do("until ScreenOpened");  // after two defeats
        EXPECT_EQ(Host::State()["screens"].back(), "Versus");
        EXPECT_EQ(abilities->AvailablePlayerAbilities(), chosen) << defeat;
        EXPECT_EQ(abilities->AbilityActivatePrice(AbilityType::Hercules), 0) << "they can be used again";
    }
    FinishStage(true);
    campaign->Activate(false);
    // After the win the paid selection is gone and a new one is drawn.
    EXPECT_NE(abilities->AvailablePlayerAbilities(), chosen);
}

TEST_F(Campaign, ANewFighterContinuesAnInterruptedStage) {
    Do("until OnStageLevelStart");
    profile->SetMatchesCount(9);
    for (auto access : {CharacterAccessType::Free, CharacterAccessType::Paid}) {
        StandAt(2, 5);
        campaign->ChooseCharacter(CharacterNameType::RobinHood, CharacterAccessType::Paid);
        profile->SetLastPlayedLevel(1);
        profile->SetArchersLeftAlive(1);
        // The new fighter's ability slots. The list below never fits them: four abilities are left
        // for three slots, or three for four, so the game must drop one or add one.
        const std::size_t count = access == CharacterAccessType::Free ? 3 : 4;
        std::vector left{AbilityType::Hercules, AbilityType::DoubleArrows, AbilityType::DiagonalArrows};
        // The hired fighter's four abilities are left, but the new fighter has only three slots.
        if (count == 3) left.push_back(AbilityType::CriticalDamage);
        profile->SetSelectedPlayerAbilities(left);
        // The full team of a paid fighter: the usual number of players and the additional ones. A
        // free fighter takes over only the single survivor.
        const int whole = campaign->StageConfig()->LevelConfig(0)->PlayerCount() +
                          campaign->StageConfig()->AdditionalPaidCharacters();
        campaign->StartDuelAs(CharacterNameType::Bobble, access);
        Do("wait 3");
        EXPECT_EQ(campaign->LevelIndex(), 1);
        EXPECT_EQ(campaign->CurrentStagePlayerInfo().nameType, CharacterNameType::Bobble);
        EXPECT_EQ(campaign->TeamSizes().first, access == CharacterAccessType::Free ? 1 : whole);
        EXPECT_EQ(AbilitiesManager::Instance()->AvailablePlayerAbilities().size(), count);
    }
    // The loop above ended with the paid fighter, so he is hired here. Choosing him again for free
    // must not undo that, neither in the middle of the stage nor at its start.
    for (int duel : {1, 0}) {
        profile->SetLastPlayedLevel(duel);
        campaign->StartDuelAs(CharacterNameType::Bobble, CharacterAccessType::Free);
        Do("wait 3");
        EXPECT_EQ(campaign->CurrentCharacterAccessType(), CharacterAccessType::Paid)
            << "the same fighter is already there, and stays hired";
    }
}

TEST_F(Campaign, TheOpponentIsNeverThePlayersOwnFighter) {
    for (int world = 1; world <= 10; ++world) {
        StandAt(world, 1);
        // Takes the planned opponent as the player's own fighter, which forces the game to find
        // another one.
        const CharacterNameType waiting = campaign->StageConfig()->LevelConfig(0)->Enemy();
        campaign->ChooseCharacter(waiting, CharacterAccessType::Free);
        campaign->Activate(false);
        EXPECT_EQ(LevelsManager::Instance()->FirstSelectedCharacter->CharacterNameType(), waiting);
        const CharacterNameType met = LevelsManager::Instance()->SecondSelectedCharacter->CharacterNameType();
        EXPECT_NE(met, waiting);
        // The stage's information must name the replacement too, and not the opponent from the
        // configuration.
        EXPECT_EQ(campaign->CurrentStageEnemiesInfo().front().nameType, met);
    }
}

}  // namespace
