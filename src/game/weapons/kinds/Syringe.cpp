/*
 * A weapon whose DriveInto starts the movement of a piston, which UpdateWeapon then carries on
 * step by step.
 */
#include "game/weapons/WeaponGeneral.h"

// When it sticks, its piston moves in.
class Syringe : public WeaponGeneral {
public:
    FIELDS(Syringe, WeaponGeneral, piston, pistonTargetPositionX)
    void DriveInto(const Ref<ICollidable>& collidedObject, CollisionInfo& info, float depth) override {
        WeaponGeneral::DriveInto(collidedObject, info, depth);
        needsToInject = true;
    }
    void UpdateWeapon(float deltaTime) override {
        constexpr float PART_OF_THE_WAY = 0.1f, CLOSE_ENOUGH = 2;
        WeaponGeneral::UpdateWeapon(deltaTime);
        if (!needsToInject) return;
        // Each update covers a tenth of the remaining way, so the piston slows down: 0, 7.8, 14.82
        // and so on towards 78.
        pistonPositionX += (pistonTargetPositionX - pistonPositionX) * PART_OF_THE_WAY;
        // The flag is cleared before the picture is updated, so the last step is still drawn.
        needsToInject = pistonTargetPositionX - pistonPositionX > CLOSE_ENOUGH;
        if (Ref<Picture> picture = weaponMesh.As<Picture>()) picture->MovePart(piston, {pistonPositionX, 0});
    }

private:
    std::string piston;  // name of the piston in the drawing
    float pistonTargetPositionX = 78;
    float pistonPositionX = 0;
    bool needsToInject = false;
};
REGISTER(Syringe)
