#include "game/characters/Fall.h"

#include "engine/core/Clock.h"
#include "game/IFatalityManager.h"
#include "game/Match.h"
#include "game/TurnAction.h"
#include "game/characters/Character.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/characters/Teams.h"
#include "game/world/CameraController.h"
#include "sound/Sounds.h"

namespace {

constexpr float LEAST_FALL = 0.9f;   // seconds from the hit to getting up, at least: long enough for a laugh
constexpr float LEAST_REST = 0.35f;  // seconds on the ground, at least
constexpr float AIRBORNE_SECONDS = 0.2f;
constexpr float LONGEST_FALL = 5;  // seconds; then he gets up even in the air
constexpr float TOPPLING_SPEED = 150, HARD_LANDING = 700, AUDIBLE_KNOCK = 350;  // units per second
constexpr float SHAKE_SECONDS = 0.12f, MOST_SHAKE = 5;
constexpr float MOST_SPEED = 1100;  // of the whole body, in units per second

class LimbObserver : public Component {
public:
    static void Describe(Class<LimbObserver>& c) { c.Extends<Component>(); }
    void OnContactBegin(const Contact& contact) override {
        if (character) character->fall.RagdollCollideEnter(contact);
    }
    void OnContactStay(const Contact& contact) override {
        if (character) character->fall.RagdollCollideStay(contact);
    }
    Ref<CharacterBase> character;
};

// False if a finishing scene has removed or hidden that body part: then its landing is neither seen nor
// heard.
bool IsSeen(const CharacterBase& fighter, const char* part) {
    const Ref<Skeleton> puppet = fighter.SkeletonAnimation();
    return puppet->Object().IsActive() && !puppet->BoneBounds(puppet->Bone(part)).IsNothing();
}

// Limits the speed of the whole body: hits at the same moment add up, and would throw the fighter out of the
// duel.
void LimitSpeed(const SkeletonRagdoll& ragdoll, float mostSpeed) {
    Vector3 momentum(0);
    float mass = 0;
    for (const Ref<RigidBody>& limb : ragdoll.AttachedRigidbodies()) {
        momentum += limb->Velocity() * limb->Mass();
        mass += limb->Mass();
    }
    const float speed = mass > 0 ? Length(momentum) / mass : 0;
    if (speed <= mostSpeed) return;
    const Vector3 excess = momentum / mass * (1 - mostSpeed / speed);
    for (const Ref<RigidBody>& limb : ragdoll.AttachedRigidbodies())
        limb->SetVelocity(limb->Velocity() - excess);
}

bool IsGround(const Contact& contact) {
    static const int GROUND = Physics::Layer("Ground");
    return contact.other && contact.other->Object().Layer() == GROUND;
}

}  // namespace

void Fall::Begin() {
    for (const Ref<RigidBody>& limb : fighter.Ragdoll()->GetRigidbodyArray())
        if (limb && !limb->Get<LimbObserver>()) limb->Object().Add<LimbObserver>()->character = &fighter;
    isAboveGround = isTrunkDown = false;
    tumble = {};
    seconds = 0;
    timeAboveGround = Clock::STEP;  // 0 would count as having landed
}

void Fall::BeThrown(const Throw& how) {
    isTrunkDown = false;
    tumble.Begin(*fighter.Ragdoll(), how, Floor());
}

float Fall::Floor() const {
    return fighter.PositionOnFloor(fighter.RootRigidBody()->Position().x).y;
}

// ---------------------------------------------------------------- ground contacts

void Fall::RagdollCollideEnter(const Contact& contact) {
    if (!IsGround(contact)) return;
    const float speed = Length(contact.relativeVelocity);
    const Ref<RigidBody> part = contact.OwnBody();
    // A torn-off head makes a sound when it hits the ground, unless something carries it.
    if (std::abs(contact.relativeVelocity.y) > AUDIBLE_KNOCK && part == fighter.HeadRigidBody() &&
        !part->Get<HingeJoint>() && !part->IsKinematic() && IsSeen(fighter, "head"))
        Sounds::Play("weapon_ground_soft", {.place = contact.point});
    if (speed > TOPPLING_SPEED && isTrunkDown && part == fighter.RootRigidBody())
        PlayImpact(contact.point, speed);  // the trunk lands again after a bounce
    if (!isAboveGround) return;
    if (!fighter.IsDead()) fighter.PlayPainSound();
    timeAboveGround = 0;
    isAboveGround = false;
    ExtendRest();
    CharacterBase::OnCharacterGroundCollided(&fighter);
}

void Fall::RagdollCollideStay(const Contact& contact) {
    if (IsGround(contact)) timeAboveGround = 0;
}

// The fighter has landed: the trunk lies on the ground. A hand or the head may have touched it earlier.
void Fall::Land() {
    const Ref<RigidBody> trunk = fighter.RootRigidBody();
    isTrunkDown = true;
    ExtendRest();
    PlayImpact(fighter.PositionOnFloor(trunk->Position().x), Length(trunk->Velocity()));
    tumble.End(*fighter.Ragdoll());
}

