/*
 * Implements weapons that release something further: other projectiles, eggs, an explosion or
 * damage over time. What sets them off differs: taps, repeated activations, piercing a body,
 * touching the ground or an event in an animation. Most pass their position, an angle and a speed
 * to the emission component and do nothing if it is absent. Counters and flags limit how often
 * this happens, and several weapons also drop their remaining activations once they are spent.
 */
#include "game/weapons/kinds/Emitters.h"

#include "engine/core/Random.h"
#include "engine/skeleton/Skeleton.h"
#include "game/characters/Character.h"
#include "game/weapons/ExplodeComponent.h"
#include "game/weapons/WeaponActivation.h"
#include "game/weapons/WeaponColliders.h"
#include "sound/AudioManager.h"

// ------------------------------------------------------------------------------------------------- by taps

REGISTER(Shuriken)

// It never turns slower.
void Shuriken::UpdatePhysicalWeapon(float deltaTime) {
    WeaponGeneral::UpdatePhysicalWeapon(deltaTime);
    CachedRigidbody()->SetDrag(0, 0);
}

void Shuriken::EmitObjects() {
    if (!CachedEmission()) return;
    const float turned = angleBetweenShurikens * float(currentTapCount);
    // The count is still that of earlier taps, so the first shuriken flies level. With 10 degrees
    // between them, the next go at -10 and -20 when flying right, and at 190 and 200 when flying
    // left: downwards on both sides.
    emission->EmitObjects(level, Position(), velocity.x < 0 ? 180 + turned : -turned, Length(velocity));
}

void Shuriken::OnTap() {
    if (currentTapCount >= maxTapCount) return;
    EmitObjects();
    ++currentTapCount;
}

REGISTER(Shotgun)

void Shotgun::EmitObjects() {
    if (CachedEmission()) emission->EmitObjects(level, Position(), Object().Angle(), bulletSpeed);
}

void Shotgun::OnTap() {
    if (currentTapCount >= maxTapCount) return;
    EmitObjects();
    ++currentTapCount;
    if (Ref<SceneObject> effect = shootEffectBlueprint.GetAsset())
        Scene::Instantiate(effect, Position(), Object().Angle(), &Object());
    AudioManager::PlayAudioWithKey("shotgun_activation");
}

REGISTER(Slingshot)

void Slingshot::EmitObjects() {
    Ref<Picture> picture = weaponMesh.As<Picture>();
    if (!CachedEmission() || !picture || !IsActive()) return;
    emission->EmitObjects(level, Position(), AngleOf(Flat(velocity)), Length(velocity));
    // The stone is now a projectile of its own, so the picture must no longer show it in the
    // sling.
    picture->ShowPart("stone", false);
    StopInteractingWithPlayer();
}

// -------------------------------------------------------------------------------------------------- by ice

REGISTER(FrozenSpear)

Ref<ICollidable> FrozenSpear::Collided(CollisionInfo& info) {
    Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
    AudioManager::StopAudioWithKey(shootSound, 0);
    // The piercing sounds belong to the part that drives in; a hit with another part only ends the
    // shooting sound.
    if (!info.collider->Object().GetBelow<WeaponDriveIntoCollider>()) return receiver;
    if (receiver.As<CharacterBase>() || IsBird(receiver))
        for (const char* crack : {"frozen_spear_character_pierce_1", "frozen_spear_character_pierce_2",
                                  "frozen_spear_character_pierce_3"})
            AudioManager::PlayAudioWithKey(crack);
    AudioManager::PlayAudioWithKey("frozen_spear_pierce");
    return receiver;
}

void FrozenSpear::EmitObjects() {
    // With emissionCount at 3, the third call removes the activation but still emits, and a fourth
    // does nothing.
    if (++currentEmissionCount == emissionCount)
        if (Ref<WeaponActivation> activation = Get<WeaponActivation>()) RemoveActivation(activation);
    if (currentEmissionCount <= emissionCount && CachedEmission())
        emission->EmitObjects(level, Position(), AngleOf(Flat(velocity)), Length(velocity));
}

// -------------------------------------------------------------------------------------- by what they pierce

REGISTER(Marshmallow)

