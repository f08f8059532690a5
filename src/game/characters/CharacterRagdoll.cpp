// How a fighter becomes a ragdoll, and how and where he gets up again. The fall in between is in Fall.cpp.

#include "engine/scene/Resources.h"
#include "engine/tween/Tween.h"
#include "game/Match.h"
#include "game/characters/Character.h"
#include "game/characters/CharacterAnimationCache.h"
#include "game/characters/CharacterBase.h"
#include "game/characters/CharacterDamageHandler.h"
#include "game/characters/Footwork.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/characters/Teams.h"
#include "game/world/EffectsManager.h"
#include "game/world/Location.h"
#include "sound/Sounds.h"
#include "utils/Scheduler.h"

namespace {

constexpr float FALLEN_OUT = -1000;  // height in units; a body below it has fallen out of the location
constexpr float JUMP_DEPTH = 500;    // units below the ground where a jump out of the water begins

// 0 if the fighter isn't getting up.
float SecondsUntilHeStands(const CharacterBase& one) {
    constexpr float ON_HIS_FEET = 1.03f;  // seconds into the animation
    const Ref<TrackEntry> clip = one.SkeletonAnimation()->Playing(CharacterAnimationCache::BODY_TRACK);
    const bool isRising = clip && clip->Animation() == "stand_up" && clip->time < ON_HIS_FEET;
    return isRising ? (ON_HIS_FEET - clip->time) / clip->speed : 0;
}

}  // namespace

// ---------------------------------------------------------------- into the ragdoll

bool CharacterBase::IsInRagdoll() const {
    return ragdoll && ragdoll->IsActive();
}

void CharacterBase::ApplyCharacterRagdoll(bool restoreNeeded) {
    if (!ragdoll || ragdoll->IsActive() || ice.IsEncasing()) return;
    IsAnimationPaused = false;
    fall.Begin();
    ragdoll->Activate();
    const int thing = skeletonAnimation->Slot("thing");
    if (skeletonAnimation->ShownInSlot(thing) == "threads")  // hides the threads that were pulling him up
        skeletonAnimation->ShowInSlot(thing, "");
    if (restoreNeeded) fall.ScheduleGettingUp();
}

void CharacterBase::RaiseDust(Vector3 place, float size) const {
    constexpr float SECONDS = 1;
    if (!level) return;
    if (Ref<SceneObject> dust = EffectsManager::ShowAt(Resources::Blueprint("effects/Dust"), place, SECONDS))
        dust->SetLocalScale(size);
}

void CharacterBase::UpdateBody(float deltaTime) {
    ShadeTheDead();
    if (isRigidbodySetToPause) StopRagdollDelayed();
    // The match no longer updates the dead, so a fire on them never ends: the turn mustn't wait for it.
    if (damageHandler && IsDead() && !IsFinishHim) damageHandler->ReleaseTurn();
    Ref<RigidBody> root = RootRigidBody();
    if (!root) return;
    // The match no longer steps the pose of its dead, who may still be falling.
    if (IsInRagdoll() && level && level->teams.IsDeadBody(this)) skeletonAnimation->Step(0);
    fall.Step(deltaTime);
    if (!fall.IsGettingUpScheduled() && IsInRagdoll() && root->Position().y < FALLEN_OUT) StopRagdoll();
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
        root && fall.IsTouchingGround() && Length(root->Velocity()) < minVelocityToRagdollPause;
    if (isResting)
        StopRagdoll();
    else
        isRigidbodySetToPause = IsInRagdoll();
}

// Moves the object under the body, which stays where it lies.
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

