/*
 * Drives a vehicle past the victim, bursts him in passing, and brings it back over his head. Play
 * runs the sequence; DropHead lets the head fall while the vehicle drives on, and Flatten and Beep
 * run beside the ride home. The head goes from TakeHead to DropHead and Flatten, and both cope
 * with there being none. delayBike, victimSide and vehicle come from the base class.
 */
#include "game/fatalities/Ride.h"
#include "sound/Sounds.h"

// The shooter passes in a dustcart, whose fist bursts the victim. Only his head is left unharmed, until the
// dustcart comes back in reverse.
class FatalityTrashCar : public FatalityRide {
    FIELDS(FatalityTrashCar, FatalityRide, startShakeAmplitude, collisionShakeAmplitude,
           collisionShakeDuration, brutalityEffectDelay, explodeCharacterForce)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float REACH = 400, FIST_SECONDS = 0.07f, FAR = 900, LIES = 0.1f, RETURNS = 1.1f;
        PlayDrum();
        Pose("finish_him");
        Frame(500);
        Sounds::PlayAudioWithKey("trashcan_upgraded_car_rolling");
        Shake(delayBike + 1, startShakeAmplitude);  // the ground trembles before the dustcart comes
        co_await Seconds(delayBike);
        MountUp("fatality_loop");
        co_await RideTo(REACH);
        PlayOnVehicle("fatality_punch");
        Shooter().SkeletonAnimation()->Play(0, "fatality_punch", false);
        co_await Seconds(FIST_SECONDS);
        Ref<SceneObject> head = TakeHead();
        BurstOpen({victimSide * explodeCharacterForce, 0.3f * explodeCharacterForce, 0});
        Shake(collisionShakeDuration, collisionShakeAmplitude, true);  // sideways
        Sounds::PlayAudioWithKey("trashcan_upgraded_car_collision");
        StartRoutine(DropHead(head));
        co_await RideTo(-FAR);
        Sounds::StopAudioWithKey("trashcan_upgraded_car_rolling", 0.5f);
        co_await Seconds(LIES);
        PlayOnVehicle("fatality_loop");
        StartRoutine(Beep());
        StartRoutine(Flatten(head));
        After(0.8f * RETURNS, [this] { EndSoon(); });
        co_await RideHome(RETURNS);
    }

private:
    Routine DropHead(Ref<SceneObject> head) {
        constexpr float HIGH = 320, FALLS = 0.9f;
        if (!head) co_return;
        co_await Toss(head, Floor() + Vector3(0, ChinHeight(head), 0), HIGH, -victimSide * 2, FALLS);
        Sounds::PlayAudioWithKey("weapon_ground_soft");
    }
    // Flattens his head as soon as the wheels reach it.
    Routine Flatten(Ref<SceneObject> head) {
        constexpr float WHEELS = 100, VIEW_HEIGHT = 240, FLAT = 0.42f, WIDE = 1.4f, SECONDS = 0.1f,
                        BREATH = 0.3f;
        if (!head) co_return ShowBrutalityEffect();
        // Multiplying by victimSide makes the distance positive on the far side, whichever way the
        // vehicle comes back: 900 is still too far, 99 starts the press.
        co_await Until(
            [=, this] { return (vehicle->Position().x - head->Position().x) * victimSide < WHEELS; });
        const float chin = ChinHeight(head), facing = head->LocalScale().x;
        const Vector3 ground = head->Position() - Vector3(0, chin, 0);
        // Height shrinks towards the chin: with a chin height of 50, the head's position sinks to
        // 21 above the ground. Everything is captured by value, because the endless tween below
        // still calls press after this routine has ended.
        auto press = [=](float t) {
            head->SetLocalScale({facing * Lerp(1, WIDE, t), Lerp(1, FLAT, t), 1});
            head->SetPosition(ground + Vector3(0, chin * Lerp(1, FLAT, t), 0));
        };
        Sounds::PlayAudioWithKey("character_hit_bones");
        Shake(0.25f, 10);
        ShowBrutalityEffect(brutalityEffectDelay);
        Frame(VIEW_HEIGHT);
        Tween::Run(head, SECONDS, press);
        co_await Seconds(SECONDS);
        // Swings between the full press and four fifths of it, so the height goes from 0.42 to
        // 0.536 and back. It starts when the first tween's time is up, as both set the same scale
        // and position.
        Tween::Run(head, BREATH, [=](float t) { press(1 - 0.2f * t); })
            .SetEase(Ease::InOutSine)
            .Loops(-1, true);
    }
    static Routine Beep() {
        constexpr float BETWEEN = 0.4f;
        for (int beep = 0; beep < 6; ++beep) {
            Sounds::Play("proposal_timer_tick", {.pitch = 1.5f});
            co_await Seconds(BETWEEN);
        }
    }

    float startShakeAmplitude = 0, collisionShakeAmplitude = 0, collisionShakeDuration = 0;
    float brutalityEffectDelay = 0, explodeCharacterForce = 0;
};
REGISTER(FatalityTrashCar)
