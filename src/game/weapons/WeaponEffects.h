#pragma once
// Small helpers on the particle effects of weapons and fighters.

#include "game/HitRecords.h"

// Points the flash of a ricochet to the next victim.
class RicochetEffectRotation : public Component {
public:
    FIELDS(RicochetEffectRotation, Component, rotatedObject)
    void RotateToFaceCharacter(Vector2 direction);

private:
    Ref<SceneObject> rotatedObject;
};

// From this part of an idle effect on, all parts are drawn two steps higher.
class WeaponVFXLayerChange : public Component {
public:
    FIELDS(WeaponVFXLayerChange, Component)
};
