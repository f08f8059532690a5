/*
 * Runs a weapon as a chain of states: held, flying, stopping, spinning with a victim, slowing down
 * and falling. Shoot and a tap start the first steps, then UpdatePhysicalWeapon moves it on by
 * stateTime, and SetCurrentSpinnerState does the work of entering each state. CatchNearest fills
 * the grip, which UpdateActivation uses to pull and cut until the time is up. A victim with
 * IsFinishHim set goes to a fatality instead. Collisions count only in flight and in the fall,
 * where a character or the ground breaks it up.
 */
#include "engine/core/Curve.h"
#include "engine/core/Random.h"
#include "engine/scene/Resources.h"
#include "game/IFatalityManager.h"
#include "game/characters/Character.h"
#include "game/weapons/Emission.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/weapons/kinds/VictimGrip.h"
#include "sound/Sounds.h"
#include "utils/AssetLink.h"

// After a tap, it stops in the air, spins, and pulls the nearest fighter into its blades.
class Spinner : public WeaponGeneral {
public:
    FIELDS(Spinner, WeaponGeneral, meshCollider, collisionCollider, meshTransform, rotationXTransform,
           startAngleY, startAngleXMin, startAngleXMax, rotationSpeedXFlying, rotationSpeedYFlying,
           rotationSpeedYBeforeActivationChangeDuration, rotationSpeedYBeforeActivationChangeCurve,
           rotationSpeedYActivation, rotationSpeedYAfterActivationChangeDuration,
           rotationSpeedYAfterActivationChangeCurve, rotationSpeedYFalling, activationRadius,
           activationDuration, activationFlySpeed, damageRadius, delayBetweenDamage, damagePerRotationHit,
           activationEffectBlueprint, rotateHitEffectBlueprint, maxEffectsPerHit, beforeActivationDuration,
           afterActivationFallingDelay, joltingDelay, joltingRadius, joltingOffset)
    enum class SpinnerState {
        None,
        InHand,
        Flying,
        BeforeActivation,
        Activation,
        AfterActivation,
        Falling,
        Fatality
    };

    void Shoot() override;
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void Disabled(bool forced) override;
    void OnTapActivation() override;
    void OnWake() override;
    void OnEnable() override;
    void OnDestroy() override;
    void OnTriggerBegin(const Contact& contact) override;
    SpinnerState CurrentSpinnerState() const { return currentSpinnerState; }

protected:
    void UpdatePhysicalWeapon(float deltaTime) override;

private:
    void SetCurrentSpinnerState(SpinnerState state);
    void CatchNearest();
    void StartFinishing(const Ref<CharacterBase>& victim);
    void UpdateActivation(float deltaTime);
    void Pull(float distance, float deltaTime);
    void Cut(const Ref<CharacterBase>& victim, float damage, const Ref<Collider>& part);
    void ChangeYRotationSpeed(float result, float seconds, const Curve& curve = {});
    void Turn(float deltaTime);
    void SetIsCollisionColliderEnabled(bool enabled);
    void SetIsHumming(bool humming);

    Ref<Collider> meshCollider;
    Ref<CircleCollider> collisionCollider;  // finds the body parts that touch the blades
    Ref<SceneObject> meshTransform, rotationXTransform;
    float startAngleY = 30, startAngleXMin = 15, startAngleXMax = 45;  // degrees, while it is held
    float rotationSpeedXFlying = 500, rotationSpeedYFlying = 900;      // degrees per second
    float rotationSpeedYActivation = 1800, rotationSpeedYFalling = 360;
    float rotationSpeedYBeforeActivationChangeDuration = 0.2f,
          rotationSpeedYAfterActivationChangeDuration = 0.2f;
    Curve rotationSpeedYBeforeActivationChangeCurve = Ease::InQuad,
          rotationSpeedYAfterActivationChangeCurve = Ease::OutQuad;
    float activationRadius = 500;    // within which it catches a fighter
    float activationDuration = 2;    // seconds that it holds the victim
    float activationFlySpeed = 500;  // at which it pulls the victim closer, in units per second
    float damageRadius = 50, delayBetweenDamage = 0.2f, damagePerRotationHit = 5;  // of the blades
    AssetLink activationEffectBlueprint, rotateHitEffectBlueprint;
    int maxEffectsPerHit = 5;
    float beforeActivationDuration = 0.1f, afterActivationFallingDelay = 0.5f;
    float joltingDelay = 0.2f, joltingRadius = 300, joltingOffset = 30;  // the victim is shaken when close