void Marshmallow::HurtAllNear(bool checkIfAllWeaponsReleased) {
    // The position is taken at the moment of piercing, so the damage is centred where the weapon
    // is then.
    periodicalDamageInfo.position = Position();
    level->ApplyPeriodicalDamage(periodicalDamageInfo, checkIfAllWeaponsReleased);
    isActivated = true;
}

// The turn must not end between the weapon's own action and that of the burning.
void Marshmallow::DriveInto(const Ref<ICollidable>& collidedObject, CollisionInfo& info, float depth) {
    TurnAction bridge(level, this);
    WeaponGeneral::DriveInto(collidedObject, info, depth);
    if (collidedObject.As<CharacterBase>() || IsBird(collidedObject)) HurtAllNear(true);
}

REGISTER(JellyFish)
REGISTER(Octopus)

void JellyFish::DriveInto(const Ref<ICollidable>& collidedObject, CollisionInfo& info, float depth) {
    // The ground is left out here because Collided deals with it.
    if (!collidedObject.As<CharacterBase>() && !IsBird(collidedObject)) return;
    TurnAction bridge(level, this);
    // Skips Marshmallow's version on purpose: that would call HurtAllNear as well, with the other
    // argument, and apply the damage twice.
    WeaponGeneral::DriveInto(collidedObject, info, depth);
    HurtAllNear(false);
    isStinging = true;
    AudioManager::PlayAudioWithKey("jellyfish_shock");
}

void JellyFish::UpdateWeapon(float deltaTime) {
    Marshmallow::UpdateWeapon(deltaTime);
    if (!isStinging) return;
    jellyLifeTime += deltaTime;
    // The jellyfish lives exactly as long as the damage it deals: with a duration of 3 it bursts
    // at the first update that brings the sum to 3 seconds.
    if (jellyLifeTime < periodicalDamageInfo.duration) return;
    isStinging = false;
    Burst();
    AudioManager::PlayAudioWithKey(destroySound);
}

void JellyFish::Burst() {
    if (CachedEmission()) emission->EmitOnExplosion(Position());
    Remove();
}

Ref<ICollidable> JellyFish::Collided(CollisionInfo& info) {
    // Has to be set before the base call, which receives this same info.
    info.shouldntApplyRagdoll = true;
    Ref<ICollidable> receiver = Marshmallow::Collided(info);
    if (!receiver) return {};
    RemoveAllActivations();
    if (!IsGround(receiver)) return receiver;
    if (isExplodeByHit)
        Burst();
    else
        EmitObjects();
    AudioManager::PlayAudioWithKey(destroySound);
    return receiver;
}

void JellyFish::EmitObjects() {
    // Guards against a second scatter, since this can be reached from the ground hit and from
    // other callers.
    if (hasExploded) return;
    hasExploded = true;
    if (CachedEmission()) emission->EmitObjects(level, Position(), 90, reflectionSpeed);
    Remove();
}

REGISTER(LoveArrow)

void LoveArrow::DriveInto(const Ref<ICollidable>& collidedObject, CollisionInfo& info, float depth) {
    // On the ground it emits before it drives in, and with collisions and activations already off,
    // so that one landing sets it off once.
    if (IsGround(collidedObject)) {
        isCollideEnabled = false;
        RemoveAllActivations();
        EmitObjects();
    }
    WeaponGeneral::DriveInto(collidedObject, info, depth);
}

void LoveArrow::OnTapActivation() {
    AudioManager::PlayAudioWithKey("frozen_spear_fatality_explode_3");
}

// --------------------------------------------------------------------------------------------------- turkey

REGISTER(Turkey)

void Turkey::OnEnable() {
    WeaponGeneral::OnEnable();
    // Reset at each enabling, so a turkey that is enabled again starts with its full number of
    // eggs.
    currentEggsCount = 0;
    isEggsSpawnActive = false;
    if (turkeyAnimation)
        events = turkeyAnimation->OnEvent.Connect(Ref<const Referable>(this),
                                                  [this](const std::string& name) { AnimationEvent(name); });
}

void Turkey::OnDisable() {
    WeaponGeneral::OnDisable();
    // Ends the connection made in OnEnable; otherwise a disabled turkey would still hear its
    // animation.
    events.End();
}

