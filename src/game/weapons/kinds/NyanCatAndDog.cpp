#include "game/Match.h"
#include "game/characters/Character.h"
#include "game/weapons/Emission.h"
#include "game/weapons/kinds/Mjolnir.h"
#include "sound/Sounds.h"

// Bounces off the ground several times before it explodes; a fighter sets it off at once. After a tap, it
// flies straight on and explodes at the next hit.
class NyanCat : public Mjolnir {
public:
    FIELDS(NyanCat, Mjolnir, reboundQuantity, minSpeed)
    void SetIsWeaponVisible(bool visible) override {
        if (visible && !IsWeaponVisible()) CreateSoundPlay();
        Mjolnir::SetIsWeaponVisible(visible);
    }
    Ref<ICollidable> Collided(CollisionInfo& info) override {
        activationSound.clear();
        Ref<ICollidable> receiver = Mjolnir::Collided(info);
        if (!receiver) return {};
        if (isActivated || receiver.As<CharacterBase>()) {
            OnHitActivation();
            return receiver;
        }
        if (++currentReboundQuantity >= reboundQuantity) {
            OnHitActivation();
            return receiver;
        }
        isCollideEnabled = true;
        if (CachedEmission()) emission->EmitOnCollision(info.position);
        return receiver;
    }
    using Mjolnir::Activate;
    void Activate(WeaponActivationType type, const Ref<ICollidable>& receiver) override {
        const bool wasActivated = isActivated;
        Mjolnir::Activate(type, receiver);
        if (isActivated && !wasActivated) ActivationSoundPlay();
    }
    void OnTapActivation() override {
        constexpr float STEEPEST = 1;  // slope; any steeper, it could fly out of the world after a bounce
        const float most = std::max(std::abs(velocity.x), 1.f) * STEEPEST;
        const Vector3 way(velocity.x, std::clamp(velocity.y, -most, most), 0);
        CachedRigidbody()->SetUseGravity(false);
        SetFlightVelocity(Normalized(way) *
                          std::clamp(Length(velocity), float(minSpeed), std::max(maxSpeed, float(minSpeed))));
        AddActivation(WeaponActivationType::Hit, CollideObjectType::All, "OnHitActivation");
    }
    void OnHitActivation() override {
        if (!std::exchange(hasExploded, true)) ExplosionSoundPlay();
        Blast();
    }
    void OnTriggerBegin(const Contact&) override {}
    // If it was tapped while rising, it never comes down again, so the turn stops waiting for it.
    void UpdateWeapon(float deltaTime) override {
        constexpr float SKY = 1000;
        Mjolnir::UpdateWeapon(deltaTime);
        if (!isActivated || !IsActive() || !level->IsDuel() || Position().y < SKY || Velocity().y <= 0)
            return;
        StopInteractingWithPlayer();
        SetIsActive(false);
    }

protected:
    void OnHit(const Ref<ICollidable>&) override {}
    void OnExplode(float) override {}
    virtual void ActivationSoundPlay() { Sounds::PlayAudioWithKey("nyan_cat_activation_2"); }
    virtual void CreateSoundPlay() { Sounds::PlayAudioWithKey("nyan_cat_create_2"); }
    virtual void ExplosionSoundPlay() { Sounds::PlayAudioWithKey("nyan_cat_main_explosion"); }

private:
    int reboundQuantity = 0, currentReboundQuantity = 0;
    int minSpeed = 1000;
};
REGISTER(NyanCat)

// Barks at the tap, then runs on horizontally.
class Dog : public NyanCat {
public:
    FIELDS(Dog, NyanCat, activatedSpeed)
    void OnTapActivation() override {
        isRotateFromDirection = true;
        SetFlightVelocity({velocity.x > 0 ? activatedSpeed : -activatedSpeed, 0, 0});
        AddActivation(WeaponActivationType::Hit, CollideObjectType::All, "OnHitActivation");
    }

protected:
    void ActivationSoundPlay() override { Sounds::PlayAudioWithKey("dog_bark"); }
    void CreateSoundPlay() override {}
    void ExplosionSoundPlay() override {}

private:
    float activatedSpeed = 0;
};
REGISTER(Dog)
