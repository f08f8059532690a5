#include "game/weapons/Emission.h"
#include "game/weapons/WeaponGeneral.h"

// Lets go of its stone, and flies on without: little is left to strike with.
class Slingshot : public WeaponGeneral {
public:
    FIELDS(Slingshot, WeaponGeneral)
    void EmitObjects() override {
        constexpr float EMPTY = 0.3f;
        Ref<Picture> picture = weaponMesh.As<Picture>();
        if (!CachedEmission() || !picture || !IsActive()) return;
        emission->EmitObjects(level, Position(), AngleOf(Flat(velocity)), Length(velocity));
        picture->ShowPart("stone", false);
        damagePercent *= EMPTY;
    }
};
REGISTER(Slingshot)
