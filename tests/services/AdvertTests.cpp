// Adverts, as the whole game meets them.

#include "services/ads/CustomAdvertisingManager.h"

#include "engine/core/Clock.h"
#include "flow/WholeGame.h"
#include "game/match/LevelsManager.h"
#include "services/ads/AdvertisingEditorSettings.h"

namespace {

class Advert : public WholeGame {
protected:
    void SetUp() override {
        Begin(R"({"matches_count": 1})");
        Do("until OnStageLevelStart");
        Do("wait 1");
        ads = CustomAdvertisingManager::Instance();
    }
    void TearDown() override { End(); }
    void Show() {
        ads->ShowVideo([this](bool isWatched) { answers.push_back(isWatched); }, "Default");
    }

    Ref<CustomAdvertisingManager> ads;
    std::vector<bool> answers;
};

TEST_F(Advert, PaysOnceItWasWatchedAndTheDuelStandsStill) {
    const double time = Clock::GameTime();
    Clock::SetTimeScale(0.5f);
    Show();
    EXPECT_FALSE(ads->CanShowVideo());
    EXPECT_TRUE(ads->IsFullScreenAdShowing());
    Do("wait 14.9");
    EXPECT_TRUE(answers.empty());
    Do("wait 60");  // whoever looks away finds the duel as it was
    EXPECT_EQ(Clock::GameTime(), time);
    EXPECT_TRUE(answers.empty());
    Do("press Panel/0");
    EXPECT_EQ(answers, std::vector{true});
    EXPECT_EQ(Clock::TimeScale(), 0.5f);
    Do("wait 1");
    EXPECT_GT(Clock::GameTime(), time);
    EXPECT_TRUE(ads->CanShowVideo());
}

TEST_F(Advert, PaysNothingWhenClosedEarlyOrSwitchedOff) {
    Show();
    Do("wait 5");
    Do("press Panel/0");
    EXPECT_EQ(answers, std::vector{false});

    AdModule& supported = AdvertisingEditorSettings::Instance()->supportedModules;
    const AdModule before = std::exchange(supported, AdModule::None);
    EXPECT_FALSE(ads->CanShowVideo());
    Show();
    supported = before;
    EXPECT_EQ(answers, (std::vector{false, false}));

    Show();
    Do("wait 20");
    End();  // nobody is there any more to be paid
    EXPECT_EQ(answers, (std::vector{false, false, false}));
}

}  // namespace
