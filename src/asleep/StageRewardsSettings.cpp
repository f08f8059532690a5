/*
 * Picks the rewards for a stage: the stage number is the position in the list, and the outcome
 * chooses one of that entry's three reward lists.
 */
#include "engine/scene/Resources.h"
#include "game/abilities/AbilityType.h"
#include "game/characters/CharacterNameType.h"
#include "meta/StageReward.h"

// Rewards by stage, for content that keeps them apart from the stages.
class StageRewardsSettings : public SettingsAsset {
public:
    FIELDS(StageRewardsSettings, SettingsAsset, map)
    std::vector<StageRewardItem> GetReward(int stage, bool isWin, bool isFirst) const;

private:
    std::vector<StageReward> map;
};
REGISTER(StageRewardsSettings)

std::vector<StageRewardItem> StageRewardsSettings::GetReward(int stage, bool isWin, bool isFirst) const {
    // With 5 entries, stages 0 to 4 have rewards; stage 5 gives nothing.
    if (stage < 0 || stage >= int(map.size())) return {};
    const StageReward& reward = map[std::size_t(stage)];
    // A loss is decided first, so isFirst matters only for a win.
    return !isWin ? reward.loseReward : isFirst ? reward.winFirstReward : reward.winReward;
}
