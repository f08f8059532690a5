#include "meta/AchievementsManager.h"

REGISTER(AchievementsManager)

Event<AchievementType, int> AchievementsManager::OnEventRegistered;

void AchievementsManager::Describe(Class<AchievementsManager>& c) {
    c.Extends<SingletonSceneBehaviour<AchievementsManager>>();
}
