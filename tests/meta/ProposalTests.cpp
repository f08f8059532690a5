// Missions, microachievements and proposals: what they store, and when they are offered.

#include "flow/WholeGame.h"
#include "flow/campaign/StagesManager.h"
#include "game/characters/Character.h"
#include "game/match/Level.h"
#include "meta/MicroachievementsManager.h"
#include "meta/Missions.h"
#include "meta/ProposalManager.h"
#include "meta/RateMeManager.h"
#include "meta/ShopManager.h"
#include "meta/StatisticsManager.h"
#include "services/device/Promotions.h"
#include "ui/BaseKestrevPopup.h"
#include "ui/PopupManager.h"

namespace {

// Checks missions, microachievements and timed offers, partly on managers built from small JSON
// settings and partly in the real menu and real duels. Proposals waits for the game's
// ProposalManager; its tests then store a state, put a manager with known settings in place
// through Make, and look at what it derives from both. MissionsInDuels begins with a prepared
// profile, leaves the menu free of popups and reports hits and results by calling the game's
// events directly. Several tests end and begin the game in the middle to see that rewards are
// neither lost nor paid twice.
class Proposals : public WholeGame {
protected:
    void SetUp() override {
        Begin(R"({"matches_count": 6})");
        while (!ProposalManager::HasFoundInstance()) Pass(0.1);
        Pass(0.1);
    }
    // Replaces the game's manager by one with these settings.
    template <class T>
    static Ref<T> Make(const char* blueprint) {
        // The order matters: the old object is destroyed at once, with whatever else it carries,
        // then the singleton forgets it, and then the new one is made. Otherwise two managers
        // could exist together, or Instance could still lead to the old one.
        if (T::HasFoundInstance()) Scene::DestroyNow(&T::Instance()->Object());
        LoomSingleton<T>::Reset();
        return Scene::Instantiate(Resources::MakeBlueprint(ParseJson(blueprint)))->template Get<T>();
    }
    // A shop with two fighters that the player owns, and three for sale.
    static void MakeCatalogue() {
        Json shop = {{"component", "ShopManager"}, {"availibleInApps", {"Chips", "Kelp", "A", "B", "C"}}};
        Json catalogue = {{"components", {shop}}};
        // Values in braces are evaluated from left to right, so type < 2 is tested before ++type.
        // Chips sees 0 and Kelp 1, and both are owned; A, B and C see 2, 3 and 4 and are for sale.
        // The names used are those at 1 to 5 in the list, so the first one, at 0, is left out.
        int type = 0;
        for (const char* name : {"Chips", "Kelp", "A", "B", "C"})
            catalogue["children"].push_back(
                {{"name", name},
                 {"components",
                  {{{"component", "ShopItemCharacter"},
                    {"shopItemID", name},
                    {"defaultCharacter", type < 2},
                    {"infos", {{{"characterNameType", ToText(AllOf<CharacterNameType>()[++type])}}}}}}}});
        Make<ShopManager>(catalogue.dump().c_str());
    }
};

TEST_F(Proposals, AMissionStoresAndDescribesItsLevel) {
    MakeCatalogue();
    Ref<MissionBase> wins = Resources::Settings<MissionBase>("missions/WinsVsComputer");
    // The settings are looked up by path and may carry progress from elsewhere, so the test starts
    // by clearing it.
    wins->ResetProgress();
    EXPECT_FALSE(wins->CurrentMissionParameters());
    EXPECT_FALSE(wins->IsCompleted());
    EXPECT_THROW(wins->InitMission(99), std::out_of_range);
    // Set beforehand to show that InitMission clears the claim. A mission that comes round again
    // could otherwise not pay.
    wins->SetWasRewardClaimed(true);
    wins->InitMission(2);
    // Levels count from 0, so InitMission(2) picks the third: 10 wins for 200 coins.
    EXPECT_EQ(wins->CurrentMissionParameters(), (MissionParameters{10, 200}));
    EXPECT_FALSE(wins->WasRewardClaimed());
    EXPECT_EQ(ToText(wins->CurrentProgress()), "0/10");
    EXPECT_FALSE(wins->IsCompleted());
    EXPECT_EQ(wins->DescriptionString(), "Win 10 duels");

    EXPECT_EQ(Resources::Settings<MissionBase>("missions/WinsByDifferentCharacters")->Parameters().size(),
              1u);

    Ref<MissionBase> each = Resources::Settings<MissionBase>("missions/OneWinByCharacters");
    each->InitMission(2);  // wants five fighters, but the player owns two
    // The pattern asks for two names with a comma between them: the fighters that the player owns,
    // not the five of the level.
    EXPECT_THAT(each->DescriptionString(), testing::MatchesRegex("Win once with each of these \\(.+, .+\\)"));
    each->ResetProgress();
    EXPECT_EQ(each->DescriptionString(), "Win once with each of these") << "all of them have won";
}

// Real duels, but the hits and results in them are only reported, not played.
class MissionsInDuels : public WholeGame {
protected:
    // A player who needs one more win for the first mission.
    void SetUp() override {
        // The worlds and the mission's parameters are JSON texts inside strings, hence the escaped
        // quotes. The mission stands at 2 of 3 wins and pays 60 coins, the sum the tests expect
        // later.
        Begin(R"({"matches_count": 6, "world_index": 1, "tutorial_enabled": 0, "Coins": 1000,
            "worlds_data": "{\"worlds\": [{\"stageIndex\": 0, \"isOpen\": true}, {\"stageIndex\": 1, \"isOpen\": true}]}",
            "mission_wins_vs_computer_parameters": "{\"actionCount\": 3, \"reward\": 60}",
            "mission_wins_vs_computer_progress": 2})");
        Pass(5);
        Do("key Escape");  // closes today's gift
        Pass(2);
    }
    // Returns once a weapon is active, or after 30 seconds. It has to be void because ASSERT_TRUE
    // returns from the function it stands in.
    static void StartDuel() {
        Do("press MenuKestrev/startButton");
        Pass(1);
        Do("press StartStageKestrev/freeCharacterButton");
        for (int waited = 0; waited < 30 && !(Level::Running() && Level::Running()->ActiveWeapon()); ++waited)
            Pass(1);
        // It must be the first team's turn, since Hit takes its victim from the second.
        ASSERT_TRUE(Level::Running() && Level::Running()->teams.IsActiveFirstTeam());
    }
    // Reports a hit as if a weapon had struck, without a shot. The bone decides whether it is a
    // headshot, and behind moves the place of the hit along x, which makes the shot a longer one.
    static void Hit(const char* bone, float behind = 0) {
        Ref<Character> victim = Level::Running()->teams.SecondTeamCharacterAny();
        CollisionInfo hit;
        hit.boneName = bone;
        hit.position = Vector3(Level::Running()->teams.GetOriginPosition(false) + Vector2(behind, 0), 0);
        CharacterBase::OnStruck(victim.Get(), hit);
    }
};

