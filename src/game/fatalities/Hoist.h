#pragma once
// Scenes in which something lifts the victim off the ground: he hangs limp from two springs.

#include "game/fatalities/FatalityBase.h"

class FatalityHoist : public FatalityBase {
    FIELDS(FatalityHoist, FatalityBase, springValue, springOffsetValue, jointSpeedPerFrame)
    void StopFatality() override;

protected:
    // Starts the scene with a drum. After `delay` seconds, the victim rises by `height` units, and the camera
    // shows `roomAbove` units more.
    Routine LiftUp(float delay, float height, float roomAbove);
    void Hook();                  // hangs the victim up where he is
    Routine Raise(float height);  // by `height` units
    void RaiseStep() { RaiseBy(jointSpeedPerFrame); }
    void LetGo();
    Ref<SceneObject> Root() const { return root; }  // what the victim hangs from

private:
    void RaiseBy(float way);

    float springValue = 1'000'000;
    float springOffsetValue = 40;      // units above the victim's centre, where the stronger spring pulls
    float jointSpeedPerFrame = 1.65f;  // units per physics step
    Ref<SceneObject> root;
    std::vector<Ref<SpringJoint>> springs;
};
