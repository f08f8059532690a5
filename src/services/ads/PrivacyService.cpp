/*
 * Works out whether the player must be asked for consent, asks if so, and stores the answer. A
 * configured geography, or failing that the stored country code, gives the default, and a stored
 * answer overrides it. At startup the completion callback is held back until the panel is
 * answered. Each answer also fires OnConsentChanged, through which AnalyticsProcessor updates its
 * back ends.
 */
#include "services/ads/PrivacyService.h"

#include "engine/host/Host.h"
#include "engine/host/Overlay.h"
#include "framework/storage/CustomPlayerPrefs.h"
#include "services/device/ServerTime.h"
#include "utils/UtilityFunctions.h"

REGISTER(PrivacySettings)
INIT_QUEUE_SERVICE(PrivacyService, -150, IPrivacyManager)

static constexpr const char *WAS_ASKED = "[max] isFirstCmpPopupShown", *CONSENT_KEY = "is_consent_given";

// The player's country is only known from the geo server. If there is none, consentFlowUserGeography applies
// as it is: by default, the game doesn't ask for consent.
static UserGeography Geography() {
    // The spaces matter, because the lookup is a plain substring search: without them, "tb" would
    // be found inside "at be".
    constexpr std::string_view GDPR_COUNTRIES =
        "at be bg ch cy cz de dk ee es fi fr gb gr hr hu ie is it li lt lu lv mt nl no pl pt ro se si sk";
    const UserGeography geography = PrivacySettings::Instance()->consentFlowUserGeography;
    if (geography != UserGeography::Other || ServerSettings::Instance()->geoServer.empty()) return geography;
    const std::string country = ToLower(CustomPlayerPrefs::GetString("country_code"));
    if (country.empty()) return UserGeography::Unknown;  // at the first start
    return GDPR_COUNTRIES.find(country) == GDPR_COUNTRIES.npos ? UserGeography::Other : UserGeography::Gdpr;
}

bool PrivacyService::IsCmpAvailableForUser() {
    return Geography() == UserGeography::Gdpr;
}

bool PrivacyService::IsConsentGiven() {
    // Without a stored answer, Other counts as consent, while Gdpr and Unknown count as refusal.
    return CustomPlayerPrefs::GetBool(CONSENT_KEY, Geography() == UserGeography::Other);
}

bool PrivacyService::IsConsentSettled() {
    // Tests that an answer exists, not what it is: declining settles the question too. Unknown
    // without an answer stays unsettled, so events keep queuing.
    return CustomPlayerPrefs::HasKey(CONSENT_KEY) || Geography() == UserGeography::Other;
}

void PrivacyService::InitializeService(IServiceContainer&, CompleteCallback done, ErrorCallback) {
    if (IsCmpAvailableForUser() && !CustomPlayerPrefs::GetBool(WAS_ASKED)) return AskForConsent(done);
    done();
}

void PrivacyService::AskForConsent(const CompleteCallback& answered) {
    if (std::exchange(isAsking, true)) return;
    using UtilityFunctions::localizedText;
    OverlayPanel question;
    question.title = localizedText("ui.consent.title");
    question.message = localizedText("ui.consent.text");
    question.buttons = {localizedText("ui.consent.accept"), localizedText("ui.consent.decline")};
    question.closed = [self = Ref<PrivacyService>(this), answered](int button) {
        if (!self) return;
        self->isAsking = false;
        if (Host::IsOver()) return;  // no answer: the next start asks again
        CustomPlayerPrefs::SetBool(WAS_ASKED, true);
        CustomPlayerPrefs::SetBool(CONSENT_KEY, button == 0, true);
        // Fired after both values are stored, so that listeners which read the settings already
        // see the new answer.
        OnConsentChanged(button == 0);
        if (answered) answered();
    };
    Overlay::Show(std::move(question));
}
