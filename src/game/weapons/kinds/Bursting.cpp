/*
 * Weapons that burst, and the pieces that some of them throw out. A hit arrives in Collided, where
 * WeaponGeneral names the receiver; depending on the class, a fighter, the ground or any contact
 * then sets off the burst. Timers offer a second way for the firework arrow and the phone, so
 * hasExploded is checked where a burst could be asked for twice. The dub step grenade differs: it
 * explodes on several rebounds and is destroyed only by the last.
 */
#include "game/weapons/kinds/Bursting.h"

#include "engine/core/Random.h"
#include "engine/render/Particles.h"
#include "game/characters/Character.h"
#include "game/weapons/Emission.h"
#include "game/weapons/ExplodeComponent.h"
#include "sound/AudioManager.h"
#include "utils/Scheduler.h"

// ----------------------------------------------------------------------------------------- on the first hit

REGISTER(Grenade)
REGISTER(Snowball)
REGISTER(EmittedHeart)

Ref<ICollidable> Grenade::Collided(CollisionInfo& info) {
    Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
    // A collision that the base doesn't assign to a receiver leaves the grenade whole.
    if (receiver) Explode();
    return receiver;
}

REGISTER(JokerGrenade)

void JokerGrenade::Shoot() {
    constexpr float SECONDS_OF_HISSING = 1.5f;
    Grenade::Shoot();
    // The sound is stopped by its key, and the callback captures nothing, so it reads no state of
    // the grenade when it runs 1.5 seconds later.
    Scheduler::Instance()->CallMethodWithDelay(
        this, [] { AudioManager::StopAudioWithKey("joker_grenade_flying", 0.5f); }, SECONDS_OF_HISSING,
        false);
}

void JokerGrenade::Explode() {
    if (!DisableExplode) Grenade::Explode();
}

REGISTER(Watermelon)

void Watermelon::OnWake() {
    Grenade::OnWake();
    disableSqrVelocityBorder = 70;
    disableAngularVelocityBorder = 0.2f;
}

void Watermelon::UpdateWeapon(float deltaTime) {
    Grenade::UpdateWeapon(deltaTime);
    WhirlDrawing(watermelonMesh, -1000);
}

void Watermelon::Explode() {
    Grenade::Explode();
    AudioManager::PlayAudioWithKey("watermelon_collision_1");
}

// ------------------------------------------------------------------------------------------------- bottles

REGISTER(AcidBottle)
REGISTER(Molotov)

Ref<ICollidable> AcidBottle::Collided(CollisionInfo& info) {
    // Saved before the base call, which may change velocity. After hitting a fighter it is
    // restored before OnHitActivation, so that the emission starts from the speed of the flight;
    // on the ground, what the base has left is kept.
    const Vector3 flight = velocity;
    Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
    if (IsGround(receiver) || receiver.As<CharacterBase>()) {
        if (!IsGround(receiver)) FlyOn(flight);  // what it spills goes on with whom it has hit
        AudioManager::PlayAudioWithKey("acid_bottle_corrosion");
        OnHitActivation();
    }
    return receiver;
}

void AcidBottle::OnHitActivation() {
    // A tap or a second contact after the burst must not spill the contents again.
    if (hasExploded) return;
    isCollideEnabled = false;
    EmitObjects();
    FullExplosion();
}

// ---------------------------------------------------------------------------------------- dub step grenade

REGISTER(DubStepGrenade)

// Back to where it came from, more or less.
void DubStepGrenade::OnContactBegin(const Contact& contact) {
    constexpr float SPREAD = 18;  // degrees to both sides
    WeaponGeneral::OnContactBegin(contact);
    // The base call may already have set off the last explosion; an inactive grenade isn't thrown
    // back.
    if (!IsActive()) return;
    // A grenade flying at 0 degrees is sent back at 180, give or take 18, so between 162 and 198
    // degrees, with a random speed between the two reflect strengths.
    const float angle = AngleOf(-Flat(velocity)) + Random().Number(-SPREAD, SPREAD);
    FlyOn(Vector3(Direction(angle) * Random().Number(minReflectStrength, maxReflectStrength), 0));
}

void DubStepGrenade::Activate(WeaponActivationType type, const Ref<ICollidable>& receiver) {
    // Counts activations of every type, and OnHitActivation compares this count with the limit.
    ++currentReboundQuantity;
    WeaponGeneral::Activate(type, receiver);
}

