// Effects of abilities on a fighter, and how they end when the turn changes.

#include "engine/render/Particles.h"
#include "game/Match.h"
#include "game/abilities/AbilityType.h"
#include "game/characters/Character.h"
#include "game/characters/CharacterAnimationCache.h"
#include "game/characters/Teams.h"
#include "game/world/EffectType.h"
#include "utils/Scheduler.h"

namespace {
constexpr float EFFECT_SECONDS = 2;
constexpr float LABEL_HEIGHT = 200;

// Scale of effects for each CharacterType: they are made for a normal build.
constexpr float EFFECT_SCALES[] = {1, 1, 1.15f, 1.15f, 1.4f};
}  // namespace

Vector3 CharacterBase::BodyPosition() const {
    return bodyTransform ? bodyTransform->Position() : Position();
}

Ref<SceneObject> CharacterBase::ShowEffect(InGameCharactersVfxType kind, float seconds) {
    Ref<SceneObject> effect = level ? level->ShowEffect(kind, BodyPosition(), seconds) : nullptr;
    if (effect) effect->SetLocalScale(EFFECT_SCALES[int(characterType)]);
    return effect;
}

void CharacterBase::ActivateAbilities(AbilityType ability) {
    activatedAbility = ability;
    if (ability != AbilityType::Hercules || IsDead() || IsFrozen() || !level ||
        !level->teams.IsInActiveTeam(this))
        return;
    const float more = initialHealth * level->StrengthOf(ability);
    maxHealth += more;
    SetHealth(health + more);
    level->ShowLabel(InGameUiVfxType::Hercules, BodyPosition() + Vector3(0, LABEL_HEIGHT, 0));
}

// With CriticalDamage, all damage by the active team is higher: hits, explosions, fires, and what weapons
// emit.
void CharacterBase::ApplyCriticalDamage(CollisionInfo& info) const {
    if (activatedAbility != AbilityType::CriticalDamage || level->teams.IsInActiveTeam(this)) return;
    info.damage.abilityFactor *= level->StrengthOf(activatedAbility);
    info.isCritical = true;
}

// Heals the thrower by a share of the damage. Must be called before the victim loses the health. Damage over
// time heals point by point, but the sum is shown only every HEALING_SUM_SECONDS.
void CharacterBase::ApplyVampirism(const CollisionInfo& info, float damage) {
    constexpr float HEALING_SUM_SECONDS = 0.8f;
    const Ref<CharacterBase> attacker = info.shootingCharacter;
    if (!attacker || attacker->IsDead() || activatedAbility != AbilityType::Vampirism ||
        level->teams.IsInActiveTeam(this))
        return;
    vampirismRemainder += std::min(damage, health) * level->StrengthOf(activatedAbility);
    const float before = attacker->Health();
    attacker->AddHealth(int(vampirismRemainder));
    vampirismRemainder -= std::floor(vampirismRemainder);
    const bool isLabelScheduled = unshownVampirism.has_value();
    unshownVampirism = unshownVampirism.value_or(0) + attacker->Health() - before;
    if (isLabelScheduled) return;
    const bool isSingleHit = info.fatalityActvationType != FatalityActivationType::Periodical;
    Later(this, isSingleHit ? 0 : HEALING_SUM_SECONDS, [this] {
        const float healed = std::round(*std::exchange(unshownVampirism, std::nullopt));
        Ref<SceneObject> hearts = ShowEffect(InGameCharactersVfxType::Vampirism, EFFECT_SECONDS);
        if (Ref<ParticleEffect> effect = hearts ? hearts->Get<ParticleEffect>() : nullptr)
            effect->SetNumber(healed > 0 ? "+" + ToText(healed) : "");
    });
}

// ---------------------------------------------------------------- when the turn changes

void CharacterBase::Level_OnPlayerChanged(int number) {
    activatedAbility = AbilityType::None;
    // Ice on team 2 cracks when its turn begins. On team 1, it cracks when the team throws.
    if (number == 2 && !level->teams.IsFirstTeamCharacter(this)) ice.Unfreeze();

    // CharacterMode::Alternative is for a pair of fighters who take turns; no fighter has it yet.
    if (characterMode != ::CharacterMode::Alternative || level->teams.IsInActiveTeam(this)) return;
    skeletonAnimation->SetToRest();
    Play(0, animationCache->IdleVariant(), false);
}