    SpinnerState currentSpinnerState = SpinnerState::None;
    // Holds the victim from CatchNearest until AfterActivation. Disabled and OnDestroy let go too,
    // so that he doesn't stay held when the spinner ends early.
    VictimGrip grip;
    // The collider that takes the timed cuts, and that a fatality gets as the one hit.
    Ref<Collider> victimPart;
    Ref<SceneObject> activationEffect;
    // tilt turns the drawing about the X axis and turned about the Y axis.
    float tilt = 0, turned = 0;  // degrees
    float stateTime = 0, damageTime = 0, joltingTimer = 0;
    float rotationSpeedY = 0, rotationSpeedYBefore = 0, rotationSpeedYAfter = 0, changeTime = 0,
          changeDuration = 0;
    Curve changeCurve;
    bool isJoltingForward = false, isHumming = false;
    int hitEffectsInCurrentFrame = 0;
};

REGISTER(Spinner)

void Spinner::OnWake() {
    constexpr float PART_OF_REACH = 0.7f;
    WeaponGeneral::OnWake();
    emitOnCollideMinVelocity = 0;
    // With a damageRadius of 50, the circle's radius is 35. Pull brings the victim to 40 from the
    // middle, so it is the parts of him reaching further in that touch it.
    if (collisionCollider) collisionCollider->Set(damageRadius * PART_OF_REACH, collisionCollider->Center());
}

void Spinner::OnEnable() {
    WeaponGeneral::OnEnable();
    isWeaponAfterCollisionAvailable = false;
    SetCurrentSpinnerState(SpinnerState::InHand);
    // The circle stays off until someone is caught, so it reports no touches in the hand or in
    // flight.
    SetIsCollisionColliderEnabled(false);
}

void Spinner::OnDestroy() {
    WeaponGeneral::OnDestroy();
    SetIsHumming(false);
    grip.LetGo();
}

