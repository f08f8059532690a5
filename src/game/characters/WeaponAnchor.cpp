#include "game/characters/WeaponAnchor.h"

#include "game/weapons/CharacterEquipment.h"

REGISTER(WeaponAnchor)

void WeaponAnchor::Take(const CharacterEquipment& equipment) {
    held = &equipment;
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

float WeaponAnchor::AngleInHand(float whenBack, bool isMirrored) const {
    constexpr float BEGINS = 60, ENDS = 120;  // degrees between the hand and straight ahead
    if (whenBack == 0) return 0;
    auto asIfToTheRight = [isMirrored](float angle) { return isMirrored ? 180 - angle : angle; };
    const float hand = AngleBetween(0, asIfToTheRight(AngleOf(Flat(Object().Parent()->Right()))));
    const float back = std::clamp((std::abs(hand) - BEGINS) / (ENDS - BEGINS), 0.f, 1.f);
    if (const std::optional<float> aim = held ? held->PointsTo() : std::nullopt)
        return AngleBetween(hand, asIfToTheRight(*aim)) * back;
    return (hand > 0 ? -whenBack : whenBack) * back;
}

void WeaponAnchor::Hold() {
    if (!skeleton) skeleton = Object().GetAbove<::Skeleton>();
    if (!skeleton) return;
    const bool isMirrored = skeleton->IsFlipped();
    Object().SetLocalAngle(AngleInHand(isMirrored ? FlippedBoneAngle : BoneAngle, isMirrored));
    Object().SetLocalScale(isMirrored ? FlippedScale : Vector3(1));
    // Held back over the shoulder it is behind the head: the face is what is to be seen.
    const float hand = AngleOf(Flat(Object().Parent()->Right()));
    const bool isBack = std::abs(AngleBetween(0, isMirrored ? 180 - hand : hand)) > 80;
    for (const Ref<Renderer>& part : Object().GetAllBelow<Renderer>(true))
        if (part->SortingLayer() == (isBack ? "Weapons" : "UnderCharacter"))
            part->SetSortingLayer(isBack ? "UnderCharacter" : "Weapons");
    if (ParticlesToFlip) ParticlesToFlip->SetFlipped(isMirrored && IdleParticlesFlipRotation.x != 0);
}
