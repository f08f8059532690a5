/*
 * Extends Mjolnir with a bounce off characters and a straight, faster flight after a tap.
 * OnTapActivation turns gravity off and doubles the velocity; Collided turns gravity on again, so
 * the shield drops after whatever it hits.
 */
#include "game/characters/Character.h"
#include "game/weapons/kinds/Mjolnir.h"
#include "sound/Sounds.h"

// Spins in flight. After a tap, it flies straight on at twice the speed.
class Shield : public Mjolnir {
public:
    FIELDS(Shield, Mjolnir)
    Ref<ICollidable> Collided(CollisionInfo& info) override {
        constexpr float LEFT = 0.2f, HOP = 320;
        // Kept from before the base class handles the hit, since the bounce is worked out from it.
        const Vector3 flight = velocity;
        Ref<ICollidable> receiver = Mjolnir::Collided(info);
        if (!receiver) return {};
        if (!IsGround(receiver)) Sounds::PlayAudioWithKey("mjolnir_ground_collision");
        CachedRigidbody()->SetUseGravity(true);
        Ref<CharacterBase> character = receiver.As<CharacterBase>();
        // A flight.x of 500 becomes -100: back the way it came at a fifth of the speed, with a hop
        // of 320.
        if (character && !character->IsFinishHim)
            SetFlightVelocity({-LEFT * flight.x, HOP, 0});  // bounces off
        return receiver;
    }
    void OnTapActivation() override {
        CachedRigidbody()->SetUseGravity(false);
        SetFlightVelocity(velocity * 2.f);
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
