#include "game/weapons/WeaponGeneral.h"

// Flies as any other. Its blueprint names its parts, and nobody asks for them yet.
class Skate : public WeaponGeneral {
public:
    FIELDS(Skate, WeaponGeneral, boardCollider, wheelCollider1, wheelCollider2)

private:
    Ref<Collider> boardCollider, wheelCollider1, wheelCollider2;
};
REGISTER(Skate)
