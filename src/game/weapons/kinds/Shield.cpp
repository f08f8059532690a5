#include "game/weapons/kinds/Mjolnir.h"
#include "sound/AudioManager.h"

// Wheels through the air; tapped, twice as fast and straight.
class Shield : public Mjolnir {
public:
    FIELDS(Shield, Mjolnir)
    Ref<ICollidable> Collided(CollisionInfo& info) override {
        Ref<ICollidable> receiver = Mjolnir::Collided(info);
        if (receiver) AudioManager::PlayAudioWithKey("mjolnir_ground_collision");
        return receiver;
    }
    void OnTapActivation() override {
        CachedRigidbody()->SetUseGravity(false);
        FlyOn(velocity * 2.f);
    }
    void UpdateWeapon(float deltaTime) override {
        Mjolnir::UpdateWeapon(deltaTime);
        if (weaponMesh) WhirlDrawing(&weaponMesh->Object(), 1000);
    }
    void OnWake() override {
        Mjolnir::OnWake();
        disableSqrVelocityBorder = 70;
        disableAngularVelocityBorder = 0.2f;
    }
};
REGISTER(Shield)
