/*
 * Registers both components and turns rotatedObject, if set, along a flat direction.
 */
#include "game/weapons/WeaponEffects.h"

REGISTER(RicochetEffectRotation)

void RicochetEffectRotation::RotateToFaceCharacter(Vector2 direction) {
    if (rotatedObject) rotatedObject->LookAlong(Vector3(direction, 0));
}

REGISTER(WeaponVFXLayerChange)
