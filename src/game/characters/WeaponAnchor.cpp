#include "game/characters/WeaponAnchor.h"

#include "game/characters/CharacterEquipment.h"

REGISTER(WeaponAnchor)

void WeaponAnchor::Take(const CharacterEquipment& equipment) {
    held = &equipment;
    BoneAngle = equipment.BoneAngle();
    FlippedBoneAngle = equipment.FlippedBoneAngle();
    FlippedScale = equipment.FlippedScale();
    ParticlesToFlip = equipment.IdleParticlesToFlip();
    IdleParticlesFlipRotation = equipment.IdleParticlesFlipRotation();
    PlaceInHand();
}

void WeaponAnchor::OnAfterFrame() {
    PlaceInHand();
}

// Angle of the hand in degrees from straight ahead, mirrored if the fighter looks left.
static float HandAngle(const SceneObject& anchor, bool isMirrored) {
    const float angle = AngleOf(Flat(anchor.Parent()->Right()));
    return AngleBetween(0, isMirrored ? 180 - angle : angle);
}

// 0 if the hand is in front of the fighter, 1 if it is over the shoulder.
static float HowFarBack(float hand) {
    constexpr float BEGINS = 60, ENDS = 120;
    return std::clamp((std::abs(hand) - BEGINS) / (ENDS - BEGINS), 0.f, 1.f);
}

float WeaponAnchor::AngleInHand(float whenBack, bool isMirrored) const {
    if (whenBack == 0) return 0;
    const float hand = HandAngle(Object(), isMirrored), back = HowFarBack(hand);
    if (const std::optional<float> aim = held ? held->AimAngle() : std::nullopt)
        return AngleBetween(hand, isMirrored ? 180 - *aim : *aim) * back;
    return AngleBetween(hand, 180 - whenBack) * back;
}

// Measures the drawing, because the bounds in the scene change with the rotation.
bool WeaponAnchor::IsSpear(const CharacterEquipment& weapon) {
    constexpr float LENGTH = 155;
    if (!weapon.AimAngle()) return false;
    Ref<Art> drawing = Art::Load("weapons/" + weapon.Object().Name());
    return drawing && drawing->BoundsOf(drawing->PartIndex("")).Size().x > LENGTH;
}

void WeaponAnchor::PlaceInHand() {
    if (!skeleton) skeleton = Object().GetAbove<::Skeleton>();
    if (!skeleton) return;
    const bool isMirrored = skeleton->IsFlipped();
    const float angle = AngleInHand(isMirrored ? FlippedBoneAngle : BoneAngle, isMirrored),
                hand = HandAngle(Object(), isMirrored);
    Object().SetLocalAngle(angle);
    Object().SetLocalScale(isMirrored ? FlippedScale : Vector3(1));
    // Over the shoulder, a spear slides forwards in the hand until its point is in front of the fighter, and
    // is drawn behind the head, so that the face stays visible. Other weapons that are held level stick out
    // behind him.
    constexpr float FORWARDS = 50, BACKWARDS = -45, LEVEL = 20;
    const bool isAimed = held && held->AimAngle(), isLevel = std::abs(AngleBetween(0, hand + angle)) < LEVEL,
               isSpear = isAimed && IsSpear(*held);
    const float slide = angle == 0 || !(isAimed || isLevel) ? 0 : isSpear ? FORWARDS : BACKWARDS;
    Object().SetLocalPosition(Vector3(Direction(angle) * slide * HowFarBack(hand), 0));
    const bool isBehind = isSpear && std::abs(hand) > 80;
    for (const Ref<Renderer>& part : Object().GetAllBelow<Renderer>(true))
        if (part->SortingLayer() == (isBehind ? "Weapons" : "UnderCharacter"))
            part->SetSortingLayer(isBehind ? "UnderCharacter" : "Weapons");
    if (ParticlesToFlip) ParticlesToFlip->SetFlipped(isMirrored && IdleParticlesFlipRotation.x != 0);
}
