#pragma once
// Scenes in which the shooter comes by on wheels.

#include "engine/core/Clock.h"
#include "engine/tween/Tween.h"
#include "game/characters/Character.h"
#include "game/fatalities/FatalityBase.h"

class FatalityRide : public FatalityBase {
    FIELDS(FatalityRide, FatalityBase, bikeBlueprint, delayBike, bikeSpeed, startDistance)
protected:
    // From the side from which he has shot, out of the wings.
    void MountUp(const char* clip) {
        towards = Actor().Position().x < Victim().Position().x ? 1 : -1;
        vehicle = Bring(bikeBlueprint, Floor(-towards * startDistance), towards < 0);
        LookAt(vehicle);
        home = Actor().Position();
        Seat(Actor(), vehicle);
        Actor().SkeletonAnimation()->Play(0, clip, true);
    }
    // Until it is so far before the victim; below 0: behind him.
    Routine RideTo(float distance) {
        while (vehicle && (Victim().Position().x - vehicle->Position().x) * towards > distance) {
            co_await NextStep();
            if (vehicle)
                vehicle->SetPosition(vehicle->Position() + Vector3(towards * bikeSpeed * Clock::STEP, 0, 0));
        }
    }
    Routine Brake(float way) {
        if (!vehicle) co_return;
        co_await MoveTo(vehicle, vehicle->Position() + Vector3(towards * way, 0, 0), 2 * way / bikeSpeed,
                        Ease::OutQuad);
    }
    // To where he has thrown, with all that is on it. There he gets off, and the scene is over.
    Routine RideHome(float seconds, Ease ease = Ease::InQuad) {
        if (!vehicle) co_return;
        const float seat = SeatOf(vehicle).x - vehicle->Position().x;
        co_await MoveTo(vehicle, FloorAt(home.x - seat), seconds, ease);
        Unseat(Actor());
        Actor().SkeletonAnimation()->ClearTrack(0);  // he stands at once
        Actor().StartDefaultAnimation();
        Actor().Object().SetPosition(home);
        Actor().SetIsFlipped(towards < 0);
        FoldUp(vehicle);
    }
    void PlayOnVehicle(const char* clip) {
        if (vehicle) vehicle->GetBelow<Skeleton>()->Play(0, clip, false);
    }

    float delayBike = 0, bikeSpeed = 1000;  // seconds until it comes; units a second
    float towards = 1;                      // the victim
    Ref<SceneObject> vehicle;

private:
    Ref<SceneObject> bikeBlueprint;
    float startDistance = 0;  // from the victim
    Vector3 home{0};          // of the rider
};
