#include "services/ads/AdvertisingController.h"

#include "services/ads/AdvertisingEditorCanvas.h"
#include "services/analytics/CommonEvents.h"
#include "utils/Scheduler.h"

static constexpr const char* SERVICE_NAME = "editor";

static const AdModuleSettings& SettingsOf(AdModule module) {
    const Ref<AdvertisingEditorSettings> settings = AdvertisingEditorSettings::Instance();
    return module == AdModule::RewardedVideo ? settings->rewardedVideoModuleSettings
                                             : settings->interstitialModuleSettings;
}

void AdvertisingController::Initialize() {
    if (Has(AdvertisingEditorSettings::Instance()->supportedModules, module))
        Load(SettingsOf(module).firstLoadDelay);
}

void AdvertisingController::Load(float delay) {
    const auto loaded = [this, delay] {
        isLoaded = true;
        Report("answer", {{"delay", ToText(delay)}, {"status", "Success"}, {"error_description", ""}});
    };
    Report("request", {});
    if (delay <= 0) return loaded();
    Scheduler::Instance()->CallMethodWithDelay(this, loaded, delay, true);
}

void AdvertisingController::Show(const std::string& placement, const Callback& callback) {
    if (isShowing || !isLoaded) {
        ReportBlocked(placement, isShowing ? "AdIsShowing" : "NoAdAvailable");
        return callback(AdActionResultType::NotAvailable);
    }
    isShowing = true;
    isLoaded = false;
    Report("availability_check",
           {{"ad_availability_status", "True"}, {"placement", placement}, {"error_description", ""}});
    const auto hidden = [self = Ref<AdvertisingController>(this), callback](AdActionResultType result) {
        if (self) self->Hide(result, callback);
    };
    if (module == AdModule::RewardedVideo)
        AdvertisingEditorCanvas::ShowRewardedVideo(hidden);
    else
        AdvertisingEditorCanvas::ShowInterstitial(hidden);
    Report("show",
           {{"delay", "0"}, {"placement", placement}, {"status", "Success"}, {"error_description", ""}});
    ++adCounter;
    OnAdShow(module);
}

void AdvertisingController::Hide(AdActionResultType result, const Callback& callback) {
    isShowing = false;
    Load(SettingsOf(module).reloadDelay);
    OnAdHide(module, result);
    callback(result);
}

void AdvertisingController::ReportBlocked(const std::string& placement, const std::string& reason) {
    Report("availability_check",
           {{"ad_availability_status", "False"}, {"placement", placement}, {"error_description", reason}});
    ++adCounter;
}

void AdvertisingController::Report(const char* what, AnalyticsParameters parameters) {
    parameters["ad_counter"] = ToText(adCounter);
    CommonEvents::SendAd(SERVICE_NAME, module == AdModule::RewardedVideo ? "video" : "interstitial", what,
                         parameters);
}
