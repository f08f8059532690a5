/*
 * Turns a tap into a vertical drop that ends in an explosion on the ground. After the tap the
 * colliders are triggers, so OnTriggerBegin describes each overlap and feeds it to Collided, which
 * passes accepted hits on to OnHit. The armed ground hit leads to Blast, which calls OnExplode for
 * the shocks. Subclasses can replace OnHit and OnExplode and keep the rest of this path.
 */
#include "game/weapons/kinds/Mjolnir.h"

#include "game/Match.h"
#include "game/characters/Character.h"
#include "game/characters/Teams.h"
#include "game/weapons/ExplodeComponent.h"
#include "game/world/Location.h"
#include "sound/Sounds.h"

REGISTER(Mjolnir)

void Mjolnir::OnTriggerBegin(const Contact& contact) {
    if (!isCollideEnabled) return;
    CuttingWeapon::OnTriggerBegin(contact);
    CollisionInfo info = DescribeTriggerHit(headCollider, contact.other);
    if (HittableFighter(contact.other)) {
        // A fighter can have several colliders; the flag lets only the first fighter contact
        // through and is never reset.
        if (std::exchange(isCharacterCollided, true)) return;
        info.boneName = "head";  // it comes from above
        Collided(info);
        isCollideEnabled = true;  // it flies on and can still hit the ground
    } else if (Ref<ICollidable> other = contact.other->Object().GetAbove<ICollidable>(false);
               IsGround(other) || IsBird(other)) {
        Collided(info);
    }
}

Ref<ICollidable> Mjolnir::Collided(CollisionInfo& info) {
    if (!isActivated) info.fatalityActvationType = FatalityActivationType::Collision;
    Ref<ICollidable> receiver = CuttingWeapon::Collided(info);
    // Without a receiver the hit does not count, and the tap stays available.
    if (!receiver) return {};
    RemoveTapActivations();
    OnHit(receiver);
    return receiver;
}

void Mjolnir::OnHit(const Ref<ICollidable>& receiver) {
    constexpr float SECONDS_OF_ROLLING = 2;
    if (Ref<CharacterBase> character = receiver.As<CharacterBase>()) {
        character->StartElectricityIdleAnimation();
        StopInteractingWithPlayer();
    } else if (IsGround(receiver)) {
        PlayGroundSound("mjolnir_ground_collision", Position());
        if (IsActive())
            StartRoutine([this]() -> Routine {
                co_await Seconds(SECONDS_OF_ROLLING);
                StopInteractingWithPlayer();
            });
    } else {
        receiver->Shock();
    }
}

void Mjolnir::OnTapActivation() {
    constexpr float FALL = 1000;
    isRotateFromDirection = true;
    SetFlightVelocity({0, -FALL, 0});
    CachedRigidbody()->SetSpin(0);
    for (const Ref<Collider>& collider : Colliders()) collider->SetTrigger(true);
    AddActivation(WeaponActivationType::Hit, CollideObjectType::Ground, "OnHitActivation");
    groundHitSound = "mjolnir_activation_ground_hit";
}

void Mjolnir::OnHitActivation() {
    Blast();
}

void Mjolnir::Blast() {
    Ref<ExplodeComponent> bomb = Get<ExplodeComponent>();
    // The flag is set only if there is a bomb, and it keeps a second call from exploding again.
    if (bomb && !std::exchange(explodeDamageWasDone, true)) {
        bomb->Explode(*this, level, {.withDestroy = destroyByExplode});
        OnExplode(bomb->ExplodeRadius());
    }
    constexpr float LEAST_COVER_HEIGHT = 100;  // units above the floor
    // With the floor at 20, a hammer at 130 is above 120 and falls off; at 110 it is fixed in
    // place.
    if (Position().y > level->Location()->GetPositionOnFloor(Position().x).y + LEAST_COVER_HEIGHT)
        RemoveFromCharacter();  // it lies on cover, which may break: let it fall off
    else
        CachedRigidbody()->SetKinematic(true);
}

// If the hammer is close to the ground, its lightning strikes there.
Vector3 Mjolnir::BlastPosition() {
    constexpr float NEAR = 60;
    const Vector3 middle = CuttingWeapon::BlastPosition();
    const Vector3 floor(middle.x, level->Location()->GetPositionOnFloor(middle.x).y, middle.z);
    // Over a floor at 0, a middle at 59 strikes the floor, while one at 60 stays where it is.
    return middle.y - floor.y < NEAR ? floor : middle;
}

void Mjolnir::OnExplode(float radius) {
    // Either entry may be empty, hence the check in the loop. Against a crowd, the living targets
    // replace both.
    Teams::CharacterList shocked{level->teams.GetFinishHimCharacter(), level->teams.ActiveCharacter()};
    if (level->IsAgainstCrowd()) shocked = level->AliveTargets();
    for (const Ref<Character>& character : shocked)
        if (character && character->IsAffectedInRadius(Position(), radius))
            character->StartElectricityIdleAnimation();
}
