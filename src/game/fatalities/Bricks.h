#pragma once
// Things that rain on the victim: a FatalityBrick is one of them, FatalityBricks drops them. A scene has the
// blueprint of a FatalityBricks as a field, and passes it to DropBricks.

#include "engine/physics/Physics.h"
#include "utils/AssetLink.h"

class BoneFollower;
class FatalityBase;

// One of the falling things. The first part of the victim that it strikes may come off.
class FatalityBrick : public Component {
public:
    FIELDS(FatalityBrick, Component, breakProbability, brickCollisionEffectBlueprint,
           brickTrailEffectBlueprint, soundCollisionName, breakBonesNames)

    void OnStart() override;
    void OnContactBegin(const Contact& contact) override;
    virtual void Explode() {}  // called by FatalityBricks::ExplodeAll
    bool HasStruckVictim() const { return isCharacterDamaged; }

protected:
    Ref<FatalityBase> MyScene() const;
    virtual void StrikeVictim(const Ref<BoneFollower>& bone);
    virtual void OnFirstContact(const Contact&) {}  // its first contact with anything

    float breakProbability = 0.2f;
    AssetLink brickCollisionEffectBlueprint, brickTrailEffectBlueprint;
    std::string soundCollisionName;
    std::vector<std::string> breakBonesNames;  // bones that it never tears off

private:
    Ref<SceneObject> trail;
    bool isCharacterDamaged = false, hasComeDown = false;
};

// Drops the bricks, one after the other.
class FatalityBricks : public Component {
public:
    FIELDS(FatalityBricks, Component, brickBlueprint, numberOfBricks, brickSpawnPoint,
           brickStartVerticalSpeed, brickDelayBeforeStart, delayBetweenBricks, brickLeftBorder,
           brickRightBorder, isBricksVerticalSpeedNeeded, soundName)

    void StartFatality(FatalityBase& scene);
    void ExplodeAll();  // only the first call counts
    const std::vector<Ref<FatalityBrick>>& Bricks() const { return bricks; }
    float Duration() const;  // seconds until the last brick has been dropped

protected:
    virtual Routine CreateBricks(Ref<FatalityBase> scene);

private:
    void CreateBrick(FatalityBase& scene);

    Ref<FatalityBrick> brickBlueprint;
    int numberOfBricks = 0;
    Vector2 brickSpawnPoint{0};  // offset from the victim's body
    float brickStartVerticalSpeed = -1000;
    float brickDelayBeforeStart = 0, delayBetweenBricks = 0.1f;
    float brickLeftBorder = 0, brickRightBorder = 0;  // spread to each side of brickSpawnPoint
    bool isBricksVerticalSpeedNeeded = false;         // true: straight down; false: towards the victim
    std::string soundName;                            // played once, when the first brick lands

    std::vector<Ref<FatalityBrick>> bricks;
    bool isExplosionAvailable = true;
};
