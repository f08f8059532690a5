/*
 * Hands out managers through one scene singleton that stores no references itself. Most accessors
 * build a new ManagerLink on each call, while the advertising manager is looked up directly.
 * GetService goes straight to the Instance of the class it is given.
 */
#pragma once
// All managers of the game in one place, for code that doesn't inherit ManagerLinks (ui/ManagerLinks.h).

#include "services/ads/CustomAdvertisingManager.h"
#include "ui/ManagerLinks.h"
#include "utils/SingletonSceneBehaviour.h"

// Declarations are enough to name these classes in a ManagerLink. Code that calls their members
// must include their own headers.
class AchievementsManager;
class AudioManager;
class EffectsManager;
class LocationsManager;
class PoolManager;

class Managers : public SingletonSceneBehaviour<Managers> {
public:
    FIELDS(Managers, SingletonSceneBehaviour<Managers>)

    template <class T>
    static Ref<T> GetService() {
        // T needs a static Instance() whose result converts to Ref<T>. This is checked at compile
        // time, for each T that is used.
        return T::Instance();
    }
    ManagerLink<Scheduler> CachedScheduler() const { return {}; }
    // A plain Ref, unlike the links below, so callers must test it before use.
    Ref<CustomAdvertisingManager> CachedAdvertisingManager() const {  // null until the services have started
        return CustomAdvertisingManager::InstanceIfExist();
    }
    ManagerLink<GameManager> CachedGameManager() const { return {}; }
    ManagerLink<LevelsManager> CachedLevelsManager() const { return {}; }
    ManagerLink<EffectsManager> CachedEffectsManager() const { return {}; }
    ManagerLink<StatisticsManager> CachedStatisticsManager() const { return {}; }
    ManagerLink<AchievementsManager> CachedAchievementsManager() const { return {}; }
    ManagerLink<StagesManager> CachedStagesManager() const { return {}; }
    ManagerLink<ShopManager> CachedShopManager() const { return {}; }
    ManagerLink<LocalisationManager> CachedLocalisationManager() const { return {}; }
    ManagerLink<AudioManager> CachedAudioManager() const { return {}; }
    ManagerLink<LocationsManager> CachedLocationsManager() const { return {}; }
    ManagerLink<PoolManager> CachedPoolManager() const { return {}; }
    ManagerLink<RewardsManager> CachedRewardsManager() const { return {}; }
    ManagerLink<AbilitiesManager> CachedAbilitiesManager() const { return {}; }
    ManagerLink<ScreenManager> CachedScreenManager() const { return {}; }
    ManagerLink<PopupManager> CachedPopupManager() const { return {}; }
};
