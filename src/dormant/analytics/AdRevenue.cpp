/*
 * Reports the revenue of an ad and adds it to a total that is kept in the player's data.
 * SendImpressionData first sends the bare revenue, then lets an AdRevenueTracker update the total
 * and call back when a new threshold is reached, and finally sends the details of the impression.
 * As the total, the highest reported threshold and the country are all stored in
 * CustomPlayerPrefs, a new tracker can be created for each ad.
 */
#include "dormant/analytics/AdRevenue.h"

#include <algorithm>

#include "framework/storage/CustomPlayerPrefs.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/analytics/CommonEvents.h"
#include "services/experiments/AbTestData.h"
#include "utils/JsonConvert.h"

static constexpr const char *TOTAL = "total_ad_revenue", *REACHED = "reached_ad_revenue",
                            *COUNTRY_GROUP = "country_group", *COUNTRY_CODE = "country_code";

// The values needn't be sorted: {10, 1, 5} with target 7 gives 5.
float AdRevenueTracker::GetLowerBound(const std::vector<float>& values, float target) {
    float best = 0;
    for (float value : values)
        if (value <= target) best = std::max(best, value);
    return best;
}

std::string AdRevenueTracker::FindCountryGroup(const std::string& countryCode) const {
    const std::string known = CustomPlayerPrefs::GetString(COUNTRY_GROUP);
    // The stored group counts only while the settings still contain it. If a test renames or
    // removes it, the group is determined again from the stored country code.
    if (data.CountriesGroups.Contains(known)) return known;
    // The first country code that isn't empty is kept, so a player who travels stays with the
    // original country.
    if (CustomPlayerPrefs::GetString(COUNTRY_CODE).empty())
        CustomPlayerPrefs::SetString(COUNTRY_CODE, countryCode);
    const std::string code = CustomPlayerPrefs::GetString(COUNTRY_CODE);
    for (const auto& [name, group] : data.CountriesGroups)
        if (std::ranges::any_of(group.CountryCode,
                                [&](const std::string& one) { return EqualsIgnoringCase(one, code); })) {
            CustomPlayerPrefs::SetString(COUNTRY_GROUP, name);
            return name;
        }
    return "";
}

void AdRevenueTracker::AddRevenue(float revenue, const std::string& countryCode,
                                  const Reached& reached) const {
    // Written this way to reject NaN too, which would spoil the stored total for good.
    if (!(revenue > 0)) return;
    const float total = CustomPlayerPrefs::GetFloat(TOTAL) + revenue;
    CustomPlayerPrefs::SetFloat(TOTAL, total);
    const std::string group = FindCountryGroup(countryCode);
    // The total is already saved here, so revenue from before the group is known still counts
    // later.
    if (group.empty()) return;
    const float threshold = GetLowerBound(data.CountriesGroups.At(group).RevenueValue, total);
    // Reports each threshold once, and only the highest if several are passed together: with
    // thresholds 1 and 5, a total that goes from 0.8 to 6 reports just 5.
    if (threshold <= CustomPlayerPrefs::GetFloat(REACHED)) return;
    CustomPlayerPrefs::SetFloat(REACHED, threshold);
    reached(group, threshold);
}

void CommonEvents::SendImpressionData(const std::string& serviceName, const std::string& impressionJsonData,
                                      const std::string& adIdentifier, float revenue) {
    const Ref<AnalyticsManager> analytics = AnalyticsManager::Instance();
    analytics->SendEvent("af_" + serviceName + "_ilrd_revenue", {{"unit_id", adIdentifier},
                                                                 {"session_id", SessionId()},
                                                                 {"value", ToText(revenue)},
                                                                 {"currency", "USD"}});
    using Record = Dictionary<std::string, std::string>;
    // If the JSON yields no record, an empty one takes its place and the revenue is still
    // processed.
    const Record record = JsonConvert::DeserializeObject<Record>(impressionJsonData).value_or(Record());
    AdRevenueTracker(AbTestData<AdRevenueAbTestData>())
        .AddRevenue(revenue, record.Get("country_code"), [&](const std::string& group, float threshold) {
            // The threshold becomes part of the event's name, with "_" for the decimal point: 0.5
            // ends in "_revenue_0_5".
            analytics->SendEvent(group + "_revenue_" + Replaced(ToText(threshold), ".", "_"));
        });
    // This affects only ad_impression. The events and the total above have already taken the
    // revenue into account.
    if (revenue < 0 || revenue > 1) return;  // not plausible for one ad
    AnalyticsParameters parameters{{"ad_platform", serviceName},
                                   {"ad_source", record.Get("network_name")},
                                   {"ad_unit_name", record.Get("max_ad_unit_id")},
                                   {"ad_format", record.Get("ad_format")},
                                   {"value", ToText(revenue)},
                                   {"currency", "USD"}};
    for (const char* name :
         {"placement", "network_placement", "waterfall_info_name", "waterfall_info_test_name"})
        parameters[name] = record.Get(name);
    analytics->SendEvent("ad_impression", parameters);
    analytics->SendEventTo(EventLog::ATTRIBUTION, "ad_impression", parameters);
}
