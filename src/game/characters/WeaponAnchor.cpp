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

// The hand, in degrees from straight ahead, as if he looked to the right.
static float HandOf(const SceneObject& anchor, bool isMirrored) {
    const float angle = AngleOf(Flat(anchor.Parent()->Right()));
    return AngleBetween(0, isMirrored ? 180 - angle : angle);
}

// From 0, when it is before him, to 1 over the shoulder.
static float HowFarBack(float hand) {
    constexpr float BEGINS = 60, ENDS = 120;
    return std::clamp((std::abs(hand) - BEGINS) / (ENDS - BEGINS), 0.f, 1.f);
}

float WeaponAnchor::AngleInHand(float whenBack, bool isMirrored) const {
    if (whenBack == 0) return 0;
    const float hand = HandOf(Object(), isMirrored), back = HowFarBack(hand);
    if (const std::optional<float> aim = held ? held->PointsTo() : std::nullopt)
        return AngleBetween(hand, isMirrored ? 180 - *aim : *aim) * back;
    return AngleBetween(hand, 180 - whenBack) * back;
}

float WeaponAnchor::Length() const {
    if (Ref<Picture> drawing = Object().GetBelow<Picture>(true)) return drawing->Bounds().Size().x;
    Ref<::Skeleton> moving = Object().GetBelow<::Skeleton>(true);
    return moving ? moving->Bounds().Size().x : 0;
}

void WeaponAnchor::Hold() {
    if (!skeleton) skeleton = Object().GetAbove<::Skeleton>();
    if (!skeleton) return;
    const bool isMirrored = skeleton->IsFlipped();
    const float angle = AngleInHand(isMirrored ? FlippedBoneAngle : BoneAngle, isMirrored),
                hand = HandOf(Object(), isMirrored);
    Object().SetLocalAngle(angle);
    Object().SetLocalScale(isMirrored ? FlippedScale : Vector3(1));
    // Held back over the shoulder it is behind the head: the face is what is to be seen. What is long and
    // aimed by its point slides forwards in the hand, until that stands out before him; other level things
    // stand out behind.
    constexpr float FORWARDS = 50, BACKWARDS = -45, LEVEL = 20, LONG = 150;
    const bool isAimed = held && held->PointsTo(), isLevel = std::abs(AngleBetween(0, hand + angle)) < LEVEL;
    const float slide = angle == 0 || !(isAimed || isLevel) ? 0
                        : isAimed && Length() > LONG        ? FORWARDS
                                                            : BACKWARDS;
    Object().SetLocalPosition(Vector3(Direction(angle) * slide * HowFarBack(hand), 0));
    const bool isBack = std::abs(hand) > 80;
    for (const Ref<Renderer>& part : Object().GetAllBelow<Renderer>(true))
        if (part->SortingLayer() == (isBack ? "Weapons" : "UnderCharacter"))
            part->SetSortingLayer(isBack ? "UnderCharacter" : "Weapons");
    if (ParticlesToFlip) ParticlesToFlip->SetFlipped(isMirrored && IdleParticlesFlipRotation.x != 0);
}
