#include "game/fatalities/Ride.h"
#include "game/fatalities/Rockets.h"
#include "sound/AudioManager.h"

// The motorbike only rides by. What its rider has thrown into the air comes down later, and so does he. The
// bike has no horn yet.
class FatalityShotgun : public FatalityRide {
    FIELDS(FatalityShotgun, FatalityRide, terminatorBlockBlueprint, distanceToBlockRelease, blockReleaseForce)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float PICTURE = 520, PAST = 300, BRAKING_WAY = 130, CLOSER = 430, WAITS = 0.45f,
                        LOOKS = 0.3f, LEAVES = 0.6f;
        static constexpr Vector3 HANDLEBAR{62, 236, 0};
        Present(PICTURE);
        co_await Seconds(delayBike);
        PutAway(blow);  // he has it with him
        MountUp("fatality_archi_idle");
        AudioManager::PlayAudioWithKey("fatality_shotgun_bike_drive_sound");
        Frame(PICTURE, towards * PAST / 2);  // where it will stop
        co_await RideTo(distanceToBlockRelease);
        const Cues cues = {{"Block_Release", [this] { Throw(); }}};
        StartRoutine(Act(Actor().SkeletonAnimation(), "fatality_archi_action", cues));
        co_await RideTo(-PAST);
        co_await Brake(BRAKING_WAY);
        co_await Until([this] { return Victim().IsInRagdoll(); });
        co_await Seconds(WAITS);
        if (IsOldJoke()) {
            TurnRound(vehicle);
            Frame(CLOSER, 0, LEAVES);  // past what is left of him
            Light(&Body()->Object());
            co_await RideHome(LEAVES);
            co_return co_await StagehandsWord(blow);
        }
        Frame(CLOSER, towards * (PAST + BRAKING_WAY / 2));
        Light(vehicle);
        Ref<SceneObject> head = TakeHead();
        co_await Receive(head, HANDLEBAR);
        co_await Seconds(LOOKS);
        for (int toot = 0; toot < 3; ++toot) {
            if (toot == 1) Curtain();
            co_await Toot(head);
        }
    }

private:
    static Routine Toot(Ref<SceneObject> horn) {
        constexpr float SQUEEZES = 0.08f, SOUNDS = 0.22f;
        if (!horn) co_return;
        AudioManager::Play("balloon_leak", {.pitch = 1.6f, .place = horn->Position()});
        horn->SetLocalScale({0.6f, 1.25f, 1});
        co_await Seconds(SQUEEZES);
        horn->SetLocalScale({1.15f, 0.95f, 1});
        co_await Seconds(SOUNDS);
        horn->SetLocalScale(Vector3(1));
    }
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
