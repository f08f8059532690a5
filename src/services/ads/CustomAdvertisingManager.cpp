/*
 * Decides when ads may be shown and connects the ad controllers with the rest of the game.
 * Requests for full-screen ads, from game code or from the automatic triggers here, go through
 * TryShowAdByModule, which checks the placement's conditions and then hands over to the
 * controller. The controller's show and hide events come back to this class, which mutes the
 * sounds, notes the closing time and passes the events on. Banners have no such cycle: they are
 * compared with their conditions in each frame.
 */
#include "services/ads/CustomAdvertisingManager.h"

#include "engine/core/Clock.h"
#include "engine/host/Host.h"
#include "engine/host/Overlay.h"
#include "engine/input/Input.h"
#include "engine/ui/DebugGui.h"
#include "framework/startup/InitializableService.h"
#include "services/ads/AdvertisingEditorCanvas.h"
#include "services/ads/AdvertisingEditorSettings.h"
#include "services/ads/InGameAbTestData.h"
#include "services/device/Reachability.h"
#include "services/experiments/AbTestData.h"
#include "sound/AudioManager.h"
#include "sound/ChangeSoundStateEvent.h"
#include "utils/CustomGUI.h"
#include "utils/Scheduler.h"

INIT_QUEUE_SERVICE(CustomAdvertisingManager, 4, CustomAdvertisingManager)

using Rules = InGameAbTestDataKestrev;

void CustomAdvertisingManager::OnWake() {
    SingletonSceneBehaviour::OnWake();
    CustomGUI::OnDebugGUI.Connect(this, &CustomAdvertisingManager::CustomGUI_OnDebugGUI);
    // This only stores the conditions. They are evaluated at each query, so info may still be null
    // here.
    FillPlacements();
    // The banners controller is left out, since it loads nothing and is only used to send reports.
    for (AdvertisingController* controller : {&interstitials, &videos}) {
        controller->OnAdShow.Connect(this, &CustomAdvertisingManager::Controller_OnAdShow);
        controller->OnAdHide.Connect(this, &CustomAdvertisingManager::Controller_OnAdHide);
        controller->Initialize();
    }
}

// ------------------------------------------------------------------------------------------------ placements

