/*
 * Weapons that seize a character and work on it over many frames. The sticking machines start from
 * a hit: Collided remembers the character and passes on to WorkOn, Finish or Miss, and
 * UpdateWeapon then counts the time to the blast. The spinner and the magic arrow look for the
 * nearest character themselves and hold its ragdoll through a VictimGrip, while
 * UpdatePhysicalWeapon leads them from state to state. What was taken has to be given back however
 * the work ends: the held TurnAction is released and the grip let go, also when the weapon is
 * destroyed halfway.
 */
#include "game/weapons/kinds/Catchers.h"

#include "engine/core/Random.h"
#include "engine/skeleton/Skeleton.h"
#include "game/characters/Character.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/FatalityManager.h"
#include "game/weapons/Emission.h"
#include "game/weapons/ExplodeComponent.h"
#include "game/world/CameraController.h"
#include "game/world/EffectsManager.h"
#include "game/world/Location.h"
#include "sound/AudioManager.h"
#include "utils/Scheduler.h"

namespace {

constexpr float EXPLOSION_FORCE = 3'000'000;

// Of the first ones of both sides.
Ref<CharacterBase> Nearest(const Ref<Level>& level, Vector3 to) {
    // If one side has nobody, the other side's character is taken at any distance; if both are
    // empty the result is null, so callers have to check it. At equal distances the second one
    // wins.
    Ref<Character> first = level->CharacterFirst(), second = level->CharacterSecond();
    if (!first || !second) return first ? first : second;
    return Distance(first->BoyPosition(), to) < Distance(second->BoyPosition(), to) ? first : second;
}

void StopIdleEffect(const Ref<SceneObject>& effect) {
    if (!effect) return;
    for (const Ref<ParticleEffect>& particles : effect->GetAllBelow<ParticleEffect>(true))
        particles->StopAndClear();
}

}  // namespace

// ---------------------------------------------------------------------------------------- sticking machines

void StickingMachine::Describe(Class<StickingMachine>& c) {
    c.Extends<WeaponGeneral>();
    c.Field("forceFountain", &StickingMachine::forceFountain);
    c.Field("damageFountain", &StickingMachine::damageFountain);
    c.Field("radiusFountain", &StickingMachine::radiusFountain);
    c.Field("activationTimer", &StickingMachine::activationTimer);
}

Ref<ICollidable> StickingMachine::Collided(CollisionInfo& info) {
    // Begins as a local, so after a miss or a finishing hit it ends with this call. Only the
    // branch that calls WorkOn moves it into work, where it outlasts the call.
    TurnAction action(level, this);
    // Set before the base call, because that call receives the same info.
    info.isDisableRestore = info.isDisableFatality = true;
    Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
    Ref<CharacterBase> character = receiver.As<CharacterBase>();
    if (!character) {
        Miss();
        return receiver;
    }
    // Has to be set before Finish and WorkOn: Blast and RaiseFountain read this field and not an
    // argument.
    currentCharacter = character;
    if (character->IsFinishHim) {
        Finish(character, info);
    } else {
        // Moved before WorkOn, so that the work starts with the action already held; the trident's
        // countdown runs only while it is.
        work = std::move(action);
        WorkOn(character);
    }
    return receiver;
}

// Covers a machine that is destroyed before its timer has run out and released the action.
void StickingMachine::OnDestroy() {
    WeaponGeneral::OnDestroy();
    work.Release();
}

// Needs currentCharacter, which it doesn't check. Finish may call it because Collided has just set
// the field; the update methods test the field first.
void StickingMachine::Blast(float force, float minForce, bool isDelayed, float delay) {
    constexpr float BELOW = 100;
    ExplosionInfo explosion;
    // The centre lies 100 units under the body, so the push goes upwards and not sideways.
    explosion.position = currentCharacter->BoyPosition() - Vector3(0, BELOW, 0);
    explosion.force = force;
    explosion.minForce = minForce;
    explosion.radius = radiusFountain;
    explosion.damage = damageFountain;
    explosion.weaponType = weaponType;
    explosion.isFatalityStartedWithDelay = isDelayed;
    explosion.fatalityDelay = delay;
    currentCharacter->ApplyExplosionForce(explosion);
}

// ------------------------------------------------------------------------------------------------ jackhammer

