#pragma once
// Scenes in which something lifts the victim off the ground: he hangs limp from two springs.

#include "game/fatalities/FatalityBase.h"

class FatalityHoist : public FatalityBase {
    FIELDS(FatalityHoist, FatalityBase, springValue, springOffsetValue, jointSpeedPerFrame)
    void StopFatality() override;

protected:
    // Announced; after so many seconds he begins to rise, and the picture has room above him.
    Routine LiftUp(float delay, float height, float roomAbove);
    void Hook();                  // where he is
    Routine Raise(float height);  // so far, from where he hangs
    void RaiseStep() { RaiseBy(jointSpeedPerFrame); }
    void LetGo();
    Ref<SceneObject> Root() const { return root; }  // what he hangs from

private:
    void RaiseBy(float way);

    float springValue = 1'000'000;
    float springOffsetValue = 40;      // the stronger spring holds him by the collar, so far up
    float jointSpeedPerFrame = 1.65f;  // units a physics step
    Ref<SceneObject> root;
    std::vector<Ref<SpringJoint>> springs;
};
