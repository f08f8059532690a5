// Falling, lying and getting up.

#include "engine/core/Clock.h"
#include "engine/scene/Resources.h"
#include "engine/tween/Tween.h"
#include "game/IFatalityManager.h"
#include "game/Match.h"
#include "game/characters/Character.h"
#include "game/characters/CharacterAnimationCache.h"
#include "game/characters/CharacterBase.h"
#include "game/characters/CharacterDamageHandler.h"
#include "game/characters/CharacterEquipment.h"
#include "game/characters/Footwork.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/characters/Teams.h"
#include "game/characters/Tumble.h"
#include "game/world/CameraController.h"
#include "game/world/EffectsManager.h"
#include "game/world/Location.h"
#include "sound/Sounds.h"
#include "utils/Scheduler.h"

namespace {

constexpr float CHECK_PERIOD = 0.1f;      // seconds
constexpr int QUIET_CHECKS = 12;          // after so many in a row it has rested
constexpr float LONGEST_REST = 0.9f;      // then it gets up, moving or not
constexpr float LEAST_REST = 0.4f;        // after a landing
constexpr float LONGEST_TOPPLING = 1.7f;  // on the ground, and still not lying
constexpr float AIRBORNE_SECONDS = 0.2f;
constexpr float LONGEST_FALL = 5;                          // nobody gets up in the air, unless he never lands
constexpr float TOPPLING_SPEED = 150, HARD_LANDING = 700;  // units a second
constexpr float HARD_KNOCK = 350;
constexpr float DIP_SECONDS = 0.12f, MOST_DIP = 5;
constexpr float MOST_SPEED = 1100;  // of a whole body, in units a second
constexpr float FALLEN_OUT = -1000;
constexpr float JUMP_DEPTH = 500;

// Tells the fighter what its falling limbs touch.
class LimbObserver : public Component {
public:
    static void Describe(Class<LimbObserver>& c) { c.Extends<Component>(); }
    void OnContactBegin(const Contact& contact) override {
        if (character) character->RagdollCollideEnter(contact);
    }
    void OnContactStay(const Contact& contact) override {
        if (character) character->RagdollCollideStay(contact);
    }
    Ref<CharacterBase> character;
};

// A finishing scene may have taken it away, or hidden it: what falls then is no longer there.
bool IsTrunkSeen(const CharacterBase& fighter) {
    const Ref<Skeleton> puppet = fighter.SkeletonAnimation();
    return puppet->Object().IsActive() && !puppet->DrawnOn(puppet->Bone("body")).IsNothing();
}

// The trunk comes down: a thump, dust, and the picture dips. Of the heaviest that is half as much again.
void Land(const CharacterBase& fighter, Vector3 place, float speed) {
    if (!IsTrunkSeen(fighter)) return;
    const bool isHeavy = fighter.CharacterType() == CharacterType::BigPlumpy;
    const float weight = std::min(speed / HARD_LANDING, 1.f) * (isHeavy ? 1.5f : 1);
    Sounds::Play("character_hit_bones",
                 {.volume = std::min(0.5f + weight / 2, 1.f), .pitch = isHeavy ? 0.8f : 1, .place = place});
    fighter.RaiseDust(place, 1 + weight);
    if (Ref<Match> level = fighter.GetLevel(); level && level->CameraController)
        level->CameraController->ApplyShakeWithDuration(
            DIP_SECONDS, MOST_DIP * weight, CameraController::ShakeAxis::Vertical, DIP_SECONDS / 2);
}

// Blows that come at once add up: all together throw nobody out of the duel.
void KeepWithin(const SkeletonRagdoll& ragdoll, float mostSpeed) {
    Vector3 momentum(0);
    float mass = 0;
    for (const Ref<RigidBody>& limb : ragdoll.WholeRigidbodies()) {
        momentum += limb->Velocity() * limb->Mass();
        mass += limb->Mass();
    }
    const float speed = mass > 0 ? Length(momentum) / mass : 0;
    if (speed <= mostSpeed) return;
    const Vector3 excess = momentum / mass * (1 - mostSpeed / speed);
    for (const Ref<RigidBody>& limb : ragdoll.WholeRigidbodies())
        limb->SetVelocity(limb->Velocity() - excess);
}

// A torn-off head that can still be seen, and that nobody carries.
bool IsHeadAlone(const CharacterBase& fighter, const Ref<RigidBody>& part) {
    const Ref<Skeleton> puppet = fighter.SkeletonAnimation();
    return part && part->Name() == "head" && !part->Get<HingeJoint>() && !part->IsKinematic() &&
           puppet->Object().IsActive() && !puppet->DrawnOn(puppet->Bone("head")).IsNothing();
}

// All of his side, himself too.
const Teams::CharacterList& SideOf(const CharacterBase& one) {
    const Teams& teams = one.GetLevel()->teams;
    return teams.Team(teams.IsFirstTeamCharacter(&one) ? 1 : 2).characters;
}

// While he gets up; else 0.
float SecondsUntilHeStands(const CharacterBase& one) {
    constexpr float ON_HIS_FEET = 1.03f;
    const Ref<TrackEntry> clip = one.SkeletonAnimation()->Playing(CharacterAnimationCache::BODY_TRACK);
    const bool isRising = clip && clip->Animation() == "stand_up" && clip->time < ON_HIS_FEET;
    return isRising ? (ON_HIS_FEET - clip->time) / clip->speed : 0;
}

bool IsGround(const Contact& contact) {
    static const int GROUND = Physics::Layer("Ground");
    return contact.other && contact.other->Object().Layer() == GROUND;
}

}  // namespace

