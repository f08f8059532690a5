#pragma once
// Something that a fighter holds: where it is gripped, how it lies in the hand, and what he does with it.

#include "engine/render/Particles.h"
#include "game/HitRecords.h"
#include "game/LevelObject.h"

class CharacterEquipment : public LevelObject {
public:
    FIELDS(CharacterEquipment, LevelObject, weaponMesh, bow, anchorPoint, anchorPointInPixels, boneAngle,
           flippedBoneAngle, flippedScale, idleParticlesToFlip, idleParticlesFlipRotation)

    // From the middle of the drawing to the grip, in units; worked out once.
    Vector2 AnchorPointOffset();
    void SetPositionInHands(const Ref<SceneObject>& pivot);
    // Where it is aimed, in degrees; none while it isn't, and for what has no point.
    virtual std::optional<float> PointsTo() const { return {}; }

    // --- What a fighter does with it.
    WeaponLaunchType LaunchType() const { return launchType; }
    float MaxSpeed() const { return maxSpeed; }
    virtual void SetIsWeaponVisible(bool) {}
    virtual void SetShootingInfo(Vector3 /*position*/, const ShootingInfo&,
                                 bool /*shouldIgnoreCharacterTransform*/ = false,
                                 std::optional<Vector3> /*releasePosition*/ = {}) {}
    virtual void PrepareBeforeShoot(const Ref<Character>&) {}
    virtual void Shoot() {}
    virtual void RemoveFromCharacter() {}  // a stuck one falls off

    Ref<Renderer> WeaponMesh() const { return weaponMesh; }
    const std::string& Bow() const { return bow; }
    float BoneAngle() const { return boneAngle; }
    float FlippedBoneAngle() const { return flippedBoneAngle; }
    Vector3 FlippedScale() const { return flippedScale; }
    Ref<Renderer> IdleParticlesToFlip() const { return idleParticlesToFlip; }
    Vector3 IdleParticlesFlipRotation() const { return idleParticlesFlipRotation; }

protected:
    WeaponLaunchType launchType = WeaponLaunchType::None;
    float maxSpeed = 1600;           // at full pull; the speed of full damage
    Ref<Renderer> weaponMesh;        // what is seen of it
    std::string bow;                 // the drawing of what shoots it; "" for what is thrown
    Vector2 anchorPoint{0.5f};       // the grip as a fraction of its width and height
    Vector2 anchorPointInPixels{0};  // the grip where nothing is drawn
    // How far it is turned in the hand that lies back for the throw, for who looks right and left.
    float boneAngle = 0, flippedBoneAngle = 0;
    Vector3 flippedScale{1};
    Ref<Renderer> idleParticlesToFlip;
    Vector3 idleParticlesFlipRotation{0};
    std::optional<Vector2> anchorPointOffset;
};
