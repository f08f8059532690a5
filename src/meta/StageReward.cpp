#include "meta/StageReward.h"

std::string StageRewardItem::Text() const {
    switch (rewardType) {
        case ::RewardType::Coins:
            return Format("{0} coins", count);
        case ::RewardType::AbilityUnlock:
            return Format("{0} unlocked", abilityType);
        case ::RewardType::Character:
            return Format("{0} unlocked", character);
        default:
            return "";
    }
}
