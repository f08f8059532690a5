#pragma once
// Scenes in which the shooter comes by on wheels.

#include "engine/core/Clock.h"
#include "engine/tween/Tween.h"
#include "game/characters/Character.h"
#include "game/fatalities/FatalityBase.h"

class FatalityRide : public FatalityBase {
    FIELDS(FatalityRide, FatalityBase, bikeBlueprint, delayBike, bikeSpeed, startDistance)
protected:
    // Brings on the vehicle, from out of view on the shooter's side, and seats the shooter on it.
    void MountUp(const char* clip) {
        victimSide = Shooter().Position().x < Victim().Position().x ? 1 : -1;
        vehicle = BringProp(bikeBlueprint, Floor(-victimSide * startDistance), victimSide < 0);
        LookAt(vehicle);
        home = Shooter().Position();
        Seat(Shooter(), vehicle);
        Shooter().SkeletonAnimation()->Play(0, clip, true);
    }
    // Rides until the vehicle is `distance` units before the victim; negative: past him.
    Routine RideTo(float distance) {
        while (vehicle && (Victim().Position().x - vehicle->Position().x) * victimSide > distance) {
            co_await NextPhysicsStep();
            if (vehicle)
                vehicle->SetPosition(vehicle->Position() +
                                     Vector3(victimSide * bikeSpeed * Clock::STEP, 0, 0));
        }
    }
    Routine Brake(float way) {
        if (!vehicle) co_return;
        co_await MoveTo(vehicle, vehicle->Position() + Vector3(victimSide * way, 0, 0), 2 * way / bikeSpeed,
                        Ease::OutQuad);
    }
    // Rides to the shooter's place, with all that is on the vehicle. There the shooter gets off, and the
    // vehicle folds up.
    Routine RideHome(float seconds, Ease ease = Ease::InQuad) {
        if (!vehicle) co_return;
        const float seat = SeatOf(vehicle).x - vehicle->Position().x;
        co_await MoveTo(vehicle, FloorAt(home.x - seat), seconds, ease);
        Unseat(Shooter());
        Shooter().SkeletonAnimation()->ClearTrack(0);  // no blending: the shooter stands at once
        Shooter().StartDefaultAnimation();
        Shooter().Object().SetPosition(home);
        Shooter().SetIsFlipped(victimSide < 0);
        FoldUp(vehicle);
    }
    void PlayOnVehicle(const char* clip) {
        if (vehicle) vehicle->GetBelow<Skeleton>()->Play(0, clip, false);
    }

    float delayBike = 0, bikeSpeed = 1000;  // seconds until it appears; units per second
    float victimSide = 1;                   // direction to the victim: 1 right, -1 left
    Ref<SceneObject> vehicle;

private:
    Ref<SceneObject> bikeBlueprint;
    float startDistance = 0;  // units from the victim
    Vector3 home{0};          // where the shooter stood
};
