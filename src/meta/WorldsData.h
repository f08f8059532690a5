#pragma once
// The stored progress of the campaign.

#include <vector>

#include "engine/core/Class.h"

struct StagesInfo {
    std::vector<int> winsCount;  // by the stage's index in its world
    int StageWinsCount(int stageIndex) const;
    void AddWinsCount(int stageIndex);
    RECORD(StagesInfo, winsCount)
};

struct WorldModel {
    int stageIndex = 0;
    bool isOpen = false;
    RECORD(WorldModel, stageIndex, isOpen)
};

struct WorldsData {
    std::vector<WorldModel> worlds;
    RECORD(WorldsData, worlds)
};