void Jackhammer::Describe(Class<Jackhammer>& c) {
    c.Extends<StickingMachine>();
    c.Field("joltFrequency", &Jackhammer::joltFrequency);
    c.Field("joltCount", &Jackhammer::joltCount);
    c.Field("joltForce", &Jackhammer::joltForce);
    c.Field("skeletonAnimation", &Jackhammer::skeletonAnimation);
}
REGISTER(Jackhammer)

void Jackhammer::WorkOn(const Ref<CharacterBase>&) {
    // From here UpdateWeapon does the work. The drawing is optional: without an animation the
    // jolts and the blast still come.
    timer = 0;
    isJolting = true;
    if (!skeletonAnimation) return;
    skeletonAnimation->SetSortingLayer("UnderCharacter");
    skeletonAnimation->Play(0, "ring", true);
}

// A victim that waits to be finished gets the blast at once, without any jolts before it.
void Jackhammer::Finish(const Ref<CharacterBase>&, CollisionInfo&) {
    Blast(forceFountain * EXPLOSION_FORCE, 0);
    Miss();
}

// Brings the machine to rest. It serves a miss, but also the end of a finishing hit and of the
// normal run of jolts.
void Jackhammer::Miss() {
    if (skeletonAnimation) skeletonAnimation->Play(0, "default", true);
    StopIdleEffect(idleEffect);
}

void Jackhammer::UpdateWeapon(float deltaTime) {
    StickingMachine::UpdateWeapon(deltaTime);
    if (!isJolting) return;
    timer += deltaTime;
    if (timer <= activationTimer) return;
    // Number of the jolt that is due now. With activationTimer 1 and joltFrequency 10, a timer of
    // 1.25 gives 2.5, cut to 2. Frames that fall into the same jolt leave at the next line;
    // numbers that a long frame jumps over are skipped, not made up for.
    const int number = int((timer - activationTimer) * float(joltFrequency));
    if (number == currentJoltNumber) return;
    currentJoltNumber = number;
    if (number < joltCount && currentCharacter) return Jolt(number);
    // Reached when joltCount is used up or when the character is gone. The blast needs the
    // character, but the machine has to stop and release its action in both cases.
    isJolting = false;
    if (currentCharacter) Blast(forceFountain * EXPLOSION_FORCE, 0);
    Miss();
    work.Release();
}

// Up and down in turns.
void Jackhammer::Jolt(int number) {
    constexpr float FORCE = 1'000'000;
    // An even number gives -0.5 and an odd one +0.5. With joltForce 2, jolt 3 pushes with
    // 1'000'000 along the body's own up direction and jolt 4 with as much against it, so a lying
    // body is shaken along its length.
    if (Ref<RigidBody> body = currentCharacter->RootRigidBody())
        body->AddForce(body->Object().Up() * joltForce * (float(number % 2) - 0.5f) * FORCE);
}

// --------------------------------------------------------------------------------------------------- trident

void Trident::Describe(Class<Trident>& c) {
    c.Extends<StickingMachine>();
    c.Field("timeFountain", &Trident::timeFountain);
    c.Field("minForceFountain", &Trident::minForceFountain);
    c.Field("fatalityDelay", &Trident::fatalityDelay);
}
REGISTER(Trident)

void Trident::WorkOn(const Ref<CharacterBase>&) {
    currentTime = activationTimer;
}

void Trident::Finish(const Ref<CharacterBase>& character, CollisionInfo& info) {
    // The upgraded trident hands the finish over to the victim's fatality with the data of the
    // hit; the plain one raises its fountain right away.
    if (weaponType == ::WeaponType::TridentUpgrade)
        character->FatalityManager()->StartFatality(info);
    else
        RaiseFountain();
}

void Trident::UpdateWeapon(float deltaTime) {
    StickingMachine::UpdateWeapon(deltaTime);
    // Without a held action there is nothing to count down: a miss and a finishing hit never move
    // it into work.
    if (!isTimerActivate || !work) return;
    currentTime -= deltaTime;
    if (currentTime >= 0) return;
    // Cleared before the fountain, so that it rises only once. The action is released last and is
    // therefore still held while the blast is dealt.
    isTimerActivate = false;
    if (currentCharacter) {
        Disabled(true);
        RaiseFountain();
    }
    work.Release();
}

