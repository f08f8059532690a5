/*
 * Thrown weapons that share one course: a tap changes the flight through OnTapActivation, and a
 * later hit leads through OnHitActivation to Blast. Collided passes a hit to the base class first
 * and acts on it if a receiver comes back. Several paths can reach Blast for the same impact, so a
 * flag there lets the damage happen once. The subclasses keep this frame but decide for themselves
 * when to burst, and the cat and the raccoon empty OnHit and OnExplode to lose the electric shock.
 * The shield's tap registers no hit activation, and the raccoon's does so only while the main
 * battle lasts.
 */
#include "game/weapons/kinds/Hammers.h"

#include "engine/skeleton/Skeleton.h"
#include "game/characters/Character.h"
#include "game/weapons/Emission.h"
#include "game/weapons/ExplodeComponent.h"
#include "game/weapons/WeaponActivation.h"
#include "game/world/Location.h"
#include "sound/AudioManager.h"

// ------------------------------------------------------------------------------------------------- hammer

REGISTER(Mjolnir)

void Mjolnir::OnTriggerBegin(const Contact& contact) {
    // Once a tap has made the colliders triggers, hits arrive here, so the CollisionInfo is put
    // together by hand and passed to Collided.
    if (!isCollideEnabled) return;
    CuttingWeapon::OnTriggerBegin(contact);
    CollisionInfo info = TriggerHit(headCollider, contact.other);
    if (Struck(contact.other)) {
        // The flag is set by the first touch of a fighter, so further body parts passed on the way
        // down don't hurt him again. It is not kept per fighter: a second one is skipped too.
        if (std::exchange(isCharacterCollided, true)) return;
        // The blow counts as a hit on the head, whichever part was touched.
        info.boneName = "head";
        Collided(info);
        isCollideEnabled = true;  // on to the ground
    } else if (IsGround(contact.other->Object().GetAbove<ICollidable>(false))) {
        Collided(info);
    }
}

Ref<ICollidable> Mjolnir::Collided(CollisionInfo& info) {
    // Marks a hit without a tap. It has to be set before the base call, which receives the same
    // info.
    if (!isActivated) info.fatalityActvationType = FatalityActivationType::Collision;
    Ref<ICollidable> receiver = CuttingWeapon::Collided(info);
    // A refused hit keeps the tap and has no effect on anybody.
    if (!receiver) return {};
    LoseTap();
    OnHit(receiver);
    return receiver;
}

void Mjolnir::OnHit(const Ref<ICollidable>& receiver) {
    constexpr float SECONDS_OF_ROLLING = 2;
    if (Ref<CharacterBase> character = receiver.As<CharacterBase>()) {
        character->StartElectricityIdleAnimation();
        StopInteractingWithPlayer();
    } else if (IsGround(receiver)) {
        AudioManager::PlayAudioWithKey("mjolnir_ground_collision");
        // On the ground the hammer stays in play for two more seconds, while a hit on a fighter
        // ends its part at once.
        if (IsActive())
            StartRoutine([this]() -> Routine {
                co_await Seconds(SECONDS_OF_ROLLING);
                StopInteractingWithPlayer();
            });
    }
}

void Mjolnir::OnTapActivation() {
    constexpr float FALL = 1000;
    isRotateFromDirection = true;
    FlyOn({0, -FALL, 0});
    CachedRigidbody()->SetSpin(0);
    // As triggers the colliders no longer bounce off what they meet, so the hammer can pass
    // through a fighter and reach the ground.
    for (const Ref<Collider>& collider : Colliders()) collider->SetTrigger(true);
    // The type is Ground, so a fighter struck on the way takes the hit without setting off the
    // blast.
    AddActivation(WeaponActivationType::Hit, CollideObjectType::Ground, "OnHitActivation");
    groundHitSound = "mjolnir_activation_ground_hit";
}

void Mjolnir::OnHitActivation() {
    Blast();
}

void Mjolnir::Blast() {
    Ref<ExplodeComponent> bomb = Get<ExplodeComponent>();
    // The flag is touched only if there is a bomb. A second call finds it set and skips both the
    // damage and OnExplode.
    if (bomb && !std::exchange(explodeDamageWasDone, true)) {
        bomb->Explode(*this, level, {.withDestroy = destroyByExplode});
        OnExplode(bomb->ExplodeRadius());
    }
    // Done on every call, bomb or not: a kinematic body is not moved by forces or gravity, so the
    // weapon stays where it struck.
    CachedRigidbody()->SetKinematic(true);
}

