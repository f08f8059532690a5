#pragma once
// Where in the game an advert may show, and when. A placement is a name with conditions; an unknown name has
// those of "Default".

#include "services/ads/AdTypes.h"

struct AdAvailabilityParameter {
    std::string ParameterName;
    std::function<bool()> IsAvailable;
};

struct AdPlacementSpec {
    // All must hold; the first that doesn't ends it.
    std::vector<AdAvailabilityParameter> AdAvailabilityParameters;
    // The name of what stands in the way, or none.
    const char* BlockedBy() const;
};

class AdPlacementsController {
public:
    // With its own conditions before those of another placement of the module.
    void Add(AdModule module, const std::string& name, std::vector<AdAvailabilityParameter> conditions,
             const std::string& existedPlacementName = "");
    const AdPlacementSpec& GetPlacement(AdModule module, const std::string& name) const;

private:
    Dictionary<std::string, AdPlacementSpec> advertisingPlacements;
};
