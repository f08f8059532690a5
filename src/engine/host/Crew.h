#pragma once
// Threads that help with a piece of work that falls into equal parts, and sleep in between.

#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

class Crew {
public:
    explicit Crew(int size);  // who calls Do included
    ~Crew();
    // Answers when work(0) up to work(parts - 1) are done, in no order.
    void Do(int parts, std::function<void(int)> work);

private:
    void Help();
    void TakeParts(std::unique_lock<std::mutex>& lock);

    std::vector<std::thread> helpers;
    std::mutex mutex;
    std::condition_variable hasWork, isDone;
    std::function<void(int)> work;
    int parts = 0, taken = 0, busy = 0;
    bool isOver = false;
};
