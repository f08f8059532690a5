#pragma once
// Returns random integers, but none of the last stackSize results.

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