void Trident::RaiseFountain() {
    constexpr float FORCE = 30'000, SECONDS_OF_EFFECT = 5, SECONDS_OF_SOUND = 1;
    // Only x comes from the victim; the height is the floor's, so the effect starts on the ground
    // even under a body in the air.
    const Vector3 floor = level->Location()->GetPositionOnFloor(currentCharacter->BoyPosition().x);
    const bool isUpgrade = weaponType == ::WeaponType::TridentUpgrade;
    Ref<EffectsManager> effects = EffectsManager::Instance();
    effects->CreateEffect(
        effects->EffectBlueprintByType(isUpgrade ? EffectType::WeapomUpgradeTridentActivationFountain
                                                 : EffectType::WeapomTridentActivationFountain),
        level->FXsTransform(), floor, SECONDS_OF_EFFECT, true);
    // Finish doesn't come here with an upgraded trident. The delay therefore applies when the
    // timer runs out on a victim that waits to be finished by then.
    Blast(forceFountain * FORCE, minForceFountain, currentCharacter->IsFinishHim && isUpgrade, fatalityDelay);
    AudioManager::PlayAudioWithKey("trident_fountain_start");
    level->CameraController->ApplyShakeWithDuration(0.5f, 5, false);
    // The lambda captures nothing of the trident, so it can stop the sound even when the weapon is
    // already gone.
    Scheduler::Instance()->CallMethodWithDelay(
        level, [] { AudioManager::StopAudioWithKey("trident_fountain_start", 0.5f); }, SECONDS_OF_SOUND,
        false);
}

// -------------------------------------------------------------------------------------------------- the grip

void VictimGrip::Take(const Ref<CharacterBase>& victim, bool touchable) {
    // Gives back an earlier victim first. This has to come before isTouchable is overwritten,
    // because LetGo reads the old value to know whether layers must be restored.
    LetGo();
    character = victim;
    isTouchable = touchable;
    character->ForceNotRestore = true;
    character->ApplyCharacterRagdoll(true);
    bodies = character->Ragdoll()->GetRigidbodyArray();
    // Without gravity the bodies stay where the weapon's own moves and velocities bring them.
    SetUseGravity(false);
    if (!isTouchable)
        for (const Ref<RigidBody>& body : bodies) body->Object().SetLayerOfAll("IgnoreCollisions");
}

// Undoes Take. A second call finds no character and changes nothing, so each way out of a weapon
// may call it without asking whether somebody is held.
void VictimGrip::LetGo() {
    if (character) {
        SetUseGravity(true);
        if (!isTouchable)
            for (const Ref<RigidBody>& body : bodies)
                if (body) body->Object().SetLayerOfAll("CharacterParts");
        character->ForceNotRestore = false;
    }
    character = nullptr;
    // From here Bodies() is empty and nobody is held; whoever still needs the victim or its bodies
    // has to use them before letting go.
    bodies.clear();
}

void VictimGrip::SetUseGravity(bool use) {
    for (const Ref<RigidBody>& body : bodies)
        if (body) body->SetUseGravity(use);
}

void VictimGrip::SetVelocity(Vector3 velocity) {
    for (const Ref<RigidBody>& body : bodies)
        if (body) body->SetVelocity(velocity);
}

// --------------------------------------------------------------------------------------------------- spinner

void Spinner::Describe(Class<Spinner>& c) {
    c.Extends<WeaponGeneral>();
    c.Field("meshCollider", &Spinner::meshCollider);
    c.Field("collisionCollider", &Spinner::collisionCollider);
    c.Field("meshTransform", &Spinner::meshTransform);
    c.Field("rotationXTransform", &Spinner::rotationXTransform);
    c.Field("startAngleY", &Spinner::startAngleY);
    c.Field("startAngleXMin", &Spinner::startAngleXMin);
    c.Field("startAngleXMax", &Spinner::startAngleXMax);
    c.Field("rotationSpeedXFlying", &Spinner::rotationSpeedXFlying);
    c.Field("rotationSpeedYFlying", &Spinner::rotationSpeedYFlying);
    c.Field("rotationSpeedYBeforeActivationChangeDuration",
            &Spinner::rotationSpeedYBeforeActivationChangeDuration);
    c.Field("rotationSpeedYActivation", &Spinner::rotationSpeedYActivation);
    c.Field("rotationSpeedYAfterActivationChangeDuration",
            &Spinner::rotationSpeedYAfterActivationChangeDuration);
    c.Field("rotationSpeedYFalling", &Spinner::rotationSpeedYFalling);
    c.Field("activationRadius", &Spinner::activationRadius);
    c.Field("activationDuration", &Spinner::activationDuration);
    c.Field("activationFlySpeed", &Spinner::activationFlySpeed);
    c.Field("damageRadius", &Spinner::damageRadius);
    c.Field("delayBetweenDamage", &Spinner::delayBetweenDamage);
    c.Field("damagePerRotationHit", &Spinner::damagePerRotationHit);
    c.Field("activationEffectBlueprint", &Spinner::activationEffectBlueprint);
    c.Field("rotateHitEffectBlueprint", &Spinner::rotateHitEffectBlueprint);
    c.Field("maxEffectsPerHit", &Spinner::maxEffectsPerHit);
    c.Field("beforeActivationDuration", &Spinner::beforeActivationDuration);
    c.Field("afterActivationFallingDelay", &Spinner::afterActivationFallingDelay);
    c.Field("joltingDelay", &Spinner::joltingDelay);
    c.Field("joltingRadius", &Spinner::joltingRadius);
    c.Field("joltingOffset", &Spinner::joltingOffset);
}
REGISTER(Spinner)

