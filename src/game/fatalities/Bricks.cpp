/*
 * Drops objects on the victim at intervals and handles what they strike. StartFatality starts a
 * routine that creates each brick below the scene's object, which is where the brick later looks
 * for its scene. The brick then deals with its own contacts, using one flag for the victim and one
 * for its first contact with anything. The dropper lists its bricks so that ExplodeAll can reach
 * them.
 */
#include "game/fatalities/Bricks.h"

#include "engine/core/Random.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"
#include "utils/ObserverPhysics.h"

REGISTER(FatalityBrick)
REGISTER(FatalityBricks)

// --- FatalityBrick

Ref<FatalityBase> FatalityBrick::MyScene() const {
    return Object().GetAbove<FatalityBase>();
}

void FatalityBrick::OnStart() {
    if (Ref<FatalityBase> scene = MyScene())
        trail = scene->Effect(brickTrailEffectBlueprint, &Object(), Position());
}

void FatalityBrick::OnContactBegin(const Contact& contact) {
    constexpr float SHAKE_SECONDS = 0.5f, SHAKE = 5;
    Ref<FatalityBase> scene = MyScene();
    // FatalityArrowKatniss uses contact.other without a test, so OnFirstContact must not run when
    // it is null.
    if (!scene || !scene->IsActive() || !contact.other) return;
    Ref<BoneFollower> bone = scene->CachedManager()->GetUtilityBone(contact.other);
    // The flags are separate, so a brick that lands first and then bounces into the victim still
    // strikes him, but only once.
    if (bone && !std::exchange(isCharacterDamaged, true)) StrikeVictim(bone);
    if (std::exchange(hasComeDown, true)) return;
    Scene::Destroy(std::exchange(trail, nullptr));
    if (!bone) scene->Effect(brickCollisionEffectBlueprint, nullptr, contact.point);
    OnFirstContact(contact);
    // No sound name means no shake either.
    if (soundCollisionName.empty()) return;
    Sounds::PlayAudioWithKey(soundCollisionName);
    scene->Shake(SHAKE_SECONDS, SHAKE);
}

void FatalityBrick::StrikeVictim(const Ref<BoneFollower>& bone) {
    const auto kept = std::find(breakBonesNames.begin(), breakBonesNames.end(), bone->BoneName());
    // One chance for each brick: at 0.2, about one strike in five tears the bone off.
    if (kept == breakBonesNames.end() && Random().Number(0, 1) <= breakProbability) MyScene()->TearOff(bone);
    Object().SetLayerRecursively("IgnoreCharacterCollisions");  // from now on it passes through fighters
}

// --- FatalityBricks

void FatalityBricks::StartFatality(FatalityBase& scene) {
    StartRoutine(CreateBricks(&scene));
}

float FatalityBricks::Duration() const {
    // Counts the pause after the last brick too: a delay of 1 and 10 bricks at 0.1 give 2, though
    // the last one drops at 1.9.
    return brickDelayBeforeStart + float(numberOfBricks) * delayBetweenBricks;
}

Routine FatalityBricks::CreateBricks(Ref<FatalityBase> scene) {
    co_await Seconds(brickDelayBeforeStart);
    for (int i = 0; i < numberOfBricks && scene && scene->IsActive(); ++i) {
        CreateBrick(*scene);
        co_await Seconds(delayBetweenBricks);
    }
}

void FatalityBricks::CreateBrick(FatalityBase& scene) {
    Ref<BoneFollower> body = scene.CachedManager()->GetUtilityBoneBody();
    const float x = brickSpawnPoint.x + Random().Number(-brickLeftBorder, brickRightBorder);
    const float height = brickSpawnPoint.y, speed = brickStartVerticalSpeed;
    Ref<FatalityBrick> brick = Scene::Instantiate(brickBlueprint, &scene.Object());
    if (!brick) return;
    if (body) brick->Object().SetPosition(body->Position() + Vector3(x, height, 0));
    brick->Object().SetAngle(AngleOf({x, height}) + 90);
    if (Ref<RigidBody> falling = brick->Get<RigidBody>()) {
        // The sideways speed covers x in the time of the fall: from x = 300 with 0.5 seconds it is
        // -600. INFINITE makes it 0, for a straight drop.
        const float seconds = isBricksVerticalSpeedNeeded ? INFINITE : Moves::FallTime(height, speed);
        falling->SetVelocity({seconds < INFINITE ? -x / seconds : 0, speed, 0});
    }
    // The first brick to touch something takes the name out of soundName, so bricks created after
    // that get no observer.
    if (!soundName.empty())
        brick->Object().Add<ObserverPhysics>()->EventCollisionEnter = [self = Ref(this)](const Contact&) {
            if (self) Sounds::PlayAudioWithKey(std::exchange(self->soundName, ""));
        };
    scene.Own(&brick->Object());
    bricks.push_back(brick);
}

void FatalityBricks::ExplodeAll() {
    // Bricks created after the first call are left out, as later calls return here.
    if (!std::exchange(isExplosionAvailable, false)) return;
    for (const Ref<FatalityBrick>& brick : bricks)
        if (brick) brick->Explode();
}

// --- Types of bricks

// Sticks in whatever it strikes.
class FatalityArrowKatniss : public FatalityBrick {
    FIELDS(FatalityArrowKatniss, FatalityBrick)
    void OnStart() override {
        FatalityBrick::OnStart();
        Object().SetAngle(Object().Angle() + 90);             // its point goes first
        Sounds::PlaySingleAudioWithKey("rocket_activation");  // one sound for all arrows of a shower
    }

protected:
    // Takes away the tearing off and the change of layer; isCharacterDamaged is still set by the
    // caller.
    void StrikeVictim(const Ref<BoneFollower>&) override {}
    void OnFirstContact(const Contact& contact) override {
        Get<RigidBody>()->SetKinematic(true);
        for (const Ref<Collider>& each : Object().GetAllBelow<Collider>()) each->SetEnabled(false);
        // The arrow is carried along by what it struck. The test keeps it from becoming a child of
        // its own child.
        if (!contact.other->Object().IsBelow(Object())) Object().SetParent(&contact.other->Object());
    }
};
REGISTER(FatalityArrowKatniss)

// Dynamite: its fuse burns until all the bricks explode.
class FatalityTNT : public FatalityBrick {
    FIELDS(FatalityTNT, FatalityBrick, explodeEffectBlueprint)
    void OnStart() override {
        FatalityBrick::OnStart();
        if (Ref<FatalityBase> scene = MyScene()) scene->PlayLoop("arrow_firework_idle");
    }
    void Explode() override {
        // Seconds. Each brick explodes at a random time up to this one: spread out, but still heard as one
        // bang.
        constexpr float LATEST = 0.35f;
        StartRoutine([this]() -> Routine {
            co_await Seconds(Random().Number(0, LATEST));
            Sounds::StopAudioWithKey("arrow_firework_idle", 0);
            Sounds::PlayAudioWithKey("rocket_explosion");
            if (Ref<FatalityBase> scene = MyScene())
                scene->Effect(explodeEffectBlueprint, nullptr, Position());
            // Comes last, because the effect still needs the brick's position.
            Scene::Destroy(&Object());
        });
    }

private:
    AssetLink explodeEffectBlueprint;
};
REGISTER(FatalityTNT)
