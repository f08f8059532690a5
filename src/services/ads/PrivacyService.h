#pragma once
// Settles before any back end starts whether the player lets the game keep a record of what he does. Where
// the law wants it, he is asked once; the settings may ask him again.

#include "framework/ioc/Services.h"
#include "framework/startup/InitializableService.h"
#include "utils/AssetBackedSingleton.h"

ENUM(UserGeography, Unknown = 0, Gdpr = 1, Other = 2)

class PrivacySettings : public AssetBackedSingleton<PrivacySettings> {
public:
    FIELDS(PrivacySettings, AssetBackedSingleton<PrivacySettings>, consentFlowUserGeography)
    // In Gdpr he is asked, in Unknown nothing is told. Other leaves that to his country.
    UserGeography consentFlowUserGeography = UserGeography::Other;
};

class PrivacyService : public Referable, public IPrivacyManager, public IInitializableService {
public:
    static void Describe(Class<PrivacyService>&) {}
    static inline Event<bool> OnConsentChanged;
    static bool IsConsentGiven();
    static bool IsConsentSettled();       // he has answered, or lives where nobody must ask him
    static bool IsCmpAvailableForUser();  // whether there is a question

    void InitializeService(IServiceContainer& container, CompleteCallback done,
                           ErrorCallback failed) override;
    bool IsWaitingForPlayer() const override { return isAsking; }
    void ShowCmpWindowFromSettings() { Ask({}); }

private:
    void Ask(const CompleteCallback& answered);
    bool isAsking = false;
};