void Spinner::OnWake() {
    constexpr float PART_OF_REACH = 0.7f;
    WeaponGeneral::OnWake();
    emitOnCollideMinVelocity = 0;
    // A damageRadius of 200 gives the collider 140. Pull stops the victim at 160 from the hub,
    // just outside, so it is mostly limbs swinging inwards that touch the blades and bleed.
    if (collisionCollider) collisionCollider->Set(damageRadius * PART_OF_REACH, collisionCollider->Center());
}

void Spinner::OnEnable() {
    WeaponGeneral::OnEnable();
    isWeaponAfterCollisionAvailable = false;
    SetCurrentSpinnerState(SpinnerState::InHand);
    SetIsCollisionColliderEnabled(false);
}

void Spinner::OnDestroy() {
    WeaponGeneral::OnDestroy();
    // Otherwise a victim held at this moment would stay without gravity and unable to get up.
    grip.LetGo();
}

void Spinner::SetIsCollisionColliderEnabled(bool enabled) {
    if (collisionCollider) collisionCollider->SetEnabled(enabled);
}

void Spinner::Shoot() {
    WeaponGeneral::Shoot();
    SetIsCollisionColliderEnabled(false);
    SetCurrentSpinnerState(SpinnerState::Flying);
}

void Spinner::OnTapActivation() {
    if (CachedEmission()) emission->StopTrails();
    SetCurrentSpinnerState(SpinnerState::BeforeActivation);
}

// Does what belongs to entering a state and restarts its clock. Setting the current state again
// does nothing, so the clock isn't restarted by a repeated call.
void Spinner::SetCurrentSpinnerState(SpinnerState state) {
    if (currentSpinnerState == state) return;
    currentSpinnerState = state;
    stateTime = 0;
    switch (state) {
        case SpinnerState::InHand:
            tilt = Random().Number(startAngleXMin, startAngleXMax);
            turned = startAngleY;
            // No time passes in this call; it only puts the start angle on the mesh before the
            // first physics step.
            Turn(0);
            break;
        case SpinnerState::Flying:
            tilt = turned = 0;
            ChangeYRotationSpeed(rotationSpeedYFlying, 0);
            break;
        case SpinnerState::BeforeActivation:
            // Holds the spinner in the air while it straightens up and works. Falling undoes this
            // and switches the mesh collider on again.
            CachedRigidbody()->SetFrozen(FreezeAxes::X | FreezeAxes::Y);
            meshCollider->SetEnabled(false);
            ChangeYRotationSpeed(rotationSpeedYActivation, rotationSpeedYBeforeActivationChangeDuration);
            break;
        case SpinnerState::Activation:
            // May itself change the state to Fatality. Code placed after this call would then run
            // in a state other than Activation.
            CatchNearest();
            break;
        case SpinnerState::AfterActivation:
            SetIsCollisionColliderEnabled(false);
            grip.LetGo();
            ChangeYRotationSpeed(rotationSpeedYFalling, rotationSpeedYAfterActivationChangeDuration);
            AudioManager::StopAudioWithKey("spinner_activation_idle", 0.5f);
            AudioManager::PlayAudioWithKey("spinner_idle");
            break;
        case SpinnerState::Falling:
            Scene::Destroy(activationEffect);
            CachedRigidbody()->SetFrozen(FreezeAxes::None);
            meshCollider->SetEnabled(true);
            isCollideEnabled = true;
            break;
        case SpinnerState::Fatality:
        case SpinnerState::None:
            break;
    }
}