// ---------------------------------------------------------------- into the ragdoll

bool CharacterBase::IsInRagdoll() const {
    return ragdoll && ragdoll->IsActive();
}

void CharacterBase::ApplyCharacterRagdoll(bool restoreNeeded) {
    if (!ragdoll || ragdoll->IsActive()) return;
    IsAnimationPaused = false;
    AddPhysicsObserver();
    ragdoll->Activate();
    const int thing = skeletonAnimation->Slot("thing");
    if (skeletonAnimation->ShownInSlot(thing) == "threads")  // which let go of him
        skeletonAnimation->ShowInSlot(thing, "");
    isAboveGround = isTrunkDown = false;
    *tumble = {};
    timeAboveGround = Clock::STEP;  // 0 would mean that it has come down already
    if (restoreNeeded) OweGettingUp();
}

// Who waits to be finished off never gets up by himself.
void CharacterBase::OweGettingUp() {
    secondsDown = 0;
    if (IsFinishHim)
        rising.Stop();
    else if (level && !rising.IsRunning())
        rising = StartRoutine(LieAndRise());
}

void CharacterBase::AddPhysicsObserver() {
    if (!ragdoll) return;
    for (const Ref<RigidBody>& limb : ragdoll->GetRigidbodyArray())
        if (limb && !limb->Get<LimbObserver>()) limb->Object().Add<LimbObserver>()->character = this;
}

void CharacterBase::RagdollCollideEnter(const Contact& contact) {
    if (!IsGround(contact)) return;
    const float speed = Length(contact.relativeVelocity);
    if (std::abs(contact.relativeVelocity.y) > HARD_KNOCK && IsHeadAlone(*this, contact.OwnBody()))
        Sounds::Play("weapon_ground_soft", {.place = contact.point});
    if (speed > TOPPLING_SPEED && isTrunkDown && contact.OwnBody() == RootRigidBody())
        LandOnTrunk(contact.point, speed);  // once more
    if (!isAboveGround) return;
    if (speed > characterHitBonesVelocity && !IsDead()) PlayPainSound();
    timeAboveGround = 0;
    isAboveGround = false;
    secondsDown = std::min(secondsDown, LONGEST_REST - LEAST_REST);
    OnCharacterGroundCollided(this);
}

