/*
 * Builds the overlay panels that stand in for ads and turns the way a panel closes into a result.
 * A button number of 0 or more counts as closed early, a negative one as watched to the end. A
 * rewarded video adds a second panel after the first, and reports Success only when that one has
 * closed too.
 */
#include "services/ads/AdvertisingEditorCanvas.h"

#include "engine/host/Host.h"
#include "engine/host/Overlay.h"
#include "engine/ui/DebugGui.h"
#include "services/ads/AdvertisingEditorSettings.h"
#include "utils/UtilityFunctions.h"

using UtilityFunctions::localizedText;

REGISTER(AdvertisingEditorSettings)

static OverlayPanel MakePanel(const char* message, const char* button) {
    // The two parameters are keys of localized texts, not the texts themselves.
    OverlayPanel panel;
    panel.kind = PanelKind::Fullscreen;
    panel.title = localizedText("ui.ad.title");
    panel.message = localizedText(message);
    panel.buttons = {localizedText(button)};
    return panel;
}

// A placeholder ad. Its text changes each time.
static OverlayPanel MakeAdPanel(const AdModuleSettings& module) {
    constexpr const char* LINES[] = {"ui.ad.text", "ui.ad.text.2", "ui.ad.text.3", "ui.ad.text.4"};
    const Ref<AdvertisingEditorSettings> settings = AdvertisingEditorSettings::Instance();
    OverlayPanel advert = MakePanel(LINES[settings->shown++ % std::size(LINES)], "ui.ad.close");
    advert.seconds = settings->videoSettings.fullScreenAdDuration;
    advert.countdown = localizedText("ui.ad.seconds");
    // A key acts through the button number it stands for: -1 closes the ad as watched, 0 as if its
    // button had been pressed.
    if (DebugGui::IsOn())
        for (const auto& [key, result] : module.hotKeys)
            advert.keys[key] = result == AdActionResultType::Success ? -1 : 0;
    return advert;
}

void AdvertisingEditorCanvas::ShowRewardedVideo(const Hidden& hidden) {
    constexpr double REPEATED_VIDEO_SECONDS = 2;  // from the second ad of a session on
    OverlayPanel video = MakeAdPanel(AdvertisingEditorSettings::Instance()->rewardedVideoModuleSettings);
    video.buttons = {localizedText("ui.ad.skip")};
    // MakeAdPanel has already counted this ad, so shown is 1 during the first one. Interstitials
    // count as well. With the default of 15 seconds, the first ad runs for 15 and a later video
    // for 2; a shorter configured time is kept.
    if (AdvertisingEditorSettings::Instance()->shown > 1)
        video.seconds = std::min(video.seconds, REPEATED_VIDEO_SECONDS);
    video.closed = [hidden](int button) {
        // When the game is ending, no second panel is opened and the video counts as skipped.
        if (button >= 0 || Host::IsOver()) return hidden(AdActionResultType::Skip);
        // This panel waits for the player, so that the game doesn't go on while they look away.
        OverlayPanel end = MakePanel("ui.ad.watched", "ui.ad.collect");
        end.closed = [hidden](int) { hidden(AdActionResultType::Success); };  // also if the player quits now
        Overlay::Show(std::move(end));
    };
    Overlay::Show(std::move(video));
}

void AdvertisingEditorCanvas::ShowInterstitial(const Hidden& hidden) {
    OverlayPanel advert = MakeAdPanel(AdvertisingEditorSettings::Instance()->interstitialModuleSettings);
    advert.buttonDelay = AdvertisingEditorSettings::Instance()->videoSettings.interstitialCloseButtonDelay;
    advert.closed = [hidden](int button) {
        hidden(button >= 0 ? AdActionResultType::Skip : AdActionResultType::Success);
    };
    Overlay::Show(std::move(advert));
}

// The panel gets no buttons and no closed callback, so the caller must keep the returned number to
// remove it.
int AdvertisingEditorCanvas::ShowBanner(const std::string& placement) {
    OverlayPanel banner;
    banner.kind = PanelKind::Banner;
    banner.message = "BANNER: " + placement;
    banner.size = AdvertisingEditorSettings::Instance()->bannerSize;
    banner.anchor = AdvertisingEditorSettings::Instance()->bannerAnchor;
    return Overlay::Show(std::move(banner));
}
