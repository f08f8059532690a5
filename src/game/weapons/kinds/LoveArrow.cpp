/*
 * An arrow that emits its objects when it is driven into the ground, just before the general
 * weapon makes it stick.
 */
#include "game/weapons/WeaponGeneral.h"
#include "sound/Sounds.h"

// Emits small hearts, at the latest when it hits the ground.
class LoveArrow : public WeaponGeneral {
public:
    FIELDS(LoveArrow, WeaponGeneral)
    void DriveInto(const Ref<ICollidable>& collidedObject, CollisionInfo& info, float depth) override {
        if (IsGround(collidedObject)) {
            isCollideEnabled = false;
            // Activations go before the hearts come out, so a late tap can't follow.
            RemoveAllActivations();
            EmitObjects();
        }
        WeaponGeneral::DriveInto(collidedObject, info, depth);
    }
    void OnTapActivation() override { Sounds::PlayAudioWithKey("frozen_spear_fatality_explode_3"); }
};
REGISTER(LoveArrow)