void CustomAdvertisingManager::FillPlacements() {
    // The condition's name matters: TryShowAdByModule takes the obstacle "Default" to mean that
    // there was no ad to show, and reports it to analytics. A lock set by LockAd fails under the
    // same name.
    const auto isReady = [this](AdModule module) {
        return AdAvailabilityParameter{"Default", [this, module] {
                                           return lockAdReasons.Get(module).empty() &&
                                                  ControllerOf(module).IsAvailable();
                                       }};
    };
    placements.Add(AdModule::RewardedVideo, "Default", {isReady(AdModule::RewardedVideo)});
    placements.Add(AdModule::Banner, "Default",
                   {{"Default",
                     [this] {
                         const AdModule shown = AdvertisingEditorSettings::Instance()->supportedModules;
                         return Has(shown, AdModule::Banner) && lockAdReasons.Get(AdModule::Banner).empty() &&
                                info && info->IsBannerAllowed();
                     }},
                    {"MinLevelForBannerShowing", [this] {
                         // info needs no check here: the condition before this one fails if it is
                         // null, and BlockedBy stops at the first failure. The limit itself is
                         // excluded: with a limit of 5, banners start at level 6.
                         return info->CurrentPlayerLevel() > AbTestData<Rules>().minLevelForBannerShowing;
                     }}});
    // isReady comes last, so "Default" is the obstacle only when all the other conditions are met.
    // A refusal by one of those keeps its own name and stays out of analytics.
    placements.Add(AdModule::Interstitial, "Default",
                   {{"DelayBetweenInterstitials", [this] { return IsDelayEnded(); }},
                    {"MinLevelForIntestitialShowing",
                     [this] {
                         return info && info->CurrentPlayerLevel() >
                                            AbTestData<Rules>().minLevelForInterstitialShowing;
                     }},
                    {"GameType", [this] { return info && info->IsInterstitialAllowed(); }},
                    isReady(AdModule::Interstitial)});
    // "Default" must have been added by now, because its conditions are copied here. The two
    // conditions given here are checked before the four inherited ones.
    placements.Add(
        AdModule::Interstitial, "Inactivity",
        {{"InactivityInterstitialAvailable",
          [] { return AbTestData<Rules>().isNeedShowInactivityInterstitial; }},
         {"DelayBetweenInactivityInterstitials",
          [this] { return inactivityTime >= AbTestData<Rules>().delayBetweenInactivityInterstitials; }}},
        "Default");

    // Pairs each placement with the rule that switches it on. A pointer to the member is stored
    // instead of its value, so the rule is looked up at each query.
    const std::pair<const char*, bool Rules::*> switched[] = {
        {"AfterWin", &Rules::isNeedShowWinInterstitial},
        {"AfterLose", &Rules::isNeedShowLoseInterstitial},
        {"AppFocus", &Rules::isNeedShowAppFocusInterstitial},
        {"ReturnFromSettings", &Rules::isNeedShowReturnFromSettingsInterstitial},
        {"ReturnFromAchievements", &Rules::isNeedShowReturnFromAchievementsInterstitial},
        {"ReturnFromDailyGift", &Rules::isNeedShowReturnFromDailyGiftInterstitial},
        {"ReturnFromShop", &Rules::isNeedShowReturnFromShopInterstitial},
        {"AfterVersusScreen", &Rules::isNeedShowAfterVersusScreenInterstitial}};
    // The placement's name also serves as the name of its condition, so BlockedBy returns
    // "AfterWin" when that placement is switched off.
    for (const auto& [name, isOn] : switched)
        placements.Add(AdModule::Interstitial, name,
                       {{name, [isOn = isOn] { return AbTestData<Rules>().*isOn; }}}, "Default");
}

// True if the last full-screen ad was closed long enough ago.
bool CustomAdvertisingManager::IsDelayEnded() const {
    // Until an ad has closed, there is no time to measure from, so the first interstitial doesn't
    // have to wait. Rewarded videos set lastAdClosed too and so delay the next interstitial.
    return !lastAdClosed ||
           (DateTime::Now() - *lastAdClosed).TotalSeconds() >= AbTestData<Rules>().delayBetweenInterstitials;
}

AdvertisingController& CustomAdvertisingManager::ControllerOf(AdModule module) {
    // Only meant for full-screen ads: any module other than RewardedVideo gets the interstitials,
    // so banners must be handled before this call.
    return module == AdModule::RewardedVideo ? videos : interstitials;
}

bool CustomAdvertisingManager::IsAdModuleByPlacementAvailable(AdModule module,
                                                              const std::string& placement) const {
    // The same two checks decide in TryShowAdByModule. As they include open full-screen ads, a
    // banner also counts as unavailable while one is showing.
    return !IsFullScreenAdShowing() && !placements.GetPlacement(module, placement).BlockedBy();
}

void CustomAdvertisingManager::LockAd(AdModule module, const std::string& reason) {
    // Reasons aren't merged: if the same one is locked twice, it must be unlocked twice.
    lockAdReasons[module].push_back(reason);
}
void CustomAdvertisingManager::UnlockAd(AdModule module, const std::string& reason) {
    auto& reasons = lockAdReasons[module];
    // Removes a single entry, and does nothing if the reason isn't in the list.
    if (auto found = std::ranges::find(reasons, reason); found != reasons.end()) reasons.erase(found);
}

// --------------------------------------------------------------------------------------------------- showing

