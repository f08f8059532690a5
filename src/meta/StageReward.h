/*
 * Plain data for what a stage pays out, where an item's rewardType decides which of its other
 * fields Text() reads.
 */
#pragma once
// The rewards of a stage.

#include "engine/core/Class.h"

enum class AbilityType : int;
enum class CharacterNameType : int;

ENUM(RewardType, None = 0, Coins = 1, AbilityUnlock = 2, Character = 3)

struct StageRewardItem {
    ::RewardType rewardType = ::RewardType::None;
    // Read by Text() for Coins only.
    int count = 0;
    ::AbilityType abilityType{};
    CharacterNameType character{};
    std::string Text() const;  // "50 coins"
    RECORD(StageRewardItem, rewardType, count, abilityType, character)
};

// One list per outcome, so an outcome can pay several items or none.
struct StageReward {
    std::vector<StageRewardItem> winFirstReward, winReward, loseReward, watchAdWinReward, watchAdLoseReward;
    RECORD(StageReward, winFirstReward, winReward, loseReward, watchAdWinReward, watchAdLoseReward)
};
