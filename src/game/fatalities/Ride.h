#pragma once
// Scenes in which the shooter comes by on wheels.

#include "engine/core/Clock.h"
#include "engine/tween/Tween.h"
#include "game/characters/Character.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

class FatalityRide : public FatalityBase {
    FIELDS(FatalityRide, FatalityBase, bikeBlueprint, delayBike, bikeSpeed, startDistance,
           explodeCharacterForce)
protected:
    // From the side from which he has shot, out of the wings.
    void MountUp(const char* clip) {
        towards = Actor().Position().x < Victim().Position().x ? 1 : -1;
        vehicle = Bring(bikeBlueprint, Floor(-towards * startDistance), towards < 0);
        LookAt(vehicle);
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
        const float seconds = 2 * way / bikeSpeed;
        if (vehicle)
            Tween::To(
                vehicle, seconds, [here = vehicle](Vector3 place) { here->SetPosition(place); },
                vehicle->Position(), vehicle->Position() + Vector3(towards * way, 0, 0));
        co_await Seconds(seconds);
    }
    // His head comes down on that place of it, and is taken along.
    Routine TakeAlong(Vector3 place, CollisionInfo blow) {
        constexpr float WAITS = 0.8f, SKY = 620, FALLS = 0.4f, LOOKS = 0.6f, LEAVES = 1.2f, FAR = 1400,
                        HEIGHT = 470;
        co_await Seconds(WAITS);
        if (IsOldJoke()) co_return co_await StagehandsWord(blow);
        Ref<SceneObject> head = TakeHead();
        if (!vehicle || !head) co_return Curtain();
        Frame(HEIGHT, vehicle->Position().x - Victim().Position().x);
        Light(vehicle);
        const Vector3 seat = vehicle->PointToWorld(place);
        head->SetAngle(0);
        head->SetPosition(seat + Vector3(0, SKY, 0));
        co_await MoveTo(head, seat, FALLS, Ease::InQuad);
        AudioManager::PlayAudioWithKey("weapon_hit_soft");
        Shake(0.15f, 6);
        Wear(vehicle, head, place, 1);
        co_await Seconds(LOOKS);
        AudioManager::PlayAudioWithKey("trashcan_upgraded_car_rolling");
        Curtain();
        co_await MoveTo(vehicle, vehicle->Position() + Vector3(towards * FAR, 0, 0), LEAVES, Ease::InQuad);
        AudioManager::StopAudioWithKey("trashcan_upgraded_car_rolling", 0.3f);
    }
    void PlayOnVehicle(const char* clip) {
        if (vehicle) vehicle->GetBelow<Skeleton>()->Play(0, clip, false);
    }

    float delayBike = 0, bikeSpeed = 1000;  // seconds until it comes; units a second
    float explodeCharacterForce = 0;
    float towards = 1;  // the victim

private:
    Ref<SceneObject> bikeBlueprint, vehicle;
    float startDistance = 0;  // from the victim
};
