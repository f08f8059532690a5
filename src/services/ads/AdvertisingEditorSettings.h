#pragma once
// What the placeholders for adverts do: assets/settings/AdvertisingEditorSettings.json.

#include "utils/SingletonSceneBehaviour.h"

FLAGS(AdModule, None = 0, RewardedVideo = 1, Interstitial = 2, Banner = 4)
ENUM(AdActionResultType, Error = 0, Success = 1, Skip = 2, NoInternet = 3, NotAvailable = 4)

struct AdModuleSettings {
    RECORD(AdModuleSettings, firstLoadDelay, reloadDelay)
    float firstLoadDelay = 1, reloadDelay = 2;  // seconds until there is another one
};

struct VideoSettings {
    RECORD(VideoSettings, fullScreenAdDuration, interstitialCloseButtonDelay)
    float fullScreenAdDuration = 15;         // seconds until it counts as watched
    float interstitialCloseButtonDelay = 5;  // one that nobody asked for can be closed from then on
};

class AdvertisingEditorSettings : public AssetBackedSingleton<AdvertisingEditorSettings> {
public:
    FIELDS(AdvertisingEditorSettings, AssetBackedSingleton<AdvertisingEditorSettings>, supportedModules,
           videoSettings, interstitialModuleSettings, rewardedVideoModuleSettings)

    AdModule supportedModules = AdModule::RewardedVideo | AdModule::Interstitial | AdModule::Banner;
    VideoSettings videoSettings;
    AdModuleSettings interstitialModuleSettings, rewardedVideoModuleSettings;
    std::size_t shown = 0;  // in this session
};
