#pragma once
// Something heavy falls out of the sky, aimed at the victim, who bursts under it.

#include "game/fatalities/Bricks.h"
#include "game/fatalities/FatalityBase.h"

class FatalitySatelite : public FatalityBase {
    FIELDS(FatalitySatelite, FatalityBase, blueprintSatelite, spawnPoint, startVerticalSpeed,
           delayBeforeStart, shouldPierceInGround, leftAngleVar, rightAngleVar, characterCollisionSound,
           createSound, isExplodeCharacterNeeded, groundCollisionEffectBlueprint, trailEffectBlueprint,
           isApplyCharacterRagdollNeeded, shakeForce)
protected:
    Routine Play(CollisionInfo hit) override;
    virtual void Launch();
    virtual Vector3 LaunchVelocity() const;          // velocity at the start, aimed at the victim
    virtual void Touch(const Ref<Collider>& other);  // called for everything that the object touches
    virtual void StrikeGround();
    virtual void StrikeVictim();
    void KeepUpright();
    Ref<SceneObject> Satelite() const { return currentSatelite; }  // the falling object; null before Launch

private:
    void Hang(float drag);
    Vector2 ChooseStart() const;
    bool IsGroundInTheWay() const;
    void StopListening();

    Ref<SceneObject> blueprintSatelite, currentSatelite, trail;
    Vector2 spawnPoint{0};  // offset from the victim's body
    float startVerticalSpeed = -1000, delayBeforeStart = 0;
    float leftAngleVar = 0, rightAngleVar = 0;  // degrees of random deviation to each side
    float shakeForce = 5;
    std::string characterCollisionSound, createSound;
    AssetLink groundCollisionEffectBlueprint, trailEffectBlueprint;
    bool shouldPierceInGround = false, isExplodeCharacterNeeded = true;
    bool isApplyCharacterRagdollNeeded = true;  // if true, the victim hangs in the air until the object falls
    bool isCharacterDamaged = false;
};

// First small things rain on the victim, then a sign falls, which stays upright where it has landed. If there
// is a pianoBlueprint, the sign warns of pianos, and a piano follows.
class FatalityDumpedSign : public FatalitySatelite {
    FIELDS(FatalityDumpedSign, FatalitySatelite, fatalityBricksBlueprint, isDumpedSignVerticalSpeedNeeded,
           pianoBlueprint)
protected:
    Routine Play(CollisionInfo hit) override;
    void Launch() override;
    Vector3 LaunchVelocity() const override;
    void StrikeVictim() override;

private:
    Routine DropPiano(Ref<SceneObject> head);

    Ref<FatalityBricks> fatalityBricksBlueprint;
    Ref<SceneObject> pianoBlueprint;
    bool isDumpedSignVerticalSpeedNeeded = true;  // if true, the sign falls straight down
};
