#pragma once
// What a stage pays.

#include "engine/core/Class.h"
#include "game/abilities/AbilityType.h"
#include "game/characters/CharacterNameType.h"

ENUM(RewardType, None = 0, Coins = 1, AbilityUnlock = 2, Character = 3)

struct StageRewardItem {
    ::RewardType rewardType = ::RewardType::None;
    int count = 0;
    ::AbilityType abilityType = ::AbilityType::None;
    CharacterNameType character = CharacterNameType::None;
    std::string Text() const;  // "50 coins"
    RECORD(StageRewardItem, rewardType, count, abilityType, character)
};

struct StageReward {
    std::vector<StageRewardItem> winFirstReward, winReward, loseReward, watchAdWinReward, watchAdLoseReward;
    RECORD(StageReward, winFirstReward, winReward, loseReward, watchAdWinReward, watchAdLoseReward)
};
