/*
 * Draws from the objects that are not in stack, then puts the result there and drops the oldest
 * one when stack exceeds its limit.
 */
#include "dormant/StackRandomizer.h"

#include "dormant/CollectionExtensions.h"

// The cap of count - 1 leaves at least one object to draw: 3 objects with stackSize 5 give 2.
StackRandomizer::StackRandomizer(int startValue, int count, int stackSize)
    : stackSize(std::min(stackSize, count - 1)) {
    for (int i = 0; i < count; ++i) objects.push_back(startValue + i);
}

int StackRandomizer::GetRandomIndex() {
    std::vector<int> fresh = objects;
    std::erase_if(fresh, [this](int object) { return ArrayExtension::Contains(stack, object); });
    const int drawn = fresh.at(std::size_t(Random().Integer(0, int(fresh.size()))));
    stack.push_back(drawn);
    if (int(stack.size()) > stackSize) stack.erase(stack.begin());
    return drawn;
}
