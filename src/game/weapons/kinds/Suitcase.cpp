/*
 * A thrown weapon that leaves hits to the base class and ends its trails once, at the first call
 * of Collided.
 */
#include "game/weapons/WeaponGeneral.h"

// Its trail ends at the first hit.
class Suitcase : public WeaponGeneral {
public:
    FIELDS(Suitcase, WeaponGeneral)
    Ref<ICollidable> Collided(CollisionInfo& info) override {
        Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
        if (std::exchange(isTrailActive, false)) EndTrails();
        return receiver;
    }

private:
    bool isTrailActive = true;
};
REGISTER(Suitcase)
