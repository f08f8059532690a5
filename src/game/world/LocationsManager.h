#pragma once
// Creates the location of a match: the one that the match asks for, or the usual one of its game mode. Can
// also choose at random.

#include "game/world/Location.h"
#include "game/world/LocationType.h"
#include "utils/AssetLink.h"
#include "utils/SingletonSceneBehaviour.h"

// A location that has to be shown a number of times before any other.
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

    // Called when the game starts: matches played so far, and whether this is the first session.
    void Init(int matches, bool isFirst);
    // Creates the location, or another one if `type` is missing. Throws if there is no blueprint.
    Ref<Location> GetLocation(LocationType type);
    Ref<Location> GetLocation();
    Ref<Location> GetLocationBlueprint();
    LocationType CurrentLocation();                        // chooses one if there is none yet
    LocationType ChooseOther();                            // random, but not one of the last two
    LocationType DefaultLocation = LocationType::Village;  // set by the match, for its game mode

private:
    Ref<Location> GetLocationBlueprint(LocationType type) const;
    LocationType Choose();
    LocationType ChooseForced();
    LocationType ChooseUnseen();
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
