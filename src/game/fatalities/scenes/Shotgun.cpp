#include "game/fatalities/Ride.h"
#include "game/fatalities/Rockets.h"
#include "sound/Sounds.h"

// The motorbike only rides by, and its rider doesn't look round when it bangs behind him. His gun had no horn
// yet. But he still has to learn which of the two he is squeezing. The horn is home before the dust is.
class FatalityShotgun : public FatalityRide {
    FIELDS(FatalityShotgun, FatalityRide, terminatorBlockBlueprint, distanceToBlockRelease, blockReleaseForce)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float PICTURE = 470, PAST = 300, BRAKING_WAY = 130, CLOSER = 430, WAITS = 0.1f,
                        LOOKS = 0.2f, LEAVES = 0.45f, NEAR = 190, HIGH = 650, FALLS = 1.2f, AIMS = 12,
                        LARGE = 1.4f, MUZZLE_AHEAD = 150;
        static constexpr Vector3 HANDLEBAR{50, 232, 0}, MUZZLE{215, 250, 0};
        Present(PICTURE);
        co_await Seconds(delayBike);
        Ref<SceneObject> gun = TakeOver(blow);
        MountUp("fatality_archi_idle");
        Wear(vehicle, gun, HANDLEBAR, LARGE);
        if (gun) gun->SetLocalAngle(AIMS);
        Sounds::PlayAudioWithKey("fatality_shotgun_bike_drive_sound");
        Frame(PICTURE, towards * PAST / 2);  // where it will stop
        co_await RideTo(distanceToBlockRelease);
        const Cues cues = {{"Block_Release", [this] { Throw(); }}};
        StartRoutine(Act(Actor().SkeletonAnimation(), "fatality_archi_action", cues));
        co_await RideTo(-PAST);
        co_await Brake(BRAKING_WAY);
        co_await Until([this] { return Victim().IsInRagdoll(); });
        co_await Seconds(WAITS);
        Frame(CLOSER, towards * (PAST + BRAKING_WAY + MUZZLE_AHEAD), LEAVES);
        Light(vehicle);
        Ref<SceneObject> head = TakeHead();
        Ref<SceneObject> stage = head ? head->Parent() : nullptr;
        co_await Receive(head, MUZZLE);
        co_await Seconds(LOOKS);
        co_await Toot(head);
        co_await Toot(head);
        Curtain();
        Sounds::PlayAudioWithKey("shotgun_activation");
        Effect("effects/ExplosionSmall", vehicle->PointToWorld(MUZZLE));
        Shake(LEAVES, SHAKE);
        Frame(CLOSER, BeforeStar(0), LEAVES);
        if (head) {
            head->SetParent(stage);
            head->SetLocalScale({-towards, 1, 1});  // it will look at the winner
            head->SetLocalAngle(0);
            StartRoutine(Toss(head, BeforeStar(NEAR) + Vector3(0, ChinOf(head), 0), HIGH, 3, FALLS));
        }
        co_await RideHome(LEAVES, Ease::Linear);
    }

private:
    static constexpr float SHAKE = 14;

    Routine Toot(Ref<SceneObject> horn) {
        constexpr float SQUEEZES = 0.14f, SOUNDS = 0.26f, AHEAD = 105;
        if (!horn) co_return;
        Effect("effects/SungNote", horn->Position() + Vector3(towards * AHEAD, 0, 0));
        Sounds::Play("balloon_leak", {.pitch = 1.6f, .place = horn->Position()});
        horn->SetLocalScale({0.55f, 1.35f, 1});
        co_await Seconds(SQUEEZES);
        horn->SetLocalScale({1.15f, 0.95f, 1});
        co_await Seconds(SOUNDS);
        horn->SetLocalScale(Vector3(1));
    }
    void Throw() {
        constexpr float SHAKE_SECONDS = 0.8f;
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
