// Ads in the running game.

#include "engine/core/Clock.h"
#include "engine/host/Overlay.h"
#include "flow/WholeGame.h"
#include "framework/ioc/Services.h"
#include "game/GameTime.h"
#include "game/match/ArrowDragger.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "meta/StatisticsManager.h"
#include "services/ads/AdvertisingEditorSettings.h"
#include "services/ads/CustomAdvertisingManager.h"
#include "services/ads/InGameAbTestData.h"
#include "services/device/NotificationManager.h"
#include "services/device/Reachability.h"
#include "services/experiments/AbTestData.h"
#include "sound/AudioManager.h"
#include "sound/AudioSourceWrapper.h"
#include "ui/PopupManager.h"

namespace {

// Each test begins inside a running match with only rewarded videos switched on. The reward
// callbacks fill `answers`, so its length shows how often the manager answered and its values show
// what it said.
class Advert : public WholeGame {
protected:
    void SetUp() override { StartWith(AdModule::RewardedVideo); }
    // The game ends first, while `answers` still exists, because quitting can still call a reward
    // callback. The module setting is shared by all games in the process, so it is put back for
    // the next test.
    void TearDown() override {
        End();
        AdvertisingEditorSettings::Instance()->supportedModules = AdModule::RewardedVideo;
    }
    // Can be called again within a test to change the modules. They are set between End and Begin,
    // so the new game starts with them, and `ads` is fetched only once that game runs.
    void StartWith(AdModule modules) {
        End();
        AdvertisingEditorSettings::Instance()->supportedModules = modules;
        AdvertisingEditorSettings::Instance()->shown = 0;
        Begin(R"({"matches_count": 1})");
        Do("until OnStageLevelStart");
        Do("wait 1");
        ads = CustomAdvertisingManager::Instance();
    }
    void Show() {
        ads->ShowVideo([this](bool isWatched) { answers.push_back(isWatched); }, "Default");
    }
    // Tries to show an interstitial, and closes it. Returns whether one was shown.
    bool ShowsInterstitial(const char* placement) {
        // A counter rather than a flag: the callback must come exactly once, whether or not an ad
        // was shown, and a second call would make it 2.
        int answersNow = 0;
        ads->ShowInterstitial(placement, [&] { ++answersNow; });
        const bool isShowing = ads->IsFullScreenAdShowing();
        if (isShowing) {
            // Host::Do is called directly because the press is expected to be refused with a
            // message. The same press must work 5.1 seconds later.
            EXPECT_NE(Host::Do("press Panel/0"), "") << "an interstitial must not close at once";
            Do("wait 5.1");
            Do("press Panel/0");
        }
        EXPECT_EQ(answersNow, 1);
        return isShowing;
    }