TEST_F(MissionsInDuels, CountInDuelsAndPayOnce) {
    StartDuel();
    Ref<MissionsManager> missions = MissionsManager::Instance();
    ASSERT_EQ(missions->Current().size(), MissionsManager::ACTIVE_MISSIONS);
    Ref<MissionBase> wins = missions->Current()[0], heads = missions->Current()[1];
    Hit("head");
    Hit("body");
    // Two hits but one headshot: the body doesn't count for this mission.
    EXPECT_EQ(ToText(heads->CurrentProgress()), "1/3");
    EXPECT_FALSE(missions->HasReward());
    // A lost duel must not raise the count of wins. The won one after it brings the mission from 2
    // to 3 of 3.
    Level::OnDecided(false);
    EXPECT_FALSE(missions->HasReward());
    Level::OnDecided(true);
    ASSERT_TRUE(wins->HasReward());

    // The game is killed before the reward is claimed.
    CustomPlayerPrefs::Save();
    End();
    // Without an argument Begin goes on with the stored data. The missions are then fetched again,
    // since the old references belong to the game that has ended.
    Begin();
    Pass(5);
    missions = MissionsManager::Instance();
    wins = missions->Current()[0];
    ASSERT_TRUE(wins->HasReward());
    const int coins = StatisticsManager::Instance()->Coins();
    // Claiming pays the reward and returns the mission that takes the free place, so the number of
    // active ones stays the same. A second claim of the old mission returns nothing and pays
    // nothing.
    Ref<MissionBase> next = missions->ClaimReward(*wins);
    ASSERT_TRUE(next);
    EXPECT_NE(next->Type(), wins->Type());
    EXPECT_FALSE(missions->ClaimReward(*wins));
    EXPECT_EQ(StatisticsManager::Instance()->Coins(), coins + 60);
    EXPECT_EQ(missions->Current().size(), MissionsManager::ACTIVE_MISSIONS);

    // The next time, the same mission demands more.
    for (const Ref<MissionBase>& other : missions->Current()) {
        // Finishes the other two kinds by counting directly, without more duels, to free places
        // until the wins mission comes round again.
        if (other->Type() != MissionType::Headshots && other->Type() != MissionType::ShotsCount) continue;
        while (!other->HasReward()) other->Count(CharacterNameType::RobinHood);
        missions->ClaimReward(*other);
    }
    // The mission has started afresh and asks for 6 wins instead of 3.
    EXPECT_EQ(ToText(wins->CurrentProgress()), "0/6");
}

