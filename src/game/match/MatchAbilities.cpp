#include "game/match/MatchAbilities.h"

#include "game/abilities/AbilitySettings.h"
#include "game/characters/Character.h"
#include "game/match/ArrowDragger.h"
#include "game/match/Level.h"
#include "game/match/ObjectsSpawner.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/EffectsManager.h"

// If the player is dragging already, suspends the drag until the fighters have reacted to the ability with an
// animation. A drag that begins later cuts the animation short.
void MatchAbilities::Activate(AbilityType ability) {
    if (match.ArrowDragger && match.ArrowDragger->IsPlayerDragging())
        match.ArrowDragger->SetIsDraggingEnabled(false);
    if (ability == AbilityType::Recruit) match.Recruit(RecruitCount());
    if (ability == AbilityType::DoubleArrows || ability == AbilityType::DiagonalArrows) {
        Ref<AbilityDoubleArrow> fan = AbilitySettingsBase::Of(ability).As<AbilityDoubleArrow>();
        match.SpreadShots(fan->AdditionalWeapons(), fan->angle);
    }
    if (ability == AbilityType::Dodge) EnableDodging();
    if (ability == AbilityType::PreciseShot) AimPrecisely();
    Show(ability);
}

int MatchAbilities::LevelOf(AbilityType ability) const {
    return match.CurrentSettings().sides[match.teams.ActiveTeamNumber() - 1].abilities.Get(ability);
}
float MatchAbilities::StrengthOf(AbilityType ability) const {
    return AbilitySettingsBase::Of(ability)->PercentAt(LevelOf(ability));
}
int MatchAbilities::RecruitCount() const {
    return AbilitySettingsBase::Of(AbilityType::Recruit)->AdditionalArchersAt(LevelOf(AbilityType::Recruit));
}

// At least one fighter is affected, so that no ability is used in vain.
void MatchAbilities::KeepAffected(AbilityType ability, Teams::CharacterList& fighters) const {
    const std::size_t share = std::size_t(StrengthOf(ability) * float(fighters.size()));
    fighters.resize(std::min(std::max<std::size_t>(share, 1), fighters.size()));
}

void MatchAbilities::EnableDodging() const {
    Teams::CharacterList dodgers = match.teams.AliveActiveCharacters();
    KeepAffected(AbilityType::Dodge, dodgers);
    for (const Ref<Character>& dodger : dodgers) dodger->CanDodge = true;
}

// Fighters who dodge bend back before a weapon arrives, so that it passes over them.
void MatchAbilities::LetDodgersDuck() const {
    constexpr float SECONDS_AHEAD = 0.25f, REACH = 250, LEAST_SPEED = 500;  // speed in units per second
    for (const Ref<Character>& dodger : match.teams.InactiveCharacters()) {
        if (!dodger || !dodger->CanDodge || dodger->IsDead()) continue;
        const Vector3 body = dodger->BodyTransform()->Position();
        for (const Ref<WeaponGeneral>& weapon : match.inPlay.Weapons) {
            if (!weapon || !weapon->IsFlying() || Length(weapon->Velocity()) < LEAST_SPEED) continue;
            const Vector3 there = weapon->Position() + weapon->Velocity() * SECONDS_AHEAD;
            if (Distance(there, body) >= REACH) continue;
            dodger->Duck();
            weapon->ChangeSortingLayerTo("UnderCharacter");  // in front, it would seem to hit him
        }
    }
}

// Shows the trajectory further ahead, and some opponents can no longer dodge.
void MatchAbilities::AimPrecisely() const {
    constexpr float FURTHER = 3;
    if (match.ArrowDragger) match.ArrowDragger->SetTrajectoryReach(FURTHER);
    Teams::CharacterList dodgers = match.teams.AliveInactiveCharacters();
    std::erase_if(dodgers, [](const Ref<Character>& one) { return !one->CanDodge; });
    KeepAffected(AbilityType::PreciseShot, dodgers);
    for (const Ref<Character>& dodger : dodgers) {
        dodger->ResetDodgeAbility();
        dodger->UpdateColliders();
    }
}

// Shows the ability's effect on every fighter whom it changes.
void MatchAbilities::Show(AbilityType ability) const {
    Ref<EffectsManager> effects = EffectsManager::InstanceIfExist();
    if (!effects || !match.ObjectsSpawner) return;
    Teams::CharacterList changed = match.teams.AliveActiveCharacters();
    if (ability == AbilityType::Dodge)
        std::erase_if(changed, [](const Ref<Character>& one) { return !one->CanDodge; });
    if (ability == AbilityType::Recruit)
        changed.erase(changed.begin(), changed.end() - std::min(RecruitCount(), int(changed.size())));
    for (const Ref<Character>& one : changed)
        effects->CreateEffect(match.ObjectsSpawner->GetSkillVfx(ability), match.FXsTransform(),
                              one->BodyTransform()->Position(), 0, false);
}