void CustomAdvertisingManager::TryShowAdByModule(AdModule module, const std::string& placement,
                                                 const Callback& callback) {
    // A banner isn't requested from a controller. Its visibility is brought up to date, and the
    // result says whether it is on screen afterwards.
    if (module == AdModule::Banner) {
        UpdateBannerVisibility();
        return callback(banner ? AdActionResultType::Success : AdActionResultType::NotAvailable);
    }
    AdvertisingController& controller = ControllerOf(module);
    const char* obstacle = placements.GetPlacement(module, placement).BlockedBy();
    if (!IsFullScreenAdShowing() && !obstacle) return controller.Show(placement, callback);
    // Analytics only gets a report if there was no ad to show, not if the placement's conditions forbade it.
    const bool isReachable = ReachabilityHandler::IsReachable();
    // obstacle is null here only if the other kind of full-screen ad is open, because an open ad
    // makes its own kind unavailable. The comparison needs string_view to compare the text and not
    // the pointers. Of several causes, the missing connection is reported first, then the open ad.
    if (!obstacle || std::string_view(obstacle) == "Default")
        controller.ReportBlocked(placement, !isReachable              ? "BlockedBy_NoInternet"
                                            : IsFullScreenAdShowing() ? "BlockedBy_AdIsShowing"
                                                                      : "BlockedBy_NoAdAvailable");
    Host::Report("AdRefused", {{"module", ToText(module)}, {"placement", placement}});
    // The connection alone decides the result: offline, the caller gets NoInternet even if a
    // condition of the placement was the obstacle.
    callback(isReachable ? AdActionResultType::NotAvailable : AdActionResultType::NoInternet);
}

bool CustomAdvertisingManager::CanShowVideo() {
    // Without a manager there is no video to offer, so the answer is false.
    Ref<CustomAdvertisingManager> ads = InstanceIfExist();
    return ads && ads->IsAdModuleByPlacementAvailable(AdModule::RewardedVideo, "Default");
}

void CustomAdvertisingManager::ShowVideo(const std::function<void(bool)>& callback,
                                         const std::string& placement) {
    Report("video_time");
    TryShowAdByModule(AdModule::RewardedVideo, placement, [this, callback](AdActionResultType result) {
        if (result != AdActionResultType::NoInternet) Report("video_request");
        if (result == AdActionResultType::NoInternet || result == AdActionResultType::NotAvailable)
            OnVideoRefused(result);
        const bool isWatched = result == AdActionResultType::Success;
        // For a watched video, OnVideoAdFinish has already been sent by Controller_OnAdHide. This
        // event follows, and the caller's callback comes last.
        if (isWatched) OnVideoAdClosed();
        if (callback) callback(isWatched);
    });
}

void CustomAdvertisingManager::ShowInterstitial(const std::string& placement,
                                                const std::function<void()>& callback) {
    const auto goOn = [callback] {
        if (callback) callback();
    };
    // The callback must run on this path too, since the caller continues from there. A skipped ad
    // sends none of the reports below.
    if (!info || info->TrySkipInterstitial()) return goOn();
    Report("interstitial_time");
    TryShowAdByModule(AdModule::Interstitial, placement, [this, goOn](AdActionResultType result) {
        if (result != AdActionResultType::NotAvailable) Report("interstitial_request");
        goOn();
    });
}

// Shows the banner below the match, or hides it if its conditions aren't met or a full-screen ad is open.
void CustomAdvertisingManager::UpdateBannerVisibility() {
    const bool isAllowed = IsAdModuleByPlacementAvailable(AdModule::Banner, "Default");
    // Does nothing while the banner is already in the wanted state. This makes the call in each
    // frame harmless and sends the events and reports only when the banner appears or disappears.
    if (isAllowed == (banner != 0)) return;
    if (isAllowed) {
        banner = AdvertisingEditorCanvas::ShowBanner("Default");
        banners.ReportShown("Default");
        Report("banner_show");
        OnAdShow(AdModule::Banner);
    } else {
        // exchange sets banner to 0 before Close runs, so the banner already counts as hidden for
        // Close and for the listeners of OnAdHide.
        Overlay::Close(std::exchange(banner, 0));
        OnAdHide(AdModule::Banner, AdActionResultType::Success);
    }
}

