#pragma once
// The door to adverts. There is no ad network on this device: every request is answered at once, and says so.

#include "utils/SingletonSceneBehaviour.h"

class CustomAdvertisingManager : public SingletonSceneBehaviour<CustomAdvertisingManager> {
public:
    FIELDS(CustomAdvertisingManager, SingletonSceneBehaviour<CustomAdvertisingManager>)

    // Calls back once the attempt has ended, whatever came of it.
    void ShowInterstitial(const std::string& placement, const std::function<void()>& callback);
    // Whether it was watched to its end.
    void ShowVideo(const std::function<void(bool)>& callback, const std::string& placement);
    bool CanShowVideo() const { return false; }  // ask before you offer something for one
    void CreateInactivityTimerAds() {}
    bool IsFullScreenAdShowing() const { return false; }
};
