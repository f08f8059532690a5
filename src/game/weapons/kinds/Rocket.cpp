#include "game/weapons/kinds/WavingWeapon.h"

// Flies in waves, until a tap makes it fly straight and faster. Explodes at the first hit.
class Rocket : public WavingWeapon {
public:
    FIELDS(Rocket, WavingWeapon, activatedSpeedMultiplier)
    Ref<ICollidable> Collided(CollisionInfo& info) override {
        Ref<ICollidable> receiver = WavingWeapon::Collided(info);
        if (receiver) ExplodeOnce();
        return receiver;
    }
    // Flies on in the direction in which it points.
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
