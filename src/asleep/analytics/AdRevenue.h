#pragma once
// What adverts earn: the events of each paid one, and one for each threshold that all of them together pass.
// No network on this device pays.

#include <functional>

#include "engine/core/Class.h"

struct CountryGroup {
    std::vector<std::string> CountryCode;
    std::vector<float> RevenueValue;  // the thresholds there, in dollars
    RECORD(CountryGroup, CountryCode, RevenueValue)
};

struct AdRevenueAbTestData {
    Dictionary<std::string, CountryGroup> CountriesGroups;
    RECORD(AdRevenueAbTestData, CountriesGroups)
};

// Keeps the sum for as long as the game is installed. The player's group is found once, and stays.
class AdRevenueTracker {
public:
    using Reached = std::function<void(const std::string& countryGroup, float revenue)>;
    explicit AdRevenueTracker(AdRevenueAbTestData data) : data(std::move(data)) {}

    void AddRevenue(float revenue, const std::string& countryCode, const Reached& reached) const;
    // The largest one that isn't above the target; 0 when all are.
    static float GetLowerBound(const std::vector<float>& values, float target);

private:
    std::string FindCountryGroup(const std::string& countryCode) const;
    const AdRevenueAbTestData data;
};

namespace CommonEvents {
// The network's own record of the advert is JSON, all of it texts.
void SendImpressionData(const std::string& serviceName, const std::string& impressionJsonData,
                        const std::string& adIdentifier, float revenue);
}  // namespace CommonEvents
