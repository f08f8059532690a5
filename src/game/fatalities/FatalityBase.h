#pragma once
// What all finishing scenes share: their start and end. A scene is one file: its fields, and Play, which
// tells what happens in order. Its verbs stand in Moves.h (how everything moves), FatalityTheatre.h (lights,
// sounds, the picture, props), FatalityBody.h (what is done to the victim) and FatalityGuests.h (the last
// word).

#include "game/fatalities/FatalityGuests.h"

class FatalityBricks;

class FatalityBase : public FatalityGuests {
    FIELDS(FatalityBase, FatalityGuests, typeWeapon, activationType, isOneJoke)
public:
    Event<FatalityBase*> OnFatalityFinish;

    WeaponType TypeWeapon() const { return typeWeapon; }
    FatalityActivationType ActivationType() const { return activationType; }

    void StartFatality(CollisionInfo& info);       // once; further blows change nothing
    virtual void Cut(const CollisionInfo&) {}      // but a weapon that goes on through the body does
    virtual void UpdateFatality(float deltaTime);  // ends the scene when its time is up
    virtual void StopFatality();

protected:
    // What happens, told in order. The scene's time runs meanwhile; all its waits end with it.
    virtual Routine Play(CollisionInfo blow) = 0;

    // A scene that was seen a short while ago leaves the last word to a stagehand, who has another one. It
    // asks once, when the body rests:  if (IsOldJoke()) co_return co_await StagehandsWord(blow);
    bool IsOldJoke();
    Routine StagehandsWord(CollisionInfo blow);

    Ref<FatalityBricks> Shower(const Ref<FatalityBricks>& dropper);  // on the victim; none without one

private:
    void ClearStage();
    void ClearFallen(float place);
    Routine FallForStagehand(CollisionInfo blow);  // in place of a scene that is one joke from its beginning

    WeaponType typeWeapon{};
    FatalityActivationType activationType = FatalityActivationType::AnyType;
    bool isOneJoke = false;  // nothing of it is worth seeing without its last word
    bool hasAsked = false;
    Ref<FatalityBase> stagehand;
};