void Spinner::CatchNearest() {
    Ref<CharacterBase> victim = Nearest(level, Position());
    // With nobody in reach the spinner still shows its effect and turns on the spot until
    // activationDuration is over.
    if (victim && Distance(victim->BoyPosition(), Position()) <= activationRadius) {
        victimPart = victim->BodyTransform()->GetBelow<Collider>();
        // Leaves before the grip and the effect: the fatality takes over the victim, and the state
        // is no longer Activation.
        if (victim->IsFinishHim) return StartFinishing(victim);
        SetIsCollisionColliderEnabled(true);
        grip.Take(victim, true);
    }
    if (Ref<SceneObject> effect = activationEffectBlueprint.GetAsset()) {
        activationEffect = Scene::Instantiate(effect, &Object());
        activationEffect->SetLocalPosition(Vector3(0));
    }
}

void Spinner::StartFinishing(const Ref<CharacterBase>& victim) {
    // In this state UpdatePhysicalWeapon only goes on turning the drawing; no timer leads out of
    // it.
    SetCurrentSpinnerState(SpinnerState::Fatality);
    CollisionInfo info;
    info.position = Position();
    info.otherCollider = victimPart;
    info.collider = meshCollider;
    info.fatalityActvationType = FatalityActivationType::Explode;
    info.fatality = weaponType;
    victim->FatalityManager()->StartFatality(info);
    // The sign makes the blades turn one way for a victim on the left and the other way for one on
    // the right.
    ChangeYRotationSpeed(
        victim->Position().x < Position().x ? -rotationSpeedYActivation : rotationSpeedYActivation, 0);
}

void Spinner::ChangeYRotationSpeed(float result, float seconds) {
    // Starts from the speed of this moment, not from the last goal, so a change that interrupts
    // another one causes no leap.
    rotationSpeedYBefore = rotationSpeedY;
    rotationSpeedYAfter = result;
    changeTime = 0;
    changeDuration = seconds;
}

// The drawing is flat: it turns about its height by getting narrow and wide again.
void Spinner::Turn(float deltaTime) {
    changeTime += deltaTime;
    // After 0.5 of 2 seconds the part is 0.25, so a change from 100 to 500 has reached 200. A
    // duration of 0 means the new speed at once and also avoids a division by zero.
    const float part = changeDuration > 0 ? changeTime / changeDuration : 1;
    rotationSpeedY = Lerp(rotationSpeedYBefore, rotationSpeedYAfter, part);
    turned += rotationSpeedY * deltaTime;
    if (currentSpinnerState == SpinnerState::Flying) tilt += rotationSpeedXFlying * deltaTime;
    if (meshTransform) meshTransform->SetLocalEuler({0, turned, 0});
}

void Spinner::UpdatePhysicalWeapon(float deltaTime) {
    WeaponGeneral::UpdatePhysicalWeapon(deltaTime);
    Turn(deltaTime);
    stateTime += deltaTime;
    if (currentSpinnerState == SpinnerState::BeforeActivation) {
        const float upright = std::min(stateTime / beforeActivationDuration, 1.f);
        // The factor is applied to the angle that is left, not to the first one: 40 degrees become
        // 30 at upright 0.25 and then 15 at 0.5. It straightens faster than evenly and is exactly
        // 0 when upright is 1.
        Object().SetPlace(Flat(Position()), AngleBetween(0, Object().Angle()) * (1 - upright));
        if (upright == 1) SetCurrentSpinnerState(SpinnerState::Activation);
    } else if (currentSpinnerState == SpinnerState::Activation) {
        UpdateActivation(deltaTime);
    } else if (currentSpinnerState == SpinnerState::AfterActivation &&
               stateTime > afterActivationFallingDelay) {
        SetCurrentSpinnerState(SpinnerState::Falling);
    }
}

void Spinner::UpdateActivation(float deltaTime) {
    if (grip) {
        const float distance = Distance(Flat(grip.Character()->BoyPosition()), Flat(Position()));
        // Runs on while the victim is out of reach, so the first cut can fall as soon as it comes
        // near enough.
        damageTime += deltaTime;
        if (distance <= damageRadius && damageTime >= delayBetweenDamage) {
            damageTime = 0;
            hitEffectsInCurrentFrame = 0;
            if (victimPart) Cut(grip.Character(), damagePerRotationHit, victimPart);
            // OnTriggerBegin switches this collider off at a touch. Switching it on with each cut
            // lets the next touch draw blood again.
            SetIsCollisionColliderEnabled(true);
        }
        Pull(distance, deltaTime);
    }
    if (stateTime >= activationDuration) SetCurrentSpinnerState(SpinnerState::AfterActivation);
}

