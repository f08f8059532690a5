/*
 * Gives each prop weapon its own behaviour by overriding the hooks of WeaponGeneral or, for the
 * turtle shell, of CuttingWeapon. Most overrides run the base hook first and then act on the
 * receiver it returns or on the state it leaves behind. Where the speed of the flight matters
 * after a hit, it is read before the base call, because that call may change it. The syringe and
 * the turtle shell also carry state from their collision hooks into their updates.
 */
#include "game/weapons/kinds/Props.h"

#include "engine/skeleton/Skeleton.h"
#include "game/characters/Character.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/weapons/Emission.h"
#include "game/weapons/ExplodeComponent.h"
#include "game/world/CameraController.h"
#include "game/world/EffectsManager.h"
#include "game/world/Location.h"
#include "sound/AudioManager.h"

// -------------------------------------------------------------------------------------------------- baguette

REGISTER(Baguette)

Ref<ICollidable> Baguette::Collided(CollisionInfo& info) {
    Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
    if (IsGround(receiver)) Remove();
    // A body doesn't use the baguette up: it asks for another collision on the next step, while
    // the ground removes it above.
    if (receiver.As<CharacterBase>()) CollideAgainNextStep();
    return receiver;
}

// ------------------------------------------------------------------------------------------------------- cat

REGISTER(Cat)

void Cat::DriveInto(const Ref<ICollidable>& collidedObject, CollisionInfo& info, float depth) {
    WeaponGeneral::DriveInto(collidedObject, info, depth);
    if (!IsGround(collidedObject)) return;
    constexpr float SECONDS_OF_PUFF = 0.5f;
    // The cat lives on for the half second of the puff, so its activations must go first, or one
    // could still fire while it is invisible.
    RemoveAllActivations();
    // Scaling to zero hides the cat but keeps the object alive for the routine that removes it.
    Object().SetLocalScale(0);
    Ref<EffectsManager> effects = EffectsManager::Instance();
    effects->CreateEffect(effects->EffectBlueprintByType(EffectType::WeaponCatDeath), level->FXsTransform(),
                          Position(), SECONDS_OF_PUFF, true);
    StartRoutine([this]() -> Routine {
        co_await Seconds(SECONDS_OF_PUFF);
        Remove();
    });
}

// ------------------------------------------------------------------------------------------------------ flag

REGISTER(Flag)

void Flag::ShowCloth(bool show) {
    // HideSlot takes the opposite sense, hence the negation. A drawing that isn't a Skeleton is
    // left as it is.
    if (Ref<Skeleton> drawing = weaponMesh.As<Skeleton>()) drawing->HideSlot(drawing->Slot(flagMesh), !show);
}

void Flag::OnEnable() {
    WeaponGeneral::OnEnable();
    // Starts folded after the base has enabled the weapon; SetIsWeaponVisible(true) brings the
    // cloth out.
    ShowCloth(false);
}

void Flag::SetIsWeaponVisible(bool visible) {
    WeaponGeneral::SetIsWeaponVisible(visible);
    ShowCloth(visible);
}

// ------------------------------------------------------------------------------------------------------ kite

REGISTER(Kite)

Ref<ICollidable> Kite::Collided(CollisionInfo& info) {
    // Tested before the base handles the hit, while velocity is still that of the flight. The dust
    // goes to the floor under the x of the hit, not to the contact point itself.
    if (info.otherCollider->Object().LayerName() == groundLayer &&
        Length(velocity) > minVelocityMagnitudeToSpawnEffect && !groundCollisionEffect.IsEmpty())
        EffectsManager::Instance()
            ->CreateEffect(groundCollisionEffect, level->FXsTransform())
            ->SetPosition(level->Location()->GetPositionOnFloor(info.position.x));
    return WeaponGeneral::Collided(info);
}

// ------------------------------------------------------------------------------------------------- medallion

REGISTER(Medallion)

