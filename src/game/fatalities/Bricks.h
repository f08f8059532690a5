#pragma once
// A shower on the victim: who drops it, and what falls. A scene names the blueprint of a dropper, and calls
// Shower with it.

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
    virtual void Explode() {}  // its dropper has all explode at once
    bool HasStruckVictim() const { return isCharacterDamaged; }

protected:
    Ref<FatalityBase> MyScene() const;  // the one in which it falls
    virtual void StrikeVictim(const Ref<BoneFollower>& bone);
    virtual void ComeDown(const Contact&) {}  // its first contact with anything

    float breakProbability = 0.2f;
    AssetLink brickCollisionEffectBlueprint, brickTrailEffectBlueprint;
    std::string soundCollisionName;
    std::vector<std::string> breakBonesNames;  // these stay on

private:
    Ref<SceneObject> trail;
    bool isCharacterDamaged = false, hasComeDown = false;
};

// The dropper.
class FatalityBricks : public Component {
public:
    FIELDS(FatalityBricks, Component, brickBlueprint, numberOfBricks, brickSpawnPoint,
           brickStartVerticalSpeed, brickDelayBeforeStart, delayBetweenBricks, brickLeftBorder,
           brickRightBorder, isBricksVerticalSpeedNeeded, soundName)

    void StartFatality(FatalityBase& scene);
    void ExplodeAll();  // once
    const std::vector<Ref<FatalityBrick>>& Bricks() const { return bricks; }
    float Duration() const;  // until the last one has been dropped

protected:
    virtual Routine CreateBricks(Ref<FatalityBase> scene);

private:
    void CreateBrick(FatalityBase& scene);

    Ref<FatalityBrick> brickBlueprint;
    int numberOfBricks = 0;
    Vector2 brickSpawnPoint{0};  // from the victim's body
    float brickStartVerticalSpeed = -1000;
    float brickDelayBeforeStart = 0, delayBetweenBricks = 0.1f;
    float brickLeftBorder = 0, brickRightBorder = 0;  // so far to the sides of that point
    bool isBricksVerticalSpeedNeeded = false;         // else each flies to the middle of the victim
    std::string soundName;                            // of the first one that comes down

    std::vector<Ref<FatalityBrick>> bricks;
    bool isExplosionAvailable = true;
};