TEST_F(MissionsInDuels, MicroachievementsArePaidInTheMenuEvenAfterARestart) {
    StartDuel();
    const int coins = StatisticsManager::Instance()->Coins();
    for (int i = 0; i < 3; ++i) Hit("head");
    Pass(5);
    EXPECT_EQ(StatisticsManager::Instance()->Coins(), coins) << "rewards aren't paid during a duel";
    const std::size_t reached = MicroachievementsManager::Instance()->QueueAhievements().size();
    ASSERT_GE(reached, 1u);
    // Read before the restart, because the queue is empty once the rewards are paid.
    const int owed = MicroachievementsManager::Instance()->CoinsFromAchievementsQueue();
    CustomPlayerPrefs::Save();
    End();
    Begin();
    Pass(5);
    Do("key Escape");
    // Popups follow one another, so the time allowed grows with the number of rewards: 6 seconds
    // for each.
    Pass(6 * double(reached));
    EXPECT_EQ(StatisticsManager::Instance()->Coins(), coins + owed);
    EXPECT_TRUE(MicroachievementsManager::Instance()->QueueAhievements().empty());
}

TEST_F(MissionsInDuels, AFarHitIsPaidForEachLevelThatItReaches) {
    StartDuel();
    Hit("body", 1000);
    const MicroachievementsManager::Queue& won = MicroachievementsManager::Instance()->QueueAhievements();
    // One hit leaves three Sniper entries, one for each level. A single report of a value behaves
    // differently: in MicroachievementsCountEachTargetOnce it queues just the highest target
    // reached.
    EXPECT_EQ(std::ranges::count(won, MicroachievementType::Sniper, &MicroachievementInfo::type), 3);
}

TEST_F(MissionsInDuels, ATapBesideAPopupClosesItOnceItHasAppeared) {
    const auto isOpen = [] {
        return bool(PopupManager::Instance()->IsPopupActive(PopupType::LiveOpsEntrance));
    };
    const std::string beside = "tap 200 160", onIt = "tap 400 160";
    Do("press MenuKestrev/twoPlayersButton");
    // After 0.4 seconds the popup is still appearing, so the first tap beside it must be ignored.
    // It could be the second half of a double tap on the button.
    Pass(0.4);
    // The same tap beside the popup comes first and last, with different results. The second after
    // each tap gives the popup time to appear or to close.
    for (const auto& [tap, staysOpen] : {std::pair(beside, true), {onIt, true}, {beside, false}}) {
        Do(tap);
        Pass(1);
        EXPECT_EQ(isOpen(), staysOpen) << tap;
    }
}

TEST_F(MissionsInDuels, MicroachievementsOfAKindArePaidTogetherAndOnce) {
    Ref<MicroachievementsManager> awards = MicroachievementsManager::Instance();
    Ref<StatisticsManager> profile = StatisticsManager::Instance();
    for (int i = 0; i < 12; ++i) profile->SetUnlockCharacter(CharacterNameType::KingKelp);
    EXPECT_TRUE(awards->QueueAhievements().empty()) << "the same fighter counts only once";
    const int coins = profile->Coins();
    for (int duel = 0; duel < 2; ++duel) {
        // Starts a new duel as far as these awards are concerned, so that the second Bullseye
        // counts as well.
        awards->ResetReachedLevelAchievements();
        awards->CheckLevelAchievementReaching(MicroachievementType::Bullseye, 1);
    }
    const int owed = awards->CoinsFromAchievementsQueue();
    EXPECT_EQ(owed, 30);
    // Two seconds are enough for one popup. With one for each award, or an empty one after it, the
    // queue would not be done in that time.
    Pass(2);
    EXPECT_TRUE(awards->QueueAhievements().empty()) << "one popup pays for both, and no empty one follows";
    EXPECT_EQ(profile->Coins(), coins + owed);
}

