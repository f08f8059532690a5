#pragma once
// The water of a place: splashes where somebody or something falls in.

#include "engine/physics/Physics.h"

class Water : public Component {
public:
    enum class SplashType { None, Small, Medium, Large };
    FIELDS(Water, Component, splashSmallBlueprint, splashMediumBlueprint, splashLargeBlueprint,
           splashVerticalRangeOffsetMax)
    void OnStart() override;
    void OnTriggerBegin(const Contact& contact) override;

protected:
    void Splash(SplashType splashType, float x, float y);  // at the water's own height, whatever y is

private:
    static SplashType KindOf(const SceneObject& fallen);

    Ref<SceneObject> splashSmallBlueprint, splashMediumBlueprint, splashLargeBlueprint;
    float splashVerticalRangeOffsetMax = 10;
    Ref<class EffectsManager> fxManager;
    Ref<SceneObject> fxParent;
};

// Also splashes where somebody jumps out of it.
class WaterSplashOnJumpingOutOfWater : public Water {
public:
    FIELDS(WaterSplashOnJumpingOutOfWater, Water)
    void OnEnable() override;
    void OnDisable() override;

private:
    void CharacterBase_OnJumpingOutOfWaterSplash(Vector3 place);
};
