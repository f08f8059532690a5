#pragma once
// Falling things that explode.

#include "game/fatalities/Bricks.h"

// The first rocket that strikes the victim bursts him. After that, the other rockets do no harm.
class FatalityRocket : public FatalityBrick {
public:
    FIELDS(FatalityRocket, FatalityBrick)
    static inline Event<> OnExplode;  // called when a rocket has burst the victim
    Event<> OnShellCollide;           // called when this rocket first strikes anything

    void OnStart() override;

protected:
    void StrikeVictim(const Ref<BoneFollower>& bone) override;
    void OnFirstContact(const Contact& contact) override;

private:
    bool hasBurstVictim = false;
};
