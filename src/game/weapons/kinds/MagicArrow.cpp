/*
 * An arrow that a tap turns into a trap for the nearest fighter in a duel. OnTapActivation picks
 * one of three ways: no victim, and it explodes; a victim in his finishing state, and he gets an
 * explosion; otherwise Grab starts the attack. UpdatePhysicalWeapon then steps through Whirl, Rise
 * and Fall, moving the victim by setting the velocities of the bodies held by grip.
 * CharacterOnGround deals the damage and cleans up. The arrow stays alive but shrunk to nothing
 * all the while, since it owns the hole, the grip and the turn's action.
 */
#include "engine/scene/Resources.h"
#include "game/Match.h"
#include "game/characters/Character.h"
#include "game/weapons/ExplodeComponent.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/weapons/kinds/VictimGrip.h"
#include "game/world/CameraController.h"
#include "game/world/EffectType.h"
#include "game/world/EffectsManager.h"
#include "game/world/Location.h"
#include "sound/Sounds.h"

// A tap turns the arrow into a hole in the air. The hole catches the nearest fighter in reach, whirls him
// round, lifts him and slams him down.
class MagicArrow : public WeaponGeneral {
public:
    FIELDS(MagicArrow, WeaponGeneral, rotationTime, activationRadius, rotationVelocity, bodyRotationVelocity,
           pushDownForce, weaponCollider, groundCollisionDamage, velocityPerTurnMoveCharacterUp,
           velocityMoveCharacterUp)
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void OnTapActivation() override;
    void OnEnable() override;
    void OnDestroy() override;

protected:
    void UpdatePhysicalWeapon(float deltaTime) override;
    void CheckDisablePhysicalWeapon(float, bool) override {}

private:
    enum class AttackPhase { None, Whirl, Rise, Fall };
    void OpenHole();
    void VanishIntoHole();
    void Grab(const Ref<CharacterBase>& victim);
    void Whirl(float deltaTime);
    void Rise();
    void CharacterOnGround(CharacterBase* character);

    float rotationTime = 0, activationRadius = 0;
    float rotationVelocity = 0;      // of the victim around the hole, radians per second
    float bodyRotationVelocity = 0;  // of the victim about his own centre, degrees per second
    float pushDownForce = 0;         // units per second
    Ref<Collider> weaponCollider;
    float groundCollisionDamage = 10;
    float velocityPerTurnMoveCharacterUp = 0, velocityMoveCharacterUp = 0;

    AttackPhase attackPhase = AttackPhase::None;
    VictimGrip grip;
    Ref<CharacterBase> fallen;  // the victim, while he falls to the ground
    // currentRotationTime times the whirl and, started afresh, the fall. The angle is in radians,
    // and centriperalVelocity is how many units per second the radius shrinks.
    float currentRotationTime = 0, rotationRadius = 0, rotationAngle = 0, centriperalVelocity = 0;
    Ref<SceneObject> holeEffect;
    TurnAction pendingAction;
};

REGISTER(MagicArrow)

void MagicArrow::OnEnable() {
    WeaponGeneral::OnEnable();
    // The event isn't tied to one victim, so CharacterOnGround has to sort out whom it concerns.
    Subscribe(CharacterBase::OnCharacterGroundCollided, &MagicArrow::CharacterOnGround);
}

void MagicArrow::OnDestroy() {
    WeaponGeneral::OnDestroy();
    // The arrow may go in the middle of an attack, so the victim, the action and the hole are
    // given up here too. The hole hangs under the level's effects and would not go with the arrow.
    grip.LetGo();
    pendingAction.Release();
    Scene::Destroy(holeEffect);
}

Ref<ICollidable> MagicArrow::Collided(CollisionInfo& info) {
    if (!isActivated) info.fatalityActvationType = FatalityActivationType::Collision;
    Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
    if (!receiver) return {};
    RemoveTapActivations();
    if (receiver.As<CharacterBase>()) Sounds::PlayAudioWithKey("card_activation");
    return receiver;
}

