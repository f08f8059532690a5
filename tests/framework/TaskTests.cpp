#include "framework/Task.h"

#include <gtest/gtest.h>

namespace {

// Keeps the task that it waits for, as most coroutines do.
Task<int> Add(std::shared_ptr<int> mark, Task<int> task) {
    const Task<int> kept = task;
    const int value = co_await task;
    co_return value + *mark;
}

TEST(Task, EndsWithWhatItWaitsFor) {
    const TaskSource<int> source;
    const Task<int> sum = Add(std::make_shared<int>(1), Add(std::make_shared<int>(2), source));
    EXPECT_FALSE(sum.IsCompleted());
    source.Complete(4);
    source.Complete(5);
    EXPECT_EQ(sum.Get(), 7);
}

TEST(Task, FreesCoroutinesThatWaitForALostTask) {
    const auto mark = std::make_shared<int>();
    std::optional<Task<int>> sum;
    {
        const TaskSource<int> source;
        sum = Add(mark, Add(mark, source));
        EXPECT_EQ(mark.use_count(), 3);
    }
    EXPECT_EQ(mark.use_count(), 1);
    EXPECT_FALSE(sum->IsCompleted());
    Add(mark, *sum);  // can never end: its source is gone
    EXPECT_EQ(mark.use_count(), 1);
}

}  // namespace
