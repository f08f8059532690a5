#include "game/fatalities/Ride.h"
#include "game/fatalities/Rockets.h"
#include "sound/Sounds.h"

// The shooter comes on a motorbike that looks like a cow, and throws a bale of rockets straight up. The
// victim laughs, until it comes down on him. His head is left in a haystack, and the cow is hungry.
class FatalityShotgun : public FatalityRide {
    FIELDS(FatalityShotgun, FatalityRide, terminatorBlockBlueprint, haystackBlueprint, distanceToBlockRelease,
           blockReleaseForce)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float VIEW_HEIGHT = 470, BRAKING_WAY = 170;
        BeginScene(VIEW_HEIGHT);
        HideWeapon(hit);
        co_await Seconds(delayBike);
        MountUp("fatality_archi_idle");
        Pose("face_default");
        Sounds::PlayAudioWithKey("fatality_shotgun_bike_drive_sound");
        Frame(VIEW_HEIGHT, -victimSide * distanceToBlockRelease / 2);
        co_await RideTo(distanceToBlockRelease + BRAKING_WAY);
        Light(vehicle);
        co_await Brake(BRAKING_WAY);
        Pose("scare");
        const Cues cues = {{"Block_Release", [this] { StartRoutine(Throw()); }}};
        StartRoutine(PlayAnimation(Shooter().SkeletonAnimation(), "fatality_archi_action", cues));
        co_await Until([this] { return Victim().IsInRagdoll(); });
        co_await Graze();
    }

private:
    // The bale flies straight up, out of view, and comes down on him.
    Routine Throw() {
        constexpr float OVER_HAT = 60, LEAVES = 0.4f, ENJOYS = 0.9f, SKY = 560, SHAKES = 0.8f, SHAKE = 14;
        if (!terminatorBlockBlueprint) co_return;
        Ref<FatalityRocket> block = Scene::Instantiate(terminatorBlockBlueprint, &Object());
        Own(&block->Object());
        block->Object().SetPosition(Shooter().HeadCollider()->Position() + Vector3(0, OVER_HAT, 0));
        block->Get<RigidBody>()->SetVelocity({0, blockReleaseForce, 0});
        block->OnShellCollide.Connect(this, [this] {
            if (!Victim().IsInRagdoll()) BurstOpen();  // a near miss is enough
            BuryInHay();
            Shake(SHAKES, SHAKE);
        });
        LookAt(&block->Object());
        co_await Seconds(LEAVES);
        Light(&Object());
        LookAt({});
        Pose("win");
        Sounds::PlayAudioWithKey("character_snigger");
        co_await Seconds(ENJOYS);
        if (!block) co_return;
        block->Object().SetPosition(Floor() + Vector3(0, SKY, 0));
        block->Object().SetAngle(180);
        block->Get<RigidBody>()->SetVelocity(Vector3(0));
    }

    // Behind the smoke, a haystack appears. His head looks out of it.
    void BuryInHay() {
        constexpr float CHIN = 50;
        Ref<SceneObject> head = TakeHead();
        KeepOnly(LIMBS);
        LeaveProp(haystackBlueprint, Floor());
        Effect("effects/CoverHay", Floor());
        if (!head) return;
        head->SetLocalAngle(0);
        head->SetPosition(Floor() + Vector3(0, CHIN + ChinHeight(head), 0));
    }

    // The cow comes closer, and eats hay until the scene ends.
    Routine Graze() {
        constexpr float SMOKE = 0.7f, CLOSER = 380, COMES = 0.4f, NEAR = 110, EATS = 0.9f;
        constexpr float BITE = 0.4f, LEAN = 14, MUZZLE_X = 60, MUZZLE_Y = 130;
        Shooter().SkeletonAnimation()->Play(0, "fatality_archi_cheer", true);
        co_await Seconds(SMOKE);
        if (!vehicle) co_return;
        Frame(CLOSER, -victimSide * NEAR);
        co_await MoveTo(vehicle, vehicle->Position() + Vector3(victimSide * NEAR, 0, 0), COMES);
        After(EATS, [this] { EndSoon(); });
        while (vehicle) {
            co_await Turn(vehicle, -victimSide * LEAN, BITE / 2);
            Sounds::PlayAudioWithKey("weapon_hit_soft");
            Effect("effects/CoverHay", Floor(-victimSide * MUZZLE_X) + Vector3(0, MUZZLE_Y, 0));
            co_await Turn(vehicle, 0, BITE / 2);
        }
    }

    Ref<FatalityRocket> terminatorBlockBlueprint;
    Ref<SceneObject> haystackBlueprint;
    float distanceToBlockRelease = 0, blockReleaseForce = 0;  // units from the victim; units per second
};
REGISTER(FatalityShotgun)
