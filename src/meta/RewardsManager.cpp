/*
 * Holds won rewards in a list that is written to the preferences on each change, then pays them
 * into the player's statistics. SetStageReward adds items, DoubleCoins raises their coins and
 * EnrollReward empties the list. ScaleReward works apart from the list and only converts an
 * amount.
 */
#include "meta/RewardsManager.h"

#include "game/abilities/AbilityType.h"
#include "game/characters/CharacterNameType.h"
#include "meta/StatisticsManager.h"

REGISTER(RewardsManager)

Event<RewardType> RewardsManager::OnReceiveReward;

static constexpr const char* REGISTERED_REWARDS = "registered_rewards";

// Pays what was still unpaid when the last run ended.
void RewardsManager::OnWake() {
    SingletonSceneBehaviour::OnWake();
    registeredReward = CustomPlayerPrefs::GetObjectValue<std::vector<StageRewardItem>>(REGISTERED_REWARDS);
    EnrollReward();
}
void RewardsManager::OnDisable() {
    EnrollReward();
}

void RewardsManager::Store() {
    CustomPlayerPrefs::SetObjectValue(REGISTERED_REWARDS, registeredReward, true);
}

int RewardsManager::ScaleReward(int coins) {
    constexpr int STEP = 5;            // rewards are multiples of this
    constexpr float MAX_STEPS = 1e7f;  // limit in steps, as stored data may be damaged
    Ref<RewardsManager> self = InstanceIfExist();
    Ref<StatisticsManager> profile = StatisticsManager::InstanceIfExist();
    if (!self || !profile || self->rewardFactors.empty()) return coins;
    // Searches down from the highest world; entry 0 is the fallback and isn't tested.
    int world = int(self->rewardFactors.size()) - 1;
    while (world > 0 && !profile->IsWorldOpen(world)) --world;
    const float steps =
        std::clamp(float(coins) * self->rewardFactors[std::size_t(world)] / STEP, -MAX_STEPS, MAX_STEPS);
    // A multiple of 5 is rounded to the nearest step: 20 coins at factor 1.4 make 5.6 steps, so 30
    // coins. Other amounts are rounded down: 14 coins make 3.92 steps, so 15.
    return int(coins % STEP == 0 ? std::round(steps) : std::floor(steps)) * STEP;
}

int RewardsManager::RegisteredCoins() const {
    int coins = 0;
    for (const StageRewardItem& item : registeredReward)
        if (item.rewardType == RewardType::Coins) coins += item.count;
    return coins;
}

void RewardsManager::SetStageReward(const std::vector<StageRewardItem>& rewards) {
    Ref<StatisticsManager> profile = StatisticsManager::InstanceIfExist();
    for (const StageRewardItem& item : rewards) {
        if (item.rewardType == RewardType::AbilityUnlock) {
            // An ability can only be won once. Skip it if it is unlocked, or won and still to be unlocked.
            if (profile->IsUnlockedAbility(item.abilityType) ||
                std::ranges::count(profile->GetNewAbilities(), item.abilityType) > 0)
                continue;
            profile->SetAbilityIsNewStatus(item.abilityType, true);
        }
        registeredReward.push_back(item);
    }
    Store();
}
// Unlike the list version, this one doesn't check whether an ability was already won.
void RewardsManager::SetStageReward(const StageRewardItem& reward) {
    registeredReward.push_back(reward);
    Store();
}

void RewardsManager::DoubleCoins() {
    for (StageRewardItem& item : registeredReward)
        if (item.rewardType == RewardType::Coins) item.count *= 2;
    Store();
}

void RewardsManager::EnrollReward() {
    Ref<StatisticsManager> profile = StatisticsManager::InstanceIfExist();
    // Without a profile the list is kept, so the rewards wait for a later call.
    if (!profile || registeredReward.empty()) return;
    // Emptied and stored before paying, so that neither a handler that calls EnrollReward again
    // nor a crash halfway can lead to a second payment.
    const std::vector<StageRewardItem> paid = std::exchange(registeredReward, {});
    Store();
    for (const StageRewardItem& item : paid)
        TryRun("paying a reward", [&] {  // if a handler throws, the other rewards are still paid
            // A negative count pays nothing instead of taking coins away.
            if (item.rewardType == RewardType::Coins) profile->AddCoins(std::max(item.count, 0), true);
            if (item.rewardType == RewardType::Character) profile->UnlockAsNewcomer(item.character);
            OnReceiveReward(item.rewardType);
        });
}
