/*
 * Defines the accessors of Managers, nearly all through one macro. Despite their names they store
 * nothing: each call asks the manager's class for its current instance, so a result can be none
 * and callers must test it before use. A new accessor needs a MANAGER line here and a declaration
 * in the class.
 */
#include "flow/Managers.h"

#include "flow/GameManager.h"
#include "flow/campaign/StagesManager.h"
#include "game/abilities/AbilitiesManager.h"
#include "game/match/LevelsManager.h"
#include "game/world/EffectsManager.h"
#include "game/world/LocationsManager.h"
#include "meta/AchievementsManager.h"
#include "meta/RewardsManager.h"
#include "meta/StatisticsManager.h"
#include "services/ads/CustomAdvertisingManager.h"
#include "sound/AudioManager.h"
#include "ui/PopupManager.h"
#include "ui/ScreenManager.h"
#include "ui/toolkit/LocalisationManager.h"
#include "utils/ObjectPool.h"
#include "utils/Scheduler.h"

REGISTER(Managers)

#define MANAGER(Type, Name)                    \
    Ref<Type> Managers::Cached##Name() const { \
        return Type::InstanceIfExist();        \
    }
MANAGER(CustomAdvertisingManager, AdvertisingManager)
MANAGER(GameManager, GameManager)
MANAGER(LevelsManager, LevelsManager)
MANAGER(EffectsManager, EffectsManager)
MANAGER(StatisticsManager, StatisticsManager)
MANAGER(AchievementsManager, AchievementsManager)
MANAGER(StagesManager, StagesManager)
MANAGER(LocalisationManager, LocalisationManager)
MANAGER(AudioManager, AudioManager)
MANAGER(LocationsManager, LocationsManager)
MANAGER(PoolManager, PoolManager)
MANAGER(RewardsManager, RewardsManager)
MANAGER(AbilitiesManager, AbilitiesManager)
MANAGER(ScreenManager, ScreenManager)
MANAGER(PopupManager, PopupManager)
#undef MANAGER

Ref<Scheduler> Managers::CachedScheduler() const {
    // Calls Instance(), not InstanceIfExist(), so a missing Scheduler is created. The game's Start
    // makes the first call early, before other threads can.
    return Scheduler::Instance();
}
