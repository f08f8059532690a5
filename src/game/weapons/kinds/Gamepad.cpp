/*
 * A tap freezes the weapon in flight and starts the shock where it stands. Updates then turn it
 * upright, change its animation when the shock is over, and hand it back to physics after
 * activationDuration. A collision with a receiver breaks it up at any stage.
 */
#include "engine/skeleton/Skeleton.h"
#include "game/Match.h"
#include "game/weapons/WeaponGeneral.h"
#include "sound/Sounds.h"

// After a tap, it stops in the air, turns upright, and gives electric shocks to everyone near it.
class WeaponGamepad : public WeaponGeneral {
public:
    FIELDS(WeaponGamepad, WeaponGeneral, activationDuration, activationAnimation)
    void Init(const Ref<Match>& newLevel) override {
        WeaponGeneral::Init(newLevel);
        emitOnCollideMinVelocity = 0;
    }
    Ref<ICollidable> Collided(CollisionInfo& info) override {
        Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
        if (receiver) BreakUp();
        return receiver;
    }
    void OnTapActivation() override {
        // Time stays at zero or more after the first tap, so the weapon can hang only once.
        if (!IsActive() || time >= 0) return;
        time = 0;
        isHanging = true;
        SetFlightVelocity(Vector3(0));
        CachedRigidbody()->SetKinematic(true);
        StopInteractingWithPlayer();  // or a shaking victim could knock it out of the air
        if (activationAnimation) activationAnimation->Play(0, "tap", true);
        periodicalDamageInfo.position = BlastPosition();
        level->ApplyPeriodicalDamage(periodicalDamageInfo, true);
    }
    void UpdateWeapon(float deltaTime) override {
        constexpr float SECONDS_OF_TURNING = 0.2f;
        WeaponGeneral::UpdateWeapon(deltaTime);
        if (!isHanging) return;
        time += deltaTime;
        const float left = SECONDS_OF_TURNING - time;
        // The time left after this update over the time left before it. In steps of 0.05 s the
        // shares are 3/4, 2/3, 1/2 and 0, which multiply to 0.75, 0.5, 0.25 and 0: an even turn,
        // with no starting angle to remember.
        TurnUpright(left > 0 ? left / (left + deltaTime) : 0);
        if (time >= periodicalDamageInfo.duration && activationAnimation &&
            activationAnimation->PlayingName(0) != "idle")
            activationAnimation->Play(0, "idle", true);
        if (time < activationDuration) return;
        isHanging = false;
        // Undoes the tap's kinematic state, so that physics moves the body again.
        CachedRigidbody()->SetKinematic(false);
        Sounds::StopAudioWithKey(activationSound, 0);
        Sounds::StopAudioWithKey(activationFlyingSound, 0);
    }
    void StopAllSounds() override {
        WeaponGeneral::StopAllSounds();
        Sounds::StopAudioWithKey(activationSound, 0);
    }

protected:
    void CheckDisablePhysicalWeapon(float, bool) override {}

private:
    float activationDuration = 0;  // seconds that it hangs
    Ref<Skeleton> activationAnimation;
    float time = -1;  // seconds since the tap; -1: not tapped yet
    bool isHanging = false;
};
REGISTER(WeaponGamepad)
