#include "meta/StageReward.h"

void StageRewardItem::Describe(Class<StageRewardItem>& c) {
    c.Field("rewardType", &StageRewardItem::rewardType);
    c.Field("count", &StageRewardItem::count);
    c.Field("abilityType", &StageRewardItem::abilityType);
    c.Field("character", &StageRewardItem::character);
}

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

void StageReward::Describe(Class<StageReward>& c) {
    c.Field("winFirstReward", &StageReward::winFirstReward);
    c.Field("winReward", &StageReward::winReward);
    c.Field("loseReward", &StageReward::loseReward);
    c.Field("watchAdWinReward", &StageReward::watchAdWinReward);
    c.Field("watchAdLoseReward", &StageReward::watchAdLoseReward);
}