TEST_F(MissionsInDuels, TheMenuOffersAChestThenAStarWhoFightsAtOnce) {
    Ref<StatisticsManager> profile = StatisticsManager::Instance();
    const int coins = profile->Coins();
    // Each drag to the left turns the menu one world further, and the wait lets it come to rest
    // before the next.
    for (int world = 0; world < 4; ++world) {
        Do("drag 1300 600 500 600 0.2");
        Do("wait 0.8");
    }
    ASSERT_FALSE(StagesManager::Instance()->IsCurrentWorldOpened())
        << "the menu shows a world that isn't open yet";
    Do("press MenuKestrev/chest");
    // The coins are in the balance at once, before they have flown to the counter. That is what
    // makes a kill during the flight harmless.
    const int found = profile->Coins() - coins;
    EXPECT_EQ(found, 120);
    EXPECT_FALSE(ProposalManager::Instance()->IsFreeChestAvailable()) << "the next chest takes time";
    // The game is killed while the coins fly: they are paid all the same, and the next chest isn't there yet.
    CustomPlayerPrefs::Save();
    End();
    Begin();
    Pass(2);
    EXPECT_EQ(PopupManager::Instance()->ActivePopup(), nullptr)
        << "no What's New for the version that the player began with";
    Pass(3);
    Do("key Escape");
    Pass(2);
    EXPECT_EQ(StatisticsManager::Instance()->Coins(), coins + found);
    // Calls Host::Do itself because the press is expected to fail: it returns a message, as there
    // is no chest to press.
    EXPECT_NE(Host::Do("press MenuKestrev/chest"), "");

    Do("press MenuKestrev/star");
    Pass(1);
    // Remembered before the press, since the offer may change once he is hired.
    const CharacterNameType hired = ProposalManager::Instance()->TryCharacter()->CurrentCharacter();
    Do("press TryCharacter/tryButton");
    // A second tap on the same button. Its result is ignored, because the button may be gone
    // already; what counts is that the price is taken once.
    Host::Do("press TryCharacter/tryButton");
    // The game is killed while the hired fighter takes his bow: he is paid for, and fights in the next match.
    CustomPlayerPrefs::Save();
    End();
    Begin();
    Pass(5);
    Do("key Escape");
    Pass(2);
    Do("press MenuKestrev/startButton");
    Pass(1);
    Do("press StartStageKestrev/paidCharacterButton");
    Pass(12);
    const int award = 50;  // coins for the achievement of hiring the first fighter
    // 120 from the chest, less 100 for one hire, plus 50 for the achievement: 70 more than at the
    // start.
    EXPECT_EQ(StatisticsManager::Instance()->Coins(), coins + found - 100 + award);
    ASSERT_TRUE(Level::Running());
    EXPECT_EQ(Level::Running()->teams.CharacterFirst()->CharacterNameType(), hired);
}

TEST_F(Proposals, WhatsNewIsShownOnceAndFirst) {
    End();
    // This profile has been played before but has no record of a version seen, so What's New is
    // due. A profile begun with the present version, as in the test above, doesn't get it.
    Begin(R"({"matches_count": 6, "TotalSeesionCount": 3, "tutorial_enabled": 0})");
    Pass(3);
    ASSERT_TRUE(PopupManager::Instance()->IsPopupActive(PopupType::WhatsNew));
    EXPECT_EQ(Host::State()["screens"], Json({"MenuKestrev"}))
        << "today's gift waits until What's New is closed";
    Do("key Escape");
    Pass(2);
    EXPECT_EQ(Host::State()["screens"], Json({"GiftKestrev"}));
    End();
    Begin();
    Pass(3);
    EXPECT_FALSE(PopupManager::Instance()->IsPopupActive(PopupType::WhatsNew));
}

