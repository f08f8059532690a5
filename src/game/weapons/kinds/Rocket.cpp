#include "game/weapons/kinds/WavingWeapon.h"

// Weaves until a tap straightens it out and speeds it up. Bursts.
class Rocket : public WavingWeapon {
public:
    FIELDS(Rocket, WavingWeapon, activatedSpeedMultiplier)
    Ref<ICollidable> Collided(CollisionInfo& info) override {
        Ref<ICollidable> receiver = WavingWeapon::Collided(info);
        if (receiver) FullExplosion();
        return receiver;
    }
    // Goes where it points.
    void OnTapActivation() override {
        isBeingActivated = isRotateFromDirection = true;
        previousPosition = Position();
        velocity = Object().Right() * Length(velocity) * activatedSpeedMultiplier;
    }

protected:
    void UpdateNonPhysicalWeapon(float deltaTime) override {
        if (isBeingActivated)
            WeaponGeneral::UpdateNonPhysicalWeapon(deltaTime);
        else
            WavingWeapon::UpdateNonPhysicalWeapon(deltaTime);
    }

private:
    float activatedSpeedMultiplier = 1;
    bool isBeingActivated = false;
};
REGISTER(Rocket)
