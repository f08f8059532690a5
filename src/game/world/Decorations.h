#pragma once
// Moving decorations in the background of a location.

#include "engine/scene/Scene.h"

// A vehicle that raises dust. Events of its animation start and stop the dust: "Start_right", "Start_left",
// "Stop_right", "Stop_left".
class Lunohod : public Component {
public:
    FIELDS(Lunohod, Component, dustEffectSpawnerLeft, dustEffectSpawnerRight)
    void OnStart() override;

private:
    void OnAnimationEvent(const std::string& event);

    Ref<SceneObject> dustEffectSpawnerLeft, dustEffectSpawnerRight;
};
