#pragma once
// A decoration that drifts to the left. Once it is out of view, it starts again on the right, at a random
// height: the lower, the larger.

#include "engine/scene/Scene.h"

class FloatingDeadBody : public Component {
public:
    FIELDS(FloatingDeadBody, Component, speed, leftBorder, rightSideSpawnPoint, minPositionY, maxPositionY,
           minBodyScale, maxBodyScale, particlesToDisableWhenTeleporting)
    void OnFrame() override;

private:
    bool IsOnScreen() const;
    void Restart();

    float speed = 50;  // world units per second
    float leftBorder = -6000, rightSideSpawnPoint = 6000;
    float minPositionY = -550, maxPositionY = -340, minBodyScale = 1, maxBodyScale = 1.5f;
    std::vector<Ref<SceneObject>> particlesToDisableWhenTeleporting;
};