void Turkey::Place(const AssetLink& effect, const Ref<SceneObject>& at) {
    if (Ref<SceneObject> blueprint = effect.GetAsset(); blueprint && at)
        Scene::Instantiate(blueprint, at->Position(), at->Angle(), &Object());
}

void Turkey::Shoot() {
    WeaponGeneral::Shoot();
    if (turkeyAnimation) turkeyAnimation->Play(0, "flight", true);
    Place(trailEffect, trailSpawnRoot);
}

void Turkey::OnTapActivation() {
    // A tap only starts the animation. The egg comes with its "Start" event, which also raises the
    // count, and taps are ignored from then until "End".
    if (currentEggsCount >= eggsCount || isEggsSpawnActive || !turkeyAnimation) return;
    turkeyAnimation->Play(0, "flight_haste", false);
    turkeyAnimation->Queue(0, "flight", true);
    Place(activationEffect, eggsSpawnRoot);
}

void Turkey::AnimationEvent(const std::string& name) {
    // Comes before the check for activity, so the flag is cleared even if the weapon is no longer
    // active.
    if (name == "End") isEggsSpawnActive = false;
    if (name != "Start" || !IsActive()) return;
    isEggsSpawnActive = true;
    AudioManager::PlayAudioWithKey("egg_create");
    if (CachedEmission()) emission->EmitObjects(level, eggsSpawnRoot->Position(), eggAngle, eggVelocity);
    ++currentEggsCount;
}

Ref<ICollidable> Turkey::Collided(CollisionInfo& info) {
    Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
    Ref<Character> character = receiver.As<Character>();
    // Explodes whatever it touched, even if the receiver is null. Only a fatality target makes the
    // finishing scene wait for fatalityDelay.
    FullExplosion(
        {.isFatalityStartedWithDelay = character && character->IsFinishHim, .fatalityDelay = fatalityDelay});
    Disabled(true);
    return receiver;
}

// ------------------------------------------------------------------------------------------------- trash can

REGISTER(TrashCan)

void TrashCan::OnContactBegin(const Contact& contact) {
    WeaponGeneral::OnContactBegin(contact);
    // The first contact of any kind uses up the flag. A can that hits a body first and the ground
    // afterwards only makes the ground sound here.
    const bool isFirst = !std::exchange(isFirstCollision, true);
    if (!contact.other || !IsGround(contact.other->Object().GetAbove<ICollidable>(false))) return;
    if (isFirst) {
        EmitObjects();
        RemoveAllActivations();
        StartRoutine(LookBackAtTheOthers());
    }
    AudioManager::PlayAudioWithKey("trash_can_ground_hit_2");
}

void TrashCan::EmitObjects() {
    if (!CachedEmission()) return;
    const Vector3 flight = CachedRigidbody()->Velocity();
    emission->EmitObjects(level, Position() + Vector3(0, weaponsEmissionPosition, 0), AngleOf(Flat(flight)),
                          Length(flight));
}

Routine TrashCan::LookBackAtTheOthers() {
    Ref<Character> acting = level->ActiveCharacter();
    co_await Seconds(secondsCameraMove);
    // If the turn has passed to someone else during the wait, the camera must stay with him.
    if (level && level->ActiveCharacter() == acting) level->SetCameraFollowToCharacter(Vector3(0), 3);
}

REGISTER(EmissionTrashCan)

void EmissionTrashCan::CreateEmittedObjects(const Ref<Level>& level,
                                            const std::vector<EmissionSettings>& settings) {
    // The two lists are matched by index, so with different lengths nothing is emitted.
    if (settings.empty() || settings.size() != emittedObjectsBlueprints.size()) return;
    // The upper bound is exclusive, hence the added one: 2 and 4 give two, three or four weapons.
    // Each is drawn separately, so the same kind can come up repeatedly.
    for (int count = Random().Integer(minWeaponCount, maxWeaponCount + 1); count > 0; --count) {
        const int which = Random().Integer(0, int(settings.size()));
        Launch(level, emittedObjectsBlueprints[std::size_t(which)], settings[std::size_t(which)],
               [this](WeaponGeneral& weapon) {
                   weapon.ForceMaxSpeed(float(maxWeaponSpeed));
                   // The field is in percent and the setter takes a fraction: 50 becomes 0.5.
                   weapon.SetDamagePercent(emittedWeaponsDamagePerent / 100);
               });
    }
}