void Spinner::SetIsHumming(bool humming) {
    // Only a real change passes, so the sound isn't started twice, and both Disabled and OnDestroy
    // may ask for silence.
    if (std::exchange(isHumming, humming) == humming) return;
    if (humming)
        Sounds::PlayAudioWithKey("spinner_idle");
    else
        Sounds::StopAudioWithKey("spinner_idle", 0);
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
    // Entering the same state again would restart stateTime and repeat the work below.
    if (currentSpinnerState == state) return;
    // Stored before the switch, because CatchNearest can enter a further state from inside it.
    // Stored afterwards, it would overwrite that one.
    currentSpinnerState = state;
    stateTime = 0;
    switch (state) {
        case SpinnerState::InHand:
            tilt = Random().Number(startAngleXMin, startAngleXMax);
            turned = startAngleY;
            // Zero seconds add no rotation, but show the new angles without waiting for the next
            // update.
            Turn(0);
            break;
        case SpinnerState::Flying:
            // Flight starts from a flat drawing, not from the random tilt in the hand.
            tilt = turned = 0;
            ChangeYRotationSpeed(rotationSpeedYFlying, 0);
            break;
        case SpinnerState::BeforeActivation:
            SetFlightVelocity(Vector3(0));
            CachedRigidbody()->SetSpin(0);
            // Holds it in the air against gravity until Falling unfreezes it. The velocity and
            // spin are cleared first, so that none is left over for the fall.
            CachedRigidbody()->SetFrozen(FreezeAxes::X | FreezeAxes::Y | FreezeAxes::Rotation);
            // Off until Falling, so that the victim can be pulled into the middle instead of being
            // pushed away by it.
            meshCollider->SetEnabled(false);
            ChangeYRotationSpeed(rotationSpeedYActivation, rotationSpeedYBeforeActivationChangeDuration,
                                 rotationSpeedYBeforeActivationChangeCurve);
            break;
        case SpinnerState::Activation:
            CatchNearest();
            break;
        case SpinnerState::AfterActivation:
            SetIsCollisionColliderEnabled(false);
            // Kept in a variable, as he is still needed once the grip has let go.
            if (Ref<CharacterBase> dizzy = grip.Character()) {
                grip.LetGo();
                dizzy->Faint();  // otherwise he would land on stiff legs
            }
            ChangeYRotationSpeed(rotationSpeedYFalling, rotationSpeedYAfterActivationChangeDuration,
                                 rotationSpeedYAfterActivationChangeCurve);
            Sounds::StopAudioWithKey("spinner_activation_idle", 0.5f);
            SetIsHumming(true);
            break;
        case SpinnerState::Falling:
            Scene::Destroy(activationEffect);
            CachedRigidbody()->SetFrozen(FreezeAxes::None);
            // Needed again for the contact with the ground or a character that breaks it up.
            meshCollider->SetEnabled(true);
            isCollideEnabled = true;
            break;
        case SpinnerState::Fatality:
        case SpinnerState::None:
            break;
    }
}

