#pragma once
// Analytics events for ad revenue: for each paid ad, and whenever the total reaches a threshold. The game has
// no ad network that pays.

#include <functional>

#include "engine/core/Class.h"

struct CountryGroup {
    std::vector<std::string> CountryCode;
    std::vector<float> RevenueValue;  // thresholds in dollars
    RECORD(CountryGroup, CountryCode, RevenueValue)
};

struct AdRevenueAbTestData {
    Dictionary<std::string, CountryGroup> CountriesGroups;
    RECORD(AdRevenueAbTestData, CountriesGroups)
};

// Keeps the total in the player's data. The player's country group is determined once and then stays the
// same.
class AdRevenueTracker {
public:
    using Reached = std::function<void(const std::string& countryGroup, float revenue)>;
    explicit AdRevenueTracker(AdRevenueAbTestData data) : data(std::move(data)) {}

    void AddRevenue(float revenue, const std::string& countryCode, const Reached& reached) const;
    // Returns the largest value that isn't above the target, or 0 if there is none.
    static float GetLowerBound(const std::vector<float>& values, float target);

private:
    std::string FindCountryGroup(const std::string& countryCode) const;
    const AdRevenueAbTestData data;
};

namespace CommonEvents {
// impressionJsonData: the network's details about the ad, a JSON object of strings.
void SendImpressionData(const std::string& serviceName, const std::string& impressionJsonData,
                        const std::string& adIdentifier, float revenue);
}  // namespace CommonEvents
