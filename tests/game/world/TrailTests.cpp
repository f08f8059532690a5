/*
 * Feeds a trail from a moving object and checks the points handed to its line renderer, first
 * while it flies and then after it stops.
 */
#include "engine/SceneTest.h"
#include "game/world/TrailVertex.h"

namespace {

TEST_F(SceneTest, ATrailIsSmoothedAndDisappearsWhenItsObjectStops) {
    Ref<SceneObject> flyer = Scene::Create("flyer");
    Ref<SceneObject> object = Scene::Instantiate(Resources::MakeBlueprint(ParseJson(
        R"({"components": [{"component": "LineRenderer"},
                           {"component": "TrailVertex", "trail": ".", "offsetTrail": [0, 5, 0]}]})")));
    Ref<TrailVertex> trail = object->Get<TrailVertex>();
    // A reference, so it shows the renderer's points after every later update.
    const std::vector<Vector3>& points = object->Get<LineRenderer>()->points;
    trail->InitTrail(flyer);
    for (float x : {0.f, 10.f, 40.f}) {
        flyer->SetPosition({x, 0, 0});
        Frame();
        trail->UpdateTrail(Clock::STEP, true);
    }
    // Newest point first. The middle one was recorded at x = 10 and becomes (0 + 40) / 2 = 20; the
    // offset lifts them to y = 5.
    EXPECT_THAT(points, testing::ElementsAre(Vector3(40, 5, 0), Vector3(20, 5, 0), Vector3(0, 5, 0)))
        << "smoothing puts the middle point between its neighbours";
    Pass(0.12);
    trail->UpdateTrail(Clock::STEP, false);
    EXPECT_TRUE(points.empty());
}

}  // namespace
