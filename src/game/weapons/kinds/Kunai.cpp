/*
 * Throwing knives whose tap is lost at the first accepted hit. KunaiUpgrade adds a scroll with two
 * parts: an animation that opens it in flight and a ragdoll that takes over at the first
 * collision.
 */
#include "engine/scene/Resources.h"
#include "engine/skeleton/Skeleton.h"
#include "game/characters/Character.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/weapons/kinds/CuttingWeapon.h"

// Can be tapped only until it hits something.
class WeaponKunai : public CuttingWeapon {
public:
    FIELDS(WeaponKunai, CuttingWeapon)
    void EmitObjects() override {
        // Flight is checked at the moment of emitting, not at the tap.
        if (isFlying) CuttingWeapon::EmitObjects();  // it may have hit something since the tap
    }
    Ref<ICollidable> Collided(CollisionInfo& info) override {
        Ref<ICollidable> receiver = CuttingWeapon::Collided(info);
        if (!receiver) return {};
        RemoveTapActivations();
        if (receiver.As<Character>()) StopInteractingWithPlayer();
        return receiver;
    }
};
REGISTER(WeaponKunai)

// A scroll unrolls behind it.
class KunaiUpgrade : public WeaponKunai {
public:
    FIELDS(KunaiUpgrade, WeaponKunai, animationKunai, ragdoll, scrollOpenDelay)
    Ref<ICollidable> Collided(CollisionInfo& info) override {
        // Comes before the base call, so the scroll goes limp even if the hit is then refused.
        // Later hits find the ragdoll active.
        if (ragdoll && !ragdoll->IsActive()) {
            ragdoll->Activate();
            ragdoll->RootRigidbody()->SetKinematic(true);  // the scroll hangs from the knife
        }
        return WeaponKunai::Collided(info);
    }
    void UpdateWeapon(float deltaTime) override {
        WeaponKunai::UpdateWeapon(deltaTime);
        // The exchange stands last, so the flag is set only when the routine really starts, and it
        // starts once.
        if (isFlying && animationKunai && !std::exchange(isFlyingAnimation, true)) StartRoutine(OpenScroll());
    }

private:
    Routine OpenScroll() {
        animationKunai->Play(0, "idle_static", false);
        co_await Seconds(scrollOpenDelay);
        animationKunai->Play(0, "open", false);
        animationKunai->Queue(0, "idle", true);
    }
    Ref<Skeleton> animationKunai;
    Ref<SkeletonRagdoll> ragdoll;
    float scrollOpenDelay = 0;
    bool isFlyingAnimation = false;
};
REGISTER(KunaiUpgrade)