// Returns the nearest x with room to stand: away from the team's cover, and from comrades who stand there or
// are about to, so that each can be seen. The fighter's home place is considered too. If he was thrown too
// far, he comes back to within reach of all weapons. A newcomer also leaves his comrades' home places free,
// isn't moved closer to the opponents, and stands at least LEAST_WAY away from them, so that explosions there
// don't hit him.
float CharacterBase::FindFreeX(bool isNewcomer) const {
    constexpr float ELBOW_ROOM = 150, LEAST_ROOM = 120, LEAST_WAY = 300;
    const bool isFirst = level->teams.IsFirstTeamCharacter(this);
    std::vector<float> taken;
    for (const Ref<Character>& comrade : level->teams.TeamMembersOf(this)) {
        if (comrade.Get() == this || comrade->IsDead() || comrade->IsInRagdoll()) continue;
        taken.push_back(comrade->DestinationX());
        if (const Ref<Footwork> feet = comrade->Get<Footwork>(); feet && isNewcomer)
            taken.push_back(feet->Home());
    }
    for (const Rect& cover : level->Cover(isFirst))  // each takes the room of two fighters
        for (float share : {0.35f, 0.65f}) taken.push_back(Lerp(cover.min.x, cover.max.x, share));
    auto isFree = [&](float x) {
        return std::none_of(taken.begin(), taken.end(),
                            [x](float other) { return std::abs(other - x) < LEAST_ROOM; });
    };
    // If there is a victim to finish off, the distance doesn't matter: he is carried to the winner.
    const float reach = level->teams.fatalityTarget ? INFINITE : Teams::REACH;
    const float opponentX = level->teams.NearestOpponentX(*this);
    float start = std::clamp(Position().x, opponentX - reach, opponentX + reach);
    if (isNewcomer)
        start = isFirst ? std::min(start, opponentX - LEAST_WAY) : std::max(start, opponentX + LEAST_WAY);
    if (isFree(start)) return start;
    const float leastWay = isNewcomer ? std::abs(opponentX - start) : 0;  // minimum distance to the opponents
    const Ref<Footwork> feet = Get<Footwork>();
    float nearest = feet && !isNewcomer && isFree(feet->Home()) ? feet->Home() : INFINITE;
    for (float other : taken)
        for (float x : {other - ELBOW_ROOM, other + ELBOW_ROOM})
            if (isFree(x) && std::abs(opponentX - x) >= leastWay &&
                std::abs(x - start) < std::abs(nearest - start))
                nearest = x;
    return nearest;
}

void CharacterBase::GetUp() {
    fall.CancelGettingUp();
    OnGetUpStart(this);
    StopRagdoll();
    stuck.DropFromLegs();
    PlayStandUpAnimation();
    if (IsFinishHim) {
        SetColliders(true);
        if (IsUnderWater())
            JumpOutOfWater(level->teams.FatalityTargetX());
        else if (level && level->teams.IsFatalityTarget(this))
            CarryTo(level->teams.FatalityTargetX());
        AddAnimation(CharacterAnimationCache::BODY_TRACK, "finish_him", true);
    } else {
        Queue(CharacterAnimationCache::BODY_TRACK, animationCache->IdleVariant(), true);
        if (const float place = level ? FindFreeX() : Position().x; place != Position().x) CarryTo(place);
    }
    OnGetUpEnd(this);
}

// Moves the fighter to a place while the threads pull him to his feet.
void CharacterBase::CarryTo(float x) {
    constexpr float HANGING_FROM = 0.5f, HANGING_UNTIL = 1;  // seconds into the animation
    const Vector3 start = Position(), end = PositionOnFloor(x);
    destinationX = x;
    const Ref<TrackEntry> rising = skeletonAnimation->Playing(CharacterAnimationCache::BODY_TRACK);
    const float from = rising ? rising->time : HANGING_FROM, speed = rising ? rising->speed : 1;
    Tween::Run(this, (HANGING_UNTIL - HANGING_FROM) / speed,
               [this, start, end](float t) {
                   if (!IsInRagdoll())
                       Object().SetPosition({Lerp(start.x, end.x, t), Lerp(start.y, end.y, t), start.z});
               })
        .SetEase(Ease::InOutSine)
        .Delay((HANGING_FROM - from) / speed)
        .OnComplete([this] { destinationX.reset(); });
}

bool CharacterBase::IsGettingUp() const {
    return SecondsUntilHeStands(*this) > 0;
}

void CharacterBase::PlayStandUpAnimation() {
    constexpr float HASTE = 1.6f;                      // playback speed
    constexpr float SECONDS_BETWEEN_COMRADES = 0.15f;  // not all at once: the puppeteer has only two hands
    IsAnimationPaused = false;
    // The animation begins with the fighter on his back. If he lies on his face, it starts later, where he
    // already sits up: blending into its beginning could turn him over his head.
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
        for (const Ref<Character>& comrade : level->teams.TeamMembersOf(this))
            if (comrade && comrade.Get() != this && comrade->IsGettingUp())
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

// -------------------------------------------------------- getting up for a finishing scene, without events

void CharacterBase::RestoreActionFatality() {
    stuck.DropFromLegs();
    RestoreLumberBrutality();
}

void CharacterBase::RestoreBurningBall() {
    fall.CancelGettingUp();
    StopRagdoll();
    IsAnimationPaused = false;
    Play(CharacterAnimationCache::BODY_TRACK, "ball_catch", false);
    Queue(CharacterAnimationCache::BODY_TRACK, "ball_panic", true);
}

void CharacterBase::RestoreLumberBrutality() {
    fall.CancelGettingUp();
    StopRagdoll();
    PlayStandUpAnimation();
    AddAnimation(CharacterAnimationCache::BODY_TRACK, "finish_him", true);
}
