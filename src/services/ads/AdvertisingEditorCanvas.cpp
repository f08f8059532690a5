#include "services/ads/AdvertisingEditorCanvas.h"

#include "engine/host/Host.h"
#include "engine/host/Overlay.h"
#include "utils/UtilityFunctions.h"

using UtilityFunctions::localizedText;

REGISTER(AdvertisingEditorSettings)

static OverlayPanel Panel(const char* message, const char* button) {
    OverlayPanel panel;
    panel.kind = "fullscreen";
    panel.title = localizedText("ui.ad.title");
    panel.message = localizedText(message);
    panel.buttons = {localizedText(button)};
    return panel;
}

void AdvertisingEditorCanvas::ShowRewardedVideo(const Hidden& hidden) {
    OverlayPanel video = Panel("ui.ad.text", "ui.ad.close");
    video.seconds = AdvertisingEditorSettings::Instance()->videoSettings.fullScreenAdDuration;
    video.closed = [hidden](int button) {
        if (button >= 0 || Host::IsOver()) return hidden(AdActionResultType::Skip);
        // Whoever looked away comes back to this, and not into the middle of a duel.
        OverlayPanel end = Panel("ui.ad.watched", "ui.ad.collect");
        end.closed = [hidden](int) {
            hidden(Host::IsOver() ? AdActionResultType::Skip : AdActionResultType::Success);
        };
        Overlay::Show(std::move(end));
    };
    Overlay::Show(std::move(video));
}

void AdvertisingEditorCanvas::ShowInterstitial(const Hidden& hidden) {
    const VideoSettings& settings = AdvertisingEditorSettings::Instance()->videoSettings;
    OverlayPanel advert = Panel("ui.ad.text", "ui.ad.close");
    advert.seconds = settings.fullScreenAdDuration;
    advert.buttonsAfter = settings.interstitialCloseButtonDelay;
    advert.closed = [hidden](int button) {
        hidden(button >= 0 ? AdActionResultType::Skip : AdActionResultType::Success);
    };
    Overlay::Show(std::move(advert));
}

int AdvertisingEditorCanvas::ShowBanner(const std::string& placement) {
    OverlayPanel banner;
    banner.kind = "banner";
    banner.message = "BANNER: " + placement;
    return Overlay::Show(std::move(banner));
}
