#pragma once
// Something that ends later, on the main thread, with a value or an error. A coroutine can be one:
//
//     Task<int> Plugin::CountAsync() {
//         co_await LoadAsync();      // its error would end this one, too
//         co_return 5;
//     }
//
// or any code that calls Complete when it is done. For waits of the game's own time there are routines.
//
// The first piece runs inside the call. Give it values, not references: it outlives the call.

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <variant>
#include <vector>

#include "engine/core/Log.h"

template <class T>
struct TaskPromise;

template <class T = void>
class Task {
public:
    using promise_type = TaskPromise<T>;
    using Result = std::conditional_t<std::is_void_v<T>, std::monostate, T>;

    Task() = default;  // open until somebody completes it; copies are the same task
    static Task Completed(Result value = {}) {
        Task task;
        task.Complete(std::move(value));
        return task;
    }

    void Complete(Result value = {}) {
        if (IsCompleted()) return;
        state->result = std::move(value);
        End();
    }
    void Fail(std::exception_ptr error) {
        if (IsCompleted()) return;
        state->error = std::move(error);
        End();
    }

    bool IsCompleted() const { return state->result || state->error; }
    std::exception_ptr Error() const { return state->error; }
    // Once it has ended; raises the error that ended it.
    T Get() const {
        if (state->error) std::rethrow_exception(state->error);
        if constexpr (!std::is_void_v<T>) return state->result.value();
    }
    // Runs when the task ends, however it does; at once when it has.
    void Then(std::function<void()> next) const {
        if (IsCompleted())
            next();
        else
            state->next.push_back(std::move(next));
    }

    bool await_ready() const { return IsCompleted(); }
    void await_suspend(std::coroutine_handle<> waiting) const {
        auto frame = std::make_shared<Frame>();
        frame->handle = waiting;
        state->next.push_back([frame] { std::exchange(frame->handle, {}).resume(); });
    }
    T await_resume() const { return Get(); }

private:
    struct State {
        std::optional<Result> result;
        std::exception_ptr error;
        std::vector<std::function<void()>> next;
    };
    struct Frame {  // of a coroutine that waits; it ends with a task that nobody can complete any more
        std::coroutine_handle<> handle;
        ~Frame() {
            if (handle) handle.destroy();
        }
    };
    void End() {
        for (auto& next : std::exchange(state->next, {})) Guarded("what follows a task", next);
    }
    std::shared_ptr<State> state = std::make_shared<State>();
};

// Ends when all have; with the first error, if there was one.
Task<> WhenAll(std::vector<Task<>> tasks);

// ---------------------------------------------------------------------------------------- for coroutines

template <class T>
struct TaskResult {
    std::optional<T> result;
    void return_value(T value) { result = std::move(value); }
};
template <>
struct TaskResult<void> {
    std::optional<std::monostate> result;
    void return_void() { result.emplace(); }
};

template <class T>
struct TaskPromise : TaskResult<T> {
    Task<T> task;
    std::exception_ptr error;

    Task<T> get_return_object() { return task; }
    std::suspend_never initial_suspend() noexcept { return {}; }
    // Who waits goes on when everything in the coroutine is gone.
    std::suspend_never final_suspend() noexcept {
        if (error)
            task.Fail(error);
        else
            task.Complete(std::move(*this->result));
        return {};
    }
    void unhandled_exception() { error = std::current_exception(); }
};
