#include "game/characters/WeaponAnchor.h"

#include "game/weapons/CharacterEquipment.h"

REGISTER(WeaponAnchor)

void WeaponAnchor::Take(const CharacterEquipment& equipment) {
    BoneAngle = equipment.BoneAngle();
    FlippedBoneAngle = equipment.FlippedBoneAngle();
    FlippedScale = equipment.FlippedScale();
    ParticlesToFlip = equipment.IdleParticlesToFlip();
    IdleParticlesFlipRotation = equipment.IdleParticlesFlipRotation();
    Hold();
}

void WeaponAnchor::OnAfterFrame() {
    Hold();
}

void WeaponAnchor::Hold() {
    if (!skeleton) skeleton = Object().GetAbove<::Skeleton>();
    if (!skeleton) return;
    const bool isMirrored = skeleton->IsFlipped();
    Object().SetLocalAngle(isMirrored ? FlippedBoneAngle : BoneAngle);
    Object().SetLocalScale(isMirrored ? FlippedScale : Vector3(1));
    if (ParticlesToFlip) ParticlesToFlip->SetFlipped(isMirrored && IdleParticlesFlipRotation.x != 0);
}
