// The shooter comes by on wheels.

#include "engine/core/Clock.h"
#include "engine/tween/Tween.h"
#include "game/characters/Character.h"
#include "game/fatalities/FatalityBase.h"
#include "game/fatalities/Rockets.h"
#include "sound/AudioManager.h"

// What the scenes with a vehicle share. MountUp has to come first: it sets `vehicle` and
// `towards`, on which the other methods rely. They all check `vehicle`, so without one the ride is
// simply left out.
class FatalityRide : public FatalityBase {
    FIELDS(FatalityRide, FatalityBase, bikeBlueprint, delayBike, bikeSpeed, startDistance,
           explodeCharacterForce)
protected:
    // From the side from which he has shot, out of the wings.
    void MountUp(const char* clip) {
        towards = Actor().Position().x < Victim().Position().x ? 1 : -1;
        // Starts on the shooter's side, startDistance away from the victim, and is mirrored when
        // it has to ride to the left.
        vehicle = Bring(bikeBlueprint, Floor(-towards * startDistance), towards < 0);
        LookAt(vehicle);
        Seat(Actor(), vehicle);
        Actor().SkeletonAnimation()->Play(0, clip, true);
    }
    // Until it is so far before the victim; below 0: behind him.
    Routine RideTo(float distance) {
        // Multiplying by `towards` makes the gap positive before the victim and negative past him,
        // whichever way the ride goes. Riding left from 600 to a victim at 100, it is (100 - 600)
        // * -1 = 500, so RideTo(400) still has 100 units to go.
        while (vehicle && (Victim().Position().x - vehicle->Position().x) * towards > distance) {
            co_await NextStep();
            // Checked again, because the vehicle may have gone during the wait.
            if (vehicle)
                vehicle->SetPosition(vehicle->Position() + Vector3(towards * bikeSpeed * Clock::STEP, 0, 0));
        }
    }
    Routine Brake(float way) {
        // An even slowdown from bikeSpeed to 0 has half that speed on average, hence the 2. A way
        // of 330 at 1000 units a second takes 0.66 seconds. The wait below happens without a
        // vehicle too, and bikeSpeed must not be 0.
        const float seconds = 2 * way / bikeSpeed;
        if (vehicle)
            Tween::To(
                vehicle, seconds, [here = vehicle](Vector3 place) { here->SetPosition(place); },
                vehicle->Position(), vehicle->Position() + Vector3(towards * way, 0, 0));
        co_await Seconds(seconds);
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
UNNAMED(FatalityRide)

// The dustcart: its fist goes through him.
class FatalityTrashCar : public FatalityRide {
    FIELDS(FatalityTrashCar, FatalityRide, startShakeAmplitude, collisionShakeAmplitude,
           collisionShakeDuration, brutalityEffectDelay)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float REACH = 400, FIST_SECONDS = 0.07f, BRAKING_WAY = 330;
        Announce();
        ShowBrutalityEffect(brutalityEffectDelay, true, true);
        Pose("finish_him");
        Frame(500);
        AudioManager::PlayAudioWithKey("trashcan_upgraded_car_rolling");
        // Begins before the cart is there and goes on for a second after it has appeared.
        Shake(delayBike + 1, startShakeAmplitude);  // the ground knows it first
        co_await Seconds(delayBike);
        MountUp("fatality_loop");
        // The punch starts 400 units before him. Nothing moves the cart again until Brake, so it
        // stands still for the short time the fist needs.
        co_await RideTo(REACH);
        PlayOnVehicle("fatality_punch");
        // The same clip name on the cart and on its rider, started together, so that both move in
        // step.
        Actor().SkeletonAnimation()->Play(0, "fatality_punch", false);
        co_await Seconds(FIST_SECONDS);
        BurstOpen();
        // Away from the shooter and a little upwards: with a force of 1000 it is 1000 sideways and
        // 300 up. It comes after the burst, so it acts on what that has left.
        Push({towards * explodeCharacterForce, 0.3f * explodeCharacterForce, 0});
        Shake(collisionShakeDuration, collisionShakeAmplitude);
        AudioManager::PlayAudioWithKey("trashcan_upgraded_car_collision");
        AudioManager::StopAudioWithKey("trashcan_upgraded_car_rolling", 0.5f);
        co_await Brake(BRAKING_WAY);
    }

private:
    float startShakeAmplitude = 0, collisionShakeAmplitude = 0, collisionShakeDuration = 0;
    float brutalityEffectDelay = 0;
};
REGISTER(FatalityTrashCar)

// The motorbike only rides by. What its rider has thrown into the air comes down later.
class FatalityShotgun : public FatalityRide {
    FIELDS(FatalityShotgun, FatalityRide, terminatorBlockBlueprint, distanceToBlockRelease, blockReleaseForce)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float PAST = 330, BRAKING_WAY = 160;
        Present(680);
        co_await Seconds(delayBike);
        MountUp("fatality_archi_idle");
        AudioManager::PlayAudioWithKey("fatality_shotgun_bike_drive_sound");
        co_await RideTo(distanceToBlockRelease);
        const Cues cues = {{"Block_Release", [this] { Throw(); }}};
        // Started without waiting, so that the bike rides on during the throw. The block leaves
        // the hand when the clip reaches its Block_Release event, not after a fixed time.
        StartRoutine(Act(Actor().SkeletonAnimation(), "fatality_archi_action", cues));
        // Negative, so the ride ends 330 units beyond the victim, and braking adds another 160.
        co_await RideTo(-PAST);
        co_await Brake(BRAKING_WAY);
    }

private:
    void Throw() {
        constexpr float SHAKE_SECONDS = 0.8f, SHAKE = 14;
        if (!terminatorBlockBlueprint) return;
        block = Scene::Instantiate(terminatorBlockBlueprint, &Object());
        const Vector3 start = Actor().HeadCollider()->Position() + Vector3(0, 60, 0);
        // The time the block needs, thrown up with blockReleaseForce, to get from its start to the
        // height of the victim's head. The sideways speed below is the distance divided by it: 600
        // units in 1.5 seconds make 400 a second. Both must use the same upward speed, or the
        // block misses him.
        const float seconds = FallTime(start.y - Victim().HeadCollider()->Position().y, blockReleaseForce);
        block->Object().SetPosition(start);
        block->Get<RigidBody>()->SetVelocity(
            {(Victim().Position().x - start.x) / seconds, blockReleaseForce, 0});
        Own(&block->Object());
        LookAt(&block->Object());
        // The event comes with the first contact of any kind, so a block that lands beside him
        // bursts him as well. The ragdoll check keeps him from bursting again if he is already
        // down.
        block->OnShellCollide.Connect(this, [this] {
            if (!Victim().IsInRagdoll()) BurstOpen();  // near enough
            Shake(SHAKE_SECONDS, SHAKE);
        });
    }

    // The first is the template from the scene's data, the second the copy that flies.
    Ref<FatalityRocket> terminatorBlockBlueprint, block;
    float distanceToBlockRelease = 0, blockReleaseForce = 0;  // speed upwards
};
REGISTER(FatalityShotgun)