void MagicArrow::OnTapActivation() {
    // A tap during an attack is ignored, or a second grab would overwrite the first.
    if (!IsActive() || attackPhase != AttackPhase::None) return;
    Ref<CharacterBase> victim;
    // Outside a duel nobody is looked for, so the arrow vanishes with an explosion.
    if (level->IsDuel()) victim = NearestVictim(*level, Position(), activationRadius, shootingCharacter);
    if (!victim) {
        VanishIntoHole();
    } else if (victim->IsFinishHim) {
        ExplosionInfo explosion;
        explosion.position = Position();
        explosion.radius = activationRadius;
        explosion.weaponType = weaponType;
        victim->ApplyExplosionForce(explosion);
        Remove();
    } else {
        Grab(victim);
    }
    Sounds::PlayAudioWithKey("alien_probe_idle");
    Sounds::PlayAudioWithKey("magic_arrow_activation_1");
}

void MagicArrow::OpenHole() {
    // Hides the arrow without removing it, as it still has to run the attack or wait for the hole
    // to close.
    Object().SetLocalScale(0);
    if (weaponCollider) weaponCollider->SetEnabled(false);
    holeEffect = EffectsManager::Instance()->CreateEffect(EffectType::WeaponMagicArrowHoleActivation,
                                                          level->FXsTransform());
    if (holeEffect) holeEffect->SetPosition(Position());
}

// Called if there is no victim in reach: the arrow explodes instead.
void MagicArrow::VanishIntoHole() {
    constexpr float SECONDS_OF_HOLE = 3;
    OpenHole();
    if (Ref<ExplodeComponent> bomb = Get<ExplodeComponent>())
        bomb->Explode(*this, level, {.withDestroy = false});
    Disabled(false);
    // OnDestroy takes the hole away, so the arrow waits three seconds to keep it open.
    StartRoutine([this]() -> Routine {
        co_await Seconds(SECONDS_OF_HOLE);
        Remove();
    });
}

void MagicArrow::Grab(const Ref<CharacterBase>& victim) {
    pendingAction = TurnAction(level, this);
    OpenHole();
    Disabled(true);
    grip.Take(victim, false);
    // The code below, and each later step, takes the first body as the victim's middle.
    if (grip.Bodies().empty()) return Remove();
    const Vector3 away = grip.Bodies()[0]->Position() - Position();
    rotationRadius = Length(Flat(away));
    rotationAngle = std::atan2(away.y, away.x);
    // The radius reaches zero just as the whirl ends: 300 units over 1.5 seconds shrink by 200 a
    // second. rotationTime must not be zero for this to have a meaning.
    centriperalVelocity = rotationRadius / rotationTime;
    currentRotationTime = 0;
    attackPhase = AttackPhase::Whirl;
}

void MagicArrow::UpdatePhysicalWeapon(float deltaTime) {
    // If no landing is reported within this time it is brought about by hand, so the turn can't
    // hang.
    constexpr float LONGEST_FALL = 3;  // seconds
    if (attackPhase == AttackPhase::None) return WeaponGeneral::UpdatePhysicalWeapon(deltaTime);
    // The fall is left out because Rise has already let go of the grip.
    if (attackPhase != AttackPhase::Fall && (!grip || !grip.Bodies()[0]))
        return Remove();  // the victim's body no longer exists
    currentRotationTime += deltaTime;
    if (attackPhase == AttackPhase::Whirl)
        Whirl(deltaTime);
    else if (attackPhase == AttackPhase::Rise)
        Rise();
    else if (currentRotationTime > LONGEST_FALL)  // the victim lies on the ground already, or has got up
        fallen ? CharacterOnGround(fallen.Get()) : Remove();
}

