#pragma once
// Decides by the player's level whether a placement offers a reward for an ad, a free reward or nothing.
// RewardedMain lists the first levels; after these, RewardedLoop repeats.

#include "engine/core/Class.h"

ENUM(RewardedVideoShowingAdsState, None = 0, Rewarded = 1, FreeReward = 2)

struct AbTestRvSettings {
    using State = RewardedVideoShowingAdsState;
    std::vector<State> RewardedMain{State::None, State::FreeReward, State::None, State::Rewarded},
        RewardedLoop{State::Rewarded, State::None};
    float RewardValue = 50;
    RECORD(AbTestRvSettings, RewardedMain, RewardedLoop, RewardValue)
};
struct RvPlacementAbTestData {
    std::string PlacementName;
    AbTestRvSettings RvSettings;
    RECORD(RvPlacementAbTestData, PlacementName, RvSettings)
};

struct RewardedVideoPlacementSettings {
    RewardedVideoShowingAdsState showAdsState = RewardedVideoShowingAdsState::Rewarded;
    float reward = 0;
};

// `level` is the player's level, from 1. Throws if the placement is unknown.
inline RewardedVideoPlacementSettings GetPlacementSettings(const std::vector<RvPlacementAbTestData>& all,
                                                           const std::string& placement, int level) {
    const auto found = std::ranges::find(all, placement, &RvPlacementAbTestData::PlacementName);
    if (found == all.end()) throw std::invalid_argument("Placement " + placement + " is not valid");
    if (level <= 0) throw std::invalid_argument("Not valid level for " + placement);
    const auto& [first, loop, reward] = found->RvSettings;
    const std::size_t index = std::size_t(level) - 1;
    if (index < first.size()) return {first[index], reward};
    if (loop.empty()) return {RewardedVideoShowingAdsState::None, reward};
    return {loop[(index - first.size()) % loop.size()], reward};
}
