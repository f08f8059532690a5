#pragma once
// A thread pool: runs the parts of one job in parallel, and sleeps between jobs.

#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

class ThreadPool {
public:
    explicit ThreadPool(int size);  // number of threads, including the one that calls ParallelFor
    ~ThreadPool();
    // Runs work(0) to work(parts - 1) in any order, and returns when all of them are done.
    void ParallelFor(int parts, std::function<void(int)> work);

private:
    void RunWorker();
    void TakeParts(std::unique_lock<std::mutex>& lock);

    std::vector<std::thread> helpers;
    std::mutex mutex;
    std::condition_variable hasWork, isDone;
    std::function<void(int)> work;
    int parts = 0, taken = 0, busy = 0;
    bool isOver = false;
};
