#pragma once
// Timed tasks. A routine is a coroutine that belongs to a component:
//
//     Routine FuseBox::Burn(float seconds) {
//         co_await Seconds(seconds);
//         Explode();
//     }
//     StartRoutine(Burn(2));       // runs to the first co_await, then returns
//     StartRoutine([this, bolt]() -> Routine {
//         co_await NextFrame();
//         Shoot(bolt);
//     });
//
// A routine stops when its object is deactivated or destroyed. It outlives the call that starts it, so pass
// values, not references. StartRoutine keeps a lambda's captures alive. Elsewhere, wrap a lambda that has
// captures in KeepCaptures(), or they are gone after the first co_await.

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>

#include "engine/core/Ref.h"

class Routine;
struct RoutineState;

// A running routine. If it waits for another one with Until(), Stop() doesn't stop that one.
class RoutineHandle {
public:
    RoutineHandle() = default;
    explicit RoutineHandle(std::shared_ptr<RoutineState> state) : state(std::move(state)) {}
    void Stop();
    bool IsRunning() const;

private:
    std::shared_ptr<RoutineState> state;
};

// A time or an event that a routine can wait for.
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
inline Wait NextPhysicsStep() {
    return {Wait::Kind::PhysicsStep, 0};
}
// Checked once a frame, from the next frame on.
struct Condition {
    std::function<bool()> isMet;
};
inline Condition Until(std::function<bool()> isMet) {
    return {std::move(isMet)};
}
Condition Until(const RoutineHandle& other);  // until `other` has ended

class [[nodiscard]] Routine {
public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;

    // Larger functions are defined in Routine.cpp, so that they aren't compiled for every co_await.
    struct promise_type {
        Wait wait;
        std::function<bool()> isMet;  // for Wait::Kind::Condition
        Handle inner;                 // a routine that must end before this one continues
        Handle outer;                 // the routine that waits for this one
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
        struct Nested {  // runs another routine and rethrows its exceptions
            Routine* routine;
            bool await_ready() const { return false; }
            bool await_suspend(Handle waiting) const;
            void await_resume() const;
        };
        // Runs another routine to its end. Stopping this one stops both.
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

// Keeps the captures of a lambda alive while its routine runs.
Routine RunWithCaptures(std::shared_ptr<void> captures, Routine routine);
template <class Lambda>
Routine KeepCaptures(Lambda lambda) {
    auto kept = std::make_shared<Lambda>(std::move(lambda));
    return RunWithCaptures(kept, (*kept)());
}

// Runs the routines of all components. The scene calls the Step functions.
namespace Routines {
// Runs the routine to its first wait. It is stopped as soon as `isLive` returns false.
RoutineHandle Start(Routine routine, const Ref<const Referable>& owner, std::function<bool()> isLive = {});
void StopAllOf(const Ref<const Referable>& owner);
void StepFrame();  // continues routines that wait for frames, seconds or conditions
void StepPhysics();
void StepEndOfFrame();
int Count();
void Clear();
}  // namespace Routines
