#include "game/Match.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/EffectsManager.h"
#include "game/world/Location.h"
#include "utils/AssetLink.h"

// Raises dust when it hits the ground fast.
class Kite : public WeaponGeneral {
public:
    FIELDS(Kite, WeaponGeneral, minVelocityMagnitudeToSpawnEffect, groundLayer, groundCollisionEffect)
    Ref<ICollidable> Collided(CollisionInfo& info) override {
        if (info.otherCollider->Object().LayerName() == groundLayer &&
            Length(velocity) > minVelocityMagnitudeToSpawnEffect && !groundCollisionEffect.IsEmpty())
            EffectsManager::Instance()
                ->CreateEffect(groundCollisionEffect, level->FXsTransform())
                ->SetPosition(level->Location()->GetPositionOnFloor(info.position.x));
        return WeaponGeneral::Collided(info);
    }
    void DriveInto(const Ref<ICollidable>& collidedObject, CollisionInfo& info, float depth) override {
        // Makes DriveInto draw the kite in front of the body: it is too wide to pierce one.
        isRotateFromDirection = false;
        WeaponGeneral::DriveInto(collidedObject, info, depth);
    }

private:
    float minVelocityMagnitudeToSpawnEffect = 0;
    std::string groundLayer = "Ground";
    AssetLink groundCollisionEffect;
};
REGISTER(Kite)
