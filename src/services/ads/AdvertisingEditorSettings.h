#pragma once
// What the placeholders for adverts do: assets/settings/AdvertisingEditorSettings.json.

#include "utils/SingletonSceneBehaviour.h"

FLAGS(AdModule, None = 0, RewardedVideo = 1, Interstitial = 2, Banner = 4)

struct VideoSettings {
    RECORD(VideoSettings, fullScreenAdDuration)
    float fullScreenAdDuration = 15;  // seconds until a video counts as watched
};

class AdvertisingEditorSettings : public AssetBackedSingleton<AdvertisingEditorSettings> {
public:
    FIELDS(AdvertisingEditorSettings, AssetBackedSingleton<AdvertisingEditorSettings>, supportedModules,
           videoSettings)

    AdModule supportedModules = AdModule::RewardedVideo;
    VideoSettings videoSettings;
};
