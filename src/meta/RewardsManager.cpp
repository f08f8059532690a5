#include "meta/RewardsManager.h"

#include "game/flow/Managers.h"
#include "meta/StatisticsManager.h"

REGISTER(RewardsManager)

Event<RewardType> RewardsManager::OnReceiveReward;

void RewardsManager::Describe(Class<RewardsManager>& c) {
    c.Extends<SingletonSceneBehaviour<RewardsManager>>();
}

void RewardsManager::SetStageReward(const std::vector<StageRewardItem>& items) {
    rewards.insert(rewards.end(), items.begin(), items.end());
    for (const StageRewardItem& item : items)
        if (item.rewardType == RewardType::AbilityUnlock)
            Managers::Instance()->CachedStatisticsManager()->SetAbilityIsNewStatus(item.abilityType, true);
}

void RewardsManager::EnrollReward() {
    Ref<StatisticsManager> profile = StatisticsManager::InstanceIfExist();
    if (!profile) return;
    for (const StageRewardItem& item : std::exchange(rewards, {})) {
        if (item.rewardType == RewardType::Coins) profile->AddCoins(item.count, true);
        if (item.rewardType == RewardType::Character) profile->SetUnlockCharacter(item.character);
        OnReceiveReward(item.rewardType);
    }
}

void RewardsManager::OnDisable() {
    EnrollReward();
}