// Takes the nearest fighter within activationRadius, leaving out the shooter. With no one near,
// the effect appears all the same and the spinner turns with an empty grip until
// activationDuration is over. A victim to be finished is never gripped, and no activation effect
// is made for him.
void Spinner::CatchNearest() {
    if (Ref<CharacterBase> victim =
            NearestVictim(*level, BlastPosition(), activationRadius, shootingCharacter)) {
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

// Starts the fatality as if the mesh collider had hit the victim, and enters Fatality first, so
// that the timed steps stop. If none has begun, the spinner goes to AfterActivation and falls like
// any other.
void Spinner::StartFinishing(const Ref<CharacterBase>& victim) {
    SetCurrentSpinnerState(SpinnerState::Fatality);
    CollisionInfo info;
    info.position = Position();
    info.otherCollider = victimPart;
    info.collider = meshCollider;
    info.fatalityActvationType = FatalityActivationType::Explode;
    info.fatality = weaponType;
    // Asked beforehand, since afterwards an active fatality could be the earlier one and wouldn't
    // prove that this one began.
    const bool isTaken = bool(victim->FatalityManager()->ActiveFatality());  // another scene is running
    victim->FatalityManager()->StartFatality(info);
    if (isTaken || !victim->FatalityManager()->ActiveFatality())
        return SetCurrentSpinnerState(SpinnerState::AfterActivation);
    // The spin takes its sign from the victim's side: he stands to the left, so -1800, or to the
    // right, so 1800.
    ChangeYRotationSpeed(
        victim->Position().x < Position().x ? -rotationSpeedYActivation : rotationSpeedYActivation, 0);
}

void Spinner::ChangeYRotationSpeed(float result, float seconds, const Curve& curve) {
    // Starts from the present speed, so a change that comes in the middle of another makes no
    // jump.
    rotationSpeedYBefore = rotationSpeedY;
    rotationSpeedYAfter = result;
    changeTime = 0;
    changeDuration = seconds;
    changeCurve = curve;
}

// The drawing is flat. Rotated in 3D, it gets narrower and wider (spinning), or lower and higher (tumbling).
void Spinner::Turn(float deltaTime) {
    changeTime += deltaTime;
    // A duration of 0 counts as finished, which also avoids dividing by it. The upper limit of 1
    // keeps the speed at its goal afterwards.
    const float part = changeDuration > 0 ? std::min(changeTime / changeDuration, 1.f) : 1;
    // Halfway from 900 to 1800, InQuad gives a quarter, so the speed is 1125.
    rotationSpeedY = Lerp(rotationSpeedYBefore, rotationSpeedYAfter, changeCurve.At(part));
    turned += rotationSpeedY * deltaTime;
    if (currentSpinnerState == SpinnerState::Flying) tilt += rotationSpeedXFlying * deltaTime;
    if (rotationXTransform) rotationXTransform->SetLocalEuler({tilt, 0, 0});
    if (!meshTransform) return;
    meshTransform->SetLocalEuler({0, turned, 0});
    const float middle = collisionCollider ? collisionCollider->Center().x : 0;
    // The mesh turns about its own origin, not about the blades' middle, so it is shifted to keep
    // the middle in place. With the middle at 20 and half a turn, the middle lands at -20 and the
    // shift of 40 brings it back to 20.
    meshTransform->SetLocalPosition({middle * (1 - std::cos(ToRadians(turned))), 0, 0});
}

void Spinner::UpdatePhysicalWeapon(float deltaTime) {
    constexpr float LONGEST_FALL = 1;  // seconds
    WeaponGeneral::UpdatePhysicalWeapon(deltaTime);
    // Done before the state steps, so a speed or tilt set below shows from the next update on.
    Turn(deltaTime);
    stateTime += deltaTime;
    if (currentSpinnerState == SpinnerState::BeforeActivation) {
        const float upright = std::min(stateTime / beforeActivationDuration, 1.f);
        TurnUpright(1 - upright);
        // Shrinks what the update before has left, so it fades faster than evenly and is exactly 0
        // when upright reaches 1.
        tilt = AngleBetween(0, tilt) * (1 - upright);
        // The comparison is exact because std::min returns 1 itself once the time is up.
        if (upright == 1) SetCurrentSpinnerState(SpinnerState::Activation);
    } else if (currentSpinnerState == SpinnerState::Activation) {
        UpdateActivation(deltaTime);
    } else if (currentSpinnerState == SpinnerState::AfterActivation &&
               stateTime > afterActivationFallingDelay) {
        SetCurrentSpinnerState(SpinnerState::Falling);
    } else if (currentSpinnerState == SpinnerState::Falling && stateTime > LONGEST_FALL) {
        BreakUp();  // no contact: it was on the ground already
    }
}

void Spinner::UpdateActivation(float deltaTime) {
    if (grip) {
        const float distance = Distance(Flat(grip.Character()->BoyPosition()), Flat(BlastPosition()));
        // Also counts while the victim is still out of reach. Pulled in from far away for longer
        // than 0.2 seconds, he is cut as soon as he is within damageRadius, then about five times
        // a second.
        damageTime += deltaTime;
        if (distance <= damageRadius && damageTime >= delayBetweenDamage) {
            damageTime = 0;
            hitEffectsInCurrentFrame = 0;
            if (victimPart) Cut(grip.Character(), damagePerRotationHit, victimPart);
            // OnTriggerBegin turned the circle off at the last touch. On again, it can report new
            // touches and show blood for this cut.
            SetIsCollisionColliderEnabled(true);
        }
        Pull(distance, deltaTime);
    }
    // Ends the hold whether or not anyone was caught. Entering the next state lets the victim go.
    if (stateTime >= activationDuration) SetCurrentSpinnerState(SpinnerState::AfterActivation);
}

void Spinner::Pull(float distance, float deltaTime) {
    constexpr float PART_OF_REACH = 0.8f;
    if (grip.Bodies().empty() || !grip.Bodies()[0]) return;
    const Ref<RigidBody>& root = grip.Bodies()[0];
    // At 500 units a second, a step of 0.02 seconds moves him 10. From 46 he moves only 6, to stop
    // at 40, and from 30 the way is -10, which pushes him out again.
    const float way = std::min(activationFlySpeed * deltaTime, distance - PART_OF_REACH * damageRadius);
    Vector3 shift = Normalized(Vector3(Flat(BlastPosition() - root->Position()), 0)) * way;

    joltingTimer += distance <= joltingRadius ? deltaTime : 0;
    Vector3 jolt(0);
    if (joltingTimer > joltingDelay) {
        joltingTimer = 0;
        isJoltingForward = !isJoltingForward;
        // The first jolt goes 30 along the root body's up direction and the next goes 30 back, so
        // he doesn't drift.
        jolt = root->Object().Up() * (isJoltingForward ? joltingOffset : -joltingOffset);
    }
    // Every body moves by the same amount, so he keeps his pose and his joints aren't stretched.
    for (const Ref<RigidBody>& body : grip.Bodies())
        if (body) body->Object().SetPosition(body->Position() + shift + jolt);
}

// Reports a hit at the part's point closest to the spinner. UpdateActivation passes the real
// damage, while OnTriggerBegin passes 0, so touches add no damage to the timed cuts.
void Spinner::Cut(const Ref<CharacterBase>& victim, float damage, const Ref<Collider>& part) {
    CollisionInfo info = DescribeHit(collisionCollider, part, part->ClosestPointOnBounds(Position()));
    info.damage = {.part = damage};
    victim->ApplyDamage(info);
}

// Shows blood on the body part that touches the blades.
void Spinner::OnTriggerBegin(const Contact& contact) {
    WeaponGeneral::OnTriggerBegin(contact);
    Ref<CharacterBase> character = contact.other->Object().GetAbove<CharacterBase>(false);
    if (!grip || !character || hitEffectsInCurrentFrame > maxEffectsPerHit) return;
    // Off until the next timed cut, so that limbs moving in and out of the blades don't set off a
    // hit each time.
    SetIsCollisionColliderEnabled(false);
    Cut(character, 0, contact.other);
    if (Ref<SceneObject> blueprint = rotateHitEffectBlueprint.GetAsset()) {
        constexpr float SECONDS = 5;
        const Vector3 point = contact.other->ClosestPointOnBounds(Position());
        // Attached to the body part, so the effect follows him while he is shaken.
        Ref<SceneObject> effect = Scene::Instantiate(blueprint, point, AngleOf(Flat(point - Position())) + 90,
                                                     &contact.other->Object());
        Scene::Destroy(effect, SECONDS);
        ++hitEffectsInCurrentFrame;
    }
    Sounds::PlayAudioWithKey("spinner_hit_character");
}

Ref<ICollidable> Spinner::Collided(CollisionInfo& info) {
    // While it is held, spins or serves a fatality, contacts are ignored. Otherwise the victim
    // pulled into it could break it.
    if (currentSpinnerState != SpinnerState::Flying && currentSpinnerState != SpinnerState::Falling)
        return {};
    if (Ref<CharacterBase> character = info.otherCollider->Object().GetAbove<CharacterBase>(false);
        character && character->IsFinishHim) {
        // Acts as if the player had tapped, which leads to StartFinishing once it is upright. The
        // base class never sees this hit.
        OnTapActivation();
        Object().SetPosition(info.position);
        return character;
    }
    Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
    Ref<Character> character = receiver.As<Character>();
    // Anything but a character or the ground leaves it whole.
    if (!character && !IsGround(receiver)) return receiver;
    if (character && CachedEmission()) {
        emission->EmitOnCollision(info.otherCollider->Position());
        emission->EmitOnHit(info.otherCollider->Position());
    }
    BreakUp();
    return receiver;
}

void Spinner::Disabled(bool forced) {
    // Let go before the base class disables the weapon, so the victim isn't held by a disabled
    // one.
    grip.LetGo();
    SetIsHumming(false);
    WeaponGeneral::Disabled(forced);
}
