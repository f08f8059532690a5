// Reports the state of the game to the ad services, and counts the ads that were shown.

#include "flow/GameManager.h"
#include "game/match/GameType.h"
#include "meta/StatisticsManager.h"
#include "services/ads/CustomAdvertisingManager.h"
#include "ui/PopupManager.h"
#include "ui/ScreenManager.h"

namespace {

using Profile = StatisticsManager;

// Null while there is no profile, so callers check it before they read or count.
Ref<Profile> Player() {
    return Profile::InstanceIfExist();
}

// Adds one to a counter of the profile through its getter and setter, and returns the new count as
// text for the reports: a stored 4 becomes 5 and gives "5". The profile has to exist, as it isn't
// checked here.
std::string CountUp(int (Profile::*get)() const, void (Profile::*set)(int)) {
    const int count = ((*Player()).*get)() + 1;
    ((*Player()).*set)(count);
    return ToText(count);
}

class AdvertisingNecessaryGameData : public IAdvertisingNecessaryInfo {
public:
    // -1 stands for a missing profile.
    int CurrentPlayerLevel() const override { return Player() ? Player()->LevelNumber() : -1; }
    bool IsInterstitialAllowed() const override {
        return GameManager::Instance()->CurrentGameType != GameType::Multiplayer;
    }
    bool IsInactivityAdAllowed() const override { return ActiveScreen() == GUIScreenType::MenuKestrev; }
    bool IsBannerAllowed() const override {
        return ActiveScreen() == GUIScreenType::Game && !GameManager::Instance()->IsGamePaused();
    }
    // Uses up one skip with each success, so this isn't a mere query: with 2 left, two calls
    // return true and the third returns false.
    bool TrySkipInterstitial() override {
        if (!Player() || Player()->SkipNextInsterstitialAds <= 0) return false;
        --Player()->SkipNextInsterstitialAds;
        return true;
    }
    void Report(const std::string& event) override {
        Profile::SendFirebaseGdAnalytics(event);
        // Every event is passed on above, even without a profile, but only this one also raises
        // the count of interstitials and sends it as a second event.
        if (event != "interstitial_time" || !Player()) return;
        const std::string asked = CountUp(&Profile::InterstitialsShown, &Profile::SetInterstitialsShown);
        Profile::SendFirebaseGdAnalytics("all_interstitial_video_show",
                                         {{"all_interstitial_video_show", asked}});
    }

private:
    static GUIScreenType ActiveScreen() {
        Ref<ScreenManager> screens = ScreenManager::InstanceIfExist();
        // None matches neither screen asked for above, so without a ScreenManager both inactivity
        // ads and banners are refused.
        return screens ? screens->ActiveScreen() : GUIScreenType::None;
    }
};

// Must be on the same object as the CustomAdvertisingManager.
class GameAdvertising : public Component {
public:
    FIELDS(GameAdvertising, Component)

    void OnStart() override {
        // Get must find the manager, because the result is used unchecked. The manager is given
        // ownership of the info object.
        Get<CustomAdvertisingManager>()->SetAdvertisingInfo(std::make_unique<AdvertisingNecessaryGameData>());
        CustomAdvertisingManager::OnAdHide.Connect(this, CountClosed);
        CustomAdvertisingManager::OnVideoAdClosed.Connect(this, CountWatched);
        CustomAdvertisingManager::OnVideoRefused.Connect(this, [](AdActionResultType result) {
            const PopupType popup =
                result == AdActionResultType::NoInternet ? PopupType::NoInternet : PopupType::NoVideo;
            Ref<PopupManager> popups = PopupManager::InstanceIfExist();
            // A refused video is explained only where that popup is available; otherwise the
            // refusal stays silent.
            if (popups && popups->HasPopup(popup)) popups->ShowPopup(popup);
        });
    }

private:
    static void CountClosed(AdModule module, AdActionResultType result) {
        if (!Player()) return;
        // A rewarded video counts only if it succeeded, while an interstitial below counts with
        // any result once it has closed.
        if (module == AdModule::RewardedVideo && result == AdActionResultType::Success)
            Profile::SetUserProperty("video_impressions_count",
                                     CountUp(&Profile::VideosWatched, &Profile::SetVideosWatched));
        if (module == AdModule::Interstitial)
            Profile::SetUserProperty("interstitial_watch_count", CountUp(&Profile::InterstitialsWatched,
                                                                         &Profile::SetInterstitialsWatched));
    }
    static void CountWatched() {
        if (!Player()) return;
        CustomPlayerPrefs::Save();  // at the end of the frame, so including what the video pays for
        Player()->SkipNextInterstitials();
        // A separate counter from VideosWatched, which CountClosed raises on a different event, so
        // the two needn't agree.
        const std::string watched =
            CountUp(&Profile::RewardedVideosWatchedCount, &Profile::SetRewardedVideosWatchedCount);
        Profile::SendFirebaseGdAnalytics("all_rewarded_video_show", {{"all_rewarded_video_show", watched}});
    }
};
REGISTER(GameAdvertising)

}  // namespace
