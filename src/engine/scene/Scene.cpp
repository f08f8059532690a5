/*
 * Drives the scene frame by frame and puts off the destruction of objects to the end of a frame.
 * RunFrame advances the clock, takes input, runs as many physics steps as the elapsed game time
 * holds, then runs the per-frame phases and drawing, and last destroys what Destroy has queued. A
 * phase is a list of work that AddWork keeps sorted. SceneKeeper does the work on the objects
 * themselves, while the work lists, the queue and the time left over from physics steps live in
 * one shared State.
 */
#include "engine/scene/Scene.h"

#include <list>

#include "engine/core/Clock.h"
#include "engine/scene/Keeper.h"
#include "engine/tween/Tween.h"

namespace Scene {
namespace {

struct Work {
    int order;
    std::function<void()> run;
};

// An object or component to be destroyed at the end of the first frame that reaches `gameTime`.
struct Doomed {
    // Destroy fills either `object` or `component`. Once both are empty, the target is already
    // gone and the entry is dropped.
    Ref<SceneObject> object;
    Ref<Component> component;
    // 0 means due at the end of this frame, and DestroyDoomed sets -1 to mark an entry as done.
    double gameTime;
};

struct State {
    // Indexed by Phase, so EndOfFrame has to stay the last enumerator.
    std::list<Work> works[int(Phase::EndOfFrame) + 1];  // lists, as work may add work while it runs
    std::vector<Doomed> doomed;
    double sinceLastStep = 0;  // game seconds since the last physics step
    bool isInFrame = false, isClosing = false;

