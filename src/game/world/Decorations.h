#pragma once
// What moves in the background of a place by itself.

#include "engine/scene/Scene.h"

// A vehicle that raises dust as its animation tells: "Start_right", "Start_left", "Stop_right", "Stop_left".
class Lunohod : public Component {
public:
    FIELDS(Lunohod, Component, dustEffectSpawnerLeft, dustEffectSpawnerRight)
    void OnStart() override;

private:
    void OnAnimationEvent(const std::string& event);

    Ref<SceneObject> dustEffectSpawnerLeft, dustEffectSpawnerRight;
};

// Drifts to the left, and comes back from the right at another height while nobody looks: the lower, the
// larger.
class FloatingDeadBody : public Component {
public:
    FIELDS(FloatingDeadBody, Component, speed, leftBorder, rightSideSpawnPoint, minPositionY, maxPositionY,
           minBodyScale, maxBodyScale, particlesToDisableWhenTeleporting)
    void OnFrame() override;

private:
    bool IsSeen() const;
    void Restart();

    float speed = 50;  // world units a second
    float leftBorder = -6000, rightSideSpawnPoint = 6000;
    float minPositionY = -550, maxPositionY = -340, minBodyScale = 1, maxBodyScale = 1.5f;
    std::vector<Ref<SceneObject>> particlesToDisableWhenTeleporting;
};
