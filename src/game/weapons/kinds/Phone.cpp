#include "game/characters/Character.h"
#include "game/weapons/WeaponGeneral.h"
#include "sound/Sounds.h"

// On the ground, it rings for a while before it explodes. If it hits a fighter, it explodes at once.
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
        if (hasExploded) return;
        isWeaponAfterCollisionAvailable = false;  // keeps it active until it has exploded
        Sounds::PlaySingleAudioWithKey(RING);
        AddActivation(WeaponActivationType::Timer, CollideObjectType::None, "OnTimerFinished",
                      activationTime);
    }
    void OnTimerFinished() override {
        Sounds::StopAudioWithKey(RING, 0);
        ExplodeOnce();
    }

private:
    static constexpr const char* RING = "alarm_ring";

    float activationTime = 0;
};
REGISTER(Phone)
