#include "services/ads/CustomAdvertisingManager.h"

#include "engine/host/Host.h"
#include "engine/ui/DebugGui.h"
#include "services/ads/AdvertisingEditorCanvas.h"
#include "services/ads/AdvertisingEditorSettings.h"
#include "sound/AudioManager.h"

REGISTER(CustomAdvertisingManager)

bool CustomAdvertisingManager::CanShowVideo() const {
    return !isVideoShowing &&
           Has(AdvertisingEditorSettings::Instance()->supportedModules, AdModule::RewardedVideo);
}

void CustomAdvertisingManager::ShowVideo(const std::function<void(bool)>& callback,
                                         const std::string& placement) {
    if (!CanShowVideo()) {
        Host::Report("video_not_available", {{"placement", placement}});
        if (callback) callback(false);
        return;
    }
    isVideoShowing = true;
    Ref<AudioManager> audio = AudioManager::InstanceIfExist();
    if (audio) audio->MuteSounds();
    AdvertisingEditorCanvas::ShowRewardedVideo(
        [self = Ref<CustomAdvertisingManager>(this), audio, callback](bool isWatched) {
            if (self) self->isVideoShowing = false;
            if (audio) {
                audio->UnMuteSounds();
                audio->UnMuteMusic();
            }
            OnVideoAdFinish(isWatched);
            if (isWatched) OnVideoAdClosed();
            if (callback) callback(isWatched);
        });
}

void CustomAdvertisingManager::ShowInterstitial(const std::string& placement,
                                                const std::function<void()>& callback) {
    Host::Report("interstitial_not_available", {{"placement", placement}});
    if (callback) callback();
}

void CustomAdvertisingManager::OnDebugGui() {
    const float left = Host::ScreenSize().x - 200;
    if (DebugGui::Button(left, 0, 200, 100, "ShowAdInter")) ShowInterstitial("Default", {});
    if (DebugGui::Button(left, 125, 200, 100, "ShowAdVideo")) ShowVideo({}, "Default");
}
