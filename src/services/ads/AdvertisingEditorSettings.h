#pragma once
// Settings of the placeholder ads: assets/settings/AdvertisingEditorSettings.json.

#include "services/ads/AdTypes.h"
#include "utils/AssetBackedSingleton.h"

struct AdCloseStatusHotKey {
    RECORD(AdCloseStatusHotKey, hotkey, closeResultType)
    std::string hotkey = "Escape";
    AdActionResultType closeResultType = AdActionResultType::Success;
};

struct AdModuleSettings {
    RECORD(AdModuleSettings, firstLoadDelay, reloadDelay, hotKeys)
    float firstLoadDelay = 1, reloadDelay = 2;     // seconds until an ad is loaded
    std::vector<AdCloseStatusHotKey> hotKeys{{}};  // with --debug: keys that close the ad, and the result
};

struct VideoSettings {
    RECORD(VideoSettings, fullScreenAdDuration, interstitialCloseButtonDelay)
    float fullScreenAdDuration = 15;         // seconds until it counts as watched
    float interstitialCloseButtonDelay = 5;  // seconds until an interstitial can be closed
};

class AdvertisingEditorSettings : public AssetBackedSingleton<AdvertisingEditorSettings> {
public:
    FIELDS(AdvertisingEditorSettings, AssetBackedSingleton<AdvertisingEditorSettings>, supportedModules,
           videoSettings, interstitialModuleSettings, rewardedVideoModuleSettings, bannerSize, bannerAnchor)

    AdModule supportedModules = AdModule::RewardedVideo | AdModule::Interstitial | AdModule::Banner;
    VideoSettings videoSettings;
    AdModuleSettings interstitialModuleSettings, rewardedVideoModuleSettings;
    Vector2 bannerSize{960, 150}, bannerAnchor{0.5f, 0};  // anchor (0, 1): top left
    std::size_t shown = 0;                                // number of ads in this session
};
