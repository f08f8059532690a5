#include "game/weapons/Emission.h"
#include "game/weapons/WeaponGeneral.h"

// After a tap, it shoots its stone and flies on without it. The empty slingshot does much less damage.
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
