#pragma once
// Counts what awards are given for.

#include "game/match/GameType.h"
#include "utils/SingletonSceneBehaviour.h"

class AchievementsManager : public SingletonSceneBehaviour<AchievementsManager> {
public:
    FIELDS(AchievementsManager, SingletonSceneBehaviour<AchievementsManager>)
    static Event<AchievementType, int> OnEventRegistered;
    void RegisterEvent(AchievementType achievement, int value) { OnEventRegistered(achievement, value); }
    void OnEnable() override;
};
