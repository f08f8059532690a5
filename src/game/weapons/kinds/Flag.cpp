#include "engine/skeleton/Skeleton.h"
#include "game/weapons/WeaponGeneral.h"

// The cloth is hidden until the fighter draws the weapon.
class Flag : public WeaponGeneral {
public:
    FIELDS(Flag, WeaponGeneral, flagMesh)
    void SetIsWeaponVisible(bool visible) override {
        WeaponGeneral::SetIsWeaponVisible(visible);
        ShowCloth(visible);
    }
    void OnEnable() override {
        WeaponGeneral::OnEnable();
        ShowCloth(false);
    }

private:
    void ShowCloth(bool show) {
        if (Ref<Skeleton> drawing = weaponMesh.As<Skeleton>())
            drawing->HideSlot(drawing->Slot(flagMesh), !show);
    }
    std::string flagMesh;  // the cloth's slot in the skeleton
};
REGISTER(Flag)
