/*
 * A tap sets a flag, each update then adds to the burning time, and the arrow explodes when the
 * fuse has run out or when it collides, whichever comes first. Both ways meet in one explosion,
 * guarded by hasExploded.
 */
#include "game/weapons/ExplodeComponent.h"
#include "game/weapons/WeaponGeneral.h"
#include "sound/Sounds.h"

// A tap lights the fuse.
class FireworkArrow : public WeaponGeneral {
public:
    FIELDS(FireworkArrow, WeaponGeneral, activationTimer)
    Ref<ICollidable> Collided(CollisionInfo& info) override {
        Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
        RemoveAllActivations();
        ClearIdleEffect();
        isActivatedAfterTap = false;
        Explode();
        return receiver;
    }
    void OnTapActivation() override { isActivatedAfterTap = true; }
    void UpdateWeapon(float deltaTime) override {
        WeaponGeneral::UpdateWeapon(deltaTime);
        if (!isActivatedAfterTap) return;
        activationTime += deltaTime;
        if (activationTime >= activationTimer) Explode();
    }
    void Explode() {
        // Once the fuse has run out, further updates keep calling this, so the guard also keeps
        // the sound from repeating.
        if (hasExploded || !Get<ExplodeComponent>()) return;
        ExplodeOnce();
        Sounds::PlayAudioWithKey("arrow_firework_main_explosion");
    }

private:
    float activationTimer = 0;  // seconds that the fuse burns
    float activationTime = 0;
    bool isActivatedAfterTap = false;
};
REGISTER(FireworkArrow)
