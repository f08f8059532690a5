#pragma once
// The location of a match: paper layers with parallax, the ground, and the limits beyond which the camera no
// longer follows and weapons are removed.

#include "engine/physics/Physics.h"
#include "engine/skeleton/Skeleton.h"
#include "game/HitRecords.h"
#include "game/world/LevelCameraSettings.h"
#include "game/world/LocationType.h"

struct FloorSettings;

struct WeaponLimitSettings {
    float left = 0, right = 0, down = 0, up = 0;
    RECORD(WeaponLimitSettings, left, right, down, up)
};

ENUM(FloorPartType, None = 0, Straight = 1, SkewRight = 2, SkewLeft = 3, SkewRightSmall = 4,
     SkewLeftSmall = 5)

// One piece of the ground; its collider is a box.
class Ground : public Component, public ICollidable {
public:
    FIELDS(Ground, Component, usePredefinedY, predefinedY, type)

    // The ground accepts every hit, but nothing happens to it.
    bool OnCollision(CollisionInfo&) override { return true; }
    void ApplyDamage(CollisionInfo&) override {}
    void ApplyForce(float, ForceMode, CollisionInfo&) override {}
    bool IsAffectedInRadius(Vector3, float) override { return false; }
    std::vector<Ref<Collider>> AffectedObjects(Vector3, float) override { return {}; }

    FloorPartType Type() const { return type; }
    Ref<BoxCollider> CachedCollider() const { return Get<BoxCollider>(); }
    Rect Span() const;                       // of its collider
    Vector3 GroundPosition(float x) const;   // on its surface
    Vector3 GetHightChangePosition() const;  // of a slope: its box's upper corner on the lower side
    std::vector<Vector3> FloorHeights() const;

private:
    bool usePredefinedY = false;
    float predefinedY = 0;
    FloorPartType type = FloorPartType::None;
};

class IFloor {
public:
    virtual ~IFloor() = default;
    virtual void GenerateFloor(SceneObject& ground, const FloorSettings* settings, float width) = 0;
    virtual Vector3 GroundPositionAtX(float x) const = 0;
    virtual void RemoveColliderAtX(float x) = 0;
    virtual std::vector<float> GetFloorHeightsForRange(float start, float end) const = 0;
    virtual std::vector<Vector3> GetHighChangePositionsForRange(float start, float end) const = 0;
    virtual Vector3 GetCharacterPositionForRange(float start, float end) const = 0;
};

// A floor laid out in the blueprint, with the same height everywhere.
class PredefinedFloor : public Component, public IFloor {
public:
    FIELDS(PredefinedFloor, Component, positionY, isFirstPieceTaken)
    void GenerateFloor(SceneObject& ground, const FloorSettings* settings, float width) override;
    Vector3 GroundPositionAtX(float x) const override { return {x, positionY, 0}; }
    void RemoveColliderAtX(float x) override;
    std::vector<float> GetFloorHeightsForRange(float start, float end) const override;
    std::vector<Vector3> GetHighChangePositionsForRange(float start, float end) const override;
    Vector3 GetCharacterPositionForRange(float start, float end) const override;

private:
    float positionY = 0;
    bool isFirstPieceTaken = false;  // fighters are placed on the first free piece, not a random one
    std::vector<Ref<Ground>> groundElements;
};

// A background layer, whose blueprint is repeated over the whole width. With a parallax of 0 it is fixed in
// the world; with 1 it moves with the camera.
class LocationLayer : public Component {
public:
    FIELDS(LocationLayer, Component, paralaxMultiplier, layerBlueprint)
    virtual void Init(float locationWidth, float locationHeight);
    virtual void UpdateLayer(float deltaTime);
    float ParallaxMultiplier() const { return paralaxMultiplier; }

protected:
    virtual float LayerWidth(SceneObject& part) const;
    float paralaxMultiplier = 0;
    Ref<SceneObject> layerBlueprint;

private:
    std::vector<Ref<class LocationMovingObject>> movingObjects;
};

