// What the player earns, wins and spends: everything is paid once, even if the game is killed or the device's
// clock is wrong.

#include "engine/host/Files.h"
#include "engine/host/Overlay.h"
#include "flow/WholeGame.h"
#include "game/abilities/AbilitySettings.h"
#include "game/characters/CharacterNameType.h"
#include "meta/AbilitiesManager.h"
#include "meta/AchievementsManager.h"
#include "meta/GiftsManager.h"
#include "meta/RewardsManager.h"
#include "meta/StatisticsManager.h"
#include "meta/TutorialManager.h"
#include "meta/VersionUpgradeService.h"
#include "services/ads/CustomAdvertisingManager.h"

namespace {

// Runs the whole game on a stored profile and checks that coins, gifts, abilities and tutorials
// come out right, often across a restart. Start ends the running game, begins another with the
// given data and fetches the profile anew; KillAndStart does the same with the file as it is on
// disk. The managers belong to the running game, so a reference taken before a restart has to be
// fetched again after it, as the tests do with their local ones.
class Economy : public WholeGame {
protected:
    // Skips the first match, which changes the coins.
    void SetUp() override { Start(R"({"matches_count": 1})"); }
    void TearDown() override { profile = nullptr; }
    void Start(const std::string& stored) {
        profile = nullptr;
        End();
        Begin(stored);
        // Waits at most 100 * 0.1 = 10 seconds of game time for the gifts manager, then goes on
        // whether it has come or not.
        for (int i = 0; i < 100 && !GiftsManager::InstanceIfExist(); ++i) Pass(0.1);
        profile = StatisticsManager::Instance();
    }
    // Restarts the game with what is on disk now, as if it had been killed.
    void KillAndStart() {
        Pass(0.02);  // changes are stored at the end of the frame
        // The file is read for the argument, before Start ends the game, so whatever End may still
        // write has no part in the restart.
        Start(*Files::Read(File()));
    }