    Ref<CustomAdvertisingManager> ads;
    std::vector<bool> answers;
};

TEST_F(Advert, ComeFromAServiceThatStartsWithTheGame) {
    EXPECT_EQ(Services::AdvertisingManager(), ads);
    EXPECT_EQ(Services::NotificationManager(), NotificationManager::Instance());
    EXPECT_EQ(Scene::FindAll<CustomAdvertisingManager>().size(), 1u);
}

TEST_F(Advert, GrantsTheRewardOnceAndPausesTheMatch) {
    const double time = Clock::GameTime();
    // A scale other than 1 shows that closing the ad brings back the earlier value instead of
    // setting normal speed.
    Clock::SetTimeScale(0.5f);
    Show();
    EXPECT_FALSE(ads->CanShowVideo());
    EXPECT_TRUE(ads->IsFullScreenAdShowing());
    Do("wait 14.9");
    EXPECT_TRUE(answers.empty());
    Do("wait 60");  // the ad is over; the match waits until the player collects the reward
    // Exact equality is right here: 74.9 seconds have been waited in all, and the match clock must
    // not have moved during any of them.
    EXPECT_EQ(Clock::GameTime(), time);
    EXPECT_TRUE(answers.empty());
    Do("press Panel/0");
    EXPECT_EQ(answers, std::vector{true});
    EXPECT_EQ(Clock::TimeScale(), 0.5f);
    EXPECT_EQ(StatisticsManager::Instance()->RewardedVideosWatchedCount(), 1);
    Do("wait 1");
    EXPECT_GT(Clock::GameTime(), time);
    EXPECT_TRUE(ads->CanShowVideo());
}

TEST_F(Advert, CancelsTheAimWithoutAThrow) {
    const Ref<Level> match = LevelsManager::Instance()->CurrentLevel();
    Do("wait 3");
    Do("down 960 560");
    // The pointer is pressed and moved but not released, so the ad opens in the middle of a drag.
    Do("move 600 460");
    Do("wait 0.1");
    ASSERT_TRUE(match->ArrowDragger->IsPlayerDragging());
    Show();
    Do("wait 15");
    Do("press Panel/0");
    Do("wait 1");
    EXPECT_FALSE(match->ArrowDragger->IsPlayerDragging());
    EXPECT_EQ(match->FirstTeamShotsCount, 0);
    EXPECT_TRUE(match->ArrowDragger->IsDraggingEnabled());
}

TEST_F(Advert, MutesSoundsThatStartMeanwhile) {
    Show();
    AudioManager::PlayAudioWithKey("location_space");
    Do("wait 1");
    // Gives false both for a muted source and for no source at all. Only the later check for true
    // proves that the sound had really started, since the test does not play it again.
    const auto isHeard = [] {
        for (const Ref<AudioSourceWrapper>& one : Scene::FindAll<AudioSourceWrapper>())
            if (one->key == "location_space") return !one->IsMuted();
        return false;
    };
    EXPECT_FALSE(isHeard());
    Do("wait 15");
    Do("press Panel/0");
    Do("wait 0.1");
    EXPECT_TRUE(isHeard());
}

TEST_F(Advert, PaysNothingWhenClosedEarlyOrSwitchedOff) {
    Show();
    Do("wait 5");
    Do("press Panel/0");
    EXPECT_EQ(answers, std::vector{false});
    Show();
    Do("key Escape");
    EXPECT_EQ(answers, (std::vector{false, false})) << "the back key closes the ad too";
    Show();
    // The key only ends the waiting; the reward still has to be collected with the press that
    // follows.
    Do("key End");
    Do("press Panel/0");
    EXPECT_EQ(answers, (std::vector{false, false, true})) << "the End key must skip the ad, for developers";
    // Keeps only the first false, so the answer given on quitting becomes the second entry.
    answers.resize(1);
    Show();
    Do("wait 20");
    End();  // the ad was watched, so quitting grants the reward
    EXPECT_EQ(answers, (std::vector{false, true}));

    StartWith(AdModule::None);
    EXPECT_FALSE(ads->CanShowVideo());
    // With no modules the answer is false and comes at once, without any wait. The popup that
    // explains it is checked a little later.
    Show();
    EXPECT_EQ(answers, (std::vector{false, true, false}));
    EXPECT_FALSE(ShowsInterstitial("AfterWin"));
    Do("wait 1");
    EXPECT_EQ(Host::State()["popups"], Json({"NoVideo"}));
    // Closed so that the next check finds only the popup caused by the lost connection.
    PopupManager::Instance()->HidePopup(PopupType::NoVideo, true);
    ReachabilityHandler::Instance()->SetNetworkStatus(NetworkStatus::NotReachable);
    Show();
    Do("wait 1");
    EXPECT_EQ(Host::State()["popups"], Json({"NoInternet"}));
}

TEST_F(Advert, InterstitialsKeepTheirRules) {
    StartWith(AdModule::RewardedVideo | AdModule::Interstitial);
    EXPECT_TRUE(ShowsInterstitial("AfterWin"));
    EXPECT_FALSE(ShowsInterstitial("AfterLose")) << "it is too soon after the last one";
    // Long enough for the pause between interstitials to run out, so the next refusal can only
    // come from the A/B setting. The success after UnlockAd confirms this, as no ad was shown in
    // between.
    Do("wait 31");
    AbTestData<InGameAbTestDataKestrev>().isNeedShowLoseInterstitial = false;
    EXPECT_FALSE(ShowsInterstitial("AfterLose"));
    ads->LockAd(AdModule::Interstitial, "test");
    EXPECT_FALSE(ShowsInterstitial("AfterWin"));
    ads->UnlockAd(AdModule::Interstitial, "test");
    EXPECT_TRUE(ShowsInterstitial("a new place"));

    Do("wait 31");
    Show();
    Do("wait 16");
    Do("press Panel/0");
    // Again rules out the pause as a reason. A rewarded video watched to its end spares the player
    // the next two interstitials: attempts 0 and 1 are refused and the third is shown.
    Do("wait 31");
    for (int spared = 0; spared < 2; ++spared) EXPECT_FALSE(ShowsInterstitial("AfterWin")) << spared;
    EXPECT_TRUE(ShowsInterstitial("AfterWin"));
}

TEST_F(Advert, ComesWhenTheMenuIsIdle) {
    // StartWith is of no use here, since it stores a single match and waits for a level to start,
    // while this test needs the menu.
    End();
    AdvertisingEditorSettings::Instance()->supportedModules = AdModule::Interstitial;
    Begin(R"({"matches_count": 5, "world_index": 1, "tutorial_enabled": 0, "daily_gift_data":
              "{\"dayIndex\":0,\"nextGiftTimeStamp\":9999999999,\"hasRewardToCollect\":false}"})");
    ads = nullptr;
    Do("wait 25");
    EXPECT_FALSE(Overlay::IsOpen());
    Do("wait 7");
    EXPECT_TRUE(Overlay::IsOpen());
    // An interstitial cannot be closed in its first seconds, so this waits longer than the 5.1
    // seconds that ShowsInterstitial uses.
    Do("wait 6");
    Do("key Escape");
    Do("wait 25");
    EXPECT_FALSE(Overlay::IsOpen()) << "the next ad must not come right away";
}