void Spinner::Pull(float distance, float deltaTime) {
    constexpr float PART_OF_REACH = 0.8f;
    if (grip.Bodies().empty() || !grip.Bodies()[0]) return;
    const Ref<RigidBody>& root = grip.Bodies()[0];
    // With speed 1000, a step of 0.02 s and damageRadius 200 the victim comes 20 nearer, but at a
    // distance of 165 only 5, since it is to hang at 160. At 150 the result is -10 and pushes it
    // back out.
    const float way = std::min(activationFlySpeed * deltaTime, distance - PART_OF_REACH * damageRadius);
    Vector3 shift = Normalized(Vector3(Flat(Position() - root->Position()), 0)) * way;

    // Counts only within joltingRadius; farther out the timer keeps its value. Each time it passes
    // joltingDelay, one jolt follows, against the direction of the last.
    joltingTimer += distance <= joltingRadius ? deltaTime : 0;
    Vector3 jolt(0);
    if (joltingTimer > joltingDelay) {
        joltingTimer = 0;
        isJoltingForward = !isJoltingForward;
        jolt = root->Object().Up() * (isJoltingForward ? joltingOffset : -joltingOffset);
    }
    for (const Ref<RigidBody>& body : grip.Bodies()) {
        if (!body) continue;
        // The pull moves the root alone, while a jolt moves each body by the same offset and so
        // keeps the pose.
        if (body == root) body->Object().SetPosition(body->Position() + shift);
        if (jolt != Vector3(0)) body->Object().SetPosition(body->Position() + jolt);
    }
}

void Spinner::Cut(const Ref<CharacterBase>& victim, float damage, const Ref<Collider>& part) {
    CollisionInfo info = RecordHit(collisionCollider, part, part->ClosestPointOnBounds(Position()));
    info.damage = damage;
    info.isDisableRestore = true;
    victim->ApplyDamage(info);
}

// Blood on what touches the blades.
void Spinner::OnTriggerBegin(const Contact& contact) {
    WeaponGeneral::OnTriggerBegin(contact);
    Ref<CharacterBase> character = contact.other->Object().GetAbove<CharacterBase>(false);
    if (!grip || !character || hitEffectsInCurrentFrame > maxEffectsPerHit) return;
    SetIsCollisionColliderEnabled(false);
    // Zero damage: this only reports the hit to the character. The harm is done by the regular
    // cuts in UpdateActivation.
    Cut(character, 0, contact.other);
    if (Ref<SceneObject> blueprint = rotateHitEffectBlueprint.GetAsset()) {
        constexpr float SECONDS = 5;
        const Vector3 point = contact.other->ClosestPointOnBounds(Position());
        // A child of the touched collider, so that the blood moves along with that body part.
        Ref<SceneObject> effect = Scene::Instantiate(blueprint, point, AngleOf(Flat(point - Position())) + 90,
                                                     &contact.other->Object());
        Scene::Destroy(effect, SECONDS);
        ++hitEffectsInCurrentFrame;
    }
    AudioManager::PlayAudioWithKey("spinner_hit_character");
}

Ref<ICollidable> Spinner::Collided(CollisionInfo& info) {
    // In the hand, while it works and during a fatality, touches don't count as hits.
    if (currentSpinnerState != SpinnerState::Flying && currentSpinnerState != SpinnerState::Falling)
        return {};
    if (Ref<CharacterBase> character = info.otherCollider->Object().GetAbove<CharacterBase>(false);
        character && character->IsFinishHim) {
        // A hit on a victim that waits to be finished works like a tap. Moving to the point of
        // contact brings the victim within reach of CatchNearest, which runs once the spinner is
        // upright.
        OnTapActivation();
        Object().SetPosition(info.position);
        return character;
    }
    Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
    Ref<Character> character = receiver.As<Character>();
    // Other things leave the spinner in play; a character or the ground ends it.
    if (!character && !IsGround(receiver)) return receiver;
    if (character && CachedEmission()) {
        emission->EmitOnCollision(info.otherCollider->Position());
        emission->EmitOnHit(info.otherCollider->Position());
    }
    Remove();
    return receiver;
}

void Spinner::Disabled(bool forced) {
    grip.LetGo();
    WeaponGeneral::Disabled(forced);
}

