#include "engine/host/ThreadPool.h"

ThreadPool::ThreadPool(int size) {
    for (int i = 1; i < size; ++i) helpers.emplace_back([this] { RunWorker(); });
}

ThreadPool::~ThreadPool() {
    {
        std::lock_guard lock(mutex);
        isOver = true;
    }
    hasWork.notify_all();
    for (std::thread& helper : helpers) helper.join();
}

void ThreadPool::ParallelFor(int newParts, std::function<void(int)> newWork) {
    std::unique_lock lock(mutex);
    work = std::move(newWork);
    parts = newParts;
    taken = 0;
    hasWork.notify_all();
    TakeParts(lock);
    isDone.wait(lock, [this] { return busy == 0; });
}

void ThreadPool::RunWorker() {
    std::unique_lock lock(mutex);
    for (;;) {
        hasWork.wait(lock, [this] { return isOver || taken < parts; });
        if (isOver) return;
        TakeParts(lock);
    }
}

// Each thread takes parts until none is left. So a thread that wakes up late delays nothing: the others have
// done its share.
void ThreadPool::TakeParts(std::unique_lock<std::mutex>& lock) {
    while (taken < parts) {
        const int part = taken++;
        ++busy;
        lock.unlock();
        work(part);
        lock.lock();
        if (--busy == 0) isDone.notify_one();
    }
}
