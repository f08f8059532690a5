// Plays the animations of a fighter's body.

#include "engine/tween/Tween.h"
#include "game/Match.h"
#include "game/characters/CharacterAnimationCache.h"
#include "game/characters/CharacterBase.h"
#include "game/characters/CharacterDamageHandler.h"
#include "game/characters/Teams.h"
#include "utils/Scheduler.h"

using Cache = CharacterAnimationCache;

void CharacterBase::Play(int track, const std::string& animation, bool loop) {
    if (skeletonAnimation->Has(animation)) skeletonAnimation->Play(track, animation, loop);
}
void CharacterBase::Queue(int track, const std::string& animation, bool loop) {
    if (skeletonAnimation->Has(animation)) skeletonAnimation->Queue(track, animation, loop);
}

void CharacterBase::SetAnimation(int track, std::string_view name, bool loop) {
    Play(track, animationCache->AnimationByName(name), loop);
}
void CharacterBase::AddAnimation(int track, std::string_view name, bool loop) {
    Queue(track, animationCache->AnimationByName(name), loop);
}

void CharacterBase::PlayIdleAnimation() {
    Play(Cache::BODY_TRACK, animationCache->IdleVariant(), true);
}
void CharacterBase::PlayGetSkillAnimation() {
    Play(Cache::BODY_TRACK, animationCache->GetSkillVariant(), true);
}
void CharacterBase::PlayWinAnimation() {
    Play(Cache::BODY_TRACK, animationCache->WinAnimationVariant(), true);
}

// Only the dead get crosses for eyes, so that the player sees who will get up.
void CharacterBase::ApplyDamageAnimation() {
    Play(Cache::BODY_TRACK, "face_scream", false);
    Queue(Cache::BODY_TRACK, IsDead() ? "face_ko" : "face_hit", IsDead());
}

// Darkens dead fighters and draws them behind the others, so that the player sees who still stands; undone if
// they are revived. The fighter who is to be finished off stays bright.
void CharacterBase::ShadeTheDead() {
    constexpr float SECONDS = 1;
    constexpr int BEHIND = 100;
    static constexpr Color SHADE{0.6f, 0.62f, 0.75f};
    const bool isDead = level && IsDead() && !IsFinishHim && !level->teams.IsFatalityTarget(this);
    if (isInShade == isDead) return;
    // If the whole team has fallen, the last to fall stay bright: only the end of the turn decides which of
    // them is finished off.
    if (isDead && level->IsDuel() && !level->teams.fatalityTarget &&
        level->teams.IsDefeated(level->teams.TeamNumberOf(this)))
        return;
    isInShade = isDead;
    if (isDead) Queue(Cache::BODY_TRACK, "face_ko", true);  // a death by fire may have left another face
    skeletonAnimation->SetOrder(skeletonAnimation->Order() + (isDead ? -BEHIND : BEHIND));
    Tween::Run(this, SECONDS, [this, isDead](float t) {
        skeletonAnimation->SetTint(Lerp(Color(), SHADE, isDead ? t : 1 - t));
    });
}

// ---------------------------------------------------------------- fire and shocks

void CharacterBase::PlayUnlessPlaying(const char* animation) {
    if (!IsInRagdoll() && animationCache->CurrentAnimation() != animation)
        Play(Cache::BODY_TRACK, animation, true);
}
void CharacterBase::StartFireAnimation() {
    if (!IsFinishHim && !IsGettingUp()) PlayUnlessPlaying("fire");
}
void CharacterBase::StartFireDeathAnimation() {
    PlayUnlessPlaying("death_by_fire");
}
void CharacterBase::StartElectricityDeathAnimation() {
    PlayUnlessPlaying("death_by_shock");
}

void CharacterBase::StartElectricityAnimation() {
    if (!IsFinishHim && !IsInRagdoll()) Play(Cache::SHOCK_TRACK, "shock", true);
}

void CharacterBase::StartElectricityIdleAnimation() {
    if (IsFinishHim || skeletonAnimation->PlayingName(Cache::SHOCK_IDLE_TRACK) == "shock_idle") return;
    Play(Cache::SHOCK_IDLE_TRACK, "shock_idle", false);
    StartElectricityEffect();
    StopElectricityEffect(skeletonAnimation->DurationOf("shock_idle"));
}

void CharacterBase::StopShock() {
    skeletonAnimation->FadeOut(Cache::SHOCK_TRACK, 0.1f);
}

void CharacterBase::StartElectricityEffect() {
    auto start = [this] {
        if (electricityEffectHead || electricityEffectBody || !DamageHandler()) return;
        Ref<SceneObject> blueprint = damageHandler->ElectricityEffectBlueprint();
        if (!blueprint) return;
        if (headCollider) electricityEffectHead = Scene::Instantiate(blueprint, &headCollider->Object());
        if (bodyTransform) electricityEffectBody = Scene::Instantiate(blueprint, bodyTransform);
        for (const Ref<SceneObject>& effect : {electricityEffectHead, electricityEffectBody})
            if (effect) effect->SetLocalPosition(Vector3(0));
    };
    Later(this, 0, start);
}

void CharacterBase::StopElectricityEffect(float delay) {
    auto stop = [this] {
        Scene::Destroy(std::exchange(electricityEffectHead, nullptr));
        Scene::Destroy(std::exchange(electricityEffectBody, nullptr));
    };
    Later(this, delay, stop);
}
