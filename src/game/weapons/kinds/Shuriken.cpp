#include "game/weapons/Emission.h"
#include "game/weapons/WeaponGeneral.h"

// Each tap emits another small shuriken, 60 degrees further round than the last.
class Shuriken : public WeaponGeneral {
public:
    FIELDS(Shuriken, WeaponGeneral, maxTapCount, angleBetweenShurikens)
    static void DescribeMore(auto& c) { c.Method("OnTap", &Shuriken::OnTap); }
    void EmitObjects() override {
        if (!CachedEmission()) return;
        const float turned = angleBetweenShurikens * float(currentTapCount);
        emission->EmitObjects(level, Position(), velocity.x < 0 ? 180 + turned : -turned, Length(velocity));
    }
    void OnTap() {
        if (currentTapCount >= maxTapCount) return;
        EmitObjects();
        ++currentTapCount;
    }

protected:
    // Removes the drag, so that it never spins slower.
    void UpdatePhysicalWeapon(float deltaTime) override {
        WeaponGeneral::UpdatePhysicalWeapon(deltaTime);
        CachedRigidbody()->SetDrag(0, 0);
    }

private:
    int maxTapCount = 6, currentTapCount = 0;
    float angleBetweenShurikens = 60;
};
REGISTER(Shuriken)
