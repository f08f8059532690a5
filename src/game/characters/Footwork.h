#pragma once
// Takes a fighter back to his place in hops, as soon as his side has acted: nobody is driven off the stage
// blow by blow.

#include "engine/core/Routine.h"
#include "engine/scene/Component.h"

class Footwork : public Component {
public:
    FIELDS(Footwork, Component)
    void MoveTo(float x);  // his home from now on
    bool IsHopping() const { return hopping.IsRunning(); }
    float Home() const { return home ? home->x : Position().x; }

    void OnStart() override;
    void OnEnable() override;

private:
    void TurnChanged(int actingTeam);
    bool CanHop() const;
    Routine GoHome();

    std::optional<Vector3> home;
    RoutineHandle hopping;
};
