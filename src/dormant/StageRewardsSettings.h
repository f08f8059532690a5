#pragma once
// Rewards of all stages, for content that stores them separately from the stages.

#include "engine/scene/Resources.h"
#include "meta/StageReward.h"

class StageRewardsSettings : public SettingsAsset {
public:
    FIELDS(StageRewardsSettings, SettingsAsset, map)
    std::vector<StageRewardItem> GetReward(int stage, bool isWin, bool isFirst) const;

private:
    std::vector<StageReward> map;
};
