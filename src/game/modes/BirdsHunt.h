#pragma once
// The bird hunt, against the clock. Each bird that is hit adds time and, a little later, coins; power-ups
// that fly past give time or coins. Each wave is faster than the one before. The show ends when the time is
// up.

#include "engine/skeleton/Skeleton.h"
#include "game/HitRecords.h"
#include "game/LevelObject.h"
#include "game/modes/LevelForPoints.h"
#include "utils/AssetLink.h"

class LevelBirdsHunt;

ENUM(FlyingObjectDamageType, None = 0, Fire = 1, Electricity = 2)
ENUM(PowerUpType, Gold = 0, Time = 1)

// Counts down the time that is left.
class LevelTimer : public Component {
public:
    FIELDS(LevelTimer, Component, time)
    static Event<float> OnTimerChanged;  // seconds left
    static Event<> OnTimeAdd;

    float Time() const { return time; }
    void UpdateTimer(float deltaTime, LevelBirdsHunt& level);
    void AddTime(float addTime);
    void OnWake() override { OnTimerChanged(time); }

private:
    float time = 0;
};

// One kind of bird or power-up. Speed, wave (amplitude) and size are factors.
struct FlyingKind {
    std::string look;  // path of its skeleton
    float speed = 1, wave = 1, size = 1;
    int gold = 0;  // extra coins
    RECORD(FlyingKind, look, speed, wave, size, gold)
};

// Base class of birds and power-ups, which cross the sky in a wavy line.
class FlyingObject : public LevelObject, public ICollidable {
public:
    FIELDS(FlyingObject, LevelObject, edgeWidth, velocityXMin, velocityXMax, velocityIncreaseByWave,
           velocityLimit, spotPositionXMin, spotPositionXMax, spotPositionYMin, spotPositionYMax,
           amplitudeMin, amplitudeMax, periodMin, periodMax, goldMin, goldMax, bodyCollider, kinds)

    bool OnCollision(CollisionInfo&) override { return isFlying; }
    void ApplyDamage(CollisionInfo&) override {}
    void ApplyForce(float, ForceMode, CollisionInfo&) override {}
    bool IsAffectedInRadius(Vector3 position, float radius) override;
    std::vector<Ref<Collider>> AffectedObjects(Vector3 position, float radius) override;

    virtual void Init(const Ref<LevelBirdsHunt>& newLevel);
    virtual void UpdateObject(float deltaTime);
    void ApplyExlosionForce(const ExplosionInfo&) { DamageApplied(FlyingObjectDamageType::Fire, {0, 1}); }
    virtual void DamageApplied(FlyingObjectDamageType, Vector2) {}

    bool IsFlying() const { return isFlying; }
    float Speed() const { return currentVelocityX; }

protected:
    void Remove();
    void PickPeriod();
    Ref<Skeleton> Puppet() const { return Object().GetBelow<Skeleton>(); }

    // Settings of the blueprint.
    float edgeWidth = 1800;  // removed beyond this distance from the thrower
    float velocityXMin = 280, velocityXMax = 400, velocityIncreaseByWave = 100, velocityLimit = 1000;
    float spotPositionXMin = 0, spotPositionXMax = 0;  // where it starts, relative to the thrower
    float spotPositionYMin = 0, spotPositionYMax = 0;  // where it starts; also the limits of its flight
    float amplitudeMin = 0, amplitudeMax = 0, periodMin = 1, periodMax = 1;
    int goldMin = 0, goldMax = 1;
    Ref<Collider> bodyCollider;
    std::vector<FlyingKind> kinds;  // one of them is chosen at random

    Ref<LevelBirdsHunt> level;
    FlyingKind kind;
    float currentPeriod = 1, currentAmplitude = 0, flyTime = 0, currentVelocityX = 0;
    int currentGold = 0;
    Vector2 startPosition{0};
    bool isFlying = false, isFlipped = false;
};

