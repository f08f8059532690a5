#pragma once
// What the placeholders for adverts do: assets/settings/AdvertisingEditorSettings.json.

#include "services/ads/AdTypes.h"
#include "utils/AssetBackedSingleton.h"

struct AdCloseStatusHotKey {
    RECORD(AdCloseStatusHotKey, hotkey, closeResultType)
    std::string hotkey = "Escape";
    AdActionResultType closeResultType = AdActionResultType::Success;
};

struct AdModuleSettings {
    RECORD(AdModuleSettings, firstLoadDelay, reloadDelay, hotKeys)
    float firstLoadDelay = 1, reloadDelay = 2;     // seconds until there is another one
    std::vector<AdCloseStatusHotKey> hotKeys{{}};  // under --debug: what ends it at once, and how
};

struct VideoSettings {
    RECORD(VideoSettings, fullScreenAdDuration, interstitialCloseButtonDelay)
    float fullScreenAdDuration = 15;         // seconds until it counts as watched
    float interstitialCloseButtonDelay = 5;  // one that nobody asked for can be closed from then on
};

class AdvertisingEditorSettings : public AssetBackedSingleton<AdvertisingEditorSettings> {
public:
    FIELDS(AdvertisingEditorSettings, AssetBackedSingleton<AdvertisingEditorSettings>, supportedModules,
           videoSettings, interstitialModuleSettings, rewardedVideoModuleSettings, bannerSize, bannerAnchor)

    AdModule supportedModules = AdModule::RewardedVideo | AdModule::Interstitial | AdModule::Banner;
    VideoSettings videoSettings;
    AdModuleSettings interstitialModuleSettings, rewardedVideoModuleSettings;
    Vector2 bannerSize{960, 150}, bannerAnchor{0.5f, 0};  // (0, 1): at the top on the left
    std::size_t shown = 0;                                // in this session
};
