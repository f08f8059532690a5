#include "engine/core/Routine.h"

#include <algorithm>
#include <optional>
#include <vector>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"

namespace {
constexpr double TOLERANCE = 1e-6;  // seconds; sums of frame times are never exact

long physicsPasses = 0, endOfFramePasses = 0;

long Passes(Wait::Kind kind) {
    if (kind == Wait::Kind::PhysicsStep) return physicsPasses;
    if (kind == Wait::Kind::EndOfFrame) return endOfFramePasses;
    return Clock::FrameCount();
}
}  // namespace

struct RoutineState {
    std::optional<Routine> root;  // owns the coroutine and its nested ones; empty once it has ended
    Routine::Handle current;      // the innermost nested routine: the one to resume
    Ref<const Referable> owner;
    std::function<bool()> isLive;
    bool isExecuting = false, isStopped = false;
    long waitStartPass = 0;  // the pass in which the wait began; it ends in a later one
    double until = 0;        // end of the wait, in game or real seconds

    bool IsRunning() const { return root && !isStopped && owner; }

    void Stop() {
        isStopped = true;
        // Called from within the routine or its condition: Continue() or EvaluateCondition() will call Stop()
        // again.
        if (isExecuting) return;
        auto ended = std::exchange(root, std::nullopt);
        isLive = nullptr;
    }  // destroys `ended` and the coroutine's variables; IsRunning() is already false then

    bool EvaluateCondition(const std::function<bool()>& question) {
        bool answer = false;
        isExecuting = true;
        if (!TryRun("routine", [&] { answer = question(); })) isStopped = true;
        isExecuting = false;
        if (isStopped) Stop();
        return answer && !isStopped;
    }

    // Stops the routine if its owner is gone or `isLive` returns false. Returns true if it goes on.
    bool StopUnlessWanted() {
        bool wanted = IsRunning() && (!isLive || EvaluateCondition(isLive));
        if (!wanted) Stop();
        return wanted;
    }

    bool IsDue() {
        Wait& wait = current.promise().wait;
        if (waitStartPass >= Passes(wait.kind)) return false;
        switch (wait.kind) {
            case Wait::Kind::GameSeconds:
                return Clock::GameTime() >= until - TOLERANCE;
            case Wait::Kind::RealSeconds:
                return Clock::RealTime() >= until - TOLERANCE;
            case Wait::Kind::Condition:
                return EvaluateCondition(current.promise().isMet) && IsRunning();
            default:
                return true;
        }
    }

    // Runs to the next wait or to the end.
    void Continue() {
        isExecuting = true;
        while (true) {
            current.resume();
            Routine::promise_type& promise = current.promise();
            if (current.done() && !promise.outer) {
                if (promise.error) TryRun("routine", [&] { std::rethrow_exception(promise.error); });
                isStopped = true;
            }
            if (isStopped) break;
            if (current.done()) {
                current = promise.outer;  // the outer co_await rethrows an exception of the inner routine
                continue;
            }
            if (promise.inner) {
                Routine::Handle inner = std::exchange(promise.inner, {});
                inner.promise().outer = current;
                current = inner;
                continue;
            }
            waitStartPass = Passes(promise.wait.kind);
            until = promise.wait.seconds +
                    (promise.wait.kind == Wait::Kind::RealSeconds ? Clock::RealTime() : Clock::GameTime());
            break;
        }
        isExecuting = false;
        if (isStopped) Stop();
    }
};

void RoutineHandle::Stop() {
    if (auto stopping = state) stopping->Stop();
}
bool RoutineHandle::IsRunning() const {
    return state && state->IsRunning();
}

Condition Until(const RoutineHandle& other) {
    return {[other] { return !other.IsRunning(); }};
}

void Routine::promise_type::unhandled_exception() {
    error = std::current_exception();
}
std::suspend_always Routine::promise_type::await_transform(Condition what) {
    wait.kind = Wait::Kind::Condition;
    isMet = std::move(what.isMet);
    return {};
}
bool Routine::promise_type::Nested::await_suspend(Handle waiting) const {
    if (!routine->handle || routine->handle.done()) return false;
    waiting.promise().inner = routine->handle;
    return true;
}
void Routine::promise_type::Nested::await_resume() const {
    if (!routine->handle) return;
    if (auto raised = std::exchange(routine->handle.promise().error, {})) std::rethrow_exception(raised);
}
Routine::~Routine() {
    if (handle) handle.destroy();
}

Routine RunWithCaptures(std::shared_ptr<void>, Routine routine) {
    co_await routine;
}

namespace Routines {
namespace {

// All routines, in the order in which they were started. Never freed: when the program ends, objects that the
// routines refer to may already be gone.
auto& all = *new std::vector<std::shared_ptr<RoutineState>>;
int passesRunning = 0;

template <class Kinds>
void Step(Kinds isMine) {
    ++passesRunning;
    std::size_t count = all.size();  // routines started during this pass wait for the next one
    for (std::size_t i = 0; i < count; ++i) {
        std::shared_ptr<RoutineState> routine = all[i];
        if (routine->isExecuting || !routine->StopUnlessWanted()) continue;
        if (isMine(routine->current.promise().wait.kind) && routine->IsDue()) routine->Continue();
    }
    if (--passesRunning == 0) std::erase_if(all, [](const auto& routine) { return !routine->IsRunning(); });
}

}  // namespace

RoutineHandle Start(Routine routine, const Ref<const Referable>& owner, std::function<bool()> isLive) {
    if (!routine.Get()) return {};
    auto state = std::make_shared<RoutineState>();
    state->current = routine.Get();
    state->root = std::move(routine);
    state->owner = owner;
    state->isLive = std::move(isLive);
    if (!state->StopUnlessWanted()) return {};
    all.push_back(state);
    state->Continue();
    return RoutineHandle(state);
}

void StopAllOf(const Ref<const Referable>& owner) {
    for (std::size_t i = 0; i < all.size(); ++i) {
        std::shared_ptr<RoutineState> routine = all[i];
        if (routine->owner.GetObjectId() == owner.GetObjectId()) routine->Stop();
    }
}

void StepFrame() {
    Step([](Wait::Kind kind) { return kind != Wait::Kind::PhysicsStep && kind != Wait::Kind::EndOfFrame; });
}
void StepPhysics() {
    ++physicsPasses;
    Step([](Wait::Kind kind) { return kind == Wait::Kind::PhysicsStep; });
}
void StepEndOfFrame() {
    ++endOfFramePasses;
    Step([](Wait::Kind kind) { return kind == Wait::Kind::EndOfFrame; });
}

int Count() {
    return int(
        std::count_if(all.begin(), all.end(), [](const auto& routine) { return routine->IsRunning(); }));
}

void Clear() {
    for (std::size_t i = 0; i < all.size(); ++i) {
        std::shared_ptr<RoutineState> routine = all[i];
        routine->Stop();
    }
    if (passesRunning == 0) all.clear();
}

}  // namespace Routines
