#pragma once
// Returns random integers. None is repeated before stackSize others have come.

#include <vector>

class StackRandomizer {
public:
    StackRandomizer(int count, int stackSize) : StackRandomizer(0, count, stackSize) {}
    // Chooses from startValue up to startValue + count - 1. `count` must be at least 1.
    StackRandomizer(int startValue, int count, int stackSize);
    int GetRandomIndex();

private:
    std::vector<int> objects;
    std::vector<int> stack;  // the last results, oldest first
    int stackSize;
};
