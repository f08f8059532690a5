/*
 * Gathers what analytics should know about a player into one list of text values. GetData reads
 * the counters from the profile it is given, derives the two win rates through Rate, and adds the
 * device's id, the app version and the country.
 */
#include "meta/UserPropertiesEventData.h"

#include "framework/ioc/Services.h"
#include "framework/storage/StatisticsManager.h"
#include "meta/StatisticsManager.h"
#include "services/analytics/AnalyticsKeys.h"
#include "services/device/DeviceInfo.h"
#include "utils/TargetSettings.h"

// Three wins in four matches give 0.75; without the casts, the integer division would give 0.
float UserPropertiesEventData::Rate(int nominator, int denominator) {
    return denominator > 0 ? float(nominator) / float(denominator) : 0;
}

static std::string Country() {
    Ref<IStatisticsManager> framework = Services::StatisticsManager();
    // The service may be absent; the country is then sent as empty text.
    std::string code = framework ? framework->CountryCode() : "";
    // toupper is undefined for negative values, which a plain char can have, hence the cast to
    // unsigned char.
    for (char& letter : code) letter = char(std::toupper(static_cast<unsigned char>(letter)));
    return code;
}

AnalyticsParameters UserPropertiesEventData::GetData(const StatisticsManager& profile) {
    using Key = AnalyticsKeys::UserProperties;
    return {
        {Key::COINS_BALANCE, ToText(profile.Coins())},
        {Key::COINS_INCOME, ToText(profile.CoinsIncome())},
        {Key::COINS_SPEND, ToText(profile.CoinsSpend())},
        {Key::USER_ID, DeviceInfo::UUID()},
        {Key::MATCH_COUNT_NORMAL, ToText(profile.MatchesCount())},
        {Key::MATCH_COUNT_ZOMBIE, ToText(profile.MatchesCountZombie())},
        {Key::MATCH_NORMAL_WINRATE, ToText(Rate(profile.WinsCount(), profile.MatchesCount()))},
        {Key::MATCH_ZOMBIE_WINRATE, ToText(Rate(profile.WinsCountZombie(), profile.MatchesCountZombie()))},
        {Key::REWARD_WATCHER, profile.RewardWatcher() ? "True" : "False"},
        {Key::REWARD_COUNT, ToText(profile.RewardedVideosWatchedCount())},
        {Key::INSTALL_APP_VERSION, TargetSettings::VersionName()},
        {Key::COUNTRY, Country()},
        {Key::UPGRADE_ABILITY_COUNT, ToText(profile.TotalUpgrades())},
        {Key::IS_TESTER, IsTester() ? "True" : "False"},
    };
}
