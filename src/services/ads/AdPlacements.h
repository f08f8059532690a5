#pragma once
// Ad placements: names for the places in the game where an ad may be shown, each with its conditions. An
// unknown name has the conditions of "Default".

#include "services/ads/AdTypes.h"

struct AdAvailabilityParameter {
    std::string ParameterName;
    std::function<bool()> IsAvailable;
};

struct AdPlacementSpec {
    // All must be true; they are checked in this order.
    std::vector<AdAvailabilityParameter> AdAvailabilityParameters;
    // Returns the name of the first condition that isn't met, or null.
    const char* BlockedBy() const;
};

class AdPlacementsController {
public:
    // Adds a placement. If existedPlacementName names another placement of the module, its conditions are
    // checked, too, after the given ones.
    void Add(AdModule module, const std::string& name, std::vector<AdAvailabilityParameter> conditions,
             const std::string& existedPlacementName = "");
    const AdPlacementSpec& GetPlacement(AdModule module, const std::string& name) const;

private:
    Dictionary<std::string, AdPlacementSpec> advertisingPlacements;
};
