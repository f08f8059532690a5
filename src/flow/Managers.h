/*
 * Offers two kinds of access: the Cached methods look up a manager without creating it, while
 * GetService creates one that is missing. The class keeps no references itself, so it doesn't
 * prolong a manager's life.
 */
#pragma once
// The one place through which game code reaches the long-lived managers. None when a manager has gone.

#include "utils/SingletonSceneBehaviour.h"

// Declarations are enough here, because the accessors only name these types in Ref. Code that uses
// a manager's members must include that manager's own header.
class AbilitiesManager;
class AchievementsManager;
class AudioManager;
class CustomAdvertisingManager;
class EffectsManager;
class GameManager;
class LevelsManager;
class LocalisationManager;
class LocationsManager;
class PoolManager;
class PopupManager;
class RewardsManager;
class Scheduler;
class ScreenManager;
class ShopManager;
class StagesManager;
class StatisticsManager;

class Managers : public SingletonSceneBehaviour<Managers> {
public:
    FIELDS(Managers, SingletonSceneBehaviour<Managers>)

    template <class T>
    static Ref<T> GetService() {  // makes a missing one, with its defaults
        // T needs only a static Instance(), so this also works for classes without an accessor
        // below. To test whether a manager exists, use a Cached method instead, as this call would
        // create it.
        return T::Instance();
    }
    Ref<Scheduler> CachedScheduler() const;
    Ref<CustomAdvertisingManager> CachedAdvertisingManager() const;  // none without adverts
    Ref<GameManager> CachedGameManager() const;
    Ref<LevelsManager> CachedLevelsManager() const;
    Ref<EffectsManager> CachedEffectsManager() const;
    Ref<StatisticsManager> CachedStatisticsManager() const;
    Ref<AchievementsManager> CachedAchievementsManager() const;
    Ref<StagesManager> CachedStagesManager() const;
    Ref<LocalisationManager> CachedLocalisationManager() const;
    Ref<AudioManager> CachedAudioManager() const;
    Ref<LocationsManager> CachedLocationsManager() const;
    Ref<PoolManager> CachedPoolManager() const;
    Ref<RewardsManager> CachedRewardsManager() const;
    Ref<AbilitiesManager> CachedAbilitiesManager() const;
    Ref<ScreenManager> CachedScreenManager() const;
    Ref<PopupManager> CachedPopupManager() const;
};
