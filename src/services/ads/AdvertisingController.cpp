/*
 * Runs a repeating cycle for one kind of ad: load after a delay, show, hide, load again.
 * Initialize starts it. Show uses up the loaded ad and gives the canvas a callback that leads to
 * Hide, which begins the next load before listeners and the caller hear the result.
 */
#include "services/ads/AdvertisingController.h"

#include "services/ads/AdvertisingEditorCanvas.h"
#include "services/ads/AdvertisingEditorSettings.h"
#include "services/analytics/CommonEvents.h"
#include "utils/Scheduler.h"

static constexpr const char *SERVICE_NAME = "editor", *UNIT = "adIdentifier";

static const AdModuleSettings& SettingsOf(AdModule module) {
    const Ref<AdvertisingEditorSettings> settings = AdvertisingEditorSettings::Instance();
    return module == AdModule::RewardedVideo ? settings->rewardedVideoModuleSettings
                                             : settings->interstitialModuleSettings;
}

static bool IsSupported(AdModule module) {
    return Has(AdvertisingEditorSettings::Instance()->supportedModules, module);
}

void AdvertisingController::Initialize() {
    // An unsupported kind never starts the cycle: isLoaded stays false, so Show refuses each
    // request.
    if (IsSupported(module)) Load(SettingsOf(module).firstLoadDelay);
}

void AdvertisingController::Load(float delay) {
    const auto loaded = [this, delay] {
        isLoaded = true;
        Report(
            "answer",
            {{"delay", ToText(delay)}, {"unit_id", UNIT}, {"status", "Success"}, {"error_description", ""}});
    };
    // Sent before the delay is looked at, so "request" precedes "answer" even when the ad loads at
    // once.
    Report("request", {{"unit_id", UNIT}});
    if (delay <= 0) return loaded();
    LaterInRealTime(this, delay, loaded);
}

void AdvertisingController::Show(const std::string& placement, const Callback& callback) {
    // Both cases give the caller NotAvailable; only the report tells them apart.
    if (isShowing || !isLoaded) {
        ReportBlocked(placement, isShowing ? "AdIsShowing" : "NoAdAvailable");
        return callback(AdActionResultType::NotAvailable);
    }
    // Both flags change before the panel opens, so a second Show during the ad is refused.
    isShowing = true;
    isLoaded = false;
    Report("availability_check",
           {{"ad_availability_status", "True"}, {"placement", placement}, {"error_description", ""}});
    // The callback is captured by copy, because the ad may close after Show has returned.
    const auto hidden = [self = Ref<AdvertisingController>(this), callback](AdActionResultType result) {
        if (self) self->Hide(result, callback);
    };
    if (module == AdModule::RewardedVideo)
        AdvertisingEditorCanvas::ShowRewardedVideo(hidden);
    else
        AdvertisingEditorCanvas::ShowInterstitial(hidden);
    ReportShown(placement);
    OnAdShow(module);
}

void AdvertisingController::Hide(AdActionResultType result, const Callback& callback) {
    isShowing = false;
    // With a delay of 0 or less, the next ad is loaded before the listeners below run. They and
    // the callback already see isShowing as false.
    Load(SettingsOf(module).reloadDelay);
    OnAdHide(module, result);
    callback(result);
}

void AdvertisingController::ReportShown(const std::string& placement) {
    Report("show", {{"delay", "0"},
                    {"placement", placement},
                    {"unit_id", UNIT},
                    {"status", "Success"},
                    {"error_description", ""}});
    // Raised after the report, so that "availability_check" and "show" of one attempt carry the
    // same number: 1 for both at first, then 2.
    ++adCounter;
}

void AdvertisingController::ReportBlocked(const std::string& placement, const std::string& reason) {
    // Returning here also leaves adCounter as it is.
    if (!IsSupported(module)) return;  // this kind of ad is switched off
    Report("availability_check",
           {{"ad_availability_status", "False"}, {"placement", placement}, {"error_description", reason}});
    ++adCounter;
}

void AdvertisingController::Report(const char* action, const AnalyticsParameters& parameters) const {
    CommonEvents::SendAd(SERVICE_NAME, module, action, parameters, adCounter);
}
