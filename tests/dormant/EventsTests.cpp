// Analytics events for ad revenue and milestones, and the settings of rewarded ads.

#include "dormant/ads/AdDefaults.h"
#include "dormant/ads/InGameAbTestData.h"
#include "dormant/ads/RewardedPlacements.h"
#include "dormant/analytics/AdRevenue.h"
#include "dormant/analytics/Milestones.h"
#include "engine/SceneTest.h"
#include "engine/host/Preferences.h"
#include "framework/storage/CustomPlayerPrefs.h"
#include "services/experiments/AbTestData.h"
#include "services/experiments/AbTestManifest.h"

using testing::ElementsAre;

namespace {

class SentEvents : public SceneTest {
protected:
    // The event cache and its counters live in the preferences, so they are deleted to let the
    // next test count from zero.
    ~SentEvents() override {
        Services::Reset();
        Preferences::DeleteAll();
    }
    // The events since the last call, each with its count or amount. They are cached until a back end takes
    // them.
    std::vector<std::string> TakeEvents() {
        std::vector<std::string> news;
        const Json all = ParseJson(CustomPlayerPrefs::GetString("analytics_event_cache", "[]"));
        // `seen` is kept between calls, so events returned once are skipped even though they are
        // still in the cache. This relies on the cache only growing during a test.
        for (; seen < all.size(); ++seen) {
            last = all[seen]["parameters"];
            // Counts and amounts are stored as text. An event with neither is listed by its name
            // alone.
            const std::string number = last.value("count", last.value("amount", ""));
            news.push_back(all[seen]["eventName"].get<std::string>() + (number.empty() ? "" : " " + number));
        }
        return news;
    }
    Json last;

private:
    std::size_t seen = 0;
};

TEST_F(SentEvents, CountsAreSentAtMilestones) {
    // The numbers are totals, and one is sent only if it is a milestone itself: 21, 25 and 210 are
    // passed over.
    for (int matches : {1, 2, 7, 20, 21, 25, 40, 200, 210}) CommonEvents::SendMatchesCount(matches);
    EXPECT_EQ(TakeEvents(), (Texts{"matches_count 1", "matches_count 7", "matches_count 20",
                                   "matches_count 40", "matches_count 200"}));
    // Here the amounts are added up, and an event names the last full thousand reached. 600 + 600
    // = 1200 gives 1000. With 100 and 2500 the sum is 3800, which gives 3000 and skips 2000. A
    // negative amount sends nothing.
    for (int coins : {600, 600, 100, 2500, -5}) CommonEvents::SendEarnedSoftCurrency(coins);
    EXPECT_EQ(TakeEvents(), (Texts{"earned_soft_currency 1000", "earned_soft_currency 3000"}));
    // Both kinds of advert add to a common count, so the interstitial after four rewarded videos
    // is number 5, a milestone. Four rewarded videos alone are none, and banners aren't counted.
    for (int i = 0; i < 4; ++i) CommonEvents::SendAdShowOptimizationEvent(AdModule::RewardedVideo);
    CommonEvents::SendAdShowOptimizationEvent(AdModule::Interstitial);
    CommonEvents::SendAdShowOptimizationEvent(AdModule::Banner);
    EXPECT_EQ(TakeEvents(), (Texts{"rewarded_shown 1", "interstitials_and_rewarded_shown 1",
                                   "interstitials_shown 1", "interstitials_and_rewarded_shown 5"}));
}

TEST_F(SentEvents, RevenueIsSentOnceForEachThreshold) {
    // Country codes match in either case, as "FR" does "fr" here, and the thresholds needn't be
    // sorted.
    AbTestData<AdRevenueAbTestData>().CountriesGroups = {{"tier1", {{"de", "FR"}, {1, 0.1f, 0.5f}}}};
    const std::string advert = R"({"network_name": "paper", "country_code": "fr"})";
    int thresholds = 0;
    // The sum passes 0.1 with the second advert (0.12) and 0.5 with the ninth (0.54). Each
    // threshold is reported that one time, although later sums are above it too.
    for (int i = 0; i < 9; ++i) CommonEvents::SendImpressionData("net", advert, "unit", 0.06f);
    for (const std::string& event : TakeEvents()) {
        thresholds += event.starts_with("tier1");
        EXPECT_TRUE(event == "af_net_ilrd_revenue" || event == "ad_impression" ||
                    event == "tier1_revenue_0_1" || event == "tier1_revenue_0_5")
            << event;
    }
    EXPECT_EQ(thresholds, 2);
    EXPECT_EQ(last["ad_source"], "paper");
    // Unreadable details cost only the ad_impression event. The revenue still counts, and the
    // group is still tier1 although this text names no country: 0.54 + 1.5 passes 1.
    CommonEvents::SendImpressionData("net", "nonsense", "unit", 1.5f);
    EXPECT_EQ(TakeEvents(), (Texts{"af_net_ilrd_revenue", "tier1_revenue_1"}));
    // The settings are global, so the defaults are put back for other tests.
    AbTestData<AdRevenueAbTestData>() = {};
}

TEST_F(SentEvents, PlacementSettingsDependOnTheLevel) {
    using State = RewardedVideoShowingAdsState;
    // An empty second part means default settings, so the states below are those a placement has
    // when nothing is configured.
    const std::vector<RvPlacementAbTestData> all{{"Chest", {}}};
    std::vector<State> states;
    for (int level = 1; level <= 7; ++level)
        states.push_back(GetPlacementSettings(all, "Chest", level).showAdsState);
    EXPECT_THAT(states, ElementsAre(State::None, State::FreeReward, State::None, State::Rewarded,
                                    State::Rewarded, State::None, State::Rewarded));
    // Levels start at 1. Neither a lower level nor an unknown placement falls back to a default.
    EXPECT_THROW(GetPlacementSettings(all, "Chest", 0), std::invalid_argument);
    EXPECT_THROW(GetPlacementSettings(all, "Shop", 1), std::invalid_argument);
    EXPECT_EQ(AdsNecessaryInfoServiceImplementation().CurrentPlayerLevel(), -1);
}

TEST(InGameAbTestData, TakesValuesFromTheManifest) {
    AbTestManifest manifest;
    // The result isn't used. The call makes sure that the data exists before the manifest fills it
    // in.
    AbTestData<InGameAbTestData>();
    manifest.RemoteConfigData = ParseJson(
        R"({"liveOpsDifficulty": 50, "useLevelSequence": true, "rateUsData": {"IsRewardAvailable": true}})");
    manifest.PopulateTestsData();
    const InGameAbTestData& data = AbTestData<InGameAbTestData>();
    EXPECT_EQ(data.liveOpsDifficulty, 50);
    // The manifest doesn't mention the mystery box or the delay below, so both keep their
    // defaults.
    EXPECT_TRUE(data.useLevelSequence && data.rateUsData.IsRewardAvailable && data.isMisteryBoxEnabled);
    EXPECT_EQ(data.delayBetweenInactivityInterstitials, 60);
}

}  // namespace