void Medallion::UpdateWeapon(float deltaTime) {
    WeaponGeneral::UpdateWeapon(deltaTime);
    // Lets the switch to the ragdoll happen once, at the first update in flight. As long as the
    // skeleton or the ragdoll is unset, nothing is marked as done and the next update tests again.
    if (!isFlying || isRagdollActive || !animationMedallion || !ragdoll) return;
    isRagdollActive = true;
    animationMedallion->Play(0, "idle", true);
    ragdoll->Activate();
    // The hinge ties the root body of the chain to the medal's own body, so that the two move
    // together once the chain is limp.
    if (Ref<RigidBody> chain = ragdoll->RootRigidbody())
        chain->Object().Add<HingeJoint>()->Connect(medalionRigidBody);
}

// It goes on lying on things.
void Medallion::Disabled(bool forced) {
    WeaponGeneral::Disabled(forced);
    // Runs after the base, so the colliders end up enabled whatever it did to them, on the object
    // and below it.
    for (const Ref<PolygonCollider>& collider : Object().GetAllBelow<PolygonCollider>(true))
        collider->SetEnabled(true);
}

Ref<ICollidable> Medallion::Collided(CollisionInfo& info) {
    Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
    if (IsGround(receiver) && isFlying) AudioManager::PlayAudioWithKey("chain_drop");
    Ref<Character> character = receiver.As<Character>();
    Ref<ExplodeComponent> bomb = Get<ExplodeComponent>();
    // Only a character sets the bomb off. Unless that character is in the IsFinishHim state, the
    // explosion neither destroys nor disables the medallion.
    if (character && bomb)
        bomb->Explode(*this, level,
                      {.withDestroy = character->IsFinishHim, .withDisable = character->IsFinishHim});
    return receiver;
}

// ------------------------------------------------------------------------------------------------ skateboard

REGISTER(Skate)

// ------------------------------------------------------------------------------------------------------ seed

REGISTER(SpikySeed)

void SpikySeed::OnEnable() {
    // In manual mode the animation doesn't advance by itself, and Step(0) applies its first pose.
    // The seed so flies with its spikes in until Collided gives the animation back to the clock.
    if (spikySeedAnimation) {
        spikySeedAnimation->SetManual(true);
        spikySeedAnimation->Play(0, "seed_spikes", false);
        spikySeedAnimation->Step(0);
    }
    WeaponGeneral::OnEnable();
}

Ref<ICollidable> SpikySeed::Collided(CollisionInfo& info) {
    // Kept from before the base call, since the struck body is to get the speed of the flight and
    // not what is left after the hit.
    const Vector3 flight = velocity;
    Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
    if (!receiver) return {};
    // The flag turns true at the first hit and stays so: false means that nothing has been hit
    // yet. Hits for which the base returns no receiver don't count.
    if (!std::exchange(isFirstCollide, true)) {
        if (spikySeedAnimation) spikySeedAnimation->SetManual(false);
        AudioManager::PlayAudioWithKey("watermelon_collision_1");
    }
    Ref<Character> character = receiver.As<Character>();
    if (!character) return receiver;
    // A character in the IsFinishHim state isn't pushed; the seed plays its scaling animation
    // instead. Others have their root body set to the flight velocity, which replaces the speed
    // they had.
    if (character->IsFinishHim) {
        if (spikySeedAnimation) spikySeedAnimation->Play(0, "seed_spikes_scale", false);
    } else if (Ref<RigidBody> body = character->RootRigidBody()) {
        body->SetVelocity(flight);
    }
    return receiver;
}

// -------------------------------------------------------------------------------------------------- suitcase

REGISTER(Suitcase)

Ref<ICollidable> Suitcase::Collided(CollisionInfo& info) {
    Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
    // The exchange makes this happen once, at the first call, even if the base returned no
    // receiver.
    if (std::exchange(isTrailActive, false)) EndTrails();
    return receiver;
}

// ------------------------------------------------------------------------------------------------- swordfish

REGISTER(SwordFish)

