#include "game/characters/Character.h"
#include "game/weapons/WeaponGeneral.h"
#include "sound/Sounds.h"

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
        if (hasExploded) return;
        isWeaponAfterCollisionAvailable = false;  // it isn't at rest before it has burst
        Sounds::PlaySingleAudioWithKey(RING);
        AddActivation(WeaponActivationType::Timer, CollideObjectType::None, "OnTimerFinished",
                      activationTime);
    }
    void OnTimerFinished() override {
        Sounds::StopAudioWithKey(RING, 0);
        FullExplosion();
    }

private:
    static constexpr const char* RING = "alarm_ring";

    float activationTime = 0;
};
REGISTER(Phone)
