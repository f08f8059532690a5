/*
 * Extends the cutting weapon with a level dash after a tap, in the direction it was already
 * flying. Collided ends the player's control at a character and emits particles at the ground.
 */
#include "game/characters/Character.h"
#include "game/weapons/Emission.h"
#include "game/weapons/kinds/CuttingWeapon.h"

// After a tap, it flies on horizontally.
class WeaponShovel : public CuttingWeapon {
public:
    FIELDS(WeaponShovel, CuttingWeapon, activatedSpeed, isRotateFromDirectionAfterActivation)
    Ref<ICollidable> Collided(CollisionInfo& info) override {
        Ref<ICollidable> receiver = CuttingWeapon::Collided(info);
        if (receiver.As<CharacterBase>()) StopInteractingWithPlayer();
        if (IsGround(receiver) && CachedEmission()) emission->EmitOnCollision(info.position);
        return receiver;
    }
    void OnTapActivation() override {
        isRotateFromDirection = isRotateFromDirectionAfterActivation;
        // The vertical speed is dropped. A velocity.x of exactly 0 counts as flying left.
        SetFlightVelocity({velocity.x > 0 ? activatedSpeed : -activatedSpeed, 0, 0});
    }

private:
    float activatedSpeed = 0;
    bool isRotateFromDirectionAfterActivation = true;
};
REGISTER(WeaponShovel)