TEST_F(Proposals, MicroachievementsCountEachTargetOnce) {
    // With known targets the queue can be predicted, and kinds that aren't listed, such as Win,
    // have no award at all.
    Ref<MicroachievementsManager> awards = Make<MicroachievementsManager>(R"({"components": [{
        "component": "MicroachievementsManager", "achievements": [
            {"type": "Sniper", "name": "Sniper", "targetValues": [1, 5, 10], "coinsAward": 20},
            {"type": "ComeBack", "isRepeating": true, "isCollapsed": true, "coinsAward": 10}]}]})");
    int announced = 0;
    MicroachievementsManager::OnReachedAchievement.Connect(
        awards, [&](const MicroachievementsManager::Queue&) { ++announced; });
    const auto report = [&](MicroachievementType type, int value) {
        awards->CheckLevelAchievementReaching(type, value);
        return awards->QueueAhievements().size();
    };
    EXPECT_EQ(report(MicroachievementType::Win, 3), 0u) << "there is no such achievement";
    // A value of 7 passes both 1 and 5 but makes one entry, for 5. The 6 after it reaches no new
    // target, and 10 adds the third level, whose number ends up in the name.
    EXPECT_EQ(report(MicroachievementType::Sniper, 7), 1u);
    EXPECT_EQ(awards->QueueAhievements()[0].ReachedValue(), 5);
    EXPECT_EQ(report(MicroachievementType::Sniper, 6), 1u);
    EXPECT_EQ(report(MicroachievementType::Sniper, 10), 2u);
    EXPECT_EQ(awards->QueueAhievements()[1].Name(), "Sniper III");

    Ref<StatisticsManager> profile = StatisticsManager::Instance();
    // The chests reach the repeating award through the profile, without a report from the test. It
    // is collapsed, so three of them make one entry worth 3 * 10 = 30 coins.
    profile->SetOpenedChestsCount(3);
    ASSERT_EQ(awards->QueueAhievements().size(), 3u);
    MicroachievementInfo chests = awards->QueueAhievements()[2];
    EXPECT_EQ(chests.ReachedCount(), 3);
    EXPECT_EQ(chests.AwardString(), "+30");
    const int coins = profile->Coins();
    chests.ClaimReward();
    // The second claim comes from the same entry and must not pay again.
    chests.ClaimReward();
    EXPECT_EQ(profile->Coins(), coins + 30);
    // One announcement for each new entry: the targets 5 and 10, and the three chests together.
    EXPECT_EQ(announced, 3);
}

TEST_F(Proposals, MicroachievementsThatAddUpShowTheirProgress) {
    Ref<MicroachievementsManager> awards = Make<MicroachievementsManager>(R"({"components": [{
        "component": "MicroachievementsManager", "achievements": [
            {"type": "Win", "name": "Old Hand", "targetValues": [10, 250, 600], "coinsAward": 20}]}]})");
    StatisticsManager::Instance()->SetWinsCount(528);
    awards->CheckLevelAchievementReaching(MicroachievementType::Win, 528);
    const AchievementViewData view = awards->GetAchievementsViewData().at(0);
    EXPECT_EQ(view.Value, 528);
    // With 528 wins the targets 10 and 250 are behind, so the view shows the way to the next one.
    EXPECT_EQ(view.TargetValue, 600);
}

TEST_F(Proposals, GameModesTakeTurnsEvenWhileTheGameIsClosed) {
    Do("clock 2026-03-05T10:25:00");
    // Stored before the manager is replaced, since the new one works out its mode from the stored
    // index and date.
    CustomPlayerPrefs::SetInt("current_mode_button_index", 2);
    Ref<ProposalManager> offers = ProposalManager::Instance();
    offers->SetLastModeButtonChangeDate(DateTime::Now() - TimeSpan::FromMinutes(25));
    offers =
        Make<ProposalManager>(R"({"components": [{"component": "ProposalManager", "minutesToChangeMode": 10,
        "modeButtonInfos": [{"mode": "VSHuman"}, {"mode": "Zombies"}, {"mode": "BirdsHunt"}]}]})");
    Pass(0.1);
    // In 25 minutes at 10 a mode, two changes have passed: from index 2 round to 0 and on to 1,
    // Zombies. Five minutes of its turn are used up, which leaves 300 seconds.
    EXPECT_EQ(offers->CurrentModeButtonInfo().mode, GameType::Zombies);
    EXPECT_NEAR(offers->ModeButtonTimer().TimerInSeconds(), 300, 1);
    Pass(301);
    EXPECT_EQ(offers->CurrentModeButtonInfo().mode, GameType::BirdsHunt);
    EXPECT_NEAR(offers->ModeButtonTimer().TimerInSeconds(), 600, 2);
}