void DubStepGrenade::UpdateWeapon(float deltaTime) {
    constexpr float SECONDS_BETWEEN_HITS = 0.1f;
    WeaponGeneral::UpdateWeapon(deltaTime);
    delayBetweenCollisions += deltaTime;
    // Collisions are switched on again here, at least 0.1 s after this method last did so, which
    // keeps one touch from counting as a quick series of hits.
    if (delayBetweenCollisions < SECONDS_BETWEEN_HITS || isCollideEnabled || !IsActive()) return;
    delayBetweenCollisions = 0;
    isCollideEnabled = true;
}

Ref<ICollidable> DubStepGrenade::Collided(CollisionInfo& info) {
    Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
    if (IsGround(receiver) || receiver.As<CharacterBase>()) OnHitActivation();
    return receiver;
}

void DubStepGrenade::OnHitActivation() {
    Ref<ExplodeComponent> bomb = Get<ExplodeComponent>();
    if (!bomb) return;
    // With a reboundQuantity of 3, counts up to 3 explode and leave the grenade in play; at 4 the
    // explosion also destroys and disables it.
    const bool isLast = currentReboundQuantity > reboundQuantity;
    bomb->Explode(*this, level, {.withDestroy = isLast, .withDisable = isLast});
    AudioManager::PlayAudioWithKey("dubstep_grenade_explosion");
}

// -------------------------------------------------------------------------------------------------- firework

REGISTER(FireworkArrow)

void FireworkArrow::UpdateWeapon(float deltaTime) {
    WeaponGeneral::UpdateWeapon(deltaTime);
    // The timer runs only after a tap, and Collided clears this flag, so a hit ends the countdown.
    if (!isActivatedAfterTap) return;
    activationTime += deltaTime;
    if (activationTime >= activationTimer) Explode();
}

void FireworkArrow::Explode() {
    // Both the timer and a collision lead here; whichever comes second does nothing and plays no
    // sound.
    if (hasExploded || !Get<ExplodeComponent>()) return;
    FullExplosion();
    AudioManager::PlayAudioWithKey("arrow_firework_main_explosion");
}

Ref<ICollidable> FireworkArrow::Collided(CollisionInfo& info) {
    Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
    RemoveAllActivations();
    ClearIdleEffect();
    isActivatedAfterTap = false;
    Explode();
    return receiver;
}

// ----------------------------------------------------------------------------------------------------- phone

REGISTER(Phone)

void Phone::OnHitActivation() {
    // The hit only starts a countdown. The method to call is given by name, so renaming
    // OnTimerFinished means changing this string too.
    if (!hasExploded)
        AddActivation(WeaponActivationType::Timer, CollideObjectType::None, "OnTimerFinished",
                      activationTime);
}

Ref<ICollidable> Phone::Collided(CollisionInfo& info) {
    Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
    if (receiver.As<CharacterBase>()) {
        // A fighter isn't given the countdown: the phone goes off at once.
        OnTimerFinished();
        isCollideEnabled = false;
    }
    return receiver;
}

// ----------------------------------------------------------------------------------------- pieces of others

REGISTER(EmittedEgg)

Ref<ICollidable> EmittedEgg::Collided(CollisionInfo& info) {
    Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
    // The effect is placed under the level's effects, not under the egg, which is disabled below.
    if (Ref<SceneObject> effect = eggExplodeEffectBlueprint.GetAsset())
        Scene::Instantiate(effect, Position(), 0, level->FXsTransform());
    Ref<Character> character = receiver.As<Character>();
    // The fatality is delayed only for a fighter in the finishing state; without a character the
    // check stops before reading IsFinishHim.
    FullExplosion(
        {.isFatalityStartedWithDelay = character && character->IsFinishHim, .fatalityDelay = fatalityDelay});
    Disabled(true);
    return receiver;
}

REGISTER(EmittedFrozenShard)

void EmittedFrozenShard::OnEnable() {
    WeaponGeneral::OnEnable();
    // Without a list, the shard keeps the mesh it already has; otherwise weaponMesh must follow
    // the piece that was picked.
    if (possibleShards.empty()) return;
    Ref<SceneObject> shard = Random().Element(possibleShards);
    shard->SetActive(true);
    weaponMesh = shard->Get<Renderer>();
}

void EmittedFrozenShard::Shoot() {
    WeaponGeneral::Shoot();
    // Scales the speed set by the base Shoot: with deviations of 0.8 and 1.2, a speed of 500 ends
    // up between 400 and 600 in the same direction, so shards spread out along their paths.
    FlyOn(velocity * Random().Number(minSpeedRelativeDeviation, maxSpeedRelativeDeviation));
}

Ref<ICollidable> EmittedFrozenShard::Collided(CollisionInfo& info) {
    // Activation comes before the base handling and doesn't depend on a receiver.
    OnHitActivation();
    return WeaponGeneral::Collided(info);
}
