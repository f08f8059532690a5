#pragma once
// Something heavy falls out of the sky, aimed at the victim, who bursts under it.

#include "game/fatalities/FatalityBase.h"

class FatalitySatelite : public FatalityBase {
    FIELDS(FatalitySatelite, FatalityBase, blueprintSatelite, spawnPoint, startVerticalSpeed,
           delayBeforeStart, shouldPierceInGround, leftAngleVar, rightAngleVar, characterCollisionSound,
           createSound, isExplodeCharacterNeeded, groundCollisionEffectBlueprint, trailEffectBlueprint,
           isApplyCharacterRagdollNeeded, shakeForce)
protected:
    Routine Play(CollisionInfo blow) override;
    virtual void Launch();
    virtual void Touch(const Ref<Collider>& other);  // what it strikes
    virtual void StrikeGround();
    virtual void StrikeVictim();
    Vector3 Floor() const;  // below the victim

private:
    void Hang(float drag);
    Vector2 ChooseStart() const;
    bool IsGroundInTheWay() const;
    void StopListening();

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