void SwordFish::OnContactBegin(const Contact& contact) {
    constexpr float DOWN = 270;
    // After a bounce further contacts are ignored until OnContactEnd, so one landing can't bounce
    // twice.
    if (isCollided) return;
    // With a deltaAngle of 30, angles between 240 and 300 count as nose down.
    const bool isNoseDown = std::abs(AngleBetween(DOWN, Object().Angle())) < deltaAngle;
    const bool isBody = bool(contact.other->Object().GetAbove<CharacterBase>(false));
    // Bodies, apples and a landing on the nose take the ordinary path of the base; whatever is
    // left is a surface to skip over.
    if (isBody || isNoseDown || contact.other->Object().Tag() == "Apple")
        return WeaponGeneral::OnContactBegin(contact);
    hasCollidedWithSolid = true;
    if (!IsActive()) return;
    isCollideEnabled = true;
    AudioManager::PlayAudioWithKey(groundHitSound);
    if (CachedEmission()) emission->EmitOnCollision(contact.point);
    // Being too slow along either axis ends the flight. The fish needs both fall and forward speed
    // to skip.
    if (std::abs(velocity.y) <= minYVelosity || std::abs(velocity.x) <= minXVelosity) return Disabled(false);
    if (velocity.y >= 0) return;
    isCollided = true;
    level->CameraController->ApplyShakeWithDuration(0.2f, 5, false);
    // Mirrors the fall and scales both axes: a velocity of (10, -8) with a bounciness of 0.5
    // becomes (5, 4).
    FlyOn(Vector3(velocity.x, -velocity.y, 0) * bounciness);
}

void SwordFish::OnContactEnd(const Contact&) {
    isCollided = false;
}

// --------------------------------------------------------------------------------------------------- syringe

REGISTER(Syringe)

void Syringe::DriveInto(const Ref<ICollidable>& collidedObject, CollisionInfo& info, float depth) {
    WeaponGeneral::DriveInto(collidedObject, info, depth);
    needsToInject = true;
}

void Syringe::UpdateWeapon(float deltaTime) {
    constexpr float PART_OF_THE_WAY = 0.1f, CLOSE_ENOUGH = 2;
    WeaponGeneral::UpdateWeapon(deltaTime);
    if (!needsToInject) return;
    // Each update closes a tenth of the gap. From 0 to 78 the first step is 7.8 and the next 7.02;
    // after 35 updates the gap is about 1.95, and the piston stops there, just short of its
    // target.
    pistonPositionX += (pistonTargetPositionX - pistonPositionX) * PART_OF_THE_WAY;
    needsToInject = pistonTargetPositionX - pistonPositionX > CLOSE_ENOUGH;
    if (Ref<Picture> picture = weaponMesh.As<Picture>()) picture->MovePart(piston, {pistonPositionX, 0});
}

// ---------------------------------------------------------------------------------------------- turtle shell

REGISTER(TurtleShell)

void TurtleShell::SetIsRollSoundPlaying(bool playing) {
    // Only a change gets through, so callers may repeat the same value on every contact or update
    // without restarting the sounds.
    if (std::exchange(isRollSoundPlaying, playing) == playing) return;
    for (const char* sound : {"turtle_shell_ground_roll1", "turtle_shell_ground_roll2",
                              "turtle_shell_ground_roll3", "turtle_shell_ground_hit"}) {
        if (playing)
            AudioManager::PlayAudioWithKey(sound);
        else
            AudioManager::StopAudioWithKey(sound, 0);
    }
}

void TurtleShell::PrepareBeforeShoot(const Ref<Character>& shootCharacter) {
    CuttingWeapon::PrepareBeforeShoot(shootCharacter);
    isActivate = false;
}

void TurtleShell::OnContactBegin(const Contact& contact) {
    CuttingWeapon::OnContactBegin(contact);
    if (!IsActive() || !contact.other || !contact.other->Object().GetAbove<Ground>(false)) return;
    // Any touch of the ground restarts this count. UpdateWeapon adds to it and silences the roll
    // after 0.2 seconds without contact, which bridges short hops.
    timeAboveGround = 0;
    SetIsRollSoundPlaying(true);
}