// He has come down when he lies on his trunk. A hand or the head may have been there before.
void CharacterBase::ComeDown() {
    const Ref<RigidBody> trunk = RootRigidBody();
    isTrunkDown = true;
    secondsDown = std::min(secondsDown, LONGEST_REST - LEAST_REST);
    LandOnTrunk(PositionOnFloor(trunk->Position().x), Length(trunk->Velocity()));
    tumble->End(*ragdoll);
}

void CharacterBase::LandOnTrunk(Vector3 place, float speed) {
    constexpr double SETTLES = 0.2;  // seconds: until then it is still the same fall
    if (Clock::GameTime() < lastLanding + SETTLES) return;
    lastLanding = Clock::GameTime();
    Land(*this, place, speed);
}

void CharacterBase::RaiseDust(Vector3 place, float size) const {
    constexpr float SECONDS = 1;
    if (!level) return;
    if (Ref<SceneObject> dust = EffectsManager::ShowAt(Resources::Blueprint("effects/Dust"), place, SECONDS))
        dust->SetLocalScale(size);
}

void CharacterBase::RagdollCollideStay(const Contact& contact) {
    if (IsGround(contact)) timeAboveGround = 0;
}

// ---------------------------------------------------------------- the watch over a fallen body

void CharacterBase::UpdateBody(float deltaTime) {
    if (isRigidbodySetToPause) StopRagdollDelayed();
    // The match steps the dead no more, and so the fire on them never goes out.
    if (damageHandler && IsDead() && !IsFinishHim) damageHandler->ReleaseTurn();
    Ref<RigidBody> root = RootRigidBody();
    if (!root) return;
    // The match no longer steps the pose of its dead, who may still be falling.
    if (IsInRagdoll() && level && level->teams.IsDeadBody(this)) skeletonAnimation->Step(0);
    const bool isPlayedWith = IsFinishHim && fatalityManager && fatalityManager->ActiveFatality();
    if (IsInRagdoll() && !isPlayedWith) KeepWithin(*ragdoll, MOST_SPEED);
    timeAboveGround += deltaTime;
    isAboveGround = timeAboveGround > AIRBORNE_SECONDS;
    if (IsInRagdoll() && !isTrunkDown && !ForceNotRestore) {
        SwerveFromComrades(deltaTime);
        constexpr float TOUCHING = 2 * Clock::STEP;
        const float ground = PositionOnFloor(root->Position().x).y;
        if (!IsDead()) tumble->TurnOver(*ragdoll, ground);
        if (tumble->Step(*ragdoll, ground, timeAboveGround < TOUCHING, deltaTime)) ComeDown();
    }
    if (!rising.IsRunning() && IsInRagdoll() && root->Position().y < FALLEN_OUT) StopRagdoll();
}

// Who flies with others, or over them, comes down at a place of his own.
void CharacterBase::SwerveFromComrades(float deltaTime) {
    constexpr float LYING_ROOM = 190, MOST_PUSH = 1500;  // units, units a second squared
    constexpr float SOON = 0.12f;                        // seconds: too late for it
    if (!level || !level->IsDuel() || ForceNotRestore || IsFinishHim) return;
    const float ground = PositionOnFloor(RootRigidBody()->Position().x).y,
                left = Tumble::SecondsUntilLanding(*ragdoll, ground);
    if (left < SOON) return;
    const float place = Tumble::LandingPlace(*ragdoll, ground);
    float push = 0, side = 1;  // of two who come down at one place, the first goes to the left
    for (const Ref<Character>& other : SideOf(*this)) {
        if (other.Get() == this) side = -1;
        if (other.Get() == this || !(other->IsInRagdoll() || other->IsDead())) continue;
        const bool isFlying = other->IsInRagdoll() && !other->isTrunkDown;
        const float away =
            place - (isFlying ? Tumble::LandingPlace(*other->ragdoll, ground) : other->BoyPosition().x);
        const float missing = std::max(LYING_ROOM - std::abs(away), 0.f) * (isFlying ? 0.5f : 1);
        push += std::copysign(missing, away != 0 ? away : side) / left;
    }
    const float most = MOST_PUSH * deltaTime;
    for (const Ref<RigidBody>& limb : ragdoll->WholeRigidbodies())
        limb->SetVelocity(limb->Velocity() + Vector3(std::clamp(push, -most, most), 0, 0));
}

