#pragma once
// Shows how far away the others stand while they are out of the picture.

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
    Ref<SceneObject> markObject;  // the mark is gone with it
    Vector2 characterOffset;
    Ref<CameraController> cameraController;
    Ref<Level> level;
    bool isActive = true;
};
