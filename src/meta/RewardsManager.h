#pragma once
// What the player has won and not yet taken. It lies in the player's data until it is paid: whoever is torn
// out of the game meanwhile has it when he returns.

#include "engine/scene/Resources.h"
#include "meta/StageReward.h"
#include "utils/SingletonSceneBehaviour.h"

class RewardsManager : public SingletonSceneBehaviour<RewardsManager> {
public:
    FIELDS(RewardsManager, SingletonSceneBehaviour<RewardsManager>, worth)
    static Event<RewardType> OnReceiveReward;  // each item, once it is paid

    // What lies beside the campaign pays along with its stages: gifts, missions, achievements and shows, by
    // the farthest world that is open.
    static int Worth(int coins);

    const std::vector<StageRewardItem>& Reward() const { return registeredReward; }
    int RegisteredCoins() const;  // all that will be paid, as it is shown
    // Copies: doubling one changes no stage.
    void SetStageReward(const std::vector<StageRewardItem>& rewards);
    void SetStageReward(const StageRewardItem& reward);
    void DoubleCoins();
    void EnrollReward();  // pays all of it
    void EnrollCurrentReward() { EnrollReward(); }

    void OnWake() override;
    void OnDisable() override;  // nothing is lost when the game ends meanwhile

private:
    void Store();
    std::vector<float> worth{1};  // of a coin, from the tutorial's world on
    std::vector<StageRewardItem> registeredReward;
};
