#include "meta/AchievementsManager.h"

REGISTER(AchievementsManager)

Event<AchievementType, int> AchievementsManager::OnEventRegistered;
