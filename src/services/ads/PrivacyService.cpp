#include "services/ads/PrivacyService.h"

#include "engine/host/Host.h"
#include "engine/host/Overlay.h"
#include "framework/storage/CustomPlayerPrefs.h"
#include "utils/UtilityFunctions.h"

REGISTER(PrivacySettings)
INIT_QUEUE_SERVICE(PrivacyService, -150, IPrivacyManager)

static constexpr const char *WAS_ASKED = "[max] isFirstCmpPopupShown", *ANSWER = "is_consent_given";

bool PrivacyService::IsCmpAvailableForUser() {
    return PrivacySettings::Instance()->consentFlowUserGeography == UserGeography::Gdpr;
}

bool PrivacyService::IsConsentGiven() {
    const UserGeography geography = PrivacySettings::Instance()->consentFlowUserGeography;
    return CustomPlayerPrefs::GetBool(ANSWER, geography == UserGeography::Other);
}

void PrivacyService::InitializeService(IServiceContainer&, CompleteCallback done, ErrorCallback) {
    if (IsCmpAvailableForUser() && !CustomPlayerPrefs::GetBool(WAS_ASKED)) return Ask(done);
    done();
}

void PrivacyService::Ask(const CompleteCallback& answered) {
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
        CustomPlayerPrefs::SetBool(ANSWER, button == 0, true);
        OnConsentChanged(button == 0);
        if (answered) answered();
    };
    Overlay::Show(std::move(question));
}
