/*
 * Compares the installed version with the one on the game's store page and shows a dialog if the
 * store has a newer one. The page is requested once, when the service starts, and its response
 * leads to the comparison. The A/B test settings decide whether the update is demanded or only
 * offered, and the date of the last offer is kept in the preferences.
 */
#include "services/device/Updates.h"

#include "engine/host/Host.h"
#include "engine/host/Overlay.h"
#include "framework/storage/CustomPlayerPrefs.h"
#include "services/device/HttpClient.h"
#include "services/device/ServerResponses.h"
#include "services/device/ServerTime.h"
#include "utils/ExtendedVersion.h"
#include "utils/TargetSettings.h"
#include "utils/UtilityFunctions.h"

INIT_QUEUE_SERVICE(InAppUpdateChecker, 3, InAppUpdateChecker)

static constexpr const char* LAST_OFFER = "lastSoftUpdateDate";
static constexpr int DAYS_BETWEEN_OFFERS = 7;

// Parses a version. Returns nullopt if the text isn't one.
static std::optional<ExtendedVersion> Version(const std::string& text) {
    // The texts come from a web page and from the A/B test's settings, so a failed parse becomes
    // an ordinary result that CompareVersions can test.
    try {
        return ExtendedVersion(text);
    } catch (const std::exception&) {
        return std::nullopt;
    }
}

std::string InAppUpdateChecker::StorePageAddress() {
    HttpRequest page = LoomHttpClient(ServerSettings::Instance()->storePages).Get("/store/apps/details");
    // An empty address must stay empty, because InitializeService takes it as the sign to send
    // nothing.
    if (!page.address.empty())
        HttpRequests::SetParameter(page, "id", TargetSettings::ApplicationIdentifier());
    return page.address;
}

void InAppUpdateChecker::InitializeService(IServiceContainer&, CompleteCallback done, ErrorCallback) {
    HttpRequest page;
    page.address = StorePageAddress();
    page.timeLimit = ServerSettings::Instance()->timeLimit;
    page.sizeLimit = 4 << 20;
    done();
    if (page.address.empty()) return;
    // The language is added only to this request. The address that ShowUpdatePopup opens for the
    // player doesn't contain it.
    HttpRequests::SetParameter(page, "hl", "en");
    Http::Send(page, [self = Ref<InAppUpdateChecker>(this)](const HttpResponse& response) {
        if (self) self->CompareVersions(response);
    });
}

void InAppUpdateChecker::CompareVersions(const HttpResponse& page) {
    const InAppUpdateAbTestData& rules = AbTestData<InAppUpdateAbTestData>();
    const auto store =
        page.status == 200 ? Version(ServerResponses::StoreVersion(page.body).value_or("")) : std::nullopt;
    const auto own = Version(TargetSettings::VersionName()), needed = Version(rules.ForcedUpdateVersion);
    if (!store || !own || !(*own < *store)) return;
    // Don't demand a version that isn't in the store yet.
    if (needed && *own < *needed && !(*store < *needed)) return ShowUpdatePopup(true);
    const TimeSpan sinceOffer = DateTime::Now() - CustomPlayerPrefs::GetDateTime(LAST_OFFER);
    if (rules.IsSoftUpdateEnabled && sinceOffer.Days() >= DAYS_BETWEEN_OFFERS) ShowUpdatePopup(false);
}

void InAppUpdateChecker::ShowUpdatePopup(bool isForced) {
    using UtilityFunctions::localizedText;
    // Saved when the offer appears, not when it is answered, so an offer that the player ignores
    // also starts the interval. Demands leave the date alone.
    if (!isForced) CustomPlayerPrefs::SetDateTime(LAST_OFFER, DateTime::Now());
    OverlayPanel offer;
    offer.title = localizedText("Update your app");
    offer.message = localizedText("Please update your app to enjoy latest features!");
    offer.buttons = {localizedText("Update now")};
    if (!isForced) offer.buttons.push_back(localizedText("Remind later"));
    offer.closed = [self = Ref<InAppUpdateChecker>(this), isForced](int button) {
        // Button 0 is "Update now". Any other result closes the offer, and nothing is opened or
        // shown again once the host is over.
        if (!self || Host::IsOver() || button != 0) return;
        Host::OpenInBrowser(StorePageAddress());
        self->ShowUpdatePopup(isForced);  // ask again, in case the player returns without the update
    };
    Overlay::Show(std::move(offer));
}
