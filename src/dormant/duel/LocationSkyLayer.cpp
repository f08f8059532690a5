/*
 * Fills a layer of the location with clouds in Init and moves them to the left in UpdateLayer. A
 * cloud that has passed the left border continues from the right one. Without cloudsParent or
 * blueprints the list of clouds stays empty, and updates do nothing.
 */
#include "engine/core/Random.h"
#include "game/world/Location.h"

// Clouds at random heights, each with its own speed.
class LocationSkyLayer : public LocationLayer {
public:
    FIELDS(LocationSkyLayer, LocationLayer, sky, cloudsParent, cloudsBlueprints, minSpeedCloud, maxSpeedCloud,
           minRelativeCloudsHeight, maxRelativeCloudsHeight, minPositionOffset, maxPositionOffset)
    void Init(float locationWidth, float locationHeight) override;
    void UpdateLayer(float deltaTime) override;

private:
    struct Cloud {
        Ref<SceneObject> object;
        float speed;
    };
    Ref<SceneObject> sky, cloudsParent;
    std::vector<Ref<SceneObject>> cloudsBlueprints;
    // The heights are fractions of the location's height: 0.35 of 1000 places a cloud 350 above
    // the sky object.
    float minSpeedCloud = 0, maxSpeedCloud = 0, minRelativeCloudsHeight = 0.35f, maxRelativeCloudsHeight = 1;
    float minPositionOffset = 50, maxPositionOffset = 200;
    float leftCloudsPosition = 0, rightCloudsPosition = 0;
    std::vector<Cloud> clouds;
};
REGISTER(LocationSkyLayer)

void LocationSkyLayer::Init(float locationWidth, float locationHeight) {
    LocationLayer::Init(locationWidth, locationHeight);
    if (!cloudsParent || cloudsBlueprints.empty()) return;
    leftCloudsPosition = -locationWidth / 2;
    rightCloudsPosition = locationWidth / 2;
    const float base = sky ? sky->Position().y : 0;
    RandomSource& random = CosmeticRandom();
    // The step of at least 1 ends the loop even if the offsets are zero or negative. With the
    // default offsets, a width of 1000 gets 6 to 21 clouds.
    for (float x = leftCloudsPosition; x <= rightCloudsPosition;
         x += std::max(1.f, random.Number(minPositionOffset, maxPositionOffset))) {
        Ref<SceneObject> cloud = Scene::Instantiate(random.Element(cloudsBlueprints), cloudsParent);
        const float y = random.Number(minRelativeCloudsHeight, maxRelativeCloudsHeight) * locationHeight;
        cloud->SetPosition({x, base + y, 0});
        clouds.push_back({cloud, random.Number(minSpeedCloud, maxSpeedCloud)});
    }
}

void LocationSkyLayer::UpdateLayer(float deltaTime) {
    for (const Cloud& cloud : clouds) {
        Vector3 place = cloud.object->Position();
        if (place.x < leftCloudsPosition) cloud.object->SetPosition({rightCloudsPosition, place.y, place.z});
        // Reads the position again, so that a cloud that was just moved to the right border goes
        // on from there.
        cloud.object->SetLocalPosition(cloud.object->LocalPosition() -
                                       Vector3(cloud.speed * deltaTime, 0, 0));
    }
}