// ----------------------------------------------------------------------------------------------- magic arrow

void MagicArrow::Describe(Class<MagicArrow>& c) {
    c.Extends<WeaponGeneral>();
    c.Field("rotationTime", &MagicArrow::rotationTime);
    c.Field("activationRadius", &MagicArrow::activationRadius);
    c.Field("rotationVelocity", &MagicArrow::rotationVelocity);
    c.Field("bodyRotationVelocity", &MagicArrow::bodyRotationVelocity);
    c.Field("pushDownForce", &MagicArrow::pushDownForce);
    c.Field("weaponCollider", &MagicArrow::weaponCollider);
    c.Field("groundCollisionDamage", &MagicArrow::groundCollisionDamage);
    c.Field("velocityPerTurnMoveCharacterUp", &MagicArrow::velocityPerTurnMoveCharacterUp);
    c.Field("velocityMoveCharacterUp", &MagicArrow::velocityMoveCharacterUp);
}
REGISTER(MagicArrow)

void MagicArrow::OnEnable() {
    WeaponGeneral::OnEnable();
    // The event belongs to the class and not to one character, so it also comes for others;
    // CharacterOnGround sorts them out. OnDisable has to unsubscribe with the same pair.
    CharacterBase::OnCharacterGroundCollided.Subscribe(this, &MagicArrow::CharacterOnGround);
}

void MagicArrow::OnDisable() {
    WeaponGeneral::OnDisable();
    CharacterBase::OnCharacterGroundCollided.Unsubscribe(this, &MagicArrow::CharacterOnGround);
}

void MagicArrow::OnDestroy() {
    WeaponGeneral::OnDestroy();
    grip.LetGo();
    work.Release();
    // The hole hangs under the level's effects and not under the arrow, so it has to be destroyed
    // separately.
    Scene::Destroy(holeEffect);
}

Ref<ICollidable> MagicArrow::Collided(CollisionInfo& info) {
    // An arrow that hits without having been activated starts another kind of fatality; this must
    // be in info before the base call.
    if (!isActivated) info.fatalityActvationType = FatalityActivationType::Collision;
    Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
    if (!receiver) return {};
    LoseTap();
    if (receiver.As<CharacterBase>()) AudioManager::PlayAudioWithKey("card_activation");
    return receiver;
}

void MagicArrow::OnTapActivation() {
    // Once a victim is being lifted, another tap must not start a second deed.
    if (!IsActive() || deed != Deed::None) return;
    const GameType mode = level->GameType();
    const bool isDuel =
        mode != GameType::BirdsHunt && mode != GameType::AppleShoot && mode != GameType::Zombies;
    // In the three modes without a duel nobody is looked for, so a tap there just opens the hole.
    Ref<CharacterBase> victim = isDuel ? Nearest(level, Position()) : Ref<CharacterBase>();
    if (!victim || Distance(victim->BoyPosition(), Position()) > activationRadius) {
        VanishIntoHole();
    } else if (victim->IsFinishHim) {
        ExplosionInfo explosion;
        explosion.position = Position();
        explosion.radius = activationRadius;
        explosion.weaponType = weaponType;
        victim->ApplyExplosionForce(explosion);
        Remove();
    } else {
        Lift(victim);
    }
    AudioManager::PlayAudioWithKey("alien_probe_idle");
    AudioManager::PlayAudioWithKey("magic_arrow_activation_1");
}

void MagicArrow::OpenHole() {
    // Hidden, not removed: the arrow's own updates still have to move the victim, or its routine
    // to wait.
    Object().SetLocalScale(0);
    if (weaponCollider) weaponCollider->SetEnabled(false);
    holeEffect = EffectsManager::Instance()->CreateEffect(EffectType::WeaponMagicArrowHoleActivation,
                                                          level->FXsTransform());
    if (holeEffect) holeEffect->SetPosition(Position());
}

// With nobody in reach.
void MagicArrow::VanishIntoHole() {
    constexpr float SECONDS_OF_HOLE = 3;
    OpenHole();
    if (Ref<ExplodeComponent> bomb = Get<ExplodeComponent>())
        bomb->Explode(*this, level, {.withDestroy = false});
    Disabled(false);
    StartRoutine([this]() -> Routine {
        co_await Seconds(SECONDS_OF_HOLE);
        Remove();
    });
}

