#pragma once
// The door to adverts. No network serves any on this device: rewarded videos are placeholders that say so and
// pay all the same, everything else answers at once that there is none.

#include "utils/SingletonSceneBehaviour.h"

class CustomAdvertisingManager : public SingletonSceneBehaviour<CustomAdvertisingManager> {
public:
    FIELDS(CustomAdvertisingManager, SingletonSceneBehaviour<CustomAdvertisingManager>)

    static inline Event<bool> OnVideoAdFinish;  // a video has closed; whether it was watched to its end
    static inline Event<> OnVideoAdClosed;      // one that was

    // Ask before you offer something for a video.
    bool CanShowVideo() const;
    // Answers whether it was watched to its end. The game stands still until then, paused or not.
    void ShowVideo(const std::function<void(bool)>& callback, const std::string& placement);
    // Calls back once the attempt has ended, whatever came of it.
    void ShowInterstitial(const std::string& placement, const std::function<void()>& callback);
    void CreateInactivityTimerAds() {}
    bool IsFullScreenAdShowing() const { return isVideoShowing; }

    void OnDebugGui() override;

private:
    bool isVideoShowing = false;
};
