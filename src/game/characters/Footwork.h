#pragma once
// Makes a fighter hop back to his place when his team's turn is over. Hits push the whole team back a little,
// so that the next throw at it needs a new aim. If it was pushed too far, it returns to where it began.

#include "engine/core/Routine.h"
#include "engine/scene/Component.h"

class Footwork : public Component {
public:
    FIELDS(Footwork, Component)
    void MoveTo(float x);  // also makes x the new home
    bool IsHopping() const { return hopping.IsRunning(); }
    float Home() const { return home ? home->x : Position().x; }

    void OnStart() override;
    void OnEnable() override;

private:
    void TurnChanged(int actingTeam);
    float OffsetFromHome() const;
    bool CanHop() const;
    Routine HopTo(float x);

    std::optional<Vector3> home;
    RoutineHandle hopping;
};
