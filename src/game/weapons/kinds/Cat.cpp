/*
 * A thrown weapon that, once driven into the ground, shrinks to nothing, shows an effect and
 * removes itself when the effect's time is up.
 */
#include "game/weapons/WeaponGeneral.h"
#include "game/world/EffectType.h"
#include "game/world/EffectsManager.h"

// Vanishes in a puff of smoke when it hits the ground.
class Cat : public WeaponGeneral {
public:
    FIELDS(Cat, WeaponGeneral)
    void DriveInto(const Ref<ICollidable>& collidedObject, CollisionInfo& info, float depth) override {
        WeaponGeneral::DriveInto(collidedObject, info, depth);
        if (!IsGround(collidedObject)) return;
        constexpr float SECONDS_OF_PUFF = 0.5f;
        RemoveAllActivations();
        // Scale zero hides the cat but keeps the object, on which the routine below still has to
        // wait and call Remove().
        Object().SetLocalScale(0);
        EffectsManager::ShowAt(EffectsManager::Instance()->EffectBlueprintByType(EffectType::WeaponCatDeath),
                               Position(), SECONDS_OF_PUFF);
        StartRoutine([this]() -> Routine {
            co_await Seconds(SECONDS_OF_PUFF);
            Remove();
        });
    }
};
REGISTER(Cat)
