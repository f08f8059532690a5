/*
 * Chooses locations and creates them from blueprints. GetLocation creates either the requested
 * type or, without an argument, usually DefaultLocation. CurrentLocation draws a type through
 * Choose and keeps it until currentLocation is None again; forced locations come first, then
 * random ones. Init resets these choices.
 */
#include "game/world/LocationsManager.h"

#include "engine/core/Random.h"
#include "framework/storage/CustomPlayerPrefs.h"
#include "utils/TargetSettings.h"

REGISTER(LocationsManager)

namespace {
constexpr const char* FORCED_LOCATIONS_KEY = "forced_locations_key";
constexpr int MOST_TRIES = 20;  // attempts to find a location that isn't forced; after that, any is accepted
}  // namespace

void LocationsManager::Init(int matches, bool isFirst) {
    matchesCount = matches;
    isFirstSession = isFirst;
    unseen.clear();
    lastTwo.clear();
    currentForcedLocations.clear();
    // Works on copies, because ChooseForced counts them down while forcedLocations must keep its
    // configured numbers.
    for (const ForcedLocation& forced : forcedLocations)
        if (forced.forcedLocationType != LocationType::None && forced.forcedShowTimes != 0)
            currentForcedLocations.push_back(forced);
    // Marks this version's forced locations as shown, so that new players don't get them later in
    // the same version either.
    if (IsNewPlayer()) CustomPlayerPrefs::SetString(FORCED_LOCATIONS_KEY, TargetSettings::VersionName());
}

bool LocationsManager::IsNewPlayer() const {
    return matchesCount < matchesWithoutForcedLocationsForNewUsers;
}

bool LocationsManager::AreForcedLocationsShown() const {
    // The mark holds for one version: after an update the names differ, and the forced locations
    // are due again.
    return currentForcedLocations.empty() ||
           CustomPlayerPrefs::GetString(FORCED_LOCATIONS_KEY) == TargetSettings::VersionName();
}

Ref<Location> LocationsManager::GetLocationBlueprint(LocationType type) const {
    if (const AssetLink* link = locationsDictionary.Find(type))
        if (Ref<Location> blueprint = link->GetAsset<Location>()) return blueprint;
    throw std::runtime_error("Missing location with TYPE : " + ToText(type));
}

// If the location is missing, another one is used.
Ref<Location> LocationsManager::GetLocation(LocationType type) {
    auto isThere = [this](LocationType place) {
        const AssetLink* link = locationsDictionary.Find(place);
        return link && link->GetAsset<Location>();
    };
    currentLocation = type;
    // Once a replacement is found the condition stays false, so the first available entry wins. If
    // there is none, GetLocationBlueprint throws.
    for (const auto& [other, link] : locationsDictionary)
        if (!isThere(currentLocation) && isThere(other)) {
            Log::WriteOnce(Log::Level::Error, Format("location {} is missing, using {}", type, other));
            currentLocation = other;
        }
    return Scene::Instantiate(GetLocationBlueprint(currentLocation));
}

Ref<Location> LocationsManager::GetLocation() {
    Ref<Location> made = Scene::Instantiate(GetLocationBlueprint());
    currentLocation = LocationType::None;
    return made;
}

Ref<Location> LocationsManager::GetLocationBlueprint() {
    LocationType candidate = DefaultLocation;
    auto isForced = [this](LocationType type) {
        return std::any_of(
            forcedLocations.begin(), forcedLocations.end(),
            [type](const ForcedLocation& forced) { return forced.forcedLocationType == type; });
    };
    // If there are as many forced entries as locations, there may be no other to find, so the
    // search is skipped.
    if (IsNewPlayer() && forcedLocations.size() < locationsDictionary.Size())
        for (int i = 0; i < MOST_TRIES && isForced(candidate); ++i) {
            // Without this reset, CurrentLocation would return the same type again.
            currentLocation = LocationType::None;
            candidate = CurrentLocation();
        }
    return GetLocationBlueprint(candidate);
}

LocationType LocationsManager::CurrentLocation() {
    if (currentLocation == LocationType::None) currentLocation = Choose();
    lastLocation = currentLocation;
    return currentLocation;
}

LocationType LocationsManager::Choose() {
    if (!AreForcedLocationsShown()) return ChooseForced();
    return isFirstSession ? ChooseUnseen() : ChooseOther();
}

// Returns a random location. In the first session, each comes once before any is repeated.
LocationType LocationsManager::ChooseUnseen() {
    // Refilled when used up, so the first of a new round can equal the last of the previous one.
    if (unseen.empty()) unseen = locationTypes;
    const auto drawn = unseen.begin() + Random().Integer(0, int(unseen.size()));
    const LocationType type = *drawn;
    unseen.erase(drawn);
    return type;
}

LocationType LocationsManager::ChooseOther() {
    std::vector<LocationType> free;
    for (LocationType type : locationTypes)
        if (std::find(lastTwo.begin(), lastTwo.end(), type) == lastTwo.end()) free.push_back(type);
    // Nothing is free if locationTypes holds only the last two. With five different types, at
    // least three remain.
    const LocationType type = free.empty() ? LocationType::Village : Random().Element(free);
    lastTwo.push_back(type);
    if (lastTwo.size() > 2) lastTwo.erase(lastTwo.begin());
    return type;
}

// Returns a forced location that has more showings left than its neighbour in the list, but not the same one
// twice in a row.
LocationType LocationsManager::ChooseForced() {
    // Needs a list that isn't empty, which Choose ensures. With a single entry the loop doesn't
    // run, and it is taken even if it was the last one shown.
    std::size_t chosen = 0;
    auto wasLast = [&](std::size_t i) {
        return currentForcedLocations[i].forcedLocationType == lastLocation;
    };
    for (std::size_t i = 1; i < currentForcedLocations.size(); ++i) {
        const int here = currentForcedLocations[i].forcedShowTimes,
                  before = currentForcedLocations[i - 1].forcedShowTimes;
        // Only neighbours are compared, and a later match replaces an earlier one: counts of 3, 1,
        // 2 give index 2, unless that was the last location.
        if (here > before && !wasLast(i)) chosen = i;
        if (here != before) continue;
        // A tie is decided by chance, then swapped if that would repeat the last location.
        chosen = Random().Number() > 0.5f ? i : i - 1;
        if (wasLast(chosen)) chosen = chosen == i ? i - 1 : i;
    }
    ForcedLocation taken = currentForcedLocations[chosen];
    currentForcedLocations.erase(currentForcedLocations.begin() + std::ptrdiff_t(chosen));
    // An entry with showings left goes to the end of the list, which changes its neighbours for
    // the next choice.
    if (--taken.forcedShowTimes > 0) currentForcedLocations.push_back(taken);
    // Stored only after the last showing; if the game ends earlier, Init starts again with the
    // full counts.
    if (currentForcedLocations.empty())
        CustomPlayerPrefs::SetString(FORCED_LOCATIONS_KEY, TargetSettings::VersionName());
    return taken.forcedLocationType;
}
