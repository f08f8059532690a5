// A ball of fire: rolls on after a hit and leaves flames where it strikes the ground.

#include "engine/scene/Resources.h"
#include "engine/skeleton/Skeleton.h"
#include "game/Match.h"
#include "game/characters/Character.h"
#include "game/weapons/EmittedObject.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/weapons/WeaponsInPlay.h"
#include "game/world/Location.h"
#include "sound/Sounds.h"

// Collided drives the behaviour: it ends the drawn rolling, lights a flame through SetGroundOnFire
// after a fast ground hit, and lets the ball strike again after a fighter. UpdateWeapon counts the
// roll, and the handler subscribed in OnEnable puts it on the ball's bone.
class WeaponBurningBall : public WeaponGeneral {
public:
    FIELDS(WeaponBurningBall, WeaponGeneral, meshObj, emittedFireBlueprint, minSpeedForSpawnFire,
           ballCollider)
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    // The plain ball ignores these requests; the upgrade passes them on to WeaponGeneral again.
    void SetIdleEffectEnabled(bool) override {}
    void UpdateWeapon(float deltaTime) override;
    void ColliderEnable(bool enabled);  // not used by the game yet
    void OnWake() override;
    void OnEnable() override;

protected:
    virtual void PlayGroundCollideSound();

private:
    void SetGroundOnFire(float x);
    std::string meshObj;  // the ball's bone in the skeleton
    Ref<EmittedObject> emittedFireBlueprint;
    float minSpeedForSpawnFire = 0;
    Ref<SceneObject> ballCollider;
    std::vector<float> spawnFirePositions;
    float ballRotation = 0;  // degrees that it has rolled in flight
};

REGISTER(WeaponBurningBall)

void WeaponBurningBall::OnWake() {
    WeaponGeneral::OnWake();
    disableSqrVelocityBorder = 70;
    disableAngularVelocityBorder = 0.2f;
}

void WeaponBurningBall::OnEnable() {
    WeaponGeneral::OnEnable();
    Ref<Skeleton> drawing = weaponMesh.As<Skeleton>();
    if (!drawing) return;
    // The roll is applied after each posing, because a new pose would otherwise overwrite the
    // bone. Without a skeleton as its mesh, the ball simply isn't turned.
    Subscribe(drawing->OnPosed, [this, drawing, ball = drawing->Bone(meshObj)] {
        drawing->PlaceBone(ball, drawing->BonePosition(ball), -ballRotation);
    });
}

void WeaponBurningBall::UpdateWeapon(float deltaTime) {
    constexpr float DEGREES_A_SECOND = 1000;
    WeaponGeneral::UpdateWeapon(deltaTime);
    // An update of 0.02 s adds 20 degrees. The first collision clears isRotateFromDirection, so
    // the count stops there and the bone keeps its last angle.
    if (isFlying && isRotateFromDirection) ballRotation += DEGREES_A_SECOND * deltaTime;
}

void WeaponBurningBall::ColliderEnable(bool enabled) {
    isCollideEnabled = enabled;
    SetCollidersEnabled(enabled);
}

// After the first hit, the ball is rotated by the physics.
Ref<ICollidable> WeaponBurningBall::Collided(CollisionInfo& info) {
    // Taken before the base call, which may change velocity: the threshold below is meant for the
    // speed at impact.
    const float speed = Length(velocity);
    Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
    isRotateFromDirection = false;
    CachedRigidbody()->SetMaxSpin(INFINITE);
    if (!receiver) return {};
    EndTrails();
    if (IsGround(receiver) && speed > minSpeedForSpawnFire) {
        // SetGroundOnFire plays the ground sound itself, so only the other branch calls it
        // directly.
        if (IsActive())
            SetGroundOnFire(info.position.x);
        else
            PlayGroundCollideSound();  // no flames once it has passed all fighters
    }
    if (receiver.As<Character>()) {
        if (ballCollider) ballCollider->SetLayer("IgnoreCharacterCollisions");
        CollideAgainNextStep();
    }
    return receiver;
}

void WeaponBurningBall::SetGroundOnFire(float x) {
    constexpr float CLOSEST = 20;
    // With a flame at 100, a hit at 115 ends here with neither flame nor sound, while one at 120
    // is no longer closer than 20 and lights a new flame.
    for (float fire : spawnFirePositions)
        if (std::abs(fire - x) < CLOSEST) return;
    spawnFirePositions.push_back(x);
    Ref<EmittedObject> fire = Scene::Instantiate(emittedFireBlueprint);
    level->inPlay.AddEmittedObject(fire);
    fire->Object().SetPosition(level->Location()->GetPositionOnFloor(x));
    fire->SetWeaponType(weaponType);
    fire->Init(level, Vector3(0));
    PlayGroundCollideSound();
}

void WeaponBurningBall::PlayGroundCollideSound() {
    Sounds::PlayAudioWithKey("fire_start");
    Sounds::PlayAudioWithKey("burning_ball_ground_hit");
}

class WeaponBurningBallUpgrade : public WeaponBurningBall {
public:
    // The hit logic stays that of the plain ball; since PlayGroundCollideSound is virtual, its
    // ground hits play the sounds chosen below.
    FIELDS(WeaponBurningBallUpgrade, WeaponBurningBall)
    Ref<ICollidable> Collided(CollisionInfo& info) override {
        Ref<ICollidable> receiver = WeaponBurningBall::Collided(info);
        // A collision without a receiver lets the flying sound go on.
        if (receiver) Sounds::StopAudioWithKey(flyingSound, 0);
        return receiver;
    }
    void SetIdleEffectEnabled(bool enabled) override { WeaponGeneral::SetIdleEffectEnabled(enabled); }

protected:
    void PlayGroundCollideSound() override {
        Sounds::PlayAudioWithKey("burning_ball_upgrade_ground");
        Sounds::PlayAudioWithKey("burning_ball_upgrade_boom");
    }
};
REGISTER(WeaponBurningBallUpgrade)
