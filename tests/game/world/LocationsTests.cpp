// Which location a match gets if none is prescribed, and how the layers of locations move.

#include <set>

#include "engine/SceneTest.h"
#include "engine/host/Preferences.h"
#include "game/world/LocationsManager.h"

namespace {

class Places : public SceneTest {
protected:
    Places() {
        Preferences::Open("");
        LoomSingleton<LocationsManager>::Reset();
    }
    // The argument is pasted into a JSON array, so it holds comma-separated objects, or nothing
    // for an empty list.
    static Ref<LocationsManager> Make(const std::string& forced) {
        Ref<LocationsManager> places =
            Scene::Instantiate(Resources::MakeBlueprint(ParseJson(
                                   R"({"components": [{"component": "LocationsManager", 
                "locationsDictionary": {"Village": "locations/Village"}, "forcedLocations": [)" +
                                   forced + "]}]}")))
                ->Get<LocationsManager>();
        places->Init(0, true);
        return places;
    }
    // The location of the next match.
    static LocationType Next(const Ref<LocationsManager>& places) {
        // The type is read first, while the location that belongs to it still exists.
        const LocationType next = places->CurrentLocation();
        Scene::Destroy(&places->GetLocation()->Object());  // a match takes the location, and ends
        return next;
    }
};

TEST_F(Places, FirstSessionShowsEachOnceAndLaterOnesNeverRepeatTheLastTwo) {
    Ref<LocationsManager> places = Make("");
    std::set<LocationType> seen;
    for (int i = 0; i < 5; ++i) seen.insert(Next(places));
    EXPECT_EQ(seen.size(), 5u);

    // The same manager is initialised again, now as a later session, where repeats are allowed but
    // not within three draws in a row.
    places->Init(5, false);
    std::vector<LocationType> drawn;
    for (int i = 0; i < 60; ++i) drawn.push_back(Next(places));
    for (std::size_t i = 2; i < drawn.size(); ++i) {
        EXPECT_NE(drawn[i], drawn[i - 1]);
        EXPECT_NE(drawn[i], drawn[i - 2]);
    }
}

TEST_F(Places, MoveTheLessTheFartherAwayTheyAre) {
    constexpr float WAY = 300;
    const Ref<Camera> camera = Scene::Create("Camera")->Add<Camera>();
    for (LocationType type : AllOf<LocationType>()) {
        if (type == LocationType::None) continue;
        Ref<Location> place =
            Scene::Instantiate(Resources::Blueprint("locations/" + ToText(type)))->Get<Location>();
        place->Init(nullptr);
        float last = 0;  // screen movement of the layer behind this one
        for (const Ref<LocationLayer>& locationLayer : place->Object().GetAllBelow<LocationLayer>()) {
            // Holds the layer's place relative to the camera, before and after the camera moves by
            // WAY. A layer fixed in the world goes from 0 to -300, a difference of 300; one that
            // travels 200 along with the camera goes from 0 to -100, a difference of 100.
            float seen[2];
            for (int i : {0, 1}) {
                camera->Object().SetPosition({float(i) * WAY, 0, 0});
                // The layers are placed anew for the camera's current position, so this must
                // follow the move and precede the measurement.
                place->UpdateLocation(0);
                seen[i] = locationLayer->Position().x - camera->Position().x;
            }
            // The layers come from back to front, so each must shift at least as far as the one
            // before it.
            EXPECT_GE(seen[0] - seen[1], last) << ToText(type) << " " << locationLayer->Name();
            last = seen[0] - seen[1];
        }
        EXPECT_EQ(last, WAY) << "the ground must stand still in the world";
        Scene::DestroyNow(&place->Object());
    }
}

TEST_F(Places, NewLocationsAreShownAsOftenAsConfigured) {
    Ref<LocationsManager> places = Make(R"({"forcedLocationType": "Winter", "forcedShowTimes": 3},
        {"forcedLocationType": "Camp", "forcedShowTimes": 1}, {"forcedLocationType": "Volcano", "forcedShowTimes": 2})");
    // Volcano with 2 showings comes before Camp with 1, although Winter, first in the list, has 3.
    EXPECT_EQ(Next(places), LocationType::Volcano) << "it has more showings left than the one before it";
    std::map<LocationType, int> shown{{LocationType::Volcano, 1}};
    // The configured showings add up to 3 + 1 + 2 = 6, and one is already used. Only the totals
    // are checked, not the order of these five.
    for (int i = 0; i < 5; ++i) ++shown[Next(places)];
    EXPECT_EQ(shown[LocationType::Winter], 3);
    EXPECT_EQ(shown[LocationType::Camp], 1);
    EXPECT_EQ(shown[LocationType::Volcano], 2);
}

}  // namespace
