#include "game/weapons/kinds/Spinner.h"

#include "engine/core/Random.h"
#include "game/characters/Character.h"
#include "game/fatalities/FatalityManager.h"
#include "game/weapons/Emission.h"
#include "sound/AudioManager.h"

REGISTER(Spinner)

void Spinner::OnWake() {
    constexpr float PART_OF_REACH = 0.7f;
    WeaponGeneral::OnWake();
    emitOnCollideMinVelocity = 0;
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
    EndTrails();
    SetCurrentSpinnerState(SpinnerState::BeforeActivation);
}

void Spinner::SetCurrentSpinnerState(SpinnerState state) {
    if (currentSpinnerState == state) return;
    currentSpinnerState = state;
    stateTime = 0;
    switch (state) {
        case SpinnerState::InHand:
            tilt = Random().Number(startAngleXMin, startAngleXMax);
            turned = startAngleY;
            Turn(0);
            break;
        case SpinnerState::Flying:
            tilt = turned = 0;
            ChangeYRotationSpeed(rotationSpeedYFlying, 0);
            break;
        case SpinnerState::BeforeActivation:
            CachedRigidbody()->SetFrozen(FreezeAxes::X | FreezeAxes::Y);
            meshCollider->SetEnabled(false);
            ChangeYRotationSpeed(rotationSpeedYActivation, rotationSpeedYBeforeActivationChangeDuration);
            break;
        case SpinnerState::Activation:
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
    Ref<CharacterBase> victim = NearestVictim(*level, Position());
    if (victim && Distance(victim->BoyPosition(), Position()) <= activationRadius) {
        victimPart = victim->BodyTransform()->GetBelow<Collider>();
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
    SetCurrentSpinnerState(SpinnerState::Fatality);
    CollisionInfo info;
    info.position = Position();
    info.otherCollider = victimPart;
    info.collider = meshCollider;
    info.fatalityActvationType = FatalityActivationType::Explode;
    info.fatality = weaponType;
    victim->FatalityManager()->StartFatality(info);
    ChangeYRotationSpeed(
        victim->Position().x < Position().x ? -rotationSpeedYActivation : rotationSpeedYActivation, 0);
}

void Spinner::ChangeYRotationSpeed(float result, float seconds) {
    rotationSpeedYBefore = rotationSpeedY;
    rotationSpeedYAfter = result;
    changeTime = 0;
    changeDuration = seconds;
}

// The drawing is flat: it turns by getting narrow and wide, and tumbles by getting low and high again.
void Spinner::Turn(float deltaTime) {
    changeTime += deltaTime;
    const float part = changeDuration > 0 ? changeTime / changeDuration : 1;
    rotationSpeedY = Lerp(rotationSpeedYBefore, rotationSpeedYAfter, part);
    turned += rotationSpeedY * deltaTime;
    if (currentSpinnerState == SpinnerState::Flying) tilt += rotationSpeedXFlying * deltaTime;
    if (rotationXTransform) rotationXTransform->SetLocalEuler({tilt, 0, 0});
    if (meshTransform) meshTransform->SetLocalEuler({0, turned, 0});
}

void Spinner::UpdatePhysicalWeapon(float deltaTime) {
    WeaponGeneral::UpdatePhysicalWeapon(deltaTime);
    Turn(deltaTime);
    stateTime += deltaTime;
    if (currentSpinnerState == SpinnerState::BeforeActivation) {
        const float upright = std::min(stateTime / beforeActivationDuration, 1.f);
        Object().SetPlace(Flat(Position()), AngleBetween(0, Object().Angle()) * (1 - upright));
        tilt = AngleBetween(0, tilt) * (1 - upright);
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
        damageTime += deltaTime;
        if (distance <= damageRadius && damageTime >= delayBetweenDamage) {
            damageTime = 0;
            hitEffectsInCurrentFrame = 0;
            if (victimPart) Cut(grip.Character(), damagePerRotationHit, victimPart);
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
    const float way = std::min(activationFlySpeed * deltaTime, distance - PART_OF_REACH * damageRadius);
    Vector3 shift = Normalized(Vector3(Flat(Position() - root->Position()), 0)) * way;

    joltingTimer += distance <= joltingRadius ? deltaTime : 0;
    Vector3 jolt(0);
    if (joltingTimer > joltingDelay) {
        joltingTimer = 0;
        isJoltingForward = !isJoltingForward;
        jolt = root->Object().Up() * (isJoltingForward ? joltingOffset : -joltingOffset);
    }
    for (const Ref<RigidBody>& body : grip.Bodies()) {
        if (!body) continue;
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
    Cut(character, 0, contact.other);
    if (Ref<SceneObject> blueprint = rotateHitEffectBlueprint.GetAsset()) {
        constexpr float SECONDS = 5;
        const Vector3 point = contact.other->ClosestPointOnBounds(Position());
        Ref<SceneObject> effect = Scene::Instantiate(blueprint, point, AngleOf(Flat(point - Position())) + 90,
                                                     &contact.other->Object());
        Scene::Destroy(effect, SECONDS);
        ++hitEffectsInCurrentFrame;
    }
    AudioManager::PlayAudioWithKey("spinner_hit_character");
}

Ref<ICollidable> Spinner::Collided(CollisionInfo& info) {
    if (currentSpinnerState != SpinnerState::Flying && currentSpinnerState != SpinnerState::Falling)
        return {};
    if (Ref<CharacterBase> character = info.otherCollider->Object().GetAbove<CharacterBase>(false);
        character && character->IsFinishHim) {
        OnTapActivation();
        Object().SetPosition(info.position);
        return character;
    }
    Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
    Ref<Character> character = receiver.As<Character>();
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