    State() {
        // Appended without sorting, so these must stand in ascending order; AddWork relies on
        // that.
        works[int(Phase::Frame)].push_back({ROUTINES, Routines::StepFrame});
        works[int(Phase::Frame)].push_back({TWEENS, Tween::StepFrame});
        works[int(Phase::EndOfFrame)].push_back({0, Routines::StepEndOfFrame});
    }
};

State& TheState() {
    static auto* state = new State;  // outlives every static object
    return *state;
}

constexpr int FIRST = std::numeric_limits<int>::min(), LAST = std::numeric_limits<int>::max();

// Runs the work whose order lies in [from, to]. Work that is added meanwhile still runs in this
// pass if it lands behind the current item, otherwise the next time.
void RunWork(Phase phase, int from = FIRST, int to = LAST) {
    for (Work& work : TheState().works[int(phase)])
        if (work.order >= from && work.order <= to) TryRun("a task of the frame", work.run);
}

void RunPhase(Phase phase, SceneKeeper::List list, const char* name, void (Component::*hook)()) {
    // Orders up to -1 run before the hooks, orders from 0 after them. The two ranges don't
    // overlap, so no work runs twice.
    RunWork(phase, FIRST, -1);
    SceneKeeper::Call(list, name, hook);
    RunWork(phase, 0, LAST);
}

void RunSteps() {
    State& state = TheState();
    state.sinceLastStep += Clock::DeltaTime();
    // Time that doesn't fill a step is kept for the next frame: if STEP were 0.02, 0.05 seconds
    // would give two steps and leave 0.01. The time scale is checked again before each step, so a
    // hook that sets it to 0 stops the remaining steps.
    while (state.sinceLastStep >= Clock::STEP && Clock::TimeScale() > 0) {
        state.sinceLastStep -= Clock::STEP;
        Clock::SetInPhysicsStep(true);
        SceneKeeper::StartAll();
        RunPhase(Phase::BeforeStep, SceneKeeper::STEP, "OnStep", &Component::OnStep);
        RunWork(Phase::Solve);
        RunWork(Phase::AfterStep);
        TryRun("routines", Routines::StepPhysics);
        Clock::SetInPhysicsStep(false);
    }
}

void DestroyDoomed() {
    std::vector<Doomed>& doomed = TheState().doomed;
    // Hooks may destroy further objects, which are then destroyed in the same frame. The limit stops hooks
    // that do so endlessly.
    std::size_t limit = doomed.size() + 100'000;
    for (std::size_t i = 0; i < doomed.size() && i < limit; ++i) {
        // A copy, as hooks may call Destroy, and the growing vector would invalidate a reference
        // to the entry.
        Doomed one = doomed[i];
        if (one.gameTime > Clock::GameTime()) continue;
        // Marked before the hooks run, since they could also clear the vector through Close.
        doomed[i].gameTime = -1;
        if (one.object) SceneKeeper::DestroyNow(*one.object);
        if (one.component) SceneKeeper::DestroyNow(*one.component);
    }
    std::erase_if(doomed,
                  [](const Doomed& one) { return one.gameTime < 0 || (!one.object && !one.component); });
}

}  // namespace

// ---------------------------------------------------------------------------------- creating and destroying

Ref<SceneObject> Create(std::string name, const Ref<SceneObject>& parent) {
    SceneObject* object = SceneKeeper::NewObject(std::move(name), parent.Get());
    SceneKeeper::UpdateLiveState(*object);
    return object;
}

Ref<SceneObject> Instantiate(const Ref<SceneObject>& original, const Ref<SceneObject>& parent) {
    SceneObject* copy = SceneKeeper::Copy(*original, parent.Get());
    // Comes last, as this wakes the copy, and its hooks should find it complete.
    SceneKeeper::UpdateLiveState(*copy);
    return copy;
}

Ref<SceneObject> Instantiate(const Ref<SceneObject>& original, Vector3 position, float angle,
                             const Ref<SceneObject>& parent) {
    SceneObject* copy = SceneKeeper::Copy(*original, parent.Get());
    // Place and angle are set before the copy goes live, so OnWake already sees them. SetAngle
    // replaces the whole rotation of the original, even with the default angle of 0.
    copy->SetPosition(position);
    copy->SetAngle(angle);
    SceneKeeper::UpdateLiveState(*copy);
    return copy;
}

static void RefuseBlueprint(const SceneObject& object) {
    if (object.IsBlueprint())
        throw std::logic_error(object.Path() + " belongs to a blueprint and can't be destroyed");
}

void Destroy(const Ref<SceneObject>& object, float afterGameSeconds) {
    if (!object) return;
    RefuseBlueprint(*object);
    // With a delay of 3 at game time 12, the object goes at the end of the first frame that
    // reaches 15. A delay of 0 or less means this frame.
    TheState().doomed.push_back(
        {object, {}, afterGameSeconds > 0 ? Clock::GameTime() + afterGameSeconds : 0});
}

void Destroy(const Ref<Component>& component) {
    if (!component) return;
    RefuseBlueprint(component->Object());
    TheState().doomed.push_back({{}, component, 0});
}

void DestroyNow(const Ref<SceneObject>& object) {
    if (!object) return;
    RefuseBlueprint(*object);
    SceneKeeper::DestroyNow(*object);
}

static Ref<SceneObject> FindLiveBelow(const std::vector<SceneObject*>& objects, std::string_view name) {
    for (SceneObject* object : objects) {
        // Nothing below an object that isn't live can be live, so the whole branch is skipped.
        if (!object->IsLive()) continue;
        if (object->Name() == name) return object;
        if (Ref<SceneObject> found = FindLiveBelow(object->Children(), name)) return found;
    }
    return {};
}

Ref<SceneObject> FindLive(std::string_view name) {
    return FindLiveBelow(Roots(), name);
}

const std::vector<SceneObject*>& Roots() {
    return SceneKeeper::Roots();
}

// ---------------------------------------------------------------------------------------------- the frame

void RunFrame(const Frame& frame) {
    State& state = TheState();
    // A nested frame would run hooks and destroy objects in the midst of the outer one.
    if (state.isInFrame) return Log::Error("RunFrame was called inside a frame");
    state.isInFrame = true;

    Clock::Advance(frame.realSeconds);
    if (frame.input) TryRun("input", frame.input);

    RunWork(Phase::BeforeSteps);
    RunSteps();

    SceneKeeper::StartAll();
    RunPhase(Phase::Frame, SceneKeeper::FRAME, "OnFrame", &Component::OnFrame);
    RunPhase(Phase::AfterFrame, SceneKeeper::AFTER_FRAME, "OnAfterFrame", &Component::OnAfterFrame);
    RunWork(Phase::Layout);

    RunWork(Phase::Sounds);
    if (frame.draw) TryRun("drawing", frame.draw);

    RunWork(Phase::EndOfFrame);
    // After drawing and all work of the frame, so objects doomed anywhere in it are still drawn
    // and go in the same frame.
    DestroyDoomed();
    SceneKeeper::EndFrame();
    state.isInFrame = false;
}

float StepFraction() {
    // With 0.005 seconds left over and a step of 0.02, this is 0.25. A time scale of 0 can leave
    // more than a whole step waiting, hence the clamp.
    return std::clamp(float(TheState().sinceLastStep) / Clock::STEP, 0.f, 1.f);
}

void AddWork(Phase phase, int order, std::function<void()> work) {
    std::list<Work>& works = TheState().works[int(phase)];
    // Inserting before the first larger order puts new work behind older work of the same order:
    // 100 added to 100, 200 goes between the two.
    auto after = std::find_if(works.begin(), works.end(), [&](const Work& one) { return one.order > order; });
    works.insert(after, {order, std::move(work)});
}

void CallDebugGui() {
    SceneKeeper::Call(SceneKeeper::DEBUG_GUI, "OnDebugGui", &Component::OnDebugGui);
}

void NotifyPause(bool paused) {
    SceneKeeper::ForAllRunning("OnAppPause", [&](Component& component) { component.OnAppPause(paused); });
}

void NotifyFocus(bool focused) {
    SceneKeeper::ForAllRunning("OnAppFocus", [&](Component& component) { component.OnAppFocus(focused); });
}

void Close() {
    State& state = TheState();
    // OnAppQuit or OnDestroy may call Close again; that call does nothing.
    if (state.isClosing) return;
    state.isClosing = true;
    SceneKeeper::Close();
    state.doomed.clear();
    state.sinceLastStep = 0;
    state.isClosing = false;
    // Inside a frame, methods of the objects may still be running, so freeing is left to the
    // EndFrame calls of this and later frames. The added work stays in its phases, and the scene
    // can be used again.
    if (state.isInFrame) return;
    SceneKeeper::EndFrame();
    SceneKeeper::EndFrame();  // twice, to free everything now: none of the objects' methods is running
}

bool IsClosing() {
    return TheState().isClosing;
}

}  // namespace Scene
