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
