#pragma once
// Entry point for ads. Rewarded videos are placeholders that say so and still grant the reward. Interstitials
// and banners are off, unless assets/settings/AdvertisingEditorSettings.json enables them for testing.

#include "services/ads/AdPlacements.h"
#include "services/ads/AdvertisingController.h"
#include "utils/SingletonSceneBehaviour.h"

// The information about the game that the ad manager needs. Implemented in flow/GameAdvertising.cpp.
class IAdvertisingNecessaryInfo {
public:
    virtual ~IAdvertisingNecessaryInfo() = default;
    virtual int CurrentPlayerLevel() const = 0;
    virtual bool IsInterstitialAllowed() const = 0;  // in the current game type
    virtual bool TrySkipInterstitial() = 0;          // true: skip this ad, as after a rewarded video
    virtual bool IsInactivityAdAllowed() const = 0;  // if the current screen shows ads after inactivity
    virtual bool IsBannerAllowed() const = 0;        // during a match that isn't paused
    // Sends an ad event, such as "video_time", to the game's analytics.
    virtual void Report(const std::string& event) = 0;
};

class CustomAdvertisingManager : public SingletonSceneBehaviour<CustomAdvertisingManager> {
public:
    FIELDS(CustomAdvertisingManager, SingletonSceneBehaviour<CustomAdvertisingManager>)

    static inline Event<AdModule> OnAdShow;
    static inline Event<AdModule, AdActionResultType> OnAdHide;
    static inline Event<AdActionResultType> OnVideoRefused;  // NoInternet or NotAvailable
    static inline Event<bool> OnVideoAdFinish;  // a video has closed; true if it was watched to its end
    static inline Event<> OnVideoAdClosed;      // a video was watched to its end

    // True if a rewarded video can be shown now. Check it before offering a reward for one.
    static bool CanShowVideo();
    // Calls back with true if the video was watched to its end. The game is paused until then.
    void ShowVideo(const std::function<void(bool)>& callback, const std::string& placement);
    // Calls back when the ad has closed, or at once if none is shown.
    void ShowInterstitial(const std::string& placement, const std::function<void()>& callback);
    bool IsFullScreenAdShowing() const { return interstitials.IsShowing() || videos.IsShowing(); }

    using Callback = AdvertisingController::Callback;
    void TryShowAdByModule(AdModule module, const std::string& placement, const Callback& callback);
    bool IsAdModuleByPlacementAvailable(AdModule module, const std::string& placement) const;
    // Ads of a kind are blocked until UnlockAd has been called for every reason given to LockAd.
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
    int banner = 0;  // number of its overlay panel; 0: hidden
};
