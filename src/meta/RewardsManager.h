#pragma once
// What the player has won and not yet taken.

#include "meta/StageReward.h"
#include "utils/SingletonSceneBehaviour.h"

class RewardsManager : public SingletonSceneBehaviour<RewardsManager> {
public:
    FIELDS(RewardsManager, SingletonSceneBehaviour<RewardsManager>)
    void SetStageReward(const std::vector<StageRewardItem>& items);  // copies: doubling one changes no stage
    void EnrollReward();                                             // pays all of it
    static Event<RewardType> OnReceiveReward;

    void OnWake() override;
    void OnDisable() override;  // nothing is lost when the game ends meanwhile

private:
    std::vector<StageRewardItem> rewards;
};
