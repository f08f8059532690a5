#pragma once
// Base of all finishing scenes: starts and ends them. Each scene is one file with its fields and Play, a
// routine that does everything in order. The functions for that are in Moves.h (movements), FatalityTheatre.h
// (camera, light, sounds, props), FatalityBody.h (the victim's body) and FatalityGuests.h (the last word: a
// scene's final gag).

#include "game/fatalities/FatalityGuests.h"

class FatalityBricks;

class FatalityBase : public FatalityGuests {
    FIELDS(FatalityBase, FatalityGuests, typeWeapon, activationType, isOneJoke)
public:
    Event<FatalityBase*> OnFatalityFinish;

    WeaponType TypeWeapon() const { return typeWeapon; }
    FatalityActivationType ActivationType() const { return activationType; }

    void StartFatality(CollisionInfo& info);       // further calls do nothing
    virtual void Cut(const CollisionInfo&) {}      // called when the weapon goes on through the body
    virtual void UpdateFatality(float deltaTime);  // ends the scene when its time is up
    virtual void StopFatality();

protected:
    // Plays everything that happens, in order. Stopped when the scene's time is up.
    virtual Routine Play(CollisionInfo hit) = 0;

    // A stagehand (see Stagehands.cpp) replaces the last word of a scene that was played a short while ago.
    // Returns true, on the first call, if that is the case now. Call it right before the scene's own last
    // word:
    //     if (TryCallStagehand()) co_return co_await PlayStagehand(hit);
    bool TryCallStagehand();
    Routine PlayStagehand(CollisionInfo hit);

    // Drops bricks on the victim. Returns null if `dropper` is null.
    Ref<FatalityBricks> DropBricks(const Ref<FatalityBricks>& dropper);

private:
    void ClearStage();
    void ClearFallen(float place);
    Routine FallForStagehand(CollisionInfo hit);  // replaces Play if isOneJoke and TryCallStagehand()

    WeaponType typeWeapon{};
    FatalityActivationType activationType = FatalityActivationType::AnyType;
    bool isOneJoke = false;  // if true, a stagehand replaces the whole scene, not only its last word
    bool hasTriedStagehand = false;
    Ref<FatalityBase> stagehand;
};
