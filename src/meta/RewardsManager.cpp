#include "meta/RewardsManager.h"

#include "meta/StatisticsManager.h"

REGISTER(RewardsManager)

Event<RewardType> RewardsManager::OnReceiveReward;

static constexpr const char* WON_KEY = "registered_rewards";

// What was won but not taken when the last game was killed.
void RewardsManager::OnWake() {
    SingletonSceneBehaviour::OnWake();
    rewards = CustomPlayerPrefs::GetObjectValue<std::vector<StageRewardItem>>(WON_KEY);
    EnrollReward();
}

void RewardsManager::SetStageReward(const std::vector<StageRewardItem>& items) {
    rewards.insert(rewards.end(), items.begin(), items.end());
    for (const StageRewardItem& item : items)
        if (item.rewardType == RewardType::AbilityUnlock)
            StatisticsManager::InstanceIfExist()->SetAbilityIsNewStatus(item.abilityType, true);
    CustomPlayerPrefs::SetObjectValue(WON_KEY, rewards);
}

void RewardsManager::EnrollReward() {
    Ref<StatisticsManager> profile = StatisticsManager::InstanceIfExist();
    if (!profile || rewards.empty()) return;
    CustomPlayerPrefs::SetString(WON_KEY, "");
    for (const StageRewardItem& item : std::exchange(rewards, {})) {
        if (item.rewardType == RewardType::Coins) profile->AddCoins(std::max(item.count, 0), true);
        if (item.rewardType == RewardType::Character) profile->SetUnlockCharacter(item.character);
        OnReceiveReward(item.rewardType);
    }
}

void RewardsManager::OnDisable() {
    EnrollReward();
}