// Mutes or unmutes all sounds, including those that start while the ad is open.
static void SetSoundsMuted(bool isMuted) {
    EventDispatcher::Dispatch(ChangeSoundStateEvent(isMuted, "AdvertisingManager"));
}

void CustomAdvertisingManager::Controller_OnAdShow(AdModule module) {
    SetSoundsMuted(true);
    if (Ref<AudioManager> audio = AudioManager::InstanceIfExist()) audio->MuteSounds();
    Report(module == AdModule::RewardedVideo ? "video_show" : "interstitial_show");
    OnAdShow(module);
}

void CustomAdvertisingManager::Controller_OnAdHide(AdModule module, AdActionResultType result) {
    // Set before the events go out, so that a listener asking for an interstitial right away is
    // already held back by the delay.
    lastAdClosed = DateTime::Now();
    SetSoundsMuted(false);
    if (Ref<AudioManager> audio = AudioManager::InstanceIfExist()) {
        audio->UnMuteSounds();
        audio->UnMuteMusic();
    }
    OnAdHide(module, result);
    // Comes after the general OnAdHide, and only for videos. The callback given to ShowVideo runs
    // later still, once the controller's event is done.
    if (module == AdModule::RewardedVideo) OnVideoAdFinish(result == AdActionResultType::Success);
}

void CustomAdvertisingManager::Report(const std::string& event) {
    // Until SetAdvertisingInfo has supplied an object, events are dropped.
    if (info) info->Report(event);
}

// -------------------------------------------------------------------------------------------- automatic ads

void CustomAdvertisingManager::OnAppPause(bool isPaused) {
    if (isPaused) return;
    // Left to the scheduler instead of being shown from within the pause handler. "Background"
    // isn't one of the placements added above, so the conditions of "Default" apply. The direct
    // call also passes by TrySkipInterstitial and the reports of ShowInterstitial.
    LaterInRealTime(this, 0, [this] {
        TryShowAdByModule(AdModule::Interstitial, "Background", [](AdActionResultType) {});
    });
}

// Shows an ad in the menu if the player has been inactive for a while.
void CustomAdvertisingManager::OnFrame() {
    // The conditions can change without an event, for example through a lock, a pause or a new
    // level, so they are checked in each frame.
    UpdateBannerVisibility();
    if (!Input::Touches().empty()) {
        inactivityTime = nextInactivityCheck = 0;
    } else if (countsInactivity && !IsFullScreenAdShowing() && info && info->IsInactivityAdAllowed()) {
        // The time only grows while all the conditions above hold. Otherwise it stands still, and
        // only a touch or the end of an attempt sets it back to 0.
        inactivityTime += Clock::DeltaTime();
        if (inactivityTime < nextInactivityCheck) return;
        // Limits the check to about once per second: if the first one happens at 0.02 seconds, the
        // next is due at 1.02.
        nextInactivityCheck = inactivityTime + 1;
        // Asking first avoids a refusal in TryShowAdByModule, which would send a report each
        // second until the ad is due.
        if (!IsAdModuleByPlacementAvailable(AdModule::Interstitial, "Inactivity")) return;
        // The callback runs when the ad has closed, so the next period of inactivity is counted
        // from then on.
        TryShowAdByModule(AdModule::Interstitial, "Inactivity",
                          [this](AdActionResultType) { inactivityTime = nextInactivityCheck = 0; });
    }
}

void CustomAdvertisingManager::CustomGUI_OnDebugGUI() {
    // Places the buttons, 200 wide, at the right edge: on a screen 1080 wide, they start at 880.
    const float left = Host::ScreenSize().x - 200;
    // The empty callbacks are allowed, as both methods test them before the call.
    if (DebugGui::Button(left, 0, 200, 100, "ShowAdInter")) ShowInterstitial("Default", {});
    if (DebugGui::Button(left, 125, 200, 100, "ShowAdVideo")) ShowVideo({}, "Default");
}
