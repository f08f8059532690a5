/*
 * Waits for the tasks in turn, so the error kept is first by list position, not time.
 */
#include "framework/Task.h"

Task<> WhenAll(std::vector<Task<>> tasks) {
    std::exception_ptr first;
    for (const Task<>& task : tasks) {
        try {
            co_await task;
        } catch (...) {
            if (!first) first = std::current_exception();
        }
    }
    if (first) std::rethrow_exception(first);
}