// Lightning strikes the ground.
Vector3 Mjolnir::BlastPosition() {
    constexpr float NEAR = 60;
    const Vector3 middle = CuttingWeapon::BlastPosition();
    const Vector3 floor(middle.x, level->Location()->GetPositionOnFloor(middle.x).y, middle.z);
    // With the floor at 200, a middle at 250 is 50 above it and the blast moves down to the floor;
    // at 300 the gap is 100 and it stays in the air. A middle below the floor gives a negative gap
    // and is lifted to the floor.
    return middle.y - floor.y < NEAR ? floor : middle;
}

void Mjolnir::OnExplode(float radius) {
    // Either of the two may be empty. Distance is measured from the weapon's own position, not
    // from BlastPosition, which may have moved to the floor.
    for (const Ref<Character>& character : {level->GetFinishHimCharacter(), level->ActiveCharacter()})
        if (character && character->IsAffectedInRadius(Position(), radius))
            character->StartElectricityIdleAnimation();
}

// ----------------------------------------------------------------------------------------------------- cat

REGISTER(NyanCat)

void NyanCat::CreateSoundPlay() {
    AudioManager::PlayAudioWithKey("nyan_cat_create_2");
}

void NyanCat::ExplosionSoundPlay() {
    AudioManager::PlayAudioWithKey("nyan_cat_main_explosion");
}

void NyanCat::SetIsWeaponVisible(bool visible) {
    // Asked before the base call changes the state, so showing a cat that is already visible makes
    // no sound.
    if (visible && !IsWeaponVisible()) CreateSoundPlay();
    Mjolnir::SetIsWeaponVisible(visible);
}

void NyanCat::Activate(WeaponActivationType type, const Ref<ICollidable>& receiver) {
    // Remembered before the base call, so that the sound marks the change to activated and is not
    // repeated by later calls.
    const bool wasActivated = isActivated;
    Mjolnir::Activate(type, receiver);
    if (isActivated && !wasActivated) AudioManager::PlayAudioWithKey("nyan_cat_activation_2");
}

Ref<ICollidable> NyanCat::Collided(CollisionInfo& info) {
    activationSound.clear();
    Ref<ICollidable> receiver = Mjolnir::Collided(info);
    if (!receiver) return {};
    if (receiver.As<CharacterBase>()) {
        OnHitActivation();
        return receiver;
    }
    // With reboundQuantity 3 the first two hits bounce and the third bursts; with 0 or 1 the first
    // hit does. Fighters never get this far.
    if (++currentReboundQuantity >= reboundQuantity) {
        OnHitActivation();
        return receiver;
    }
    // Keeps the cat open to the next hit after a bounce.
    isCollideEnabled = true;
    if (CachedEmission()) emission->EmitOnCollision(info.position);
    return receiver;
}

void NyanCat::OnTapActivation() {
    CachedRigidbody()->SetUseGravity(false);
    // Keeps the direction and brings the speed into range: 600 becomes 1000 with the default
    // minSpeed. The inner max is needed because std::clamp must not get an upper bound below the
    // lower one; if maxSpeed is 800, both bounds become 1000.
    FlyOn(Normalized(velocity) *
          std::clamp(Length(velocity), float(minSpeed), std::max(maxSpeed, float(minSpeed))));
    AddActivation(WeaponActivationType::Hit, CollideObjectType::All, "OnHitActivation");
}

void NyanCat::OnHitActivation() {
    // Both Collided and the hit activation can lead here, so the sound needs its own flag beside
    // the one in Blast.
    if (!std::exchange(hasExploded, true)) ExplosionSoundPlay();
    Blast();
}

REGISTER(Dog)

void Dog::OnTapActivation() {
    isRotateFromDirection = true;
    // Drops the vertical speed and keeps the side it was heading for. A dog with no horizontal
    // speed runs to the left.
    FlyOn({velocity.x > 0 ? activatedSpeed : -activatedSpeed, 0, 0});
    AddActivation(WeaponActivationType::Hit, CollideObjectType::All, "OnHitActivation");
}

// -------------------------------------------------------------------------------------------------- shield

REGISTER(Shield)

void Shield::OnWake() {
    Mjolnir::OnWake();
    disableSqrVelocityBorder = 70;
    disableAngularVelocityBorder = 0.2f;
}

void Shield::UpdateWeapon(float deltaTime) {
    Mjolnir::UpdateWeapon(deltaTime);
    if (weaponMesh) WhirlDrawing(&weaponMesh->Object(), 1000);
}

Ref<ICollidable> Shield::Collided(CollisionInfo& info) {
    Ref<ICollidable> receiver = Mjolnir::Collided(info);
    // Sounds for whatever was hit, fighters included, not just for the ground.
    if (receiver) AudioManager::PlayAudioWithKey("mjolnir_ground_collision");
    return receiver;
}