class Bird : public FlyingObject {
public:
    FIELDS(Bird, FlyingObject, bloodEffectBlueprint, birdMeatEffectBlueprint, deadBird, velocityImpulseMin,
           velocityImpulseMax, destroyBirdDelay, timeAddMin, timeAddMax)
    void ApplyDamage(CollisionInfo& info) override;
    void Shock() override { DamageApplied(FlyingObjectDamageType::Electricity, {0, 1}); }
    void Init(const Ref<LevelBirdsHunt>& newLevel) override;
    void UpdateObject(float deltaTime) override;
    void DamageApplied(FlyingObjectDamageType kind, Vector2 direction) override;

private:
    void Fall(Vector2 direction);
    Routine BecomeMeat();

    AssetLink bloodEffectBlueprint, birdMeatEffectBlueprint;
    Ref<Skeleton> deadBird;  // replaces the flying bird when it is hit, and falls as a ragdoll
    float velocityImpulseMin = 0, velocityImpulseMax = 0;
    float destroyBirdDelay = 1;
    float timeAddMin = 0, timeAddMax = 0;
};

class PowerUp : public FlyingObject {
public:
    FIELDS(PowerUp, FlyingObject, timeAddMin, timeAddMax, destroyTimeEffectBlueprint,
           destroyGoldEffectBlueprint)
    PowerUpType TypePowerUp = PowerUpType::Gold;

    void ApplyDamage(CollisionInfo&) override { DamageApplied(FlyingObjectDamageType::None, Vector2(0)); }
    void Init(const Ref<LevelBirdsHunt>& newLevel) override;
    void UpdateObject(float deltaTime) override;
    void DamageApplied(FlyingObjectDamageType kind, Vector2 direction) override;
    void OnTriggerBegin(const Contact& contact) override;

private:
    float timeAddMin = 0, timeAddMax = 0, currentTimeAdd = 0;
    AssetLink destroyTimeEffectBlueprint, destroyGoldEffectBlueprint;
};

// One wave: how many birds, the seconds between them, and the seconds between power-ups.
struct WaveParametrs {
    int birdsCountMin = 1, birdsCountMax = 2;
    float birdsDelayMin = 0.1f, birdsDelayMax = 0.2f, timeSpawnPowerUpMin = 1, timeSpawnPowerUpMax = 2;
    RECORD(WaveParametrs, birdsCountMin, birdsCountMax, birdsDelayMin, birdsDelayMax, timeSpawnPowerUpMin,
           timeSpawnPowerUpMax)
};

class LevelBirdsHunt : public LevelForPoints {
public:
    FIELDS(LevelBirdsHunt, LevelForPoints, birdsParent, powerUpParent, timeNextWaveMin, timeNextWaveMax,
           waves, secondsOfRush, birdsOfRush)

    void Init(const Ref<::ObjectsSpawner>& spawner, const Ref<::CameraController>& controller) override;
    Vector3 LeftArcherPosition() override;
    void UpdateLevel(float deltaTime) override;
    void Explode(const ExplosionInfo& explosionInfo) override;
    void ApplyPeriodicalDamage(const PeriodicalDamageInfo& damageInfo,
                               bool checkIfAllWeaponsReleased) override;
    void TapFlyingWeapons() override;
    void TimeIsOver();

    void RemoveFlyObject(const Ref<FlyingObject>& object) { removedFlyObjects.push_back(object); }
    const std::vector<Ref<FlyingObject>>& FlyObjects() const { return flyObjects; }
    Ref<LevelTimer> Timer() const { return Get<LevelTimer>(); }
    int WavesCount() const { return wavesCount; }  // completed so far

protected:
    Routine AfterOffer() override;

private:
    Routine PlayOpening();
    Routine SpawnBirds();
    Routine SpawnRush();
    Routine SpawnPowerUps();
    template <class T>
    Ref<T> CreateFlyingObject(LevelObjectType type, const Ref<SceneObject>& parent);
    bool IsAnyBirdFlying() const;

    Ref<SceneObject> birdsParent, powerUpParent;
    float timeNextWaveMin = 0, timeNextWaveMax = 0;  // extra seconds before the first power-up
    std::vector<WaveParametrs> waves{{}};
    float secondsOfRush = 8;  // when so little time is left, many birds come at once
    int birdsOfRush = 8;

    std::vector<Ref<FlyingObject>> flyObjects, removedFlyObjects;
    int currentWave = 0, wavesCount = 0;
    bool isOpening = true, isTimeCounting = false;
};
