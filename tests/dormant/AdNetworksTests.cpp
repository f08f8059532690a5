// Several ad networks: failures, rewards, clicks and revenue.

#include "dormant/ads/AdDefaults.h"
#include "dormant/ads/CrossPromo.h"
#include "dormant/ads/Offerwall.h"
#include "engine/SceneTest.h"
#include "engine/host/Overlay.h"
#include "engine/host/Preferences.h"
#include "framework/storage/CustomPlayerPrefs.h"

namespace {

using testing::ElementsAre;
using Ending = AdActionResultType;

// A scripted network. Load and Show report their outcome from within the call, so a test sees it
// without waiting, while hiding, clicks and revenue arrive only when the test calls the inherited
// On... methods itself.
class Network : public IAdvertisingService {
public:
    explicit Network(std::string name) : name(std::move(name)) {}
    std::string ServiceName() const override { return name; }
    std::string UnitId() const override { return name + "-unit"; }
    void Load() override {
        loads.push_back(Clock::RealTime());
        OnAdRespond(isDown ? "no adverts" : "");
    }
    void Show(const std::string& placement) override {
        shown.push_back(placement);
        OnAdShow(isBroken ? "no picture" : "");
    }

    const std::string name;
    bool isDown = false, isBroken = false;
    std::vector<double> loads;
    Texts shown;
};

class AdNetworksTest : public SceneTest {
protected:
    // Services and preferences are shared by the whole process, so anything left there would reach
    // the next test.
    ~AdNetworksTest() override {
        Services::Reset();
        Preferences::DeleteAll();
    }
    std::unique_ptr<AdNetworks> Make(AdModule module, std::vector<Network*> networks) {
        std::vector<std::unique_ptr<IAdvertisingService>> services;
        // Ownership passes to the AdNetworks object here. The raw pointers kept by a test stay
        // valid only as long as that object lives.
        for (Network* one : networks) services.emplace_back(one);
        auto made = std::make_unique<AdNetworks>(module, std::move(services));
        made->Initialize();
        return made;
    }
    // Names of the last `count` analytics events.
    static Texts LastEvents(std::size_t count) {
        Texts names;
        for (const Json& one : ParseJson(CustomPlayerPrefs::GetString("analytics_event_cache", "[]")))
            names.push_back(one["eventName"]);
        // The smaller of the two numbers keeps the start from falling before the first name:
        // LastEvents(200) with 12 events cached returns those 12.
        return {names.end() - std::ptrdiff_t(std::min(count, names.size())), names.end()};
    }

