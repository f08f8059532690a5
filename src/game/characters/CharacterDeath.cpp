// Death: being finished off, knockout, and OnDead; also who can be hit in a turn, and dodging.

#include "engine/core/Clock.h"
#include "game/Match.h"
#include "game/characters/Character.h"
#include "game/characters/CharacterAnimationCache.h"
#include "game/characters/CharacterDamageHandler.h"
#include "game/characters/Teams.h"
#include "game/world/EffectType.h"
#include "sound/Sounds.h"
#include "utils/Scheduler.h"

namespace {
constexpr float MISSED_FATALITY_SECONDS = 0.9f;  // from a death without a finishing scene to OnDead
}  // namespace

bool Character::OnCollision(CollisionInfo& info) {
    const bool isAccepted = CharacterBase::OnCollision(info);
    OnCollisionEvent(IsFinishHim);
    OnCollisionEventWithCharacter(this, IsFinishHim);
    return isAccepted;
}

// Plays a last animation, then the fighter drops dead. By default it is "relief": the finishing throw has
// missed him, he can hardly believe it, wipes his brow, and that is too much for him.
void Character::KillFinishHimCharacter(const char* lastAct) {
    IsFinishHim = false;
    StartRoutine([this, lastAct]() -> Routine {
        if (!IsInRagdoll() && SkeletonAnimation()->Play(CharacterAnimationCache::BODY_TRACK, lastAct, false))
            co_await Seconds(SkeletonAnimation()->DurationOf(lastAct));
        if (!IsDead()) co_return;  // revived in the meantime
        ApplyDamageAnimation();
        ApplyCharacterRagdoll(false);
        Faint();
        Dead(true);
        SetIsKnockoutSoundPlayed(true);
    });
}

void Character::BlowUp(const ExplosionInfo& blast) {
    constexpr float FLIGHT_SECONDS = 0.8f;
    const Vector3 body = BodyPosition();
    ApplyDamageAnimation();
    ApplyCharacterRagdoll(false);
    fall.BeThrown(ThrowOf(blast, body, 1, 1, body.x < blast.position.x));
    SetIsKnockoutSoundPlayed(true);
    Later(this, FLIGHT_SECONDS, [this] { Dead(true); });
}

void Character::SetIsKnockoutSoundPlayed(bool played) {
    if (std::exchange(isKnockoutSoundPlayed, played) != played && played)
        Sounds::PlayAudioWithKey("knockout");
}

void Character::Dead(bool fatalityMissed) {
    if (!IsFatalityTarget()) StopRagdollDelayed();
    if (!fatalityMissed) return OnDead(this);
    Later(this, MISSED_FATALITY_SECONDS, [this] {
        if (IsDead()) OnDead(this);
    });
}

void Character::FatalityManager_OnFatalityEnd(WeaponType weapon) {
    CharacterBase::FatalityManager_OnFatalityEnd(weapon);
    Dead(false);
}

void Character::Revive(int percents) {
    IsFinishHim = false;
    AddLifePercent(float(percents) / 100);
    if (IsAnimationPaused) PlayStandUpAnimation();
    PrepareToTurn();
    isPreparedForFatality = false;
    OnHealthChanged();
}

// ---------------------------------------------------------------- who can be hit

bool Character::IsNeedCollidersEnable() const {
    if (IsFinishHim) return true;
    if (IsDead() || IsInvinsible || IsFrozen()) return false;
    return !level->teams.IsInActiveTeam(this);
}
void Character::UpdateColliders() {
    SetColliders(IsNeedCollidersEnable());
}
void Character::UpdateCollidersOnPlayerChange(int) {
    if (level) UpdateColliders();
}

// ---------------------------------------------------------------- dodging

// Weapons pass through those who dodge.
void Character::SetPassiveAbilities() {
    if (CanDodge) SetCollidersAsTriggers(true);
}
void Character::ResetDodgeAbility() {
    CanDodge = false;
    SetCollidersAsTriggers(false);
}

// Shows the "dodge" label only if the weapon has passed without doing damage, and at most once per volley.
void Character::OnWeaponTriggerPartEnter() {
    constexpr float PASSING_SECONDS = 0.2f, VOLLEY_SECONDS = 1.5f;
    if (!CanDodge || level->teams.IsInActiveTeam(this) || IsFatalityTarget()) return;
    if (Clock::GameTime() < lastDodgeTime + VOLLEY_SECONDS) return;
    lastDodgeTime = Clock::GameTime();
    Later(this, PASSING_SECONDS, [this, before = health] {
        if (health >= before) level->ShowLabel(InGameUiVfxType::Dodge, BodyPosition());
    });
}

void Character::Duck() {
    constexpr const char* LIMBO = "limbo";
    constexpr float LOWEST = 0.5f, RISES = 0.62f;  // seconds into the animation
    const Ref<TrackEntry> entry = skeletonAnimation->Playing(CharacterAnimationCache::BODY_TRACK);
    if (entry && entry->Animation() == LIMBO && entry->time < RISES) {
        entry->time = std::min(entry->time, LOWEST);  // stays down until all weapons have passed
        return;
    }
    Sounds::PlayAudioWithKey("bowkiter_whoosh");
    PlayVoice("gasp");
    Play(CharacterAnimationCache::BODY_TRACK, LIMBO, false);
    Queue(CharacterAnimationCache::BODY_TRACK, animationCache->IdleAnimation(), true);
}