// From the blow until he gets up, or stays down dead. Where sides take turns, the running one only waits
// until it is seen how he comes down: his own gets him up.
Routine CharacterBase::LieAndRise() {
    constexpr float LONGEST_TUMBLE = 3.5f, LOW = 120;  // seconds, units
    const double seen = Clock::GameTime() + LONGEST_TUMBLE;
    TurnAction action(level, this);
    for (int quietChecks = 0; true;) {
        co_await Seconds(CHECK_PERIOD);
        Ref<RigidBody> root = RootRigidBody();
        if (!root || ForceNotRestore) continue;
        secondsDown += CHECK_PERIOD;
        quietChecks = Length(root->Velocity()) <= restoreVelocityRoot ? quietChecks + 1 : 0;
        const bool isOut = level->IsKillDistance(this);
        if (isOut) {  // of the place, and of the duel
            CollisionInfo end;
            end.position = BodyPosition();
            const float left = health;
            SetHealth(0);
            ShowDamage(end, left - health);
        }
        // Who burns has rested enough when the fire is out.
        if (!IsDead() && damageHandler && damageHandler->IsPeriodicalDamageActive()) continue;

        const bool isLate = isAboveGround ? timeAboveGround > LONGEST_FALL
                                          : secondsDown > (isTrunkDown ? LONGEST_REST : LONGEST_TOPPLING);
        if (isOut || isLate || quietChecks >= QUIET_CHECKS) break;
        // Whoever has come down on somebody, or on a hedge, won't lie any better; nor who slides on and on.
        const bool isSliding =
            Clock::GameTime() >= seen && root->Position().y < PositionOnFloor(root->Position().x).y + LOW;
        const bool hasSettled = isTrunkDown || (!isAboveGround && secondsDown > LONGEST_REST) || isSliding;
        if (hasSettled && level->IsTurnable()) action.Release();
    }
    if (IsDead())
        StopRagdollDelayed();
    else
        Rise();
}

// ---------------------------------------------------------------- out of the ragdoll

void CharacterBase::StopRagdoll() {
    isRigidbodySetToPause = false;
    StopShock();
    if (!IsInRagdoll()) return;
    ragdoll->Deactivate();
    if (IsDead() && !IsFinishHim) IsAnimationPaused = true;
    ShiftCharacterRoot();
    SetColliders(false);
}

void CharacterBase::StopRagdollDelayed() {
    Ref<RigidBody> root = RootRigidBody();
    const bool isResting =
        root && timeAboveGround == 0 && Length(root->Velocity()) < minVelocityToRagdollPause;
    if (isResting)
        StopRagdoll();
    else
        isRigidbodySetToPause = IsInRagdoll();
}

// Brings the feet under the body, which stays where it lies.
void CharacterBase::ShiftCharacterRoot() {
    Ref<RigidBody> root = RootRigidBody();
    if (!root) return;
    const Vector3 old = Position();
    const Vector3 floor = PositionOnFloor(root->Position().x);
    Object().SetPosition({floor.x, floor.y, old.z});
    ragdoll->ApplyOffset(old - Position());
}

Vector3 CharacterBase::PositionOnFloor(float x) const {
    Ref<Location> location = level ? level->Location() : nullptr;
    return location ? location->GetPositionOnFloor(x) : Vector3(x, Position().y, 0);
}

void CharacterBase::SetColliders(bool enabled) {
    for (const Ref<Collider>& part : partsColliders)
        if (part) part->SetEnabled(enabled);
}

void CharacterBase::GetUp() {
    rising.Stop();
    Rise();
}

