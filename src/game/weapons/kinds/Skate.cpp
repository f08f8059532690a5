#include "game/weapons/WeaponGeneral.h"

// Flies like any other weapon. The colliders that its blueprint names aren't used yet.
class Skate : public WeaponGeneral {
public:
    FIELDS(Skate, WeaponGeneral, boardCollider, wheelCollider1, wheelCollider2)

private:
    Ref<Collider> boardCollider, wheelCollider1, wheelCollider2;
};
REGISTER(Skate)
