#pragma once
// The player's consent to analytics: no events are sent before it is settled. The game asks for it once, and
// only where the law requires it. The settings screen can ask again.

#include "framework/ioc/Services.h"
#include "framework/startup/InitializableService.h"
#include "utils/AssetBackedSingleton.h"

ENUM(UserGeography, Unknown = 0, Gdpr = 1, Other = 2)

class PrivacySettings : public AssetBackedSingleton<PrivacySettings> {
public:
    FIELDS(PrivacySettings, AssetBackedSingleton<PrivacySettings>, consentFlowUserGeography)
    // Gdpr: the player is asked for consent. Unknown: counts as no consent. Other: depends on the player's
    // country.
    UserGeography consentFlowUserGeography = UserGeography::Other;
};

class PrivacyService : public Referable, public IPrivacyManager, public IInitializableService {
public:
    static void Describe(Class<PrivacyService>&) {}
    static inline Event<bool> OnConsentChanged;
    static bool IsConsentGiven();
    static bool IsConsentSettled();       // the player has answered or needn't be asked
    static bool IsCmpAvailableForUser();  // true if consent is required

    void InitializeService(IServiceContainer& container, CompleteCallback done,
                           ErrorCallback failed) override;
    bool IsWaitingForPlayer() const override { return isAsking; }
    void ShowCmpWindowFromSettings() { AskForConsent({}); }

private:
    void AskForConsent(const CompleteCallback& answered);
    bool isAsking = false;
};
