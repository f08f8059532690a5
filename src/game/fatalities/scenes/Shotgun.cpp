#include "game/fatalities/Ride.h"
#include "game/fatalities/Rockets.h"
#include "sound/Sounds.h"

// The rider wakes up, throws his bale of rockets, and sleeps on. It misses by far: it only goes up. He who
// has been missed enjoys that for as long as it takes to come down.
class FatalityShotgun : public FatalityRide {
    FIELDS(FatalityShotgun, FatalityRide, terminatorBlockBlueprint, distanceToBlockRelease, blockReleaseForce)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float PICTURE = 470, BRAKING_WAY = 170, LIES = 1.9f, CLOSER = 340, LEAVES = 0.7f;
        Present(PICTURE);
        PutAway(blow);
        co_await Seconds(delayBike);
        MountUp("fatality_archi_idle");
        Pose("face_default");
        Sounds::PlayAudioWithKey("fatality_shotgun_bike_drive_sound");
        Frame(PICTURE, -towards * distanceToBlockRelease / 2);
        co_await RideTo(distanceToBlockRelease + BRAKING_WAY);
        Light(vehicle);
        co_await Brake(BRAKING_WAY);
        Pose("scare");
        const Cues cues = {{"Block_Release", [this] { StartRoutine(Throw()); }}};
        StartRoutine(Act(Actor().SkeletonAnimation(), "fatality_archi_action", cues));
        co_await Until([this] { return Victim().IsInRagdoll(); });
        co_await Seconds(LIES);
        Frame(CLOSER);
        After(LEAVES / 2, [this] { Curtain(); });
        co_await RideHome(LEAVES);
    }

private:
    // Straight up, out of the picture, and down on him.
    Routine Throw() {
        constexpr float OVER_HAT = 60, LEAVES = 0.4f, ENJOYS = 0.8f, SKY = 560, SHAKES = 0.8f, SHAKE = 14;
        if (!terminatorBlockBlueprint) co_return;
        Ref<FatalityRocket> block = Scene::Instantiate(terminatorBlockBlueprint, &Object());
        Own(&block->Object());
        block->Object().SetPosition(Actor().HeadCollider()->Position() + Vector3(0, OVER_HAT, 0));
        block->Get<RigidBody>()->SetVelocity({0, blockReleaseForce, 0});
        block->OnShellCollide.Connect(this, [this] {
            StartRoutine(ComeDown(TakeHead()));
            if (!Victim().IsInRagdoll()) BurstOpen();  // near enough
            Shake(SHAKES, SHAKE);
        });
        LookAt(&block->Object());
        co_await Seconds(LEAVES);
        Light(&Object());
        LookAt({});
        Pose("taunt");
        Sounds::PlayAudioWithKey("character_snigger");
        co_await Seconds(ENJOYS);
        if (!block) co_return;
        block->Object().SetPosition(Floor() + Vector3(0, SKY, 0));
        block->Object().SetAngle(180);
        block->Get<RigidBody>()->SetVelocity(Vector3(0));
    }

    Routine ComeDown(Ref<SceneObject> head) {
        constexpr float HIGH = 420, FALLS = 1.2f;
        if (!head) co_return;
        co_await Toss(head, Floor() + Vector3(0, ChinOf(head), 0), HIGH, towards * 2, FALLS);
        Sounds::PlayAudioWithKey("weapon_ground_soft");
        Effect("effects/Dust", Floor());
    }

    Ref<FatalityRocket> terminatorBlockBlueprint;
    float distanceToBlockRelease = 0, blockReleaseForce = 0;  // speed upwards
};
REGISTER(FatalityShotgun)