void MagicArrow::Lift(const Ref<CharacterBase>& victim) {
    // Held through whirl, rise and fall, and released on landing or when the arrow is destroyed.
    work = TurnAction(level, this);
    OpenHole();
    Disabled(true);
    // Not touchable, so that the body isn't stopped by obstacles on its way round. Take also fills
    // Bodies(), which the next lines read.
    grip.Take(victim, false);
    if (grip.Bodies().empty()) return Remove();
    const Vector3 away = grip.Bodies()[0]->Position() - Position();
    // The victim's place as radius and angle around the arrow, so that the whirl starts where it
    // is. A body 300 to the right and 400 above gives radius 500 and about 0.93 radians; with
    // rotationTime 2 it is drawn in by 250 a second.
    rotationRadius = Length(Flat(away));
    rotationAngle = std::atan2(away.y, away.x);
    centriperalVelocity = rotationRadius / rotationTime;
    currentRotationTime = 0;
    deed = Deed::Whirl;
}

void MagicArrow::UpdatePhysicalWeapon(float deltaTime) {
    // Stands in for a landing that isn't reported: after this time the fall is closed as if the
    // ground had been hit, so the arrow doesn't wait for ever.
    constexpr float LONGEST_FALL = 3;  // seconds
    if (deed == Deed::None) return WeaponGeneral::UpdatePhysicalWeapon(deltaTime);
    // During the fall the grip is empty on purpose, so only the earlier deeds need a victim in it.
    if (deed != Deed::Fall && (!grip || !grip.Bodies()[0]))
        return Remove();  // somebody else has taken the victim
    currentRotationTime += deltaTime;
    if (deed == Deed::Whirl)
        Whirl(deltaTime);
    else if (deed == Deed::Rise)
        Rise();
    else if (currentRotationTime > LONGEST_FALL)  // it lies already, or has got up
        fallen ? CharacterOnGround(fallen.Get()) : Remove();
}

void MagicArrow::Whirl(float deltaTime) {
    if (currentRotationTime >= rotationTime) {
        grip.SetVelocity(Vector3(0));
        deed = Deed::Rise;
        return;
    }
    rotationRadius = std::max(rotationRadius - centriperalVelocity * deltaTime, 0.f);
    rotationAngle += rotationVelocity * deltaTime;
    const Vector3 target =
        Position() + rotationRadius * Vector3(std::cos(rotationAngle), std::sin(rotationAngle), 0);
    const Ref<RigidBody>& root = grip.Bodies()[0];
    // Taken before the root is moved; afterwards it would be nearly zero.
    const Vector3 way = target - root->Position();
    root->Object().SetPlace(Flat(target), root->Object().Angle() + bodyRotationVelocity * deltaTime);
    // The root is set in place by hand, and the others get the speed that covers the same way in
    // this step: 6 units in 0.02 s make 300 a second.
    for (std::size_t i = 1; i < grip.Bodies().size(); ++i)
        if (grip.Bodies()[i]) grip.Bodies()[i]->SetVelocity(way / deltaTime);
}

void MagicArrow::Rise() {
    // Adds speed at each physics step until the root is faster than the limit. With 100 a step and
    // a limit of 350, it goes from 0 to 400 in four steps if nothing slows it, and the fifth
    // throws it down.
    if (grip.Bodies()[0]->Velocity().y <= velocityMoveCharacterUp) {
        for (const Ref<RigidBody>& body : grip.Bodies())
            if (body) body->SetVelocity(body->Velocity() + Vector3(0, velocityPerTurnMoveCharacterUp, 0));
        return;
    }
    // The order matters: LetGo empties the grip, so the victim has to be remembered and the push
    // down given before it.
    fallen = grip.Character();
    grip.SetVelocity({0, -pushDownForce, 0});
    grip.LetGo();
    fallen->AddPhysicsObserver();
    currentRotationTime = 0;
    deed = Deed::Fall;
}

void MagicArrow::CharacterOnGround(CharacterBase* character) {
    if (deed != Deed::Fall || fallen != character) return;
    // Cleared before the damage, so that another report of the same landing finds no fall and
    // can't hurt twice.
    deed = Deed::None;
    CollisionInfo info;
    info.boneName = CharacterBase::BODY_BONE_NAME;
    info.damage = groundCollisionDamage;
    info.otherCollider = character->Object().GetBelow<Collider>();
    info.position = character->BoyPosition();
    character->ApplyDamage(info);
    AudioManager::PlayAudioWithKey("magic_arrow_activation_2");
    Scene::Destroy(holeEffect);
    work.Release();
    Remove();
}