// Plays a thump, raises dust and shakes the camera vertically; 1.5 times as strong for the heaviest fighters.
void Fall::PlayImpact(Vector3 place, float speed) {
    constexpr double SETTLES = 0.2;  // seconds after a landing in which contacts still belong to it
    if (Clock::GameTime() < lastLanding + SETTLES) return;
    lastLanding = Clock::GameTime();
    if (!IsSeen(fighter, "body")) return;
    const bool isHeavy = fighter.CharacterType() == CharacterType::BigPlumpy;
    const float weight = std::min(speed / HARD_LANDING, 1.f) * (isHeavy ? 1.5f : 1);
    Sounds::Play("character_hit_bones",
                 {.volume = std::min(0.5f + weight / 2, 1.f), .pitch = isHeavy ? 0.8f : 1, .place = place});
    fighter.RaiseDust(place, 1 + weight);
    if (Ref<Match> level = fighter.GetLevel(); level && level->CameraController)
        level->CameraController->ApplyShakeWithDuration(
            SHAKE_SECONDS, MOST_SHAKE * weight, CameraController::ShakeAxis::Vertical, SHAKE_SECONDS / 2);
}

// ---------------------------------------------------------------- in the air

void Fall::Step(float deltaTime) {
    timeAboveGround += deltaTime;
    isAboveGround = timeAboveGround > AIRBORNE_SECONDS;
    if (!fighter.IsInRagdoll()) return;
    const SkeletonRagdoll& ragdoll = *fighter.Ragdoll();
    const Ref<IFatalityManager> finishing = fighter.FatalityManager();
    const bool isInFinishingScene = fighter.IsFinishHim && finishing && finishing->ActiveFatality();
    if (!isInFinishingScene) LimitSpeed(ragdoll, MOST_SPEED);
    if (isTrunkDown || fighter.ForceNotRestore) return;
    SwerveFromComrades(deltaTime);
    constexpr float TOUCHING = 2 * Clock::STEP;
    if (!fighter.IsDead()) tumble.TurnOver(ragdoll, Floor());
    if (tumble.Step(ragdoll, Floor(), timeAboveGround < TOUCHING, deltaTime)) Land();
}

// Pushes a falling fighter aside, so that he doesn't land on a comrade.
void Fall::SwerveFromComrades(float deltaTime) {
    constexpr float LYING_ROOM = 190, MOST_PUSH = 1500;  // units; units per second squared
    constexpr float SOON = 0.12f;                        // seconds before landing: too late to push
    const Ref<Match> level = fighter.GetLevel();
    if (!level || !level->IsDuel() || fighter.IsFinishHim) return;
    const SkeletonRagdoll& ragdoll = *fighter.Ragdoll();
    const float floor = Floor(), left = Tumble::SecondsUntilLanding(ragdoll, floor);
    if (left < SOON) return;
    const float place = Tumble::LandingX(ragdoll, floor);
    float push = 0, side = 1;  // if two would land on the same spot, the first goes left
    for (const Ref<Character>& other : level->teams.TeamMembersOf(&fighter)) {
        if (other.Get() == &fighter) side = -1;
        if (other.Get() == &fighter || !(other->IsInRagdoll() || other->IsDead())) continue;
        const bool isFlying = other->IsInRagdoll() && !other->fall.isTrunkDown;
        const float away =
            place - (isFlying ? Tumble::LandingX(*other->Ragdoll(), floor) : other->BoyPosition().x);
        const float missing = std::max(LYING_ROOM - std::abs(away), 0.f) * (isFlying ? 0.5f : 1);
        push += std::copysign(missing, away != 0 ? away : side) / left;
    }
    const float most = MOST_PUSH * deltaTime;
    for (const Ref<RigidBody>& limb : ragdoll.AttachedRigidbodies())
        limb->SetVelocity(limb->Velocity() + Vector3(std::clamp(push, -most, most), 0, 0));
}

// ---------------------------------------------------------------- until getting up

// From now on, the fighter lies for at least LEAST_REST seconds.
void Fall::ExtendRest() {
    seconds = std::min(seconds, LEAST_FALL - LEAST_REST);
}

// A fighter who waits to be finished off gets up only when his turn begins.
void Fall::ScheduleGettingUp() {
    ExtendRest();
    if (fighter.IsFinishHim)
        gettingUp.Stop();
    else if (fighter.GetLevel() && !gettingUp.IsRunning())
        gettingUp = fighter.StartRoutine(LieAndRise());
}

// The turn waits until the fighter gets up, or lies dead. In multiplayer, the device that runs the simulation
// decides when he gets up.
Routine Fall::LieAndRise() {
    const Ref<Match> level = fighter.GetLevel();
    TurnAction action(level, &fighter);
    while (true) {
        co_await NextPhysicsStep();
        const bool isDecidedElsewhere = !fighter.IsDead() && level->IsMultiplayerSecondaryPlayer();
        if (fighter.ForceNotRestore || isDecidedElsewhere) continue;
        seconds += Clock::STEP;
        if (level->IsKillDistance(&fighter)) {  // thrown out of the duel: he dies
            CollisionInfo end;
            end.position = fighter.BodyPosition();
            const float left = fighter.Health();
            fighter.SetHealth(0);
            fighter.ShowDamage(end, left - fighter.Health());
            break;
        }
        // A burning fighter gets up when the fire is out.
        if (!fighter.IsDead() && fighter.HasPeriodicalDamage()) continue;

        const bool isDown = isTrunkDown || Length(fighter.RootRigidBody()->Velocity()) <= restoreVelocityRoot;
        if (seconds > (isDown && !isAboveGround ? LEAST_FALL : LONGEST_FALL)) break;
        if (fighter.IsDead() && isTrunkDown) action.Release();
    }
    if (fighter.IsDead())
        fighter.StopRagdollDelayed();
    else
        fighter.GetUp();
}