    Ref<StatisticsManager> profile;
};

// ------------------------------------------------------------------------------------------------- rewards

TEST_F(Economy, RewardsArePaidOnceWheneverTheGameIsKilled) {
    Ref<RewardsManager> rewards = RewardsManager::Instance();
    profile->SetCoins(100);
    rewards->SetStageReward({{RewardType::Character, 0, {}, CharacterNameType::KingKelp},
                             {RewardType::Coins, 12, {}, {}},
                             {RewardType::AbilityUnlock, 0, AbilityType::Vampirism, {}}});
    EXPECT_EQ(profile->GetNewAbilities(), std::vector{AbilityType::Vampirism});
    Pass(0.02);
    std::string inTheMiddle;
    // Copies the file at the moment the character is announced, in the midst of the payment. A
    // start from this copy must lead to the same balance as a finished payment, so the coins,
    // which follow the character in the list, are neither lost nor paid twice.
    RewardsManager::OnReceiveReward.Connect(rewards, [&](RewardType type) {
        if (type == RewardType::Character) inTheMiddle = *Files::Read(File());
    });
    rewards->EnrollReward();
    rewards->EnrollReward();
    // The balance grows by 10 although the item says 12, so the sum paid isn't the raw count. The
    // second EnrollReward adds nothing.
    EXPECT_EQ(profile->Coins(), 110);

    Start(inTheMiddle);
    EXPECT_EQ(profile->Coins(), 110);
    EXPECT_TRUE(profile->IsCharacterUnlocked(CharacterNameType::KingKelp));
    EXPECT_TRUE(profile->IsNewcomer(CharacterNameType::KingKelp))
        << "he hasn't been presented to the player yet";
    KillAndStart();
    EXPECT_EQ(profile->Coins(), 110);
    EXPECT_EQ(profile->UnlockCharactersCount(), 2);
}

TEST_F(Economy, AnAbilityIsWonOnlyOnce) {
    Ref<RewardsManager> rewards = RewardsManager::Instance();
    const std::vector<StageRewardItem> stage{{RewardType::AbilityUnlock, 0, AbilityType::Vampirism, {}}};
    // The rounds differ in the ability's state. In the first it hasn't been won; in the second it
    // is won but still locked; in the third it is unlocked. The last two must both drop it from
    // the reward, so a check of the lock alone wouldn't do.
    for (const std::size_t won : {1u, 0u, 0u}) {
        rewards->SetStageReward(stage);
        EXPECT_EQ(rewards->Reward().size(), won);
        rewards->EnrollReward();
        // A won ability stays locked until the upgrade screen unlocks it.
        if (won == 0) AbilitiesManager::Instance()->UnlockAbility(AbilityType::Vampirism);
    }
}

TEST_F(Economy, DoublingARewardChangesNothingElse) {
    const StageRewardItem today = GiftsManager::Instance()->DailyReward();
    RewardsManager::Instance()->SetStageReward(today);
    // Doubling has to work on the rewards manager's own item. If it reached the gift that the item
    // came from, the gift of the day would grow too.
    RewardsManager::Instance()->DoubleCoins();
    EXPECT_EQ(RewardsManager::Instance()->RegisteredCoins(), 2 * today.count);
    EXPECT_EQ(GiftsManager::Instance()->DailyReward().count, today.count);
}

// --------------------------------------------------------------------------------------------------- gifts

TEST_F(Economy, EachDayHasOneGiftAndNoneIsSkipped) {
    struct Visit {
        const char* date;
        int day;
        bool isWaiting;
    };
    Ref<GiftsManager> gifts = GiftsManager::Instance();
    SceneObject& home = gifts->Object();
    // The index follows the gifts collected, not the calendar: the visit of 11 March comes five
    // days after the last one and still gets day 2. An earlier date than the last offers nothing,
    // as on 10 March. After the jump to 2029 the return to 12 March is empty as well, but 13 March
    // has a gift again, so a wrong clock blocks one visit and not three years. After day 6 the
    // index returns to 0.
    for (const Visit& visit : {Visit{"2026-03-05T10:00:00", 0, true},
                               {"2026-03-05T23:00:00", 0, false},
                               {"2026-03-06T00:00:05", 1, true},
                               {"2026-03-11T08:00:00", 2, true},
                               {"2026-03-10T08:00:00", 2, false},
                               {"2029-01-01T08:00:00", 3, true},
                               {"2026-03-12T08:00:00", 3, false},
                               {"2026-03-13T08:00:00", 4, true},
                               {"2026-03-14T08:00:00", 5, true},
                               {"2026-03-15T08:00:00", 6, true},
                               {"2026-03-16T08:00:00", 0, true}}) {
        SCOPED_TRACE(visit.date);
        Do(std::string("clock ") + visit.date);
        // The object stays and its manager is replaced, so the day index and the last date must
        // outlive the manager itself.
        Scene::Destroy(gifts.As<Component>());  // restarts the manager
        Pass(0.1);
        gifts = home.Add<GiftsManager>();
        EXPECT_EQ(gifts->DayIndex(), visit.day);
        EXPECT_EQ(gifts->HasRewardToCollect(), visit.isWaiting);
        // Collecting is what uses up the day's gift: without it the second visit of 5 March would
        // still find one waiting.
        if (visit.isWaiting) gifts->SetGiftCollected();
    }
}

TEST_F(Economy, TheNextDaysGiftIsReadyOnReturnToTheMenu) {
    Start(R"({"matches_count": 6, "tutorial_enabled": 0})");
    Pass(4);
    EXPECT_EQ(Host::State()["screens"], Json({"GiftKestrev"}));
    Ref<GiftsManager> gifts = GiftsManager::Instance();
    gifts->SetGiftCollected();
    Do("clock 2032-01-01T08:00:00");
    // The date has changed while the gift's screen is open, but the manager doesn't offer the next
    // gift until the player is back in the menu. The index is then 1, though years have passed.
    EXPECT_FALSE(gifts->HasRewardToCollect());
    Do("key Escape");
    Pass(2);
    EXPECT_TRUE(gifts->HasRewardToCollect());
    EXPECT_EQ(gifts->DayIndex(), 1);
}

// -------------------------------------------------------------------------------------------- achievements

TEST_F(Economy, AchievementsOfADuelAreAnnouncedTogetherAfterIt) {
    const auto isAnnounced = [](const char* name) {
        const Json elements = Host::State()["ui"];
        return std::any_of(elements.begin(), elements.end(), [&](const Json& element) {
            // Compares beginnings, so "Practice I" would also match an element that starts with
            // "Practice II".
            return element["text"].get<std::string>().starts_with(name);
        });
    };
    Pass(4);  // the duel has begun
    AchievementsManager::Instance()->RegisterEvent(AchievementType::UpgradeAbility, 1);
    AchievementsManager::Instance()->RegisterEvent(AchievementType::SecondLife, 1);
    Pass(1.5);
    EXPECT_FALSE(isAnnounced("Practice I")) << "the popup would cover the duel";
    Do("debug Win");
    Do("until PopupOpened");
    Pass(1);
    EXPECT_TRUE(isAnnounced("Practice I"));
    EXPECT_TRUE(isAnnounced("Upgrade an ability\nMore awards: "))
        << "one popup announces both, and says what was done";
    // The name may stand further on in the popup's text, but no element may begin with it, as a
    // popup of its own would.
    EXPECT_FALSE(isAnnounced("Good as Glued"));
    KillAndStart();
    Pass(3);
    EXPECT_FALSE(isAnnounced("Practice I")) << "achievements are announced only once";
}

TEST_F(Economy, OtherRewardsGrowWithTheCampaign) {
    const int gift = GiftsManager::Instance()->DailyReward().count;
    for (int world = 1; world <= 10; ++world) {
        const int before = RewardsManager::ScaleReward(100);
        profile->OpenWorld(world);
        EXPECT_GE(RewardsManager::ScaleReward(100), before) << world;
        // The prize is scaled first and then added, so AddCoins must not scale or round it again.
        // An uneven base such as 169 can bring such a change to light, where 100 might hide it.
        const int prize = RewardsManager::ScaleReward(169), owned = profile->Coins();
        profile->AddCoins(prize);
        EXPECT_EQ(profile->Coins(), owned + prize) << "the player gets exactly the amount that was shown";
    }
    EXPECT_GE(RewardsManager::ScaleReward(100), 300);
    // The factor is at least 3 by now, as the line above shows, so a plain multiplication of the
    // largest int would overflow and could come out negative.
    EXPECT_GT(RewardsManager::ScaleReward(std::numeric_limits<int>::max()), 0)
        << "no overflow with a damaged record";
    // The gift is asked for again after the worlds are opened, and must follow the campaign
    // without a restart of its manager.
    EXPECT_GE(GiftsManager::Instance()->DailyReward().count, 3 * gift);
}

TEST_F(Economy, AnAchievementPaysOneLevelAtATimeAfterAMoment) {
    Ref<AchievementsManager> awards = AchievementsManager::Instance();
    // Takes the manager by reference, so after the restart it asks the one that awards is then set
    // to. It returns a copy, or empty data if no name fits.
    auto shown = [&] {
        for (const AchievementViewData& one : awards->GetAchievementsViewData())
            if (one.Name.starts_with("Practice")) return one;
        return AchievementViewData();
    };
    profile->SetCoins(0);
    EXPECT_EQ(shown().Name, "Practice I");
    EXPECT_EQ(shown().Description, "Upgrade an ability");
    // A count of 7 is past the first level and also past the second one's 5, but one event
    // completes one level. The view moves on to Practice II and shows 7 of 5, and the coins follow
    // about a second later.
    awards->RegisterEvent(AchievementType::UpgradeAbility, 7);
    EXPECT_EQ(shown().Name, "Practice II");
    EXPECT_EQ(shown().TargetValue, 5);
    EXPECT_EQ(shown().Value, 7);
    EXPECT_EQ(profile->Coins(), 0);
    Pass(1.1);
    EXPECT_EQ(profile->Coins(), 50);
    // An event of 0 adds nothing to the count but completes the next level that the count already
    // reaches. The game is killed before the coins for it arrive: 50 + 200 = 250 after the
    // restart.
    awards->RegisterEvent(AchievementType::UpgradeAbility, 0);
    KillAndStart();
    EXPECT_EQ(profile->Coins(), 250) << "the reward still owed is paid after the restart";
    awards = AchievementsManager::Instance();
    // Reaches the targets of both levels that are left. This event completes the third for 500,
    // the next one the fourth for 1200, and the last finds nothing more to pay.
    awards->RegisterEvent(AchievementType::UpgradeAbility, 100);
    awards->RegisterEvent(AchievementType::UpgradeAbility, 0);
    awards->RegisterEvent(AchievementType::UpgradeAbility, 0);
    Pass(1.1);
    EXPECT_EQ(shown().Name, "Practice IV");
    // With no level left the view keeps the last name, and its target is 0.
    EXPECT_EQ(shown().TargetValue, 0);
    EXPECT_EQ(profile->Coins(), 250 + 500 + 1200);
}

TEST_F(Economy, AchievementProgressSurvivesAKill) {
    AchievementsManager::Instance()->RegisterEvent(AchievementType::Damage, 17);
    CustomPlayerPrefs::Save();  // as the end of each duel does
    KillAndStart();
    const std::vector<AchievementViewData> views = AchievementsManager::Instance()->GetAchievementsViewData();
    // Looks for the value in the whole list, so the test depends on no name or position. It needs
    // a number that no other achievement shows, such as 17.
    EXPECT_TRUE(std::any_of(views.begin(), views.end(), [](const auto& one) { return one.Value == 17; }));
}

// ----------------------------------------------------------------------------------------------- abilities

TEST_F(Economy, SlotsHoldTheStagesAbilitiesAndThenThePlayersOwn) {
    Ref<AbilitiesManager> abilities = AbilitiesManager::Instance();
    abilities->SetAvailableAbilitiesAmount(CharacterAccessType::Paid);
    // The last two can only come from a damaged file.
    abilities->SetInitialPlayerAbilities(
        {AbilityType::Recruit, AbilityType::Hercules, AbilityType::Recruit, AbilityType(99)});
    // Of the four given, the second Recruit and the unknown value 99 are dropped. That leaves
    // Recruit and Hercules in slots 0 and 1, and the two free slots are filled with abilities that
    // the player has unlocked.
    std::vector<AbilityType> slots = abilities->AvailablePlayerAbilities();
    ASSERT_EQ(slots.size(), 4u);
    EXPECT_EQ(slots[0], AbilityType::Recruit) << "lent by the stage, although it is locked";
    EXPECT_FALSE(abilities->IsAbilityUnlocked(AbilityType::Recruit));
    EXPECT_TRUE(abilities->IsAbilityUnlocked(slots[2]));
    EXPECT_TRUE(abilities->IsAbilityUnlocked(slots[3]));
    std::sort(slots.begin(), slots.end());
    // Sorting brings equal values together, so unique returns the end exactly when no ability is
    // there twice.
    EXPECT_EQ(std::unique(slots.begin(), slots.end()), slots.end());

    // The price depends on how often the ability has been activated: 0 for the first time, 1 for
    // the second, and then -1, which can't be a real price.
    EXPECT_EQ(abilities->AbilityActivatePrice(AbilityType::Hercules), 0);
    abilities->ActivatePlayerAbility(AbilityType::Hercules);
    EXPECT_EQ(abilities->AbilityActivatePrice(AbilityType::Hercules), 1);
    abilities->ActivatePlayerAbility(AbilityType::Hercules);
    EXPECT_EQ(abilities->AbilityActivatePrice(AbilityType::Hercules), -1);
}

// The hand in the match points at the first free ability.
TEST_F(Economy, RandomAbilitiesThatMayHaveNoEffectYetComeLast) {
    Ref<AbilitiesManager> abilities = AbilitiesManager::Instance();
    for (AbilityType type : abilities->LockedPlayerAbilities()) abilities->UnlockAbility(type);
    abilities->SetAvailableAbilitiesAmount(CharacterAccessType::Paid);
    // The order counts too: those that are dealt must fill the last slots in this order. With
    // Hercules and Vampirism dealt, slot 2 holds Hercules and slot 3 Vampirism.
    const std::vector last{AbilityType::Hercules, AbilityType::Ricochet, AbilityType::Vampirism};
    std::set<AbilityType> first, dealt;
    // Deals are random, so it takes many of them for each ability to turn up, and for each that
    // may come first to do so.
    for (int deal = 0; deal < 300; ++deal) {
        abilities->SetInitialPlayerAbilities({});
        const std::vector<AbilityType>& slots = abilities->AvailablePlayerAbilities();
        ASSERT_EQ(slots.size(), 4u);
        first.insert(slots.front());
        dealt.insert(slots.begin(), slots.end());
        std::vector<AbilityType> end;
        for (AbilityType type : last)
            if (std::find(slots.begin(), slots.end(), type) != slots.end()) end.push_back(type);
        // Compares from the back, as the number of such abilities differs from deal to deal. If
        // none was dealt, the range is empty and the check passes.
        EXPECT_TRUE(std::equal(end.rbegin(), end.rend(), slots.rbegin())) << ToText(slots.back());
    }
    EXPECT_EQ(dealt.size(), abilities->AbilitySettings().size()) << "all of them are still dealt";
    // At most three of the four slots can hold one of the last abilities, so the front is left to
    // the others, and each of those has to come first at some time.
    EXPECT_EQ(first.size(), dealt.size() - last.size());
}

TEST_F(Economy, UpgradesCostTheirPriceOnce) {
    Ref<AbilitiesManager> abilities = AbilitiesManager::Instance();
    // After the first upgrade 399 - 100 = 299 coins are left, one too few for the second at 300.
    profile->SetCoins(399);
    EXPECT_EQ(abilities->UpgradePrice(AbilityType::Hercules), 100);
    EXPECT_TRUE(abilities->TryUpgradeAbility(AbilityType::Hercules));
    EXPECT_FALSE(abilities->TryUpgradeAbility(AbilityType::Hercules)) << "the second upgrade costs 300";
    EXPECT_EQ(profile->Coins(), 299);
    KillAndStart();
    EXPECT_EQ(AbilitiesManager::Instance()->GetAbilityLevel(AbilityType::Hercules), 1);
    // A minimum, because coins may also come in around the restart. A price taken again would
    // leave 199 and fail.
    EXPECT_GE(profile->Coins(), 299);
    profile->SetAbilityProgress(AbilityType::Hercules, 4);
    // More than enough coins, so that the refusal can only be due to the level.
    profile->SetCoins(100000);
    EXPECT_FALSE(AbilitiesManager::Instance()->TryUpgradeAbility(AbilityType::Hercules))
        << "the ability has the highest level";
}

TEST_F(Economy, ARerollIsPaidOnceHoweverOftenItIsConfirmed) {
    Ref<AbilitiesManager> abilities = AbilitiesManager::Instance();
    Reader reader("a price");
    // Sets the price in the running manager through its class description, so the test doesn't
    // depend on the price in the game's settings.
    ClassOf<AbilitiesManager>().Read(abilities.Get(), {{"rerollPrice", 100}}, reader);
    profile->SetCoins(300);
    abilities->RerollAbilities({AbilityType::Dodge});
    // Comes before any time has passed, like a second tap on the button. It must neither take
    // another 100 coins nor replace Dodge by Freezing.
    abilities->RerollAbilities({AbilityType::Freezing});
    Pass(0.1);
    EXPECT_EQ(abilities->AvailablePlayerAbilities(), std::vector{AbilityType::Dodge});
    EXPECT_EQ(profile->Coins(), 200);
    KillAndStart();
    // After a restart the abilities paid for must come back from the stored profile rather than be
    // dealt anew.
    AbilitiesManager::Instance()->LoadPlayerAbilities();
    EXPECT_EQ(AbilitiesManager::Instance()->AvailablePlayerAbilities(), std::vector{AbilityType::Dodge});
}

TEST_F(Economy, ARerollIsntLostIfThePlayerQuitsAtOnce) {
    AbilitiesManager::Instance()->RerollAbilities({AbilityType::Dodge});
    // No time passes after the reroll, so there is no end of a frame to store it. Unlike in
    // KillAndStart the file is read after End, which therefore has to write what is pending.
    profile = nullptr;
    End();
    Start(*Files::Read(File()));
    EXPECT_TRUE(profile->HasPaidForAbilities());
    EXPECT_EQ(profile->SelectedPlayerAbilities(), std::vector{AbilityType::Dodge});
}

TEST_F(Economy, TheRewardOfAnAdvertSurvivesACrash) {
    constexpr double LONGER_THAN_ANY = 60;
    // The callback uses the profile at the time the advert is answered, so that has to happen
    // before KillAndStart clears the reference.
    CustomAdvertisingManager::Instance()->ShowVideo(
        [this](bool isWatched) { profile->SetHasUnusedReroll(isWatched); }, "Default");
    Pass(0.1);
    // Moves the overlay on by a minute, so that the advert has run its course before the panel's
    // button is pressed.
    Overlay::Step(LONGER_THAN_ANY);
    Do("press Panel/0");
    KillAndStart();
    EXPECT_TRUE(profile->HasUnusedReroll());
}

// ----------------------------------------------------------------------------------------------- tutorials

TEST_F(Economy, TutorialsFollowEachOtherAndEndWhenThePlayerLeavesThem) {
    Ref<TutorialManager> tutorials = TutorialManager::Instance();
    tutorials->CheckIfNeedToActivateTutorial();
    EXPECT_FALSE(tutorials->IsTutorialActive()) << "the first duel's tutorial comes first";
    tutorials->CompleteTutorial(TutorialType::Fight);

    const int coins = StatisticsManager::Instance()->Coins();
    // Without coins the upgrade tutorial has to wait. The old balance is put back afterwards,
    // because the same call must then start it.
    StatisticsManager::Instance()->SetCoins(0);
    tutorials->CheckIfNeedToActivateTutorial();
    EXPECT_FALSE(tutorials->IsTutorialActive()) << "the player can't pay for an upgrade yet";
    StatisticsManager::Instance()->SetCoins(coins);
    tutorials->CheckIfNeedToActivateTutorial();
    EXPECT_EQ(tutorials->ActiveTutorial(), TutorialType::UpgradeSkill);
    EXPECT_FALSE(tutorials->NeedShowMainMenuDailyGiftButton());
    // A step of the same tutorial that comes out of turn is ignored: the index stays at 0 until
    // the click on the menu's skills button.
    tutorials->CompleteStep(TutorialStepType::SkillsUpgradeClick);
    EXPECT_EQ(tutorials->StepIndex(), 0) << "it isn't the current step";
    tutorials->CompleteStep(TutorialStepType::MainMenuSkillsClick);
    EXPECT_EQ(tutorials->StepIndex(), 1);
    // The step reached isn't kept: after the restart the tutorial is active from its beginning,
    // not from step 1.
    KillAndStart();
    tutorials = TutorialManager::Instance();
    tutorials->CompleteTutorial(TutorialType::Fight);
    tutorials->CheckIfNeedToActivateTutorial();
    EXPECT_EQ(tutorials->ActiveTutorial(), TutorialType::UpgradeSkill) << "starts again after a restart";
    tutorials->CompleteStep(TutorialStepType::MainMenuSkillsClick);
    // The first step has led away from the menu, so seeing the menu again counts as giving up. The
    // same call completes this tutorial and starts the next, for the daily gift, whose one click
    // then ends the series.
    tutorials->OnMenuShown();
    EXPECT_TRUE(tutorials->IsTutorialComplete(TutorialType::UpgradeSkill))
        << "returning without an upgrade ends the tutorial";
    EXPECT_EQ(tutorials->ActiveTutorial(), TutorialType::DailyGift);
    EXPECT_FALSE(tutorials->IsAllTutorialsComplete());
    tutorials->CompleteStep(TutorialStepType::MainMenuGiftButtonClick);
    EXPECT_TRUE(tutorials->IsAllTutorialsComplete());
}

TEST_F(Economy, TheFirstTutorialTakesNoEarnedCoins) {
    Ref<TutorialManager> tutorials = TutorialManager::Instance();
    tutorials->ActivateTutorial(TutorialType::Fight);
    const int reroll = AbilitiesManager::Instance()->InGameReRollPrice();
    EXPECT_EQ(profile->Coins(), reroll);
    profile->AddCoins(50);
    // The second start finds reroll + 50 coins and must leave them. Setting the balance to the
    // price would lose the 50, and adding the price again would give twice the reroll.
    tutorials->ActivateTutorial(TutorialType::Fight);
    EXPECT_EQ(profile->Coins(), reroll + 50);
}

// ------------------------------------------------------------------------------------------- older versions

TEST_F(Economy, DataAreMendedOnceForEachVersion) {
    std::vector<std::string> ran;
    auto upgrade = [&ran](bool fails = false) {
        // Each call builds a new service, so what was done before is known from the stored version
        // alone. The versions must be compared number by number: as text, "1.10.1" would come
        // before "1.2" and be passed over once 1.2 is stored.
        VersionUpgradeService({{"1.2", [&] { ran.push_back("1.2"); }},
                               {"1.10.1",
                                [&ran, fails] {
                                    if (fails) throw std::runtime_error("no");
                                    ran.push_back("1.10.1");
                                }},
                               {"99.0", [&] { ran.push_back("99.0"); }}})
            .Upgrade();
    };
    // Removes any version stored when the game began, which would keep the early steps from
    // running.
    CustomPlayerPrefs::DeleteKey(VersionUpgradeService::LastVersionUpgradePrefsKey);
    // The step for 1.10.1 throws. The error doesn't reach the caller, 99.0 isn't tried after it,
    // and 1.2 stays done.
    upgrade(true);
    EXPECT_EQ(ran, std::vector<std::string>{"1.2"});
    // Resumes at the step that failed, without running 1.2 again. The call after it finds nothing
    // left to do.
    upgrade();
    upgrade();
    EXPECT_EQ(ran, (std::vector<std::string>{"1.2", "1.10.1", "99.0"}));

    CustomPlayerPrefs::SetString(VersionUpgradeService::LastVersionUpgradePrefsKey, "9.beta");
    upgrade();
    // Of the damaged "9.beta" the 9 still counts: it lies past 1.2 and 1.10.1 but before 99.0, so
    // one more step runs.
    EXPECT_EQ(ran.size(), 4u);
}

}  // namespace