void CharacterBase::Rise() {
    OnGetUpStart(this);
    StopRagdoll();
    RemoveDriveIntoLegsWeapons();
    PlayStandUpAnimation();
    if (IsFinishHim) {
        SetColliders(true);
        if (IsUnderWater())
            JumpOutOfWater(level->teams.GetOriginPosition(Ref<CharacterBase>(this)).x);
        else if (level && level->teams.IsFatalityTarget(this))
            CarryTo(level->teams.PlaceOfHeld());
        AddAnimation(CharacterAnimationCache::BODY_TRACK, "finish_him", true);
    } else {
        Queue(CharacterAnimationCache::BODY_TRACK, animationCache->IdleVariant(), true);
        if (level) StepAside();
    }
    OnGetUpEnd(this);
}

// Moves a fighter who gets up out of the way of comrades who stand there already, or are about to, so that
// each can be seen, and out of their cover. At home there is room for everybody. Whoever was thrown too far
// away comes back to where all weapons reach the others.
void CharacterBase::StepAside() {
    constexpr float ELBOW_ROOM = 150, LEAST_ROOM = 120, REACH = 1800;
    const Ref<CharacterBase> self = this;
    std::vector<float> taken;
    for (const Ref<Character>& comrade : level->teams.IsFirstTeamCharacter(self)
                                             ? level->teams.AliveFirstCharacters()
                                             : level->teams.AliveSecondCharacters())
        if (comrade != self && !comrade->IsInRagdoll()) taken.push_back(comrade->NextPlace());
    for (const Rect& cover : level->Cover(level->teams.IsFirstTeamCharacter(self)))
        taken.push_back(cover.Center().x);
    auto isFree = [&](float x) {
        return std::none_of(taken.begin(), taken.end(),
                            [x](float other) { return std::abs(other - x) < LEAST_ROOM; });
    };
    const float others = level->teams.GetOriginPosition(!level->teams.IsFirstTeamCharacter(self)).x,
                start = std::clamp(Position().x, others - REACH, others + REACH);
    if (isFree(start)) {
        if (start != Position().x) CarryTo(start);
        return;
    }
    const Ref<Footwork> feet = Get<Footwork>();
    float nearest = feet && isFree(feet->Home()) ? feet->Home() : INFINITE;
    for (float other : taken)
        for (float x : {other - ELBOW_ROOM, other + ELBOW_ROOM})
            if (isFree(x) && std::abs(x - start) < std::abs(nearest - start)) nearest = x;
    CarryTo(nearest);
}

// Carries the fighter to a place while he gets up, on the threads that pull him up.
void CharacterBase::CarryTo(float x) {
    constexpr float HANGING_FROM = 0.5f, HANGING_UNTIL = 1;  // seconds of getting up
    const Vector3 start = Position(), end = PositionOnFloor(x);
    stepsTo = x;
    const Ref<TrackEntry> rising = skeletonAnimation->Playing(CharacterAnimationCache::BODY_TRACK);
    const float from = rising ? rising->time : HANGING_FROM, speed = rising ? rising->speed : 1;
    Tween::Run(this, (HANGING_UNTIL - HANGING_FROM) / speed,
               [this, start, end](float t) {
                   if (!IsInRagdoll())
                       Object().SetPosition({Lerp(start.x, end.x, t), Lerp(start.y, end.y, t), start.z});
               })
        .SetEase(Ease::InOutSine)
        .Delay((HANGING_FROM - from) / speed)
        .OnComplete([this] { stepsTo.reset(); });
}

bool CharacterBase::IsRising() const {
    return SecondsUntilHeStands(*this) > 0;
}

