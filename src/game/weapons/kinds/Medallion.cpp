/*
 * Flies with its chain as a ragdoll: the first update in flight starts the idle animation,
 * activates the ragdoll and hangs the medal from the root by a hinge. Hits go through the base
 * class first, and one on a character also sets off the ExplodeComponent if the weapon has one.
 */
#include "engine/skeleton/Skeleton.h"
#include "game/characters/Character.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/weapons/ExplodeComponent.h"
#include "game/weapons/WeaponGeneral.h"

// A medal on a limp chain.
class Medallion : public WeaponGeneral {
public:
    FIELDS(Medallion, WeaponGeneral, animationMedallion, ragdoll, medalionRigidBody)
    Ref<ICollidable> Collided(CollisionInfo& info) override {
        Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
        if (IsGround(receiver) && isFlying) PlayGroundSound("chain_drop", info.position);
        Ref<Character> character = receiver.As<Character>();
        Ref<ExplodeComponent> bomb = Get<ExplodeComponent>();
        if (character && bomb)
            bomb->Explode(*this, level,
                          {.withDestroy = character->IsFinishHim, .withDisable = character->IsFinishHim});
        return receiver;
    }
    // Keeps the polygon colliders enabled, so that medal and chain stay on what they lie on.
    void Disabled(bool forced) override {
        // The base call comes first, so that the loop has the last word on the polygon colliders.
        WeaponGeneral::Disabled(forced);
        for (const Ref<PolygonCollider>& collider : Object().GetAllBelow<PolygonCollider>(true))
            collider->SetEnabled(true);
    }
    void UpdateWeapon(float deltaTime) override {
        WeaponGeneral::UpdateWeapon(deltaTime);
        // isRagdollActive is never reset here, so the switch happens once and no second joint is
        // added.
        if (!isFlying || isRagdollActive || !animationMedallion || !ragdoll) return;
        isRagdollActive = true;
        animationMedallion->Play(0, "idle", true);
        ragdoll->Activate();
        // Each link starts with the weapon's velocity, so that the chain travels along with the
        // medal.
        for (const Ref<RigidBody>& link : ragdoll->GetRigidbodyArray()) link->SetVelocity(velocity);
        if (Ref<RigidBody> chain = ragdoll->RootRigidbody())
            chain->Object().Add<HingeJoint>()->Connect(medalionRigidBody);
    }

private:
    Ref<Skeleton> animationMedallion;
    Ref<SkeletonRagdoll> ragdoll;
    Ref<RigidBody> medalionRigidBody;
    bool isRagdollActive = false;
};
REGISTER(Medallion)
