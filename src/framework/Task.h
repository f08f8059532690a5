#pragma once
// The result of an asynchronous operation, which ends on the main thread with a value or an error. A
// coroutine can return a task:
//
//     Task<int> Plugin::CountAsync() {
//         co_await LoadAsync();      // its error would end this task, too
//         co_return 5;
//     }
//
// Other code creates a TaskSource, returns it as a task, and keeps it to call Complete when the operation is
// done. To wait for game time, use a Routine (engine/core/Routine.h).
//
// A coroutine runs to its first wait inside the call. Give it values, not references: it outlives the call.

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <utility>
#include <variant>
#include <vector>

#include "engine/core/Log.h"

template <class T>
struct TaskPromise;

// Completes a task. If the last copy of its source is destroyed first, the task can never end, and the
// coroutines that wait for it are destroyed. A coroutine that waits for a task mustn't keep a copy of the
// source: each would keep the other alive.
template <class T = void>
class TaskSource {
public:
    using Result = std::conditional_t<std::is_void_v<T>, std::monostate, T>;

    void Complete(Result value = {}) const {
        if (IsCompleted()) return;
        state->outcome->result = std::move(value);
        End();
    }
    void Fail(std::exception_ptr error) const {
        if (IsCompleted()) return;
        state->outcome->error = std::move(error);
        End();
    }
    bool IsCompleted() const { return state->outcome->IsThere(); }

private:
    template <class>
    friend class Task;
    struct Outcome {
        std::optional<Result> result;
        std::exception_ptr error;
        bool IsThere() const { return result || error; }
    };
    struct State {
        std::shared_ptr<Outcome> outcome = std::make_shared<Outcome>();
        std::vector<std::function<void()>> next;
    };
    void End() const {
        for (auto& next : std::exchange(state->next, {})) TryRun("the continuation of a task", next);
    }
    std::shared_ptr<State> state = std::make_shared<State>();
};

template <class T = void>
class Task {
public:
    using promise_type = TaskPromise<T>;
    using Result = typename TaskSource<T>::Result;

    Task(const TaskSource<T>& source) : outcome(source.state->outcome), state(source.state) {}
    static Task Completed(Result value = {}) {
        const TaskSource<T> source;
        source.Complete(std::move(value));
        return source;
    }

    bool IsCompleted() const { return outcome->IsThere(); }
    std::exception_ptr Error() const { return outcome->error; }
    // Call it only when the task has ended. Throws the task's error, if there was one.
    T Get() const {
        if (outcome->error) std::rethrow_exception(outcome->error);
        if constexpr (!std::is_void_v<T>) return outcome->result.value();
    }
    // Calls `next` when the task has ended, with or without an error; at once if it already has.
    void Then(std::function<void()> next) const {
        if (IsCompleted())
            next();
        else if (auto open = state.lock())
            open->next.push_back(std::move(next));
    }

    bool await_ready() const { return IsCompleted(); }
    // The coroutine may own this object and destroy it in Then, so nothing here uses it afterwards.
    void await_suspend(std::coroutine_handle<> waiting) const {
        auto frame = std::make_shared<Frame>();
        frame->handle = waiting;
        Then([frame] { std::exchange(frame->handle, {}).resume(); });
    }
    T await_resume() const { return Get(); }

private:
    struct Frame {  // a suspended coroutine; destroyed if its task can never end
        std::coroutine_handle<> handle;
        ~Frame() {
            if (handle) handle.destroy();
        }
    };
    std::shared_ptr<typename TaskSource<T>::Outcome> outcome;
    std::weak_ptr<typename TaskSource<T>::State> state;
};

// Ends when all tasks have ended, with the first error if there was one.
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
    TaskSource<T> task;
    std::exception_ptr error;

    Task<T> get_return_object() { return task; }
    std::suspend_never initial_suspend() noexcept { return {}; }
    // Completes the task after the coroutine's local variables have been destroyed.
    std::suspend_never final_suspend() noexcept {
        if (error)
            task.Fail(error);
        else
            task.Complete(std::move(*this->result));
        return {};
    }
    void unhandled_exception() { error = std::current_exception(); }
};
