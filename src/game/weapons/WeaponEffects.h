#pragma once
// Small helpers on the particle effects of weapons and fighters.

#include "game/HitRecords.h"

// Points the flash of a ricochet towards the next victim.
class RicochetEffectRotation : public Component {
public:
    FIELDS(RicochetEffectRotation, Component, rotatedObject)
    void RotateToFaceCharacter(Vector2 direction);

private:
    Ref<SceneObject> rotatedObject;
};

// Marks a part of an idle effect: this part and all later ones get a sorting order that is higher by 2.
class WeaponVFXLayerChange : public Component {
public:
    FIELDS(WeaponVFXLayerChange, Component)
};