void Shield::Activate(WeaponActivationType type, const Ref<ICollidable>& receiver) {
    const bool wasActivated = isActivated;
    Mjolnir::Activate(type, receiver);
    if (isActivated && !wasActivated) AudioManager::PlayAudioWithKey("nyan_cat_activation_2");
}

void Shield::OnTapActivation() {
    CachedRigidbody()->SetUseGravity(false);
    FlyOn(velocity * 2.f);
}

// ------------------------------------------------------------------------------------------------- raccoon

std::function<void()> Raccoon::OnRaccoonExplode;

REGISTER(Raccoon)

void Raccoon::OnEnable() {
    Mjolnir::OnEnable();
    // The connection is kept in events so that OnDisable can end it; enabling again makes a new
    // one.
    if (raccoonAnimation)
        events = raccoonAnimation->OnEvent.Connect(Ref<const Referable>(this),
                                                   [this](const std::string& name) { AnimationEvent(name); });
}

void Raccoon::OnDisable() {
    Mjolnir::OnDisable();
    events.End();
}

void Raccoon::Shoot() {
    Mjolnir::Shoot();
    if (raccoonAnimation) raccoonAnimation->Play(0, flyAnimationName, true);
    isMultipleTimeActivated = false;
}

void Raccoon::Activate(WeaponActivationType type, const Ref<ICollidable>& receiver) {
    const bool wasActivated = isActivated;
    Mjolnir::Activate(type, receiver);
    // Goes on only in the call that turned the activation on, so the rocket animation and its
    // effect start once.
    if (!isActivated || wasActivated) return;
    if (raccoonAnimation) raccoonAnimation->Play(0, rocketFlyAnimationName, false);
    Place(activationEffect, level->FXsTransform(), Position());
}

void Raccoon::OnTapActivation() {
    CachedRigidbody()->SetUseGravity(false);
    FlyOn(velocity * 2.f);
    // After the main battle no blast is tied to the next hit, because Collided may have to hand
    // the victim over to the finishing scene.
    if (!level->IsMainBattleFinished())
        AddActivation(WeaponActivationType::Hit, CollideObjectType::All, "OnHitActivation");
}

Ref<ICollidable> Raccoon::Collided(CollisionInfo& info) {
    Ref<ICollidable> receiver = Mjolnir::Collided(info);
    if (!receiver) return {};
    // In the finishing scene the blast waits for the animation's "Explode" event. In other cases
    // the raccoon bursts at the first accepted hit, tapped or not.
    if (receiver.As<CharacterBase>() && level->IsMainBattleFinished()) {
        EndTrails();  // the finishing scene goes on with it
    } else {
        OnHitActivation();
    }
    return receiver;
}

void Raccoon::EnablePreFatalityAnimation() {
    raccoonAnimation->Play(0, preFatalityAnimationName, false);
    AudioManager::PlayAudioWithKey("raccoon_fatality_jump");
}

void Raccoon::EnableFatalityAnimation() {
    raccoonAnimation->speed = 2;
    raccoonAnimation->Play(0, fatalityAnimationName, false);
    AudioManager::PlayAudioWithKey("raccoon_fatality_jetpack");
}

Ref<RigidBody> Raccoon::Anchor(const Ref<SceneObject>& object) {
    // Repeated calls give the same body. A newly added one is kinematic, so whatever is tied to it
    // can't pull the object away.
    if (Ref<RigidBody> body = object->Get<RigidBody>()) return body;
    Ref<RigidBody> body = object->Add<RigidBody>();
    body->SetKinematic(true);
    return body;
}

void Raccoon::AnimationEvent(const std::string& name) {
    if (name == "FX_Fire") Place(fatalityTrailEffect, tailTransform, tailTransform->Position());
    if (name != "Explode") return;
    // The callback is static, shared by all raccoons, and may be unset. It runs before the blast.
    if (OnRaccoonExplode) OnRaccoonExplode();
    Place(fatalityExplodeEffect, Object().Parent(), tailTransform->Position());
    AudioManager::StopAudioWithKey("raccoon_fatality_jetpack", 0);
    OnHitActivation();
}

void Raccoon::Place(const AssetLink& effect, const Ref<SceneObject>& parent, Vector3 position) {
    // An effect without an asset is passed over, so the links may be left empty.
    Ref<SceneObject> blueprint = effect.GetAsset();
    if (!blueprint) return;
    Scene::Instantiate(blueprint, parent)->SetPosition(position);
}