void CharacterBase::PlayStandUpAnimation() {
    constexpr float HASTE = 1.6f;                      // he is wanted
    constexpr float SECONDS_BETWEEN_COMRADES = 0.15f;  // who pulls them has two hands
    IsAnimationPaused = false;
    // The animation begins on the back. A fighter who lies on his face joins it where it sits: until then the
    // shorter way there could lead over his head.
    float lean = skeletonAnimation->BoneAngle(skeletonAnimation->Bone(BODY_BONE_NAME));
    if (skeletonAnimation->IsFlipped()) lean = 180 - lean;
    const bool isOnFace = AngleBetween(0, lean) < -45;
    Ref<TrackEntry> standUp = skeletonAnimation->Play(CharacterAnimationCache::BODY_TRACK, "stand_up", false);
    Sounds::Play("character_haul", {.place = Position()});
    if (!standUp) return;
    if (isOnFace) {
        standUp->time = 0.46f;
        standUp->blendTime = 0.3f;
    }
    standUp->speed = HASTE;
    const float soonest = SecondsUntilHeStands(*this);
    float seconds = soonest;
    if (level)
        for (const Ref<Character>& comrade : SideOf(*this))
            if (comrade && comrade.Get() != this && comrade->IsRising())
                seconds = std::max(seconds, SecondsUntilHeStands(*comrade) + SECONDS_BETWEEN_COMRADES);
    standUp->speed *= soonest / seconds;
}

void CharacterBase::JumpOutOfWater(float targetX) {
    const Vector3 end = PositionOnFloor(targetX);
    const Vector3 start = end - Vector3(0, JUMP_DEPTH, 0);
    const JumpingOutOfWaterSettings& jump = jumpingOutOfWaterSettings;
    Object().SetPosition(start);
    Tween::To(
        this, jump.duration, [this](Vector3 place) { Object().SetPosition(glm::round(place)); }, start, end)
        .SetEase(jump.ease)
        .OnComplete([] { OnJumpingOutOfWaterEnd(); });
    Later(this, jump.delayBeforeSplash, [end] { OnJumpingOtOfWaterSplash(end); });
}

// ---------------------------------------------------------------- up again for a finishing scene, silently

void CharacterBase::StandUpForFinishing() {
    rising.Stop();
    StopRagdoll();
}

void CharacterBase::RestoreActionFatality() {
    RemoveDriveIntoLegsWeapons();
    RestoreLumberBrutality();
}

void CharacterBase::RestoreBurningBall() {
    StandUpForFinishing();
    IsAnimationPaused = false;
    Play(CharacterAnimationCache::BODY_TRACK, "ball_catch", false);
    Queue(CharacterAnimationCache::BODY_TRACK, "ball_panic", true);
}

void CharacterBase::RestoreLumberBrutality() {
    StandUpForFinishing();
    PlayStandUpAnimation();
    AddAnimation(CharacterAnimationCache::BODY_TRACK, "finish_him", true);
}

// ---------------------------------------------------------------- stuck weapons

void CharacterBase::AddDriveIntoWeapon(const Ref<CharacterEquipment>& weapon) {
    drivenIntoWeapons.push_back(weapon);
    if (int(drivenIntoWeapons.size()) <= drivenIntoWeaponsCacheSize) return;
    Ref<CharacterEquipment> oldest = drivenIntoWeapons.front();
    drivenIntoWeapons.erase(drivenIntoWeapons.begin());
    if (oldest) oldest->RemoveFromCharacter();
}

void CharacterBase::AddDriveIntoLegsWeapon(const Ref<CharacterEquipment>& weapon) {
    drivenIntoLegsWeapons.push_back(weapon);
}

void CharacterBase::RemoveDriveIntoWeapon(const Ref<CharacterEquipment>& weapon) {
    std::erase(drivenIntoWeapons, weapon);
}

static void TakeOut(std::vector<Ref<CharacterEquipment>>& weapons) {
    for (const Ref<CharacterEquipment>& weapon : std::exchange(weapons, {}))
        if (weapon) weapon->RemoveFromCharacter();
}
void CharacterBase::RemoveAllDriveIntoWeapon() {
    TakeOut(drivenIntoWeapons);
}
void CharacterBase::RemoveDriveIntoLegsWeapons() {
    TakeOut(drivenIntoLegsWeapons);
}
