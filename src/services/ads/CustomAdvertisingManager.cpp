#include "services/ads/CustomAdvertisingManager.h"

#include "engine/host/Host.h"

REGISTER(CustomAdvertisingManager)

void CustomAdvertisingManager::ShowInterstitial(const std::string& placement,
                                                const std::function<void()>& callback) {
    Host::Report("interstitial_not_available", {{"placement", placement}});
    if (callback) callback();
}

void CustomAdvertisingManager::ShowVideo(const std::function<void(bool)>& callback,
                                         const std::string& placement) {
    Host::Report("video_not_available", {{"placement", placement}});
    if (callback) callback(false);
}
