// The part of StatisticsManager that sends events and user properties to analytics.

#include "game/characters/CharacterNameType.h"
#include "game/match/GameType.h"
#include "game/match/LevelsManager.h"
#include "meta/StatisticsManager.h"
#include "meta/UserPropertiesEventData.h"
#include "services/ads/PrivacyService.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/device/DeviceInfo.h"
#include "ui/BaseKestrevPopup.h"
#include "ui/PopupManager.h"
#include "ui/ScreenManager.h"
#include "utils/StringExtension.h"

// The screen name is set before the event goes out, so that the event falls under the current
// screen. The user properties are refreshed after it.
void StatisticsManager::SendFirebaseGdAnalytics(const std::string& event,
                                                const AnalyticsParameters& parameters,
                                                bool isNeedSetScreenName) {
    if (isNeedSetScreenName) SetAnalyticsScreenName();
    AnalyticsManager::Instance()->SendEventTo(EventLog::ANALYTICS, event, parameters);
    ProcessUserProperties();
}

// Goes to attribution only, without a screen name or a refresh of the user properties.
void StatisticsManager::SendAdjustGdAnalytics(const std::string& event,
                                              const AnalyticsParameters& parameters) {
    AnalyticsManager::Instance()->SendEventTo(EventLog::ATTRIBUTION, event, parameters);
}

void StatisticsManager::SetUserProperty(const std::string& name, const std::string& value) {
    AnalyticsManager::Instance()->SetUserPropertyOf(EventLog::ANALYTICS, name, value);
}

void StatisticsManager::ProcessUserProperties() {
    // Does nothing while no profile exists, so events can still be sent then.
    Ref<StatisticsManager> profile = InstanceIfExist();
    if (!profile) return;
    for (const auto& [name, value] : UserPropertiesEventData::GetData(*profile)) SetUserProperty(name, value);
}

void StatisticsManager::SetAnalyticsScreenName() {
    // Without consent the screen name isn't passed on at all.
    if (!PrivacyService::IsConsentGiven()) return;
    EventLog::SetScreenName(EventLog::ANALYTICS, GetAnalyticsScreenName(), GetAnalyticsScreenClass());
}
std::string StatisticsManager::GetAnalyticsScreenClass() {
    Ref<ScreenManager> screens = ScreenManager::InstanceIfExist();
    return StringExtension::PascalToSnakeCase(
        ToText(screens ? screens->ActiveScreen() : GUIScreenType::None));
}
// An open popup gives the name and the screen below it stays the class. With no popup both are the
// same text.
std::string StatisticsManager::GetAnalyticsScreenName() {
    Ref<PopupManager> popups = PopupManager::InstanceIfExist();
    Ref<BaseKestrevPopup> popup = popups ? popups->ActivePopup() : nullptr;
    return popup ? StringExtension::PascalToSnakeCase(ToText(popup->TypePopup())) : GetAnalyticsScreenClass();
}

AnalyticsParameters StatisticsManager::DictionaryWithMinutesInGame() const {
    // Includes the play time that CountGameTime hasn't stored yet.
    return {{"minutes_in_game", ToText(TotalGameTime().TotalMinutes())}};
}
AnalyticsParameters StatisticsManager::LiveOpsExtendedDictionary() const {
    AnalyticsParameters parameters = LiveOpsBaseDictionary();
    // Adds the current character to the base parameters, replacing a content_type that is already
    // there.
    parameters["content_type"] = StringExtension::PascalToSnakeCase(ToText(LastCharacterNameType()));
    return parameters;
}
// Needs a live LevelsManager, because the instance is used without a check.
std::string StatisticsManager::AnalyticsMatchType() const {
    return StringExtension::PascalToSnakeCase(ToText(LevelsManager::InstanceIfExist()->LastGameType()));
}

void StatisticsManager::TrySendDeviceSpecs() {
    if (CustomPlayerPrefs::GetBool("device_specs_sent")) return;
    AnalyticsParameters specs;
    for (const auto& [name, value] : DeviceInfo::Specifications()) specs[name] = value;
    SendAdjustGdAnalytics("user_device_data", specs);
    // Set after sending, so if the code above doesn't get this far, the next call tries again.
    // Once it is stored, the specifications aren't sent again.
    CustomPlayerPrefs::SetBool("device_specs_sent", true);
}
