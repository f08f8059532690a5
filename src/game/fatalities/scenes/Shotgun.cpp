#include "game/fatalities/Ride.h"
#include "game/fatalities/Rockets.h"
#include "sound/AudioManager.h"

// The motorbike only rides by. What its rider has thrown into the air comes down later,
// and so does he.
class FatalityShotgun : public FatalityRide {
    FIELDS(FatalityShotgun, FatalityRide, terminatorBlockBlueprint, distanceToBlockRelease, blockReleaseForce)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float PAST = 330, BRAKING_WAY = 160;
        Present(680);
        co_await Seconds(delayBike);
        MountUp("fatality_archi_idle");
        AudioManager::PlayAudioWithKey("fatality_shotgun_bike_drive_sound");
        co_await RideTo(distanceToBlockRelease);
        const Cues cues = {{"Block_Release", [this] { Throw(); }}};
        StartRoutine(Act(Actor().SkeletonAnimation(), "fatality_archi_action", cues));
        co_await RideTo(-PAST);
        co_await Brake(BRAKING_WAY);
        co_await Until([this] { return Victim().IsInRagdoll(); });
        co_await TakeAlong({62, 236, 0}, blow);  // on a horn
    }

private:
    void Throw() {
        constexpr float SHAKE_SECONDS = 0.8f, SHAKE = 14;
        if (!terminatorBlockBlueprint) return;
        block = Scene::Instantiate(terminatorBlockBlueprint, &Object());
        const Vector3 start = Actor().HeadCollider()->Position() + Vector3(0, 60, 0);
        const float seconds = FallTime(start.y - Victim().HeadCollider()->Position().y, blockReleaseForce);
        block->Object().SetPosition(start);
        block->Get<RigidBody>()->SetVelocity(
            {(Victim().Position().x - start.x) / seconds, blockReleaseForce, 0});
        Own(&block->Object());
        LookAt(&block->Object());
        block->OnShellCollide.Connect(this, [this] {
            if (!Victim().IsInRagdoll()) BurstOpen();  // near enough
            Shake(SHAKE_SECONDS, SHAKE);
        });
    }

    Ref<FatalityRocket> terminatorBlockBlueprint, block;
    float distanceToBlockRelease = 0, blockReleaseForce = 0;  // speed upwards
};
REGISTER(FatalityShotgun)
