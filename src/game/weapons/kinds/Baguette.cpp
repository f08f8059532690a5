/*
 * A weapon that is removed by the ground but not by a fighter.
 */
#include "game/characters/Character.h"
#include "game/weapons/WeaponGeneral.h"

// Disappears when it hits the ground.
class Baguette : public WeaponGeneral {
public:
    FIELDS(Baguette, WeaponGeneral)
    Ref<ICollidable> Collided(CollisionInfo& info) override {
        Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
        if (IsGround(receiver)) Remove();
        // Asks for another collision, so that one fighter doesn't end its flight.
        if (receiver.As<CharacterBase>()) CollideAgainNextStep();
        return receiver;
    }
};
REGISTER(Baguette)