TEST_F(Advert, BannersAreShownOnlyDuringDuels) {
    // Waits a moment so that a change can take effect, then looks at the top panel alone. A banner
    // covered by another ad therefore counts as not shown.
    const auto hasBanner = [] {
        Do("wait 0.1");
        const OverlayPanel* panel = Overlay::Top();
        return panel && panel->kind == PanelKind::Banner;
    };
    EXPECT_FALSE(hasBanner()) << "there must be no banners by default";
    StartWith(AdModule::RewardedVideo | AdModule::Banner);
    EXPECT_TRUE(hasBanner());
    const double time = Clock::GameTime();
    Do("wait 1");
    EXPECT_GT(Clock::GameTime(), time) << "the match must go on above the banner";

    ads->LockAd(AdModule::Banner, "test");
    // Locks are counted even under the same name: after two locks and one unlock the banner stays
    // away, and the second unlock brings it back.
    ads->LockAd(AdModule::Banner, "test");
    ads->UnlockAd(AdModule::Banner, "test");
    EXPECT_FALSE(hasBanner());
    ads->UnlockAd(AdModule::Banner, "test");
    EXPECT_TRUE(hasBanner());

    GameTime::SetIsPaused(true);
    EXPECT_FALSE(hasBanner());
    GameTime::SetIsPaused(false);
    Show();
    EXPECT_FALSE(hasBanner());
    Do("press Panel/0");
    EXPECT_TRUE(hasBanner());
    // The limit is also obeyed in the middle of a match: raising it takes down the banner that was
    // just seen.
    AbTestData<InGameAbTestDataKestrev>().minLevelForBannerShowing = 1000;
    EXPECT_FALSE(hasBanner());
    AbTestData<InGameAbTestDataKestrev>().minLevelForBannerShowing = 1;
}

}  // namespace
