#pragma once
// Something heavy falls out of the sky, aimed at the victim, who bursts under it.

#include "game/fatalities/FatalityBase.h"

class FatalitySatelite : public FatalityBase {
public:
    static void Describe(Class<FatalitySatelite>& c);
    void StartFatality(CollisionInfo& info) override;
    void StopFatality() override { isActive = false; }  // what has fallen lies there
    void PlayCrowdHappySound() override {}              // not before it strikes

protected:
    virtual void CreateSatellite();
    virtual void SetSateliteVelocity();
    virtual void GroundCollided(const Ref<Collider>& ground);
    virtual void CharacterCollided(const Ref<Collider>& part, bool isSoundNeed);
    void RemoveEventHandlers();

private:
    void Launch();
    void SpreadSpawnPoint();
    bool IsGroundInTheWay();
    void ObserverPhysics_EventTriggerEnter(const Ref<Collider>& other);
    void SetRagdollDrag(float drag);

    Ref<SceneObject> blueprintSatelite, currentSatelite, trail;
    Vector2 spawnPoint{0};  // from the victim's body
    float startVerticalSpeed = -1000, delayBeforeStart = 0;
    float leftAngleVar = 0, rightAngleVar = 0;  // degrees by which it may come from further left or right
    float shakeForce = 5;
    std::string characterCollisionSound, createSound;
    AssetLink groundCollisionEffectBlueprint, trailEffectBlueprint;
    bool shouldPierceInGround = false, isExplodeCharacterNeeded = true;
    bool isApplyCharacterRagdollNeeded = true;  // he hangs limp until it comes
    bool isCharacterDamaged = false;
};

// Marks the place first.
class FatalityRoadSign : public FatalitySatelite {
public:
    static void Describe(Class<FatalityRoadSign>& c);

protected:
    void CreateSatellite() override;

private:
    void CreateGroundMask();
    Ref<SceneObject> groundMask;
};
