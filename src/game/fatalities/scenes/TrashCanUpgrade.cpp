#include "game/fatalities/Ride.h"
#include "sound/AudioManager.h"

// The dustcart: its fist goes through him. Nothing is left lying about.
class FatalityTrashCar : public FatalityRide {
    FIELDS(FatalityTrashCar, FatalityRide, startShakeAmplitude, collisionShakeAmplitude,
           collisionShakeDuration, brutalityEffectDelay)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float REACH = 400, FIST_SECONDS = 0.07f, BRAKING_WAY = 330;
        Announce();
        Pose("finish_him");
        Frame(500);
        AudioManager::PlayAudioWithKey("trashcan_upgraded_car_rolling");
        Shake(delayBike + 1, startShakeAmplitude);  // the ground knows it first
        co_await Seconds(delayBike);
        MountUp("fatality_loop");
        co_await RideTo(REACH);
        PlayOnVehicle("fatality_punch");
        Actor().SkeletonAnimation()->Play(0, "fatality_punch", false);
        co_await Seconds(FIST_SECONDS);
        BurstOpen({towards * explodeCharacterForce, 0.3f * explodeCharacterForce, 0});
        ShowBrutalityEffect(brutalityEffectDelay);
        Shake(collisionShakeDuration, collisionShakeAmplitude);
        AudioManager::PlayAudioWithKey("trashcan_upgraded_car_collision");
        AudioManager::StopAudioWithKey("trashcan_upgraded_car_rolling", 0.5f);
        co_await Brake(BRAKING_WAY);
        co_await TakeAlong({-80, 232, 0}, blow);  // to the other rubbish
    }

private:
    float startShakeAmplitude = 0, collisionShakeAmplitude = 0, collisionShakeDuration = 0;
    float brutalityEffectDelay = 0;
};
REGISTER(FatalityTrashCar)
