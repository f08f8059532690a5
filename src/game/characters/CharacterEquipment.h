#pragma once
// Base of what a fighter holds: where it is gripped, how it lies in the hand, and how it is thrown.

#include "engine/render/Particles.h"
#include "game/HitRecords.h"
#include "game/LevelObject.h"

class CharacterEquipment : public LevelObject {
public:
    FIELDS(CharacterEquipment, LevelObject, weaponMesh, bow, anchorPoint, anchorPointInPixels, boneAngle,
           flippedBoneAngle, flippedScale, idleParticlesToFlip, idleParticlesFlipRotation)

    // Offset from the middle of the drawing to the grip, in units. Computed once.
    Vector2 AnchorPointOffset();
    void SetPositionInHands(const Ref<SceneObject>& pivot);
    // Angle of the aim in degrees. Empty if the weapon isn't aimed, or has no pointed end.
    virtual std::optional<float> AimAngle() const { return {}; }

    // --- What a fighter does with it.
    WeaponLaunchType LaunchType() const { return launchType; }
    float MaxSpeed() const { return maxSpeed; }
    virtual void SetIsWeaponVisible(bool) {}
    virtual void SetShootingInfo(Vector3 /*position*/, const ShootingInfo&,
                                 bool /*shouldIgnoreCharacterTransform*/ = false,
                                 std::optional<Vector3> /*releasePosition*/ = {}) {}
    virtual void PrepareBeforeShoot(const Ref<Character>&) {}
    virtual void Shoot() {}
    virtual void RemoveFromCharacter() {}  // falls off, if it is stuck in a fighter

    Ref<Renderer> WeaponMesh() const { return weaponMesh; }
    const std::string& Bow() const { return bow; }
    float BoneAngle() const { return boneAngle; }
    float FlippedBoneAngle() const { return flippedBoneAngle; }
    Vector3 FlippedScale() const { return flippedScale; }
    Ref<Renderer> IdleParticlesToFlip() const { return idleParticlesToFlip; }
    Vector3 IdleParticlesFlipRotation() const { return idleParticlesFlipRotation; }

protected:
    WeaponLaunchType launchType = WeaponLaunchType::None;
    float maxSpeed = 1600;           // units per second at full pull; slower hits do less damage
    Ref<Renderer> weaponMesh;        // its visible part
    std::string bow;                 // drawing of the bow that shoots it; "" if thrown by hand
    Vector2 anchorPoint{0.5f};       // position of the grip, as a fraction of the drawing's size
    Vector2 anchorPointInPixels{0};  // position of the grip if there is no weaponMesh
    // Rotation of the weapon in the hand during the wind-up, in degrees: facing right, facing left.
    float boneAngle = 0, flippedBoneAngle = 0;
    Vector3 flippedScale{1};
    Ref<Renderer> idleParticlesToFlip;
    Vector3 idleParticlesFlipRotation{0};
    std::optional<Vector2> anchorPointOffset;
};
