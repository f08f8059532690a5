#pragma once
// Rewards that the player has won, but not received yet. They are stored until they are paid, so they aren't
// lost if the game ends in between.

#include "engine/scene/Resources.h"
#include "meta/StageReward.h"
#include "utils/SingletonSceneBehaviour.h"

class RewardsManager : public SingletonSceneBehaviour<RewardsManager> {
public:
    FIELDS(RewardsManager, SingletonSceneBehaviour<RewardsManager>, rewardFactors)
    static Event<RewardType> OnReceiveReward;  // called for each item when it is paid

    // Scales a reward from outside the campaign (gift, mission, achievement, side show) by the highest world
    // that is open, so that it keeps up with the rewards of the stages.
    static int ScaleReward(int coins);

    const std::vector<StageRewardItem>& Reward() const { return registeredReward; }
    int RegisteredCoins() const;  // sum of the coins that will be paid
    // Register rewards for payment. They are copied, so DoubleCoins doesn't change the stage's settings.
    void SetStageReward(const std::vector<StageRewardItem>& rewards);
    void SetStageReward(const StageRewardItem& reward);
    void DoubleCoins();
    void EnrollReward();  // pays all registered rewards
    void EnrollCurrentReward() { EnrollReward(); }

    void OnWake() override;
    void OnDisable() override;  // pays what is left when the game ends

private:
    void Store();
    std::vector<float> rewardFactors{1};  // factors for ScaleReward, by world; the first is the tutorial's
    std::vector<StageRewardItem> registeredReward;
};
