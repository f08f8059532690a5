#include "meta/AchievementsManager.h"

#include "game/characters/CharacterBase.h"
#include "game/fatalities/FatalityManager.h"

REGISTER(AchievementsManager)

Event<AchievementType, int> AchievementsManager::OnEventRegistered;

void AchievementsManager::OnEnable() {
    Hear(CharacterBase::OnHurt, [this](CharacterBase* victim, float points) {
        Ref<Level> match = victim->GetLevel();
        if (match->AreAwardsEarned() && match->IsSecondTeamCharacter(victim))
            RegisterEvent(AchievementType::Damage, int(points));
    });
    Hear(FatalityManager::OnFatalityShown, [this](bool isBrutality) {
        RegisterEvent(isBrutality ? AchievementType::Brutality : AchievementType::Fatality, 1);
    });
}
