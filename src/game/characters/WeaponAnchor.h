#pragma once
// Holds a weapon in a fighter's hand, and turns and mirrors it with the fighter. A weapon with a point or an
// upper side is turned in the hand as the arm goes back over the shoulder, so that it always points forwards.

#include "engine/skeleton/Skeleton.h"

class CharacterEquipment;

class WeaponAnchor : public Component {
public:
    FIELDS(WeaponAnchor, Component)

    // True if the weapon is aimed by its point, and long enough for the point to be visible when it is held
    // over the head.
    static bool IsSpear(const CharacterEquipment& weapon);

    void Take(const CharacterEquipment& equipment);  // applies its angles, scale and particles
    void SetSkeleton(const Ref<::Skeleton>& newSkeleton) { skeleton = newSkeleton; }
    Ref<::Skeleton> Skeleton() const { return skeleton; }

    float BoneAngle = 0, FlippedBoneAngle = 0;
    Vector3 FlippedScale{1};
    Ref<Renderer> ParticlesToFlip;
    Vector3 IdleParticlesFlipRotation{0};

    void OnAfterFrame() override;

private:
    void PlaceInHand();
    float AngleInHand(float whenBack, bool isMirrored) const;
    Ref<::Skeleton> skeleton;
    Ref<const CharacterEquipment> held;
};
