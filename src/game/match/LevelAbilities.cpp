// What tricks do to a match: more fighters, more weapons in each hand, and who dodges. The others act in the
// fighters and their weapons.

#include "engine/tween/Tween.h"
#include "game/abilities/AbilitiesManager.h"
#include "game/abilities/AbilitySettings.h"
#include "game/characters/Character.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "game/match/ObjectsSpawner.h"
#include "game/weapons/ArrowDragger.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/EffectsManager.h"
#include "sound/AudioManager.h"

// Applies activated abilities to the match, for the player and the opponent alike. Each activation
// goes to two handlers: the first changes the match, the second plays effects on fighters picked
// from the changed state, so it needs the first to have run. How many recruits join, or what share
// of the fighters is affected, comes from the ability's settings at the team's level. CanDodge
// links several parts: Dodge sets it, PreciseShot resets it for some opponents, and LetDodgersDuck
// acts on it while weapons fly.
void Level::HearAbilities() {
    Hear(AbilitiesManager::OnPlayerAbilityActivated, &Level::AbilitiesManager_OnAbilityActivated);
    Hear(AbilitiesManager::OnEnemyAbilityActivated, &Level::AbilitiesManager_OnAbilityActivated);
    Hear(AbilitiesManager::OnPlayerAbilityActivated, &Level::PlaySkillActivationVfx);
    Hear(AbilitiesManager::OnEnemyAbilityActivated, &Level::PlaySkillActivationVfx);
    // Takes back the SeeAhead(3) of a precise shot, which would otherwise carry over to the next
    // player.
    Hear(OnPlayerChanged, [this](int) {
        if (ArrowDragger) ArrowDragger->SeeAhead(1);
    });
}

// Not in the turn in which somebody is finished off.
void Level::LetOpponentUseTrick() {
    // The last condition keeps the ability from being spent when nobody in the acting team can
    // shoot.
    if (!teams.IsFatalityExecutingReady() && !teams.IsFatalityTarget(teams.ActiveCharacter()) &&
        !teams.ShootingActiveCharacters().empty())
        AbilitiesManager::Instance()->ActivateEnemyAbility();
}

// The fighters let the player aim again once they have shown what they have got.
void Level::AbilitiesManager_OnAbilityActivated(AbilityType abilityType) {
    // Dragging goes off for abilities without a branch below as well.
    if (ArrowDragger) ArrowDragger->SetIsDraggingEnabled(false);
    if (abilityType == AbilityType::Recruit) ActivateRecruitAbility();
    if (abilityType == AbilityType::DoubleArrows || abilityType == AbilityType::DiagonalArrows)
        FanOut(abilityType);
    if (abilityType == AbilityType::Dodge) ActivateDodgeAbility();
    if (abilityType == AbilityType::PreciseShot) ActivatePreciseShotAbility();
}

static Ref<AbilitySettingsBase> SettingsOf(AbilityType ability) {
    return AbilitiesManager::Instance()->GetAbilitySettings(ability);
}
static int LevelOf(AbilityType ability) {
    return AbilitiesManager::Instance()->GetAbilityLevelForTeam(ability);
}
// Of so many fighters. Whoever uses a trick gets something for it: at least one.
static std::size_t ShareOf(AbilityType ability, std::size_t fighters) {
    // The percentage is used as a fraction, and the result is cut down, not rounded: 0.5 of 3
    // fighters is 1.5 and gives 1.
    const float share = SettingsOf(ability)->PercentAt(LevelOf(ability)) * float(fighters);
    // The inner max keeps the upper bound from falling below the lower one, which std::clamp
    // doesn't allow. For no fighters the result is therefore 1, so callers must limit it to the
    // size of their list.
    return std::clamp<std::size_t>(std::size_t(share), 1, std::max<std::size_t>(fighters, 1));
}

// Freshly cut out, and still folded in half.
static void Unfold(const Ref<Character>& recruit) {
    constexpr float SECONDS = 0.4f;
    AudioManager::PlayAudioWithKey("ability_card_turn");
    SceneObject* paper = &recruit->Object();
    const Vector3 scale = paper->LocalScale();
    // Only the width grows, from nothing to the scale read above. OutBack runs a little past the
    // full width before it settles.
    Tween::Run(recruit, SECONDS, [paper, scale](float t) {
        paper->SetLocalScale(Vector3(scale.x * t, scale.y, scale.z));
    }).SetEase(Ease::OutBack);
}

void Level::ActivateRecruitAbility() {
    const int extra = SettingsOf(AbilityType::Recruit)->AdditionalArchersAt(LevelOf(AbilityType::Recruit));
    const bool isFirst = teams.IsActiveFirstTeam();
    Ref<LevelsManager> levels = LevelsManager::InstanceIfExist();
    // The health is that of the acting side: numberPlayer counts from 1, while sides is indexed
    // from 0.
    const std::vector<Ref<CharacterBase>> recruits = CreateBaseCharacter(
        !isFirst, isFirst ? levels->FirstSelectedCharacter : levels->SecondSelectedCharacter, extra,
        numbers.sides[teams.numberPlayer - 1].health);

    // Looked up before the recruits join, so the AI flag is copied from somebody who was already
    // there. Without a comrade, the recruits are marked as not AI.
    const Ref<Character> comrade = teams.ActiveTeamCharacterAny();
    CharacterList& team = teams.Team(teams.numberPlayer).characters;
    (isFirst ? leftArchersCount : rightArchersCount) += int(recruits.size());
    for (const Ref<CharacterBase>& one : recruits) {
        Ref<Character> recruit = one.As<Character>();
        recruit->SetIsAI(comrade && comrade->IsAI());
        // They go to the end of the list, because PlaySkillActivationVfx takes the last fighters
        // for the recruits.
        team.push_back(recruit);
        CreateWeapon(recruit, WeaponType::None);
        recruit->Deflection = GetRandomDeflection();
        recruit->UpdateColliders();
        recruit->PrepareToTurn();
        Unfold(recruit);
    }
    if (ArrowDragger) ArrowDragger->SetCharactersCount(int(teams.ShootingActiveCharacters().size()));
    OverrideDamagesOfActingTeam();
    UpdateHealthBar();
}

