// What adverts have to know of the game, and what the game makes of them.

#include "flow/GameManager.h"
#include "meta/StatisticsManager.h"
#include "services/ads/CustomAdvertisingManager.h"
#include "ui/BaseKestrevPopup.h"
#include "ui/PopupManager.h"
#include "ui/ScreenManager.h"

namespace {

class AdvertisingNecessaryGameData : public IAdvertisingNecessaryInfo {
public:
    int CurrentPlayerLevel() const override { return Profile() ? Profile()->LevelNumber() : -1; }
    bool IsInterstitialAllowed() const override {
        return GameManager::Instance()->CurrentGameType != GameType::Multiplayer;
    }
    bool IsIdlePlace() const override {
        Ref<ScreenManager> screens = ScreenManager::InstanceIfExist();
        return screens && screens->ActiveScreen() == GUIScreenType::MenuKestrev;
    }
    bool TrySkipInterstitial() override {
        if (!Profile() || Profile()->SkipNextInsterstitialAds <= 0) return false;
        --Profile()->SkipNextInsterstitialAds;
        return true;
    }
    void Report(const std::string& event) override {
        StatisticsManager::SendFirebaseGdAnalytics(event);
        if (event == "interstitial_time" && Profile())
            Count("all_interstitial_video_show", &StatisticsManager::InterstitialsShown,
                  &StatisticsManager::SetInterstitialsShown);
    }
    static void CountWatched() {
        if (!Profile()) return;
        Profile()->SkipNextInterstitials();
        Count("all_rewarded_video_show", &StatisticsManager::RewardedVideosWatchedCount,
              &StatisticsManager::SetRewardedVideosWatchedCount);
    }

private:
    static Ref<StatisticsManager> Profile() { return StatisticsManager::InstanceIfExist(); }
    static void Count(const char* event, int (StatisticsManager::*get)() const,
                      void (StatisticsManager::*set)(int)) {
        const int count = ((*Profile()).*get)() + 1;
        ((*Profile()).*set)(count);
        StatisticsManager::SendFirebaseGdAnalytics(event, {{event, ToText(count)}});
    }
};

// Stands beside the manager of adverts.
class GameAdvertising : public Component {
public:
    FIELDS(GameAdvertising, Component)

    void OnStart() override {
        Get<CustomAdvertisingManager>()->SetAdvertisingInfo(std::make_unique<AdvertisingNecessaryGameData>());
        CustomAdvertisingManager::OnVideoAdClosed.Connect(this, AdvertisingNecessaryGameData::CountWatched);
        CustomAdvertisingManager::OnVideoRefused.Connect(this, [](AdActionResultType result) {
            const PopupType popup =
                result == AdActionResultType::NoInternet ? PopupType::NoInternet : PopupType::NoVideo;
            Ref<PopupManager> popups = PopupManager::InstanceIfExist();
            if (popups && popups->HasPopup(popup)) popups->ShowPopup(popup);
        });
    }
};
REGISTER(GameAdvertising)

}  // namespace
