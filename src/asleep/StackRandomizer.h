#pragma once
// Draws whole numbers at random and gives none again before so many others have come.

#include <vector>

class StackRandomizer {
public:
    StackRandomizer(int count, int stackSize) : StackRandomizer(0, count, stackSize) {}
    // From the start value upwards; there must be one at least.
    StackRandomizer(int startValue, int count, int stackSize);
    int GetRandomIndex();

private:
    std::vector<int> objects;
    std::vector<int> stack;  // what came last, the oldest first
    int stackSize;
};
