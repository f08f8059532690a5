#pragma once
// The apple shoot: the player throws at fruit on a friend's head. Each hit scores and sends the thrower to
// another place; with the score, the fruit gets smaller and the distance longer. Now and then there is a
// whole tower of fruit, and later the friend tries to sneak off. Three misses end the show.

#include "game/HitRecords.h"
#include "game/LevelObject.h"
#include "game/modes/LevelForPoints.h"
#include "utils/AssetLink.h"

class LevelAppleShoot;

class Apple : public LevelObject, public ICollidable {
public:
    FIELDS(Apple, LevelObject, appleDestroyEffectBlueprint, forceCoeficent, forceDivider, coinsMin, coinsMax)

    void Init(const Ref<LevelAppleShoot>& newLevel) { level = newLevel; }
    bool OnHead() const { return onHead; }
    Vector3 Middle() const;
    float Height() const;
    void DestroyJoint();  // the fruit falls off
    void ApplyDamage();   // smashes the fruit; later calls do nothing

    bool OnCollision(CollisionInfo&) override;
    void ApplyDamage(CollisionInfo&) override {}
    void ApplyForce(float, ForceMode, CollisionInfo&) override {}
    bool IsAffectedInRadius(Vector3 position, float radius) override;
    std::vector<Ref<Collider>> AffectedObjects(Vector3 position, float radius) override;
    void OnTriggerBegin(const Contact& contact) override;
    void OnContactBegin(const Contact& contact) override;

private:
    AssetLink appleDestroyEffectBlueprint;
    float forceCoeficent = 0;  // units per second, both sideways and up, when it falls off
    float forceDivider = 1;    // forceCoeficent / forceDivider is the spin in radians per second
    int coinsMin = 0, coinsMax = 1;
    Ref<LevelAppleShoot> level;
    bool onHead = true, isDestroyed = false, hasLanded = false;
};

class LevelAppleShoot : public LevelForPoints {
public:
    static constexpr int MISSES_FOR_LOSE = 3;
    FIELDS(LevelAppleShoot, LevelForPoints, applesParent, appleBoyBlueprint, characterStepValue,
           characterDistanceMinBorder, characterDistanceMaxBorder, characterWithinBorderMinStep,
           characterWithinBorderMaxStep, distancePerPoint, appleTypes, kindsAtOnce, pointsPerKind,
           towerHeight, turnsPerTower, turnOfBox, pointsUntilSneaking, sneakingStep)

    void Init(const Ref<::ObjectsSpawner>& spawner, const Ref<::CameraController>& controller) override;
    std::vector<Ref<CharacterBase>> CreateBaseCharacter(bool flipped, const Ref<Character>& selectedCharacter,
                                                        int count, float forcedHealth) override;
    Vector3 RightArcherPosition() override;
    Vector3 AimTarget() const override;
    void UpdateLevel(float deltaTime) override;
    void Explode(const ExplosionInfo& explosionInfo) override;
    void IncreaseScore(int value) override;
    WeaponType CreateWeapon(const Ref<Character>& character, WeaponType type) override;

    int AppleMissesCount() const { return appleMissesCount; }
    Ref<Apple> CurrentApple() const { return fruit.empty() ? Ref<Apple>() : fruit.front(); }
    // Returns the thrower's next x. He moves by `step`, or by as much in the other direction if he would get
    // too near the friend or too far away.
    float NextThrowerX(float from, float boy, float step) const;

protected:
    Routine CameraMove() override;
    void CreateObjectsForTurn() override;
    bool HasMissed(float) const override { return !wasAppleDestroyed; }
    void BoxStruck() override { wasAppleDestroyed = true; }  // hitting the box is no miss

private:
    void CreateApple();
    void CarryFruit();
    void DropFruit();
    Routine SneakOff();
    LevelObjectType NextKind() const;
    Vector3 TopOfHead() const;
    void MovePlayer();
    void CountMisses();
    void StartleBoy();

    Ref<SceneObject> applesParent;
    Ref<Character> appleBoyBlueprint;
    float characterStepValue = 200;  // world units that the thrower goes back if he is too near
    // Distances between the thrower and his friend. The largest one grows by distancePerPoint with each
    // point.
    float characterDistanceMinBorder = 0, characterDistanceMaxBorder = 0, distancePerPoint = 0;
    float characterWithinBorderMinStep = 0, characterWithinBorderMaxStep = 0;
    std::vector<LevelObjectType> appleTypes;  // from the largest to the smallest
    // Each fruit is chosen at random from kindsAtOnce neighbouring entries of appleTypes. Every pointsPerKind
    // points, this range moves on by one entry.
    int kindsAtOnce = 3, pointsPerKind = 3;
    int towerHeight = 3, turnsPerTower = 5, turnOfBox = 3;
    int pointsUntilSneaking = 8;
    float sneakingStep = 120;

    Ref<CharacterBase> targetCharacter;  // the friend
    std::vector<Ref<Apple>> fruit;       // on his head, from bottom to top
    float boyX = 0;
    int appleMissesCount = -1;  // CountMisses adds 1 at the start of the first turn, too
    int turnsCount = 0;
    bool wasAppleDestroyed = false;
};