// An object that crosses its layer again and again.
class LocationMovingObject : public Component {
public:
    FIELDS(LocationMovingObject, Component, minVelocity, maxVelocity)
    void Init(float locationWidth);
    void UpdateObject(float deltaTime);

private:
    void PickVelocity();
    Vector3 minVelocity{0}, maxVelocity{0}, velocity{0};
    float leftPosition = 0, rightPosition = 0;
    bool isMoving = false;
};

// A decoration that plays "idle"; the location steps it.
class EnvironmentObject : public Component {
public:
    FIELDS(EnvironmentObject, Component)
    virtual void StartEnvironment();
    virtual void UpdateEnvironment(float deltaTime);
    void OnWake() override;

protected:
    Ref<Skeleton> Animation() const { return Object().GetBelow<Skeleton>(); }
};

// A deer that looks up from time to time.
class EnvironmentDeer : public EnvironmentObject {
public:
    FIELDS(EnvironmentDeer, EnvironmentObject, delayBetweenAnimationsMin, delayBetweenAnimationsMax)
    void StartEnvironment() override;
    void UpdateEnvironment(float deltaTime) override;

private:
    float delayBetweenAnimationsMin = 5, delayBetweenAnimationsMax = 10, currentDelay = 0;
};

class Location : public Component {
public:
    FIELDS(Location, Component, type, locationSound, musicBars, ground, width, height, minXPosition,
           maxXPosition, groundPositionY, leftArchersPositionX, rightArchersPositionX,
           weaponCameraFollowLimits, cameraFollowCharacterLimits, weaponDestroyLimits)

    void Init(const FloorSettings* settings);
    void UpdateLocation(float deltaTime);  // after each frame
    void OnDestroy() override;

    LocationType Type() const { return type; }
    const std::vector<int>& MusicBars() const { return musicBars; }
    Ref<SceneObject> GroundTransform() const { return ground; }
    float MinXPosition() const { return minXPosition; }
    float MaxXPosition() const { return maxXPosition; }
    float GroundPositionY() const { return groundPositionY; }
    Vector3 GetPredefinedCharactersPosition(bool isLeft) const;  // where a team stands
    const DimensionBounds& WeaponCameraFollowLimits() const { return weaponCameraFollowLimits; }
    Rect WeaponAliveBounds() const {
        const WeaponLimitSettings& limits = weaponDestroyLimits;
        return {{limits.left, limits.down}, {limits.right, limits.up}};
    }
    const DimensionBounds& CameraFollowCharacterLimits() const { return cameraFollowCharacterLimits; }

    // Without a floor, these return zero or an empty list.
    Vector3 GetPositionOnFloor(float x) const;
    void RemoveColliderAtX(float x);
    std::vector<float> GetFloorHeightsForRange(float start, float end) const;
    std::vector<Vector3> GetHighChangePositionsForRange(float start, float end) const;
    Vector3 GetCharacterPositionForRange(float start, float end) const;

protected:
    virtual void GenerateFloor(const FloorSettings* settings);

private:
    Routine PlayOccasionalSounds() const;

    LocationType type{};
    std::string locationSound;   // key of the looped background sound; key + "_guests": occasional sounds
    std::vector<int> musicBars;  // bars at which the duel's theme can start; each visit uses the next one
    Ref<SceneObject> ground;
    float width = 0, height = 0, minXPosition = 0, maxXPosition = 0, groundPositionY = 0;
    float leftArchersPositionX = 0, rightArchersPositionX = 0;
    DimensionBounds weaponCameraFollowLimits, cameraFollowCharacterLimits;
    WeaponLimitSettings weaponDestroyLimits;
    std::vector<Ref<LocationLayer>> layers;
    std::vector<Ref<EnvironmentObject>> environmentObjects;
};
