// What abilities do to a fighter, and what ends when the other side's turn begins.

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

// Effects fit a normal build; these are for the others.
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
    if (ability != AbilityType::Hercules || IsDead() || IsFrozen() || !level || !level->teams.IsActing(this))
        return;
    const float more = initialHealth * level->PercentOf(ability);
    maxHealth += more;
    SetHealth(health + more);
    level->ShowLabel(InGameUiVfxType::Hercules, BodyPosition() + Vector3(0, LABEL_HEIGHT, 0));
}

// Whatever the acting side does to the others costs more: a blow, a burst, a flame, and what is sent out.
void CharacterBase::ApplyCriticalDamage(CollisionInfo& info) const {
    if (activatedAbility != AbilityType::CriticalDamage || level->teams.IsActing(this)) return;
    info.damage.trick *= level->PercentOf(activatedAbility);
    info.isCritical = true;
}

// The shooter drinks a share of the damage. To be called before the victim's health falls. What burns or saws
// is drunk point by point, and told in sips.
void CharacterBase::ApplyVampirism(const CollisionInfo& info, float damage) {
    constexpr float SIP_SECONDS = 0.8f;
    const Ref<CharacterBase> drinker = info.shootingCharacter;
    if (!drinker || drinker->IsDead() || activatedAbility != AbilityType::Vampirism ||
        level->teams.IsActing(this))
        return;
    undrunk += std::min(damage, health) * level->PercentOf(activatedAbility);
    const float before = drinker->Health();
    drinker->AddHealth(int(undrunk));
    undrunk -= std::floor(undrunk);
    const bool isToldSoon = sip.has_value();
    sip = sip.value_or(0) + drinker->Health() - before;
    if (isToldSoon) return;
    const bool isBlow = info.fatalityActvationType != FatalityActivationType::Periodical;
    Later(this, isBlow ? 0 : SIP_SECONDS, [this] {
        const float drunk = std::round(*std::exchange(sip, std::nullopt));
        Ref<SceneObject> hearts = ShowEffect(InGameCharactersVfxType::Vampirism, EFFECT_SECONDS);
        if (Ref<ParticleEffect> effect = hearts ? hearts->Get<ParticleEffect>() : nullptr)
            effect->SetNumber(drunk > 0 ? "+" + ToText(drunk) : "");
    });
}

// ---------------------------------------------------------------- the other side's turn

void CharacterBase::Level_OnPlayerChanged(int number) {
    activatedAbility = AbilityType::None;
    if (number == 2 && !level->teams.IsFirstTeamCharacter(this)) ice.Unfreeze();

    // Some fighters are two, who take turns.
    if (characterMode != ::CharacterMode::Alternative || level->teams.IsActing(this)) return;
    skeletonAnimation->SetToRest();
    Play(0, animationCache->IdleVariant(), false);
}
