/*
 * These are weapons that blow up on impact. Grenade::Collided lets the general weapon judge the
 * hit first and calls the virtual Explode when a receiver comes back, so a subclass changes the
 * bang by overriding Explode. JokerGrenade can suppress it there, and Watermelon adds a sound.
 */
#include "game/weapons/kinds/Grenades.h"

#include "sound/Sounds.h"
#include "utils/Scheduler.h"

REGISTER(Grenade)

Ref<ICollidable> Grenade::Collided(CollisionInfo& info) {
    Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
    // An empty receiver means the hit was not accepted, and the grenade stays whole.
    if (receiver) Explode();
    return receiver;
}

REGISTER(JokerGrenade)

void JokerGrenade::Shoot() {
    constexpr float SECONDS_OF_HISSING = 1.5f;
    Grenade::Shoot();
    Later(this, SECONDS_OF_HISSING, [] { Sounds::StopAudioWithKey("joker_grenade_flying", 0.5f); });
}

void JokerGrenade::Explode() {
    if (!DisableExplode) Grenade::Explode();
}

class Snowball : public Grenade {
public:
    FIELDS(Snowball, Grenade)
};
REGISTER(Snowball)

class EmittedHeart : public Grenade {
public:
    FIELDS(EmittedHeart, Grenade)
};
REGISTER(EmittedHeart)

// Turns as it flies.
class Watermelon : public Grenade {
public:
    FIELDS(Watermelon, Grenade, watermelonMesh)
    void Explode() override {
        Grenade::Explode();
        Sounds::PlayAudioWithKey("watermelon_collision_1");
    }
    void UpdateWeapon(float deltaTime) override {
        Grenade::UpdateWeapon(deltaTime);
        // The minus sign turns it the opposite way to the shield, which passes 1000.
        WhirlDrawing(watermelonMesh, -1000);
    }
    void OnWake() override {
        Grenade::OnWake();
        disableSqrVelocityBorder = 70;
        disableAngularVelocityBorder = 0.2f;
    }

private:
    Ref<SceneObject> watermelonMesh;
};
REGISTER(Watermelon)
