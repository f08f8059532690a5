/*
 * Drives the vehicle of a location frame by frame and checks that its dust appears and later
 * vanishes.
 */
#include "game/world/Decorations.h"

#include "engine/SceneTest.h"

namespace {

class Decorations : public SceneTest {};

TEST_F(Decorations, VehicleRaisesDustWhileItDrives) {
    Ref<SceneObject> place = Scene::Instantiate(Resources::Blueprint("locations/Space"));
    Ref<SceneObject> vehicle = &place->GetBelow<Lunohod>()->Object();
    Ref<SceneObject> dust = vehicle->Find("dust_right");
    Frame();
    EXPECT_FALSE(dust->IsActive());
    bool hasRaised = false, hasStopped = false;
    // Dust is off at first, so a stop counts only after it was seen; the limit ends a drive
    // without one.
    for (int step = 0; step < 3000 && !hasStopped; ++step) {
        Frame();
        hasRaised |= dust->IsActive();
        hasStopped = hasRaised && !dust->IsActive();
    }
    EXPECT_TRUE(hasRaised);
    EXPECT_TRUE(hasStopped);
}

}  // namespace
