// A picture in a location's background with moving parts.

#include "engine/core/Random.h"
#include "engine/render/PartMotion.h"
#include "engine/render/Renderer.h"
#include "game/world/Location.h"

class EnvironmentParts : public EnvironmentObject {
public:
    FIELDS(EnvironmentParts, EnvironmentObject, motions)
    void StartEnvironment() override;
    void UpdateEnvironment(float deltaTime) override;

private:
    std::vector<PartMotion> motions;
    float time = 0;
};

REGISTER(EnvironmentParts)

// Starts at a random time, or neighbouring layers would move in step.
void EnvironmentParts::StartEnvironment() {
    time = CosmeticRandom().Number(0, 60);
}

void EnvironmentParts::UpdateEnvironment(float deltaTime) {
    time += deltaTime;
    MoveParts(*Get<Picture>(), motions, time);
}
