/*
 * Finds a stage's rewards by using the stage number as an index into map.
 */
#include "dormant/StageRewardsSettings.h"

#include "game/abilities/AbilityType.h"
#include "game/characters/CharacterNameType.h"

REGISTER(StageRewardsSettings)

std::vector<StageRewardItem> StageRewardsSettings::GetReward(int stage, bool isWin, bool isFirst) const {
    // A stage outside map gives no rewards.
    if (stage < 0 || stage >= int(map.size())) return {};
    const StageReward& reward = map[std::size_t(stage)];
    // isFirst only matters for a win.
    return !isWin ? reward.loseReward : isFirst ? reward.winFirstReward : reward.winReward;
}
