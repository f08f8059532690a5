/*
 * Sets up two blades: Sword turns its colliders, except the grip, into triggers for a finishing
 * throw, and BigKnife adds a tap that changes its flight into a vertical fall.
 */
#include "game/weapons/kinds/Axe.h"
#include "game/weapons/kinds/CuttingWeapon.h"
#include "sound/Sounds.h"

// Every part cuts except the grip.
class Sword : public Axe {
public:
    FIELDS(Sword, Axe, handleCollider)

protected:
    void SetCollidersEnabled(bool enabled) override {
        // This names CuttingWeapon's version, so the call doesn't pass through Axe.
        if (!IsFinishingThrow()) return CuttingWeapon::SetCollidersEnabled(enabled);
        Sounds::PlayAudioWithKey(characterHitSound);
        for (const Ref<Collider>& collider : Colliders()) {
            if (collider == handleCollider) continue;
            collider->SetEnabled(true);
            collider->SetTrigger(true);
        }
        // The loop skipped the grip, so here it's neither enabled nor made a trigger; only its
        // layer changes.
        if (handleCollider) handleCollider->Object().SetLayer("IgnoreCharacterCollisions");
    }

private:
    Ref<Collider> handleCollider;
};
REGISTER(Sword)

// After a tap, it drops straight down, point first.
class BigKnife : public Sword {
public:
    FIELDS(BigKnife, Sword)
    void OnTapActivation() override {
        constexpr float FALL = 1000;
        Object().SetAngle(270);
        SetFlightVelocity({0, -FALL, 0});
        CachedRigidbody()->SetSpin(0);
        // Unlike in a finishing throw, the grip becomes a trigger too.
        for (const Ref<Collider>& collider : Colliders()) collider->SetTrigger(true);
    }
};
REGISTER(BigKnife)
