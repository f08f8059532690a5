#include "game/fatalities/Ride.h"
#include "sound/AudioManager.h"

// The dustcart: its fist goes through him, and it is gone. Then it comes back, in reverse: nothing is left
// lying about.
class FatalityTrashCar : public FatalityRide {
    FIELDS(FatalityTrashCar, FatalityRide, startShakeAmplitude, collisionShakeAmplitude,
           collisionShakeDuration, brutalityEffectDelay)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float REACH = 400, FIST_SECONDS = 0.07f, FAR = 900, LIES = 0.5f, BACK = 0.9f, LID = 250,
                        SWALLOWS = 0.35f, LEAVES = 0.65f;
        static constexpr Vector3 HEAP{-120, 236, 0};  // among the other rubbish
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
        Ref<SceneObject> head = TakeHead();
        BurstOpen({towards * explodeCharacterForce, 0.3f * explodeCharacterForce, 0});
        ShowBrutalityEffect(brutalityEffectDelay);
        Shake(collisionShakeDuration, collisionShakeAmplitude);
        AudioManager::PlayAudioWithKey("trashcan_upgraded_car_collision");
        StartRoutine(ComeDown(head));
        co_await RideTo(-FAR);
        AudioManager::StopAudioWithKey("trashcan_upgraded_car_rolling", 0.5f);
        co_await Seconds(LIES);
        if (IsOldJoke()) {
            co_await RideHome(LEAVES);
            co_return co_await StagehandsWord(blow);
        }
        PlayOnVehicle("fatality_loop");
        StartRoutine(Beep());
        co_await MoveTo(vehicle, Floor(towards * LID), BACK, Ease::OutQuad);
        AudioManager::PlayAudioWithKey("joker_grenade_fatality_eat");
        co_await Toss(head, vehicle->PointToWorld(HEAP), 120, -towards, SWALLOWS);
        Wear(vehicle, head, HEAP, 1);
        co_await Seconds(SWALLOWS);
        co_await RideHome(LEAVES);
        currentTime = 0;
    }

private:
    Routine ComeDown(Ref<SceneObject> head) {
        constexpr float HIGH = 320, FALLS = 0.9f;
        if (!head) co_return;
        co_await Toss(head, Floor() + Vector3(0, ChinOf(head), 0), HIGH, -towards * 2, FALLS);
        AudioManager::PlayAudioWithKey("weapon_ground_soft");
    }
    static Routine Beep() {
        constexpr float BETWEEN = 0.4f;
        for (int beep = 0; beep < 6; ++beep) {
            AudioManager::Play("proposal_timer_tick", {.pitch = 1.5f});
            co_await Seconds(BETWEEN);
        }
    }

    float startShakeAmplitude = 0, collisionShakeAmplitude = 0, collisionShakeDuration = 0;
    float brutalityEffectDelay = 0;
};
REGISTER(FatalityTrashCar)