void TurtleShell::OnContactStay(const Contact& contact) {
    constexpr float SLOWEST_ROLL = 20;
    if (!contact.other->Object().GetAbove<Ground>(false)) return;
    timeAboveGround = 0;
    if (Length(contact.relativeVelocity) < SLOWEST_ROLL) SetIsRollSoundPlaying(false);
}

void TurtleShell::UpdateWeapon(float deltaTime) {
    constexpr float SECONDS_OF_SOUND = 0.2f;
    CuttingWeapon::UpdateWeapon(deltaTime);
    timeAboveGround += deltaTime;
    if (timeAboveGround > SECONDS_OF_SOUND) SetIsRollSoundPlaying(false);
}

void TurtleShell::OnHitActivation() {
    // Only the first activation after a throw picks the direction; PrepareBeforeShoot arms it
    // again. A shell at x 5 whose thrower stands at x 8 gets -1 and slides left. Without a thrower
    // it goes right.
    if (std::exchange(isActivate, true)) return;
    direction = shootingCharacter && Position().x < shootingCharacter->Position().x ? -1.f : 1.f;
    Object().SetLocalAngle(0);
}

// Follows the floor.
void TurtleShell::UpdatePhysicalWeapon(float deltaTime) {
    if (!isActivate) return CuttingWeapon::UpdatePhysicalWeapon(deltaTime);
    if (!IsActive()) return;
    Ref<RigidBody> body = CachedRigidbody();
    FlyOn({direction * groundSpeed, body->Velocity().y, 0});
    // Lifts the shell, sets it upright and sweeps down for the floor, so that it can climb small
    // steps and follow dips. With a liftPosition of 10, a floor found after 7 leaves it 3 higher
    // than before, one found after 13 leaves it 3 lower. If the sweep finds nothing, the lift is
    // taken back and only the body's own fall counts.
    Object().SetPlace(Flat(Position()) + Vector2(0, liftPosition), 0);
    if (std::optional<CastHit> below = body->Sweep({0, -1}, 2 * liftPosition))
        Object().SetPosition(Position() - Vector3(0, below->distance, 0));
    else
        Object().SetPosition(Position() - Vector3(0, liftPosition, 0));
}

void TurtleShell::OnTriggerBegin(const Contact& contact) {
    constexpr float LIFT = 2500, SPIN = 5;
    if (!isCollideEnabled) return;
    CuttingWeapon::OnTriggerBegin(contact);
    CollisionInfo info = TriggerHit(mainCollider, contact.other);
    if (Ref<Character> character = Struck(contact.other)) {
        character->ApplyCharacterRagdoll(false);
        if (Ref<RigidBody> body = character->RootRigidBody()) {
            // VelocityChange ignores mass, so light and heavy characters go up equally fast. The
            // ragdoll must be on before its root body is pushed.
            body->AddForce({0, LIFT, 0}, ForceMode::VelocityChange);
            body->AddTorque(SPIN, ForceMode::VelocityChange);
        }
        Collided(info);
    } else if (!isActivate) {
        Collided(info);
    }
}

Ref<ICollidable> TurtleShell::Collided(CollisionInfo& info) {
    Ref<ICollidable> receiver = CuttingWeapon::Collided(info);
    if (receiver.As<Character>()) StopInteractingWithPlayer();
    // Set after the base, whose own choice it overrides: an active shell can go on to hit the next
    // character.
    isCollideEnabled = IsActive();
    return receiver;
}

void TurtleShell::Disabled(bool forced) {
    CuttingWeapon::Disabled(forced);
    // Ends the roll at once instead of waiting for the time limit in UpdateWeapon.
    SetIsRollSoundPlaying(false);
}

void TurtleShell::OnDestroy() {
    CuttingWeapon::OnDestroy();
    SetIsRollSoundPlaying(false);
}
