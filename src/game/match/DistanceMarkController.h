#pragma once
// Shows the distance to the nearest opponent while he is out of view.

#include "game/match/Level.h"

class IDistanceMark;

class DistanceMarkController {
public:
    DistanceMarkController(IDistanceMark* distanceMark, Vector2 characterOffset,
                           const Ref<CameraController>& cameraController, const Ref<Level>& level);
    void Update();  // each physics step
    void ForceDisable();

private:
    bool IsLevelStateReady() const;
    void SetActive(bool active);
    void UpdatePosition();

    IDistanceMark* distanceMark;
    Ref<SceneObject> markObject;  // distanceMark is valid only as long as this exists
    Vector2 characterOffset;
    Ref<CameraController> cameraController;
    Ref<Level> level;
    bool isActive = true;
};
