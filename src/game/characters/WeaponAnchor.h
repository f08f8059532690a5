#pragma once
// The place in a fighter's hand that holds a weapon: turns and mirrors it with the fighter. What has a point
// or an upper side is turned round in the hand as the arm goes back over the shoulder, so that it looks
// forwards in every pose.

#include "engine/skeleton/Skeleton.h"

class CharacterEquipment;

class WeaponAnchor : public Component {
public:
    FIELDS(WeaponAnchor, Component)

    // Aimed by its point, and so long that this is still seen when it is held over a head.
    static bool IsSpear(const CharacterEquipment& weapon);

    void Take(const CharacterEquipment& equipment);  // its angles, scale and particles, at once
    void SetSkeleton(const Ref<::Skeleton>& newSkeleton) { skeleton = newSkeleton; }
    Ref<::Skeleton> Skeleton() const { return skeleton; }

    float BoneAngle = 0, FlippedBoneAngle = 0;
    Vector3 FlippedScale{1};
    Ref<Renderer> ParticlesToFlip;
    Vector3 IdleParticlesFlipRotation{0};

    void OnAfterFrame() override;

private:
    void Hold();
    float AngleInHand(float whenBack, bool isMirrored) const;
    Ref<::Skeleton> skeleton;
    Ref<const CharacterEquipment> held;
};