TEST_F(Proposals, AnotherCharacterIsLentEachTime) {
    MakeCatalogue();
    Ref<ProposalManager> offers = ProposalManager::Instance();
    std::string last, lastButOne;
    for (int i = 0; i < 20; ++i) {
        offers->GenerateProposalMenu();
        const std::string drawn = offers->TryCharacter()->ShopItemID();
        // The owned fighters have longer names, so one letter means that he is for sale. With
        // three for sale and the last two ruled out, a single one is left for each draw.
        EXPECT_TRUE(drawn != last && drawn != lastButOne && drawn.size() == 1) << drawn;
        lastButOne = std::exchange(last, drawn);
    }
    Ref<StatisticsManager> profile = StatisticsManager::Instance();
    const CharacterNameType hired = offers->TryCharacter()->CurrentCharacter();
    // Now two are left to draw from, so the rule about the last two has to give way or there would
    // be nobody to offer.
    profile->SetLastCharacterNameType(hired);
    for (int i = 0; i < 20; ++i) {
        offers->GenerateProposalMenu();
        EXPECT_NE(offers->TryCharacter()->CurrentCharacter(), hired) << "he is in the player's team already";
    }
    profile->SetCoins(500);
    offers->SpendCoinsForTryCharacter();
    EXPECT_EQ(profile->Coins(), 400);
    EXPECT_TRUE(offers->BuyCharacter()->Availible());
    offers->ResetBuyCharacter();
    EXPECT_FALSE(offers->TryCharacter()->Availible());
}

TEST_F(Proposals, TheFreeChestTakesLongerEachTimeAndARatingIsAskedForOnce) {
    StatisticsManager::Instance()->SetFreeChestsOpened(3);
    // Three chests are opened but two durations given, so the last one, 120 seconds, applies. Of
    // these 100 have passed, which leaves 20.
    ProposalManager::Instance()->SetLastFreeChestTimerStart(DateTime::Now() - TimeSpan::FromSeconds(100));
    Ref<ProposalManager> offers = Make<ProposalManager>(
        R"({"components": [{"component": "ProposalManager", "freeChestTimerDurations": [60, 120]}]})");
    Pass(0.1);
    EXPECT_FALSE(offers->IsFreeChestAvailable());
    EXPECT_NEAR(offers->FreeChestTimer().TimerInSeconds(), 20, 1);
    Do("background");
    Do("wait 10");
    Do("foreground");
    Pass(0.1);
    EXPECT_NEAR(offers->FreeChestTimer().TimerInSeconds(), 10, 1) << "the timer runs on in the background";
    Pass(11);
    EXPECT_TRUE(offers->IsFreeChestAvailable());
    // A clock that was once set far ahead would leave a start like this one, and the chest would
    // be out of reach for more than a year.
    offers->SetLastFreeChestTimerStart(DateTime::Now() + TimeSpan::FromDays(400));
    offers = Make<ProposalManager>(
        R"({"components": [{"component": "ProposalManager", "freeChestTimerDurations": [60]}]})");
    Pass(0.1);
    EXPECT_LE(offers->LastFreeChestTimerStart(), DateTime::Now()) << "a start in the future is corrected";

    EXPECT_TRUE(RateMeManager::Instance()->IsRateMeAvalaible());
    offers->CurrentProposalResult = ProposalResultType::Rate;
    int answers = 0;
    // The amounts tell the cases apart: 1 for an answer without a reward, 100 for one with it, and
    // 10 for the second request. A total of 1 means one plain answer, and that the second callback
    // wasn't called.
    offers->GetProposalResult([&](bool isRewarded) { answers += isRewarded ? 100 : 1; });
    offers->GetProposalResult([&](bool) { answers += 10; });
    EXPECT_EQ(answers, 1);
    EXPECT_FALSE(RateMeManager::Instance()->IsRateMeAvalaible());
}

TEST(Promotions, AreReadAsTheyCome) {
    using namespace ZQPromoFetchManager;
    EXPECT_EQ(PromoFetcherActiveUnit(PLACEMENT_ELEMENT_OPEN, 0).promoURL, "");
    // Text that can't be parsed gives a unit with type 0 instead of an exception.
    EXPECT_EQ(CollectPromoUnitFromAndroid("[nonsense").promoType, 0);
    const ZQPromoFetcherUnit unit =
        CollectPromoUnitFromAndroid(R"({"promoURL": "https://a.example", "promoType": 2})");
    EXPECT_EQ(unit.promoURL, "https://a.example");
    EXPECT_EQ(unit.promoType, 2);
}

}  // namespace
