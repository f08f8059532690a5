/*
 * Holds constants only: name prefixes with the counts at which a milestone is due, and the keys of
 * user properties.
 */
#pragma once
// Milestones that are reported as events, and the names of the user properties.

#include <initializer_list>

namespace AnalyticsKeys {

// The name of an event is the prefix plus the count: "matches_count_7".
struct UA {
    // This prefix ends in an underscore and the others don't, so the same rule gives
    // "matches_count_30" here but "matchcount30" with the next one. Both lists of match counts
    // contain 30, 60, 80 and 100, and only the prefixes keep those events apart.
    static constexpr const char* MATCHES_COUNT_PREFIX = "matches_count_";
    static constexpr const char* MatchCountPrefix = "matchcount";
    static constexpr const char* UnlockElementPrefix = "unlockelement";
    static constexpr const char* Skills_UpgradePrefix = "Skills_Upgrade";
    static constexpr const char* ChooseElementPrefix = "chooseelement";

    using Milestones = std::initializer_list<int>;
    static constexpr Milestones MATCHES_COUNT_EVENT_NUMBERS = {1, 3, 7, 15, 30, 60, 80, 100};
    static constexpr Milestones MatchCountNumbers = {10,  20,  30,  40,  50,  60,  70,  80,  90,
                                                     100, 110, 120, 125, 130, 140, 150, 160, 170,
                                                     175, 180, 190, 200, 225, 250, 275, 300};
    static constexpr Milestones UnlockElementNumbers = {1, 3, 5, 7, 10, 15, 20, 25, 30};
    // Copying an initializer_list doesn't copy its elements. This list and the next one refer to
    // the array of UnlockElementNumbers, so editing that one changes the milestones of all three.
    static constexpr Milestones Skills_UpgradeNumbers = UnlockElementNumbers;
    static constexpr Milestones ChooseElementNumbers = UnlockElementNumbers;
};

// Each text must be unique: AnalyticsManager keeps one queued value per back end and name, and
// EventLog compares a new value with the last one under the same name. Two constants with equal
// text would overwrite each other.
struct UserProperties {
    static constexpr const char* COINS_BALANCE = "coins_balance";
    static constexpr const char* COINS_INCOME = "coins_income";
    static constexpr const char* COINS_SPEND = "coins_spend";
    static constexpr const char* USER_ID = "user_id";
    static constexpr const char* MATCH_COUNT_NORMAL = "match_count_normal";
    static constexpr const char* MATCH_COUNT_ZOMBIE = "match_count_zombie";
    static constexpr const char* MATCH_NORMAL_WINRATE = "match_normal_winrate";
    static constexpr const char* MATCH_ZOMBIE_WINRATE = "match_zombie_winrate";
    static constexpr const char* REWARD_WATCHER = "reward_watcher";
    static constexpr const char* REWARD_COUNT = "reward_count";
    static constexpr const char* INSTALL_APP_VERSION = "install_app_version";
    static constexpr const char* COUNTRY = "country";
    static constexpr const char* UPGRADE_ABILITY_COUNT = "upgade_ability_count";
    static constexpr const char* IS_TESTER = "is_tester";
};

}  // namespace AnalyticsKeys