    std::vector<Ending> answers;
    const AdNetworks::Callback answer = [this](Ending ending) { answers.push_back(ending); };
};

TEST_F(AdNetworksTest, TheFirstNetworkWithAnAdShowsIt) {
    auto *first = new Network("first"), *second = new Network("second");
    first->isDown = true;
    const auto videos = Make(AdModule::RewardedVideo, {first, second});
    videos->Show("Gift", answer);
    // "Gift" is still open, so this call is answered at once with NotAvailable. The answer for
    // "Gift" itself comes later, from OnAdHide, which is why it is second in the list.
    videos->Show("Shop", answer);
    EXPECT_THAT(answers, ElementsAre(Ending::NotAvailable)) << "one ad at a time";
    EXPECT_THAT(second->shown, ElementsAre("Gift"));
    second->OnAdHide(Ending::Success);
    second->OnAdHide(Ending::Skip);
    EXPECT_THAT(answers, ElementsAre(Ending::NotAvailable, Ending::Success))
        << "a reward can't be taken back";

    // Counted from the first load, the retries fall at about 2, 6, 14, 30, 62 and 126 seconds.
    // Passing 131 therefore covers all six pauses and stops before a seventh.
    Pass(131);
    std::vector<double> pauses;
    for (std::size_t i = 1; i < first->loads.size(); ++i)
        pauses.push_back(std::round(first->loads[i] - first->loads[i - 1]));
    EXPECT_THAT(pauses, ElementsAre(2, 4, 8, 16, 32, 64));
    first->isDown = false;
    // A further doubling to 128 would put the next load at 254, but the clock only reaches 196
    // here. The Error below can come only from the first network, so it must have loaded by then:
    // the pause stops growing at 64.
    Pass(65);
    first->isBroken = true;
    answers.clear();
    // The failure of the first network is the one and only answer. The request isn't handed on to
    // the second network, though an advert is ready for the next call.
    videos->Show("Gift", answer);
    EXPECT_THAT(answers, ElementsAre(Ending::Error));
    EXPECT_FALSE(videos->IsShowing());
    EXPECT_TRUE(videos->IsAvailable()) << "another ad has been loaded";
}

TEST_F(AdNetworksTest, ClicksAndMoneyReachAnalytics) {
    auto* network = new Network("paper");
    const auto banners = Make(AdModule::Banner, {network});
    banners->Show("Duel", answer);
    banners->Show("Duel", answer);
    EXPECT_THAT(answers, ElementsAre(Ending::Success, Ending::Success))
        << "showing a visible banner succeeds too";
    network->OnAdClick();
    // One impression leads to three events: one named after the network and two called
    // "ad_impression".
    network->OnImpressionDataReceive(0.01f, {{"network_name", "ink"}});
    EXPECT_EQ(LastEvents(5), (Texts{"paper_banner_show", "paper_banner_click", "af_paper_ilrd_revenue",
                                    "ad_impression", "ad_impression"}))
        << "revenue is also reported for attribution";
    banners->HideBanner();
    banners->Show("Duel", answer);
    EXPECT_THAT(answers, testing::SizeIs(3)) << "the next banner succeeds too";
    EXPECT_EQ(answers.back(), Ending::Success);
}

TEST_F(AdNetworksTest, CrossPromotionAlternatesWithOtherAds) {
    Clock::SetDate(DateTime(2026, 5, 1, 12, 0, 0));
    AbTestData<CrossPromoAdvertisingAbTestData>() = {3, 2, 2};
    auto *own = new Network("crosspromo"), *other = new Network("other");
    const auto ownAdverts = Make(AdModule::Interstitial, {own}),
               others = Make(AdModule::Interstitial, {other});
    AdPlacementsController placements;
    // Nothing below calls this object by name. It acts through the networks and placements it was
    // given, so it has to stay alive while play runs.
    CrossPromoController crossPromo(*ownAdverts, *others, placements);
    const auto play = [&](int adverts) {
        std::string turns;
        for (int i = 0; i < adverts; ++i) {
            // BlockedBy returns null when nothing stands in the way, so a free placement means
            // that it is the turn of the own network.
            const bool isOwn =
                !placements.GetPlacement(AdModule::Interstitial, "DefaultCrossPromo").BlockedBy();
            (isOwn ? *ownAdverts : *others).Show("AfterWin", answer);
            (isOwn ? own : other)->OnAdHide(Ending::Skip);
            turns += isOwn ? "o" : "-";
        }
        return turns;
    };
    // Own adverts come third and fifth. After these two, the rest of the day belongs to the other
    // network.
    EXPECT_EQ(play(9), "--o-o----");
    // This is 24 hours and one second after the first date. The daily allowance is fresh again,
    // and two more own adverts follow, now as the second and fourth.
    Clock::SetDate(DateTime(2026, 5, 2, 12, 0, 1));
    EXPECT_EQ(play(6), "-o-o--");
    EXPECT_THAT(LastEvents(200), testing::Not(testing::Contains("crosspromo_interstitial_show")));
    // The test data is global, so the defaults are put back for later tests.
    AbTestData<CrossPromoAdvertisingAbTestData>() = {};
}

TEST_F(AdNetworksTest, TheOfferwallPausesTheGame) {
    Referable listener;
    std::vector<int> rewards;
    Offerwall::OnOfferwallRewardReady.Connect(&listener, [&](int coins) { rewards.push_back(coins); });
    GameTime::SetIsPaused(false);
    Offerwall::OnTapjoyOfferwallShow(true);
    EXPECT_TRUE(GameTime::IsPaused());
    // Finishing with 0 coins ends the pause but announces no reward, so 50 is the only entry in
    // the list below.
    Offerwall::OnTapjoyFinish(0);
    EXPECT_FALSE(GameTime::IsPaused());
    Offerwall::OnTapjoyFinish(50);
    EXPECT_THAT(rewards, ElementsAre(50));

    Offerwall::OnTapjoyOfferwallShow(true);
    const Ref<CustomAdvertisingManager> adverts = CustomAdvertisingManager::Instance();
    adverts->ShowVideo({}, "Default");
    // Without an open advert the last check would prove nothing, hence ASSERT.
    ASSERT_TRUE(adverts->IsFullScreenAdShowing());
    Offerwall::OnTapjoyFinish(0);
    EXPECT_FALSE(GameTime::IsPaused()) << "the offerwall ends its own pause, even while an ad is open";
    Overlay::CloseAll();
}

TEST_F(AdNetworksTest, PlacementsCanBeBlocked) {
    bool isAvailable = true;
    AdPlacementsController placements;
    // A condition that returns false blocks its placement, and BlockedBy then gives the name of
    // that condition.
    placements.Add(AdModule::Interstitial, "Default", {{"Delay", [] { return false; }}});
    FillPreDefinedPlacements(placements, [&] { return isAvailable; });
    const auto obstacle = [&](const char* name) {
        const char* found = placements.GetPlacement(AdModule::Interstitial, name).BlockedBy();
        // A null pointer must not reach the std::string constructor, so a free placement is turned
        // into an empty text.
        return std::string(found ? found : "");
    };
    EXPECT_EQ(obstacle("SettingsOpen"), "SettingsOpen");
    // "BeforeResult" has no obstacle of its own here and reports the one that was added to
    // "Default".
    EXPECT_EQ(obstacle("BeforeResult"), "Delay");
    EXPECT_EQ(obstacle("9ChestInterstitial"), "");
    // The condition holds a reference to this variable, so the change counts at the next query
    // without filling the placements again.
    isAvailable = false;
    EXPECT_EQ(obstacle("9ChestInterstitial"), "Default");
}

}  // namespace
