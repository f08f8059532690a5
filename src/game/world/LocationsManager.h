#pragma once
// Chooses and builds the place of a match: the one that its level names, or one of its own choice.

#include "game/world/Location.h"
#include "game/world/LocationType.h"
#include "utils/AssetLink.h"
#include "utils/SingletonSceneBehaviour.h"

// A place that is to be shown so many times before any other.
struct ForcedLocation {
    LocationType forcedLocationType = LocationType::None;
    int forcedShowTimes = 0;
    bool operator==(const ForcedLocation&) const = default;
    RECORD(ForcedLocation, forcedLocationType, forcedShowTimes)
};

class LocationsManager : public SingletonSceneBehaviour<LocationsManager> {
public:
    FIELDS(LocationsManager, SingletonSceneBehaviour<LocationsManager>, locationTypes, locationsDictionary,
           forcedLocations, matchesWithoutForcedLocationsForNewUsers)

    // What the player has seen when the game begins.
    void Init(int matches, bool isFirst);
    // A new copy. Raises an error for a place that doesn't exist.
    Ref<Location> GetLocation(LocationType type);
    Ref<Location> GetLocation();
    Ref<Location> GetLocationBlueprint();
    LocationType CurrentLocation();                      // chosen when none is
    LocationType DrawOther();                            // any but the last two
    LocationType UsualLocation = LocationType::Village;  // as the kind of match has it

private:
    Ref<Location> GetLocationBlueprint(LocationType type) const;
    LocationType Draw();
    LocationType DrawForced();
    LocationType DrawUnseen();
    bool AreForcedLocationsShown() const;
    bool IsNewPlayer() const;

    std::vector<LocationType> locationTypes{LocationType::Desert, LocationType::Brooklyn,
                                            LocationType::Cemetry, LocationType::City, LocationType::Space};
    Dictionary<LocationType, AssetLink> locationsDictionary;
    std::vector<ForcedLocation> forcedLocations;
    int matchesWithoutForcedLocationsForNewUsers = 0;

    int matchesCount = 0;
    bool isFirstSession = false;
    LocationType currentLocation = LocationType::None, lastLocation = LocationType::None;
    std::vector<ForcedLocation> currentForcedLocations;
    std::vector<LocationType> unseen;  // in the first session
    std::vector<LocationType> lastTwo;
};
