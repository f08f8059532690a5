#include "game/weapons/Emission.h"
#include "game/weapons/WeaponGeneral.h"

// Lets go of its stone, and flies on without.
class Slingshot : public WeaponGeneral {
public:
    FIELDS(Slingshot, WeaponGeneral)
    void EmitObjects() override {
        Ref<Picture> picture = weaponMesh.As<Picture>();
        if (!CachedEmission() || !picture || !IsActive()) return;
        emission->EmitObjects(level, Position(), AngleOf(Flat(velocity)), Length(velocity));
        picture->ShowPart("stone", false);
        StopInteractingWithPlayer();
    }
};
REGISTER(Slingshot)
