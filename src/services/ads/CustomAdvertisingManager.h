#pragma once
// The door to adverts. Rewarded videos are placeholders that say so and pay all the same; adverts that nobody
// asked for are off, unless assets/settings/AdvertisingEditorSettings.json turns them on to try them out.

#include "services/ads/AdPlacements.h"
#include "services/ads/AdvertisingController.h"
#include "utils/SingletonSceneBehaviour.h"

// What the door has to know of the game. Whoever directs it tells.
class IAdvertisingNecessaryInfo {
public:
    virtual ~IAdvertisingNecessaryInfo() = default;
    virtual int CurrentPlayerLevel() const = 0;
    virtual bool IsInterstitialAllowed() const = 0;  // in this kind of match
    virtual bool TrySkipInterstitial() = 0;          // one is spared, as after a rewarded video
    virtual bool IsIdlePlace() const = 0;            // where the player may be left waiting
    virtual bool IsBannerPlace() const = 0;          // a duel that goes on
    // "video_time", "video_request" and so on, as the game's own events.
    virtual void Report(const std::string& event) = 0;
};

class CustomAdvertisingManager : public SingletonSceneBehaviour<CustomAdvertisingManager> {
public:
    FIELDS(CustomAdvertisingManager, SingletonSceneBehaviour<CustomAdvertisingManager>)

    static inline Event<AdModule> OnAdShow;
    static inline Event<AdModule, AdActionResultType> OnAdHide;
    static inline Event<AdActionResultType> OnVideoRefused;  // NoInternet or NotAvailable
    static inline Event<bool> OnVideoAdFinish;  // a video has closed; whether it was watched to its end
    static inline Event<> OnVideoAdClosed;      // one that was

    // Ask before you offer something for a video. Never without adverts.
    static bool CanShowVideo();
    // Answers whether it was watched to its end. The game stands still until then, paused or not.
    void ShowVideo(const std::function<void(bool)>& callback, const std::string& placement);
    // Calls back once the attempt has ended, whatever came of it.
    void ShowInterstitial(const std::string& placement, const std::function<void()>& callback);
    bool IsFullScreenAdShowing() const { return interstitials.IsShowing() || videos.IsShowing(); }

    using Callback = AdvertisingController::Callback;
    void TryShowAdByModule(AdModule module, const std::string& placement, const Callback& callback);
    bool IsAdModuleByPlacementAvailable(AdModule module, const std::string& placement) const;
    // For as long as there is a reason, none of the module shows.
    void LockAd(AdModule module, const std::string& reason);
    void UnlockAd(AdModule module, const std::string& reason);

    void SetAdvertisingInfo(std::unique_ptr<IAdvertisingNecessaryInfo> newInfo) { info = std::move(newInfo); }
    void CreateInactivityTimerAds() { countsInactivity = true; }
    float InactivityTime() const { return inactivityTime; }

    void OnWake() override;
    void OnFrame() override;
    void OnAppPause(bool isPaused) override;

private:
    void CustomGUI_OnDebugGUI();
    void FillPlacements();
    void Report(const std::string& event);
    bool IsDelayEnded() const;
    AdvertisingController& ControllerOf(AdModule module);
    void UpdateBannerVisibility();
    void Controller_OnAdShow(AdModule module);
    void Controller_OnAdHide(AdModule module, AdActionResultType result);

    AdvertisingController interstitials{AdModule::Interstitial}, videos{AdModule::RewardedVideo},
        banners{AdModule::Banner};
    AdPlacementsController placements;
    Dictionary<AdModule, std::vector<std::string>> lockAdReasons;
    std::unique_ptr<IAdvertisingNecessaryInfo> info;
    std::optional<DateTime> lastAdClosed;
    float inactivityTime = 0, nextInactivityCheck = 0;
    bool countsInactivity = false;
    int banner = 0;  // the panel's number while there is one
};