void MagicArrow::Whirl(float deltaTime) {
    if (currentRotationTime >= rotationTime) {
        // Rise measures upward speed, so it has to start from rest and not from what the whirl
        // left over.
        grip.SetVelocity(Vector3(0));
        attackPhase = AttackPhase::Rise;
        return;
    }
    rotationRadius = std::max(rotationRadius - centriperalVelocity * deltaTime, 0.f);
    rotationAngle += rotationVelocity * deltaTime;
    constexpr float ROOM_FOR_HEAD = 130;  // above the ground
    Vector3 target =
        Position() + rotationRadius * Vector3(std::cos(rotationAngle), std::sin(rotationAngle), 0);
    // With the floor at 0 the target never sinks below 130, so the lower part of the circle is
    // flattened.
    target.y = std::max(target.y, level->Location()->GetPositionOnFloor(target.x).y + ROOM_FOR_HEAD);
    constexpr float FLUNG_OUT = 4;  // speed at which the limbs are flung out, per unit of distance
    // Limits the speed, as an explosion may have thrown the victim far away.
    const float fastest = rotationVelocity * activationRadius;
    // Aims to reach the target within one step, up to the limit. With rotationVelocity 10 and
    // activationRadius 300 the limit is 3000: a needed speed of 6000 is halved, one of 2000 is
    // kept. The inner max avoids dividing by zero when he is already there.
    const Vector3 middle = grip.Bodies()[0]->Position(), way = (target - middle) / deltaTime,
                  speed = way * std::min(1.f, fastest / std::max(Length(way), 1.f));
    const float spin = ToRadians(bodyRotationVelocity);
    for (const Ref<RigidBody>& body : grip.Bodies()) {
        if (!body) continue;
        const Vector3 away = body->Position() - middle;
        // Shared speed, plus the turn about the middle, plus an outward push. A limb at (10, 0)
        // with spin 2 gets (0, 20) from the turn and (40, 0) from the push. For the first body
        // away is zero, so it just follows the target.
        body->SetVelocity(speed + spin * Vector3(-away.y, away.x, 0) + FLUNG_OUT * away);
        body->SetSpin(spin);
    }
}

void MagicArrow::Rise() {
    // Adds a fixed amount per step, whatever the step's length. Leaving gravity aside, 50 a step
    // with a limit of 400 takes nine steps to 450, and the tenth starts the fall. The amount must
    // be positive, or the rise would not end.
    if (grip.Bodies()[0]->Velocity().y <= velocityMoveCharacterUp) {
        for (const Ref<RigidBody>& body : grip.Bodies())
            if (body) body->SetVelocity(body->Velocity() + Vector3(0, velocityPerTurnMoveCharacterUp, 0));
        return;
    }
    // The victim is noted and thrown down while the grip still holds him; after LetGo it can't be
    // used for either.
    fallen = grip.Character();
    grip.SetVelocity({0, -pushDownForce, 0});
    grip.LetGo();
    currentRotationTime = 0;
    attackPhase = AttackPhase::Fall;
}

void MagicArrow::CharacterOnGround(CharacterBase* character) {
    // Other fighters landing, or this one touching the ground during the whirl, don't count.
    if (attackPhase != AttackPhase::Fall || fallen != character) return;
    // Reset before the damage is dealt, so another landing report can't hurt him twice.
    attackPhase = AttackPhase::None;
    CollisionInfo info;
    info.shootingCharacter = shootingCharacter;
    info.fatality = weaponType;
    info.boneName = CharacterBase::BODY_BONE_NAME;
    info.damage.part = groundCollisionDamage;
    // No weapon collider touched him, so one of his own colliders and his body's position describe
    // the hit.
    info.otherCollider = character->Object().GetBelow<Collider>();
    info.position = character->BoyPosition();
    character->ApplyDamage(info);
    level->CameraController->ApplyShakeWithDuration(0.3f, 10);
    Sounds::PlayAudioWithKey("magic_arrow_activation_2");
    Scene::Destroy(holeEffect);
    pendingAction.Release();
    Remove();
}
