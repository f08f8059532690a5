#pragma once
// Shortcuts to the game's managers, for screens, popups and their parts. Each link looks up its manager when
// it is used; include the manager's header there.

#include "engine/core/Ref.h"

class AbilitiesManager;
class GameManager;
class LevelsManager;
class LocalisationManager;
class PopupManager;
class RewardsManager;
class Scheduler;
class ScreenManager;
class ShopManager;
class StagesManager;
class StatisticsManager;

template <class T>
struct ManagerLink {
    Ref<T> Get() const { return T::Instance(); }
    T* operator->() const { return Get().operator->(); }
    operator Ref<T>() const { return Get(); }
    explicit operator bool() const { return bool(Get()); }
};

struct ManagerLinks {
    static constexpr ManagerLink<GameManager> gameManager{};
    static constexpr ManagerLink<LevelsManager> levelsManager{};
    static constexpr ManagerLink<StagesManager> stagesManager{};
    static constexpr ManagerLink<ScreenManager> screenManager{};
    static constexpr ManagerLink<StatisticsManager> statisticsManager{};
    static constexpr ManagerLink<RewardsManager> rewardsManager{};
    static constexpr ManagerLink<AbilitiesManager> abilitiesManager{};
    static constexpr ManagerLink<ShopManager> shopManager{};
    static constexpr ManagerLink<Scheduler> scheduler{};
    static constexpr ManagerLink<PopupManager> popupManager{};
    static constexpr ManagerLink<LocalisationManager> localisationManager{};
};
