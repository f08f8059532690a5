#include "engine/skeleton/Skeleton.h"
#include "game/weapons/WeaponGeneral.h"

// The cloth unfolds when it is drawn.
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
    std::string flagMesh;  // a slot of its drawing
};
REGISTER(Flag)
