#include "game/characters/Character.h"
#include "game/weapons/WeaponGeneral.h"

// Rings before it bursts; on a body at once.
class Phone : public WeaponGeneral {
public:
    FIELDS(Phone, WeaponGeneral, activationTime)
    Ref<ICollidable> Collided(CollisionInfo& info) override {
        Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
        if (receiver.As<CharacterBase>()) {
            OnTimerFinished();
            isCollideEnabled = false;
        }
        return receiver;
    }
    void OnHitActivation() override {
        if (!hasExploded)
            AddActivation(WeaponActivationType::Timer, CollideObjectType::None, "OnTimerFinished",
                          activationTime);
    }
    void OnTimerFinished() override { FullExplosion(); }

private:
    float activationTime = 0;
};
REGISTER(Phone)