void Level::FanOut(AbilityType abilityType) {
    // Both arrow abilities come through here, so the settings of each must be an
    // AbilityDoubleArrow.
    Ref<AbilityDoubleArrow> settings = SettingsOf(abilityType).As<AbilityDoubleArrow>();
    CreateAdditionalWeapons(settings->angle, settings->AdditionalWeapons(), CurrentWeaponType());
}

// They wait unseen in the hand, and leave it with the main one.
void Level::CreateAdditionalWeapons(float angleRange, int countWeapons, WeaponType currentType) {
    for (const Ref<Character>& character : teams.AliveActiveCharacters()) {
        for (int i = 0; i < countWeapons; ++i) {
            Ref<WeaponGeneral> weapon = MakeWeapon(character, currentType);
            weapon->Object().SetLocalScale(0);
            // Neighbouring weapons lie one angleRange apart. With a range of 10, the first gets +5
            // and the second -5, even around the main one; a third would get -15. Adding keeps
            // whatever angle the weapon already had.
            weapon->AdditionalAngle += angleRange * (0.5f - float(i));
            inPlay.HandMore(weapon, character);
        }
    }
    OverrideDamagesOfActingTeam();
}

void Level::ActivateDodgeAbility() {
    CharacterList dodgers = teams.AliveActiveCharacters();
    // The first fighters in the list are taken. The min matters when it is empty: ShareOf still
    // gives 1, and resize would add an empty Ref for the loop to dereference.
    dodgers.resize(std::min(dodgers.size(), ShareOf(AbilityType::Dodge, dodgers.size())));
    for (const Ref<Character>& dodger : dodgers) dodger->CanDodge = true;
}

// They bend back before a weapon arrives, so that it passes over them.
void Level::LetDodgersDuck() {
    constexpr float SECONDS_AHEAD = 0.25f, REACH = 250;
    for (const Ref<Character>& dodger : teams.InactiveCharacters()) {
        if (!dodger || !dodger->CanDodge || dodger->IsDead()) continue;
        const Vector3 body = dodger->BodyTransform()->Position();
        for (const Ref<WeaponGeneral>& weapon : inPlay.Weapons) {
            if (!weapon || !weapon->IsFlying()) continue;
            // A straight-line guess that leaves out gravity. A weapon 1000 units away that comes
            // at 3200 units per second will be 200 away in 0.25 seconds, which is within REACH.
            const Vector3 there = weapon->Position() + weapon->Velocity() * SECONDS_AHEAD;
            // CanDodge stays set, so Duck may be called again for the same fighter, by another
            // weapon or in a later update.
            if (Distance(there, body) < REACH) dodger->Duck();
        }
    }
}

void Level::ActivatePreciseShotAbility() {
    constexpr float FURTHER = 3;
    if (ArrowDragger) ArrowDragger->SeeAhead(FURTHER);
    CharacterList dodgers = teams.AliveInactiveCharacters();
    // Filtered before the share is taken, so the percentage counts only opponents who can dodge,
    // not the whole team.
    std::erase_if(dodgers, [](const Ref<Character>& one) { return !one->CanDodge; });
    dodgers.resize(std::min(dodgers.size(), ShareOf(AbilityType::PreciseShot, dodgers.size())));
    for (const Ref<Character>& dodger : dodgers) {
        dodger->ResetDodgeAbility();
        dodger->UpdateColliders();
    }
}

// Everybody whom it changes shows it.
void Level::PlaySkillActivationVfx(AbilityType abilityType) {
    Ref<EffectsManager> effects = EffectsManager::InstanceIfExist();
    if (!effects || !ObjectsSpawner) return;
    CharacterList changed = teams.AliveActiveCharacters();
    if (abilityType == AbilityType::Dodge)
        std::erase_if(changed, [](const Ref<Character>& one) { return !one->CanDodge; });
    if (abilityType == AbilityType::Recruit) {
        const std::size_t recruits =
            std::size_t(SettingsOf(abilityType)->AdditionalArchersAt(LevelOf(abilityType)));
        // Keeps the tail of the list: with 5 fighters and 2 recruits, the first 3 are erased. The
        // min keeps the iterator from going before the beginning if fewer are alive than were
        // recruited.
        changed.erase(changed.begin(), changed.end() - std::ptrdiff_t(std::min(recruits, changed.size())));
    }
    for (const Ref<Character>& one : changed)
        effects->CreateEffect(ObjectsSpawner->GetSkillVfx(abilityType), fxsTransform,
                              one->BodyTransform()->Position(), 0, false);
}
