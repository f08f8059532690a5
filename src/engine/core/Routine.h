#pragma once
// Timed tasks. A routine is a coroutine that belongs to a component:
//
//     Routine FuseBox::Burn(float seconds) {
//         co_await Seconds(seconds);
//         Explode();
//     }
//     StartRoutine(Burn(2));       // runs to the first wait inside this call
//     StartRoutine([this, bolt]() -> Routine {
//         co_await NextFrame();
//         Shoot(bolt);
//     });
//
// It stops when its object is deactivated or destroyed. Give it values, not references: it outlives the call.
// Anywhere else a lambda that is a routine and captures goes through Kept(), or its captures are gone after
// the first wait.

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>

#include "engine/core/Ref.h"

class Routine;
struct RoutineState;

// A running routine. Stop() ends it, but not another one that it waits for.
class RoutineHandle {
public:
    RoutineHandle() = default;
    explicit RoutineHandle(std::shared_ptr<RoutineState> state) : state(std::move(state)) {}
    void Stop();
    bool IsRunning() const;

private:
    std::shared_ptr<RoutineState> state;
};

// What a routine can wait for.
struct Wait {
    enum class Kind { Frame, GameSeconds, RealSeconds, EndOfFrame, PhysicsStep, Condition };
    Kind kind = Kind::Frame;
    double seconds = 0;
};
inline Wait NextFrame() {
    return {};
}
inline Wait Seconds(double gameSeconds) {  // 0: next frame
    return {Wait::Kind::GameSeconds, gameSeconds};
}
inline Wait RealSeconds(double seconds) {
    return {Wait::Kind::RealSeconds, seconds};
}
inline Wait EndOfFrame() {  // after drawing
    return {Wait::Kind::EndOfFrame, 0};
}
inline Wait NextStep() {
    return {Wait::Kind::PhysicsStep, 0};
}
// Asked once a frame, the first time in the next one.
struct Condition {
    std::function<bool()> isMet;
};
inline Condition Until(std::function<bool()> isMet) {
    return {std::move(isMet)};
}
Condition Until(const RoutineHandle& other);  // it has ended

class [[nodiscard]] Routine {
public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;

    // What each wait needs is compiled once: a routine has many of them.
    struct promise_type {
        Wait wait;
        std::function<bool()> isMet;  // while it waits for a condition
        Handle inner;                 // the routine that this one runs to its end first
        Handle outer;                 // the one that waits for this one
        std::exception_ptr error;

        Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception();

        std::suspend_always await_transform(Wait what) {
            wait = what;
            return {};
        }
        std::suspend_always await_transform(Condition what);
        struct Nested {  // runs it, unless it has ended; its errors arrive here
            Routine* routine;
            bool await_ready() const { return false; }
            bool await_suspend(Handle waiting) const;
            void await_resume() const;
        };
        // Runs another routine to its end; it stops with this one.
        Nested await_transform(Routine&& routine) { return {&routine}; }
        Nested await_transform(Routine& routine) { return {&routine}; }
    };

    Routine(Routine&& other) noexcept : handle(std::exchange(other.handle, {})) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(handle, other.handle);
        return *this;
    }
    ~Routine();
    Handle Get() const { return handle; }

private:
    explicit Routine(Handle handle) : handle(handle) {}
    Handle handle;
};

// Keeps the captures of a lambda for as long as its routine runs.
Routine KeptBeside(std::shared_ptr<void> captures, Routine routine);
template <class Lambda>
Routine Kept(Lambda lambda) {
    auto kept = std::make_shared<Lambda>(std::move(lambda));
    return KeptBeside(kept, (*kept)());
}

// Runs the routines of all components; the frame calls it.
namespace Routines {
// The first piece runs inside this call. `isLive` ends the routine as soon as it answers false.
RoutineHandle Start(Routine routine, const Ref<const Referable>& owner, std::function<bool()> isLive = {});
void StopAllOf(const Ref<const Referable>& owner);
void StepFrame();  // waits for frames, seconds and conditions
void StepPhysics();
void StepEndOfFrame();
int Count();
void Clear();
}  // namespace Routines
