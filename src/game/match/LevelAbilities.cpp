// What tricks do to a match: more fighters, more weapons in each hand, and who dodges. The others act in the
// fighters and their weapons.

#include "game/abilities/AbilitiesManager.h"
#include "game/abilities/AbilitySettings.h"
#include "game/characters/Character.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "game/match/ObjectsSpawner.h"
#include "game/weapons/ArrowDragger.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/EffectsManager.h"
#include "game/world/Location.h"

void Level::HearAbilities() {
    Hear(AbilitiesManager::OnPlayerAbilityActivated, &Level::AbilitiesManager_OnAbilityActivated);
    Hear(AbilitiesManager::OnEnemyAbilityActivated, &Level::AbilitiesManager_OnAbilityActivated);
    Hear(AbilitiesManager::OnPlayerAbilityActivated, &Level::PlaySkillActivationVfxPlayer);
    Hear(AbilitiesManager::OnEnemyAbilityActivated, &Level::PlaySkillActivationVfxEnemy);
}

// The fighters let the player aim again once they have shown what they have got.
void Level::AbilitiesManager_OnAbilityActivated(AbilityType abilityType) {
    if (ArrowDragger) ArrowDragger->SetIsDraggingEnabled(false);
    ActivateRecruitAbility(abilityType);
    ActivateDoubleArrowsAbility(abilityType);
    ActivateDiagonalArrowsAbility(abilityType);
    ActivateDodgeAbility(abilityType);
    ActivatePreciseShotAbility(abilityType);
}

static Ref<AbilitySettingsBase> SettingsOf(AbilityType ability) {
    return AbilitiesManager::Instance()->GetAbilitySettings(ability);
}
static int LevelOf(AbilityType ability) {
    return AbilitiesManager::Instance()->GetAbilityLevelForTeam(ability);
}
// Of so many fighters. Whoever uses a trick gets something for it: at least one.
static std::size_t ShareOf(AbilityType ability, std::size_t fighters) {
    const float share = SettingsOf(ability)->PercentAt(LevelOf(ability)) * float(fighters);
    return std::clamp<std::size_t>(std::size_t(share), 1, std::max<std::size_t>(fighters, 1));
}

void Level::ActivateRecruitAbility(AbilityType abilityType) {
    if (abilityType != AbilityType::Recruit) return;
    const int extra = SettingsOf(abilityType)->AdditionalArchersAt(LevelOf(abilityType));
    const bool isFirst = IsActiveFirstTeam();
    Ref<LevelsManager> levels = LevelsManager::InstanceIfExist();
    const std::vector<Ref<CharacterBase>> recruits = CreateBaseCharacter(
        !isFirst, isFirst ? levels->FirstSelectedCharacter : levels->SecondSelectedCharacter, extra,
        numbers.sides[numberPlayer - 1].health);

    const Ref<Character> comrade = ActiveTeamCharacterAny();
    CharacterList& team = Team(numberPlayer).characters;
    (isFirst ? leftArchersCount : rightArchersCount) += int(recruits.size());
    for (const Ref<CharacterBase>& one : recruits) {
        Ref<Character> recruit = one.As<Character>();
        recruit->SetIsAI(comrade && comrade->IsAI());
        team.push_back(recruit);
        CreateWeapon(recruit, WeaponType::None);
        recruit->Deflection = GetRandomDeflection();
        recruit->UpdateColliders();
        recruit->PrepareToTurn();
    }
    if (ArrowDragger) ArrowDragger->SetCharactersCount(int(ShootingActiveCharacters().size()));
    OverrideDamagesOfActingTeam();
    UpdateHealthBar();
}

void Level::ActivateDoubleArrowsAbility(AbilityType abilityType) {
    if (abilityType == AbilityType::DoubleArrows)
        CreateAdditionalWeapons(SettingsOf(abilityType).As<AbilityDoubleArrow>()->angle, 1,
                                CurrentWeaponType());
}
void Level::ActivateDiagonalArrowsAbility(AbilityType abilityType) {
    if (abilityType == AbilityType::DiagonalArrows)
        CreateAdditionalWeapons(SettingsOf(abilityType).As<AbilityDiagonalArrows>()->angle, 2,
                                CurrentWeaponType());
}

// They wait unseen in the hand, and leave it with the main one.
void Level::CreateAdditionalWeapons(float angleRange, int countWeapons, WeaponType currentType) {
    for (const Ref<Character>& character : AliveActiveCharacters()) {
        for (int i = 0; i < countWeapons; ++i) {
            Ref<WeaponGeneral> weapon = MakeWeapon(character, currentType);
            weapon->Object().SetLocalScale(0);
            weapon->AdditionalAngle += angleRange * (0.5f - float(i));
            HandMore(weapon, character);
        }
    }
    OverrideDamagesOfActingTeam();
}

void Level::ActivateDodgeAbility(AbilityType abilityType) {
    if (abilityType != AbilityType::Dodge) return;
    CharacterList dodgers = AliveActiveCharacters();
    dodgers.resize(std::min(dodgers.size(), ShareOf(abilityType, dodgers.size())));
    for (const Ref<Character>& dodger : dodgers) dodger->CanDodge = true;
}

void Level::ActivatePreciseShotAbility(AbilityType abilityType) {
    if (abilityType != AbilityType::PreciseShot) return;
    CharacterList dodgers = AliveInactiveCharacters();
    std::erase_if(dodgers, [](const Ref<Character>& one) { return !one->CanDodge; });
    dodgers.resize(std::min(dodgers.size(), ShareOf(abilityType, dodgers.size())));
    for (const Ref<Character>& dodger : dodgers) {
        dodger->ResetDodgeAbility();
        dodger->UpdateColliders();
    }
}

void Level::PlaySkillActivationVfx(AbilityType abilityType, Vector3 place) {
    Ref<EffectsManager> effects = EffectsManager::InstanceIfExist();
    if (!effects || !ObjectsSpawner) return;
    effects->CreateEffect(ObjectsSpawner->GetSkillVfx(abilityType), fxsTransform, {place.x, place.y, 0}, 0,
                          false);
}
void Level::PlaySkillActivationVfxPlayer(AbilityType abilityType) {
    PlaySkillActivationVfx(abilityType, LeftArcherPosition());
}
void Level::PlaySkillActivationVfxEnemy(AbilityType abilityType) {
    PlaySkillActivationVfx(abilityType, RightArcherPosition());
}
