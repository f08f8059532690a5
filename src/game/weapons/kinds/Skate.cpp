#include "engine/scene/Resources.h"
#include "game/weapons/WeaponGeneral.h"

class Skate : public WeaponGeneral {
public:
    FIELDS(Skate, WeaponGeneral, boardCollider, wheelCollider1, wheelCollider2)

private:
    Ref<Collider> boardCollider, wheelCollider1, wheelCollider2;
};
REGISTER(Skate)
