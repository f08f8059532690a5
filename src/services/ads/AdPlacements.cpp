/*
 * Looks up the conditions for a module and placement name, and finds the first one that fails.
 * Inherited conditions are copied at the time of adding, so a placement must be added after the
 * one it builds on.
 */
#include "services/ads/AdPlacements.h"

static std::string KeyOf(AdModule module, const std::string& name) {
    return ToText(module) + "/" + name;
}

const char* AdPlacementSpec::BlockedBy() const {
    for (const AdAvailabilityParameter& condition : AdAvailabilityParameters)
        if (!condition.IsAvailable()) return condition.ParameterName.c_str();
    // Null means that nothing blocks the placement, which is also the result for an empty list.
    return nullptr;
}

void AdPlacementsController::Add(AdModule module, const std::string& name,
                                 std::vector<AdAvailabilityParameter> conditions,
                                 const std::string& existedPlacementName) {
    if (!existedPlacementName.empty()) {
        const auto& inherited =
            advertisingPlacements.At(KeyOf(module, existedPlacementName)).AdAvailabilityParameters;
        // Appended, so that when both an own and an inherited condition fail, BlockedBy names the
        // own one.
        conditions.insert(conditions.end(), inherited.begin(), inherited.end());
    }
    advertisingPlacements.Set(KeyOf(module, name), {std::move(conditions)});
}

const AdPlacementSpec& AdPlacementsController::GetPlacement(AdModule module, const std::string& name) const {
    const AdPlacementSpec* found = advertisingPlacements.Find(KeyOf(module, name));
    return found ? *found : advertisingPlacements.At(KeyOf(module, "Default"));
}
