#pragma once
// Takes a fighter back to his side in hops, as soon as that has acted. Blows drive all of it back a little,
// and the next throw has to be another one. Driven too far, it returns to where it began.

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
    float GroundLost() const;
    bool CanHop() const;
    Routine HopTo(float x);

    std::optional<Vector3> home;
    RoutineHandle hopping;
};
