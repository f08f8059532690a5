/*
 * Makes a grenade that explodes on the ground and on characters and flies off again until its
 * bounces are used up. Collided triggers the explosion, Activate keeps the count that decides
 * which one is the last, OnContactBegin sets the new flight, and UpdateWeapon reopens collisions
 * for the next bounce.
 */
#include "engine/core/Random.h"
#include "game/characters/Character.h"
#include "game/weapons/ExplodeComponent.h"
#include "game/weapons/WeaponGeneral.h"
#include "sound/Sounds.h"

// Explodes at every bounce. The last explosion destroys it.
class DubStepGrenade : public WeaponGeneral {
public:
    FIELDS(DubStepGrenade, WeaponGeneral, reboundQuantity, minReflectStrength, maxReflectStrength)
    Ref<ICollidable> Collided(CollisionInfo& info) override {
        Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
        if (IsGround(receiver) || receiver.As<CharacterBase>()) OnHitActivation();
        return receiver;
    }
    using WeaponGeneral::Activate;
    void Activate(WeaponActivationType type, const Ref<ICollidable>& receiver) override {
        ++currentReboundQuantity;
        WeaponGeneral::Activate(type, receiver);
    }
    void OnHitActivation() override {
        Ref<ExplodeComponent> bomb = Get<ExplodeComponent>();
        if (!bomb) return;
        // With reboundQuantity at 2, counts up to 2 leave the grenade alive, and an explosion at
        // count 3 destroys it.
        const bool isLast = currentReboundQuantity > reboundQuantity;
        bomb->Explode(*this, level, {.withDestroy = isLast, .withDisable = isLast});
        Sounds::PlayAudioWithKey("dubstep_grenade_explosion");
    }
    void UpdateWeapon(float deltaTime) override {
        constexpr float SECONDS_BETWEEN_HITS = 0.1f;
        WeaponGeneral::UpdateWeapon(deltaTime);
        delayBetweenCollisions += deltaTime;
        // The time runs from the last reopening, not from the hit, so collisions are never
        // reopened twice within 0.1 seconds.
        if (delayBetweenCollisions < SECONDS_BETWEEN_HITS || isCollideEnabled || !IsActive()) return;
        delayBetweenCollisions = 0;
        isCollideEnabled = true;
    }
    // Bounces back roughly in the direction from which it came.
    void OnContactBegin(const Contact& contact) override {
        constexpr float SPREAD = 18;  // degrees to both sides
        WeaponGeneral::OnContactBegin(contact);
        if (!IsActive()) return;
        // A grenade flying at 0 degrees leaves at 162 to 198. Its new speed is drawn afresh and
        // doesn't depend on the old one.
        const float angle = AngleOf(-Flat(velocity)) + Random().Number(-SPREAD, SPREAD);
        SetFlightVelocity(
            Vector3(Direction(angle) * Random().Number(minReflectStrength, maxReflectStrength), 0));
    }

private:
    int reboundQuantity = 0, currentReboundQuantity = 0;
    float minReflectStrength = 500, maxReflectStrength = 1000;  // units per second
    float delayBetweenCollisions = 0;
};
REGISTER(DubStepGrenade)
