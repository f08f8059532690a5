// When the hooks of components are called, from OnWake to OnDestroy.

#include "engine/HeapCalls.h"
#include "engine/SceneTest.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Shared by all witnesses, so that the order of hooks across several objects can be compared as
// one string.
std::string recorded;

// Records each hook that is called, and then calls the test's own function `onHook`.
class Witness : public Component {
public:
    static void Describe(Class<Witness>& c) { c.Extends<Component>(); }

    void OnWake() override { Record("wake"); }
    void OnEnable() override { Record("enable"); }
    void OnStart() override { Record("start"); }
    void OnStep() override { Record("step"); }
    void OnFrame() override { Record("frame"); }
    void OnAfterFrame() override { Record("after"); }
    void OnDisable() override { Record("disable"); }
    void OnDestroy() override { Record("destroy"); }
    void OnAppQuit() override { Record("quit"); }

    // Static, as witnesses are also made by blueprints and copies, where a test can't reach them
    // before they wake.
    static inline std::function<void(Witness& witness, const std::string& hook)> onHook;

private:
    // The event is written down before `onHook` runs. So whatever that function causes appears
    // after the hook that caused it, as in "a.frame b.wake b.enable".
    void Record(const std::string& hook) {
        recorded += Name() + "." + hook + " ";
        if (onHook) onHook(*this, hook);
    }
};
REGISTER(Witness)

class Life : public SceneTest {
protected:
    // Runs before the destructor, whose Scene::Close calls more hooks. By then the local variables
    // that `onHook` may refer to are gone.
    void TearDown() override { Witness::onHook = nullptr; }
    // The text is cleared after closing, since closing itself records events that would show up in
    // the next test.
    ~Life() override {
        Scene::Close();
        recorded.clear();
    }
    // Members, as `onHook` and routines may outlive the local variables of a test.
    int steps = 0, count = 0;
    float stepTime = 0;
    std::string order;

    // Empties the record, so each comparison covers just what happened since the last call.
    static std::string TakeEvents() { return std::exchange(recorded, ""); }
    static Ref<Witness> Make(const char* name, const Ref<SceneObject>& parent = nullptr) {
        return Scene::Create(name, parent)->Add<Witness>();
    }
    // Calls `what` once, when that hook of the object with that name runs.
    static void Do(const std::string& name, const std::string& hook, std::function<void(Witness&)> what) {
        // The names are captured by value, as this function has returned long before the hook
        // runs. `done` is set before the call, because `what` may set off the same hook again and
        // would otherwise repeat itself. A later call of Do replaces this function.
        Witness::onHook = [=, done = false](Witness& witness, const std::string& now) mutable {
            if (done || witness.Name() != name || now != hook) return;
            done = true;
            what(witness);
        };
    }
};

TEST_F(Life, HooksRunInTheirOrder) {
    Ref<Witness> witness = Make("a");
    // Waking and enabling happen within Add, while the start waits for the next frame.
    EXPECT_EQ(TakeEvents(), "a.wake a.enable ");
    Frame();
    EXPECT_EQ(TakeEvents(), "a.start a.step a.frame a.after ");
    Frame(0.01);  // no physics step is due
    EXPECT_EQ(TakeEvents(), "a.frame a.after ");
    witness->SetEnabled(false);
    Frame();
    witness->SetEnabled(true);
    // The frame in between left no events, and switching on again brings neither a new wake nor a
    // new start.
    EXPECT_EQ(TakeEvents(), "a.disable a.enable ");
    Frame();
    EXPECT_EQ(TakeEvents(), "a.step a.frame a.after ");
}

TEST_F(Life, BlueprintsNeverRunAndTheirCopiesWakeParentsFirst) {
    Ref<SceneObject> blueprint = Resources::MakeBlueprint(ParseJson(R"({
        "name": "a", "components": [{"component": "Witness"}], "children": [
            {"name": "b", "components": [{"component": "Witness", "enabled": false}]},
            {"name": "c", "active": false, "components": [{"component": "Witness"}],
             "children": [{"name": "d", "components": [{"component": "Witness"}]}]},
            {"name": "e", "components": [{"component": "Witness"}]}]})"));
    Frame();
    EXPECT_EQ(TakeEvents(), "");

    Ref<SceneObject> copy = Scene::Instantiate(blueprint);
    // Waking depends on the object and enabling on the component, too: b wakes though its
    // component is disabled, while c is inactive and keeps both itself and d asleep.
    EXPECT_EQ(TakeEvents(), "a.wake a.enable b.wake e.wake e.enable ");
    copy->Find("c")->SetActive(true);
    EXPECT_EQ(TakeEvents(), "c.wake c.enable d.wake d.enable ");
    copy->SetActive(false);
    copy->SetActive(false);
    // The second call changes nothing and calls no hooks. There is no b.disable, as b was not
    // enabled.
    EXPECT_EQ(TakeEvents(), "a.disable c.disable d.disable e.disable ");
    Frame();
    EXPECT_EQ(TakeEvents(), "");
    copy->SetActive(true);
    EXPECT_EQ(TakeEvents(), "a.enable c.enable d.enable e.enable ");
}

TEST_F(Life, NewcomersStartBeforeTheirFirstStepOrFrame) {
    Make("a");
    // b arrives after the frame hooks have begun, so it gets neither b.frame nor b.after in this
    // frame, and starts in the next one.
    Do("a", "frame", [](Witness&) { Make("b"); });
    Frame();
    EXPECT_EQ(TakeEvents(), "a.wake a.enable a.start a.step a.frame b.wake b.enable a.after ");
    Frame();
    EXPECT_EQ(TakeEvents(), "b.start a.step b.step a.frame b.frame a.after b.after ");

    // An object made in a physics step starts before the next step of the same frame.
    Do("a", "step", [](Witness&) { Make("c"); });
    // Two steps are due. c is made in the first by a, misses the rest of that step, and starts
    // before the second.
    Frame(2 * Clock::STEP);
    EXPECT_EQ(TakeEvents(),
              "a.step c.wake c.enable b.step c.start a.step b.step c.step "
              "a.frame b.frame c.frame a.after b.after c.after ");
}

TEST_F(Life, ADestroyedObjectWorksUntilTheEndOfTheFrame) {
    Ref<Witness> parent = Make("a");
    Ref<Witness> child = Make("b", &parent->Object());
    Frame();
    TakeEvents();
    // Destroy just marks the object, so b still gets its step and both get their frame hooks. The
    // second call must not lead to a second round of hooks.
    Do("a", "step", [](Witness& a) {
        Scene::Destroy(&a.Object());
        Scene::Destroy(&a.Object());
    });
    Frame();
    EXPECT_EQ(TakeEvents(),
              "a.step b.step a.frame b.frame a.after b.after a.disable b.disable a.destroy b.destroy ");
    // References to destroyed objects become empty by themselves, also those to children that went
    // with their parent. Using one throws.
    EXPECT_FALSE(parent);
    EXPECT_FALSE(child);
    EXPECT_THROW(child->Name(), EmptyReference);
    EXPECT_TRUE(Scene::Roots().empty());
    Scene::Destroy(parent);  // no error
}

TEST_F(Life, ADelayedDestroyCountsGameTime) {
    // While the time scale is 0, a whole second doesn't count. After that 0.08 is still below the
    // delay of 0.1, and 0.08 + 0.04 = 0.12 is past it.
    Ref<SceneObject> object = Scene::Create("a");
    Scene::Destroy(object, 0.1f);
    Clock::SetTimeScale(0);
    Pass(1);
    EXPECT_TRUE(object);
    Clock::SetTimeScale(1);
    Pass(0.08);
    EXPECT_TRUE(object);
    Pass(0.04);
    EXPECT_FALSE(object);
}

TEST_F(Life, AComponentCanBeDestroyedAlone) {
    Ref<Witness> first = Make("a");
    Ref<Witness> second = first->Object().Add<Witness>();
    Frame();
    TakeEvents();
    // The type of the reference decides what goes: a component alone here, and the whole object
    // for a Ref<SceneObject>.
    Scene::Destroy(Ref<Component>(first));
    // Until the end of the frame the first component is still found, and after that the second
    // takes its place.
    EXPECT_EQ(second->Get<Witness>(), first);
    Frame();
    EXPECT_EQ(TakeEvents(), "a.step a.step a.frame a.frame a.after a.after a.disable a.destroy ");
    EXPECT_FALSE(first);
    EXPECT_EQ(second->Get<Witness>(), second);
}

TEST_F(Life, AChildMovedAwayInADisableHookSurvives) {
    Ref<Witness> parent = Make("a");
    Ref<Witness> child = Make("b", &parent->Object());
    TakeEvents();
    // The parent's hook comes first, so b has left before its own turn: it gets no event at all
    // and goes on running as a root.
    Do("a", "disable", [&](Witness&) { child->Object().SetParent(nullptr); });
    Scene::DestroyNow(&parent->Object());
    EXPECT_EQ(TakeEvents(), "a.disable a.destroy ");
    ASSERT_TRUE(child);
    EXPECT_TRUE(child->IsRunning());
}

TEST_F(Life, QuittingRunsEachHookForAllComponentsInTurn) {
    // The inner call makes a, the outer one makes b as its child.
    Make("b", &Make("a")->Object());
    Make("c");
    TakeEvents();
    bool wasClosing = false;
    Do("a", "destroy", [&](Witness&) {
        wasClosing = Scene::IsClosing();
        // Objects made while the scene closes still wake, and they must get their own disable and
        // destroy, here after the others are done.
        Make("late");
    });
    Scene::Close();
    EXPECT_EQ(TakeEvents(),
              "a.quit b.quit c.quit a.disable b.disable c.disable a.destroy late.wake late.enable b.destroy "
              "c.destroy late.disable late.destroy ");
    EXPECT_TRUE(wasClosing);
    EXPECT_TRUE(Scene::Roots().empty());
}

TEST_F(Life, AnErrorEndsItsHookAloneAndIsLoggedWithItsPlace) {
    Make("b", Scene::Create("a"));
    // Using an empty reference throws. That ends OnFrame, but b.after still follows, and the
    // message holds class, hook and path.
    Do("b", "frame", [](Witness&) { Ref<SceneObject>()->Name(); });
    Frame();
    EXPECT_EQ(TakeEvents(), "b.wake b.enable b.start b.step b.frame b.after ");
    EXPECT_THAT(TakeErrors(),
                ElementsAre(AllOf(HasSubstr("Witness.OnFrame of a/b"), HasSubstr("reference"))));
}

// ---------------------------------------------------------------------------------------------------- time

TEST_F(Life, StepsFollowGameTimeExactly) {
    Make("a");
    Witness::onHook = [&](Witness&, const std::string& hook) {
        if (hook != "step") return;
        ++steps;
        // Read inside the step, where DeltaTime is the length of a step; outside it is that of the
        // frame, as checked below.
        stepTime = Clock::DeltaTime();
    };
    // 3600 frames of 1/60 second make 60 seconds, and at 50 steps a second that is 3000 steps. One
    // more or less is allowed for rounding.
    for (int i = 0; i < 60 * 60; ++i) Frame(1.0 / 60);
    EXPECT_NEAR(steps, 60 * 50, 1);
    EXPECT_EQ(stepTime, Clock::STEP);
    EXPECT_NEAR(Clock::DeltaTime(), 1.0 / 60, 1e-6);

    Clock::SetTimeScale(0);
    int before = steps;
    TakeEvents();
    Pass(1);
    EXPECT_EQ(steps, before);
    // Frames go on while time stands still, with no step between them.
    EXPECT_THAT(TakeEvents(), HasSubstr("a.frame a.after a.frame"));
}

TEST_F(Life, PausingInAStepStopsTheStepsAtOnce) {
    Make("a");
    Do("a", "step", [](Witness&) { Clock::SetTimeScale(0); });
    // Four steps are due, but the first one stops time, and the other three are dropped.
    Frame(4 * Clock::STEP);
    EXPECT_EQ(TakeEvents(), "a.wake a.enable a.start a.step a.frame a.after ");
}

// The counter is a reference that the routine uses after this call has returned, so the caller has
// to pass something that lives longer than the routine. It rises when the routine is resumed, once
// a frame.
Routine Count(int& count) {
    for (;; ++count) co_await NextFrame();
}

TEST_F(Life, RoutinesEndWhenTheirObjectBecomesInactive) {
    Ref<Witness> witness = Make("b", Scene::Create("a"));
    RoutineHandle routine = witness->StartRoutine(Count(count));
    witness->SetEnabled(false);  // routines go on while their component is disabled
    Frame();
    Frame();
    EXPECT_EQ(count, 2);
    witness->Object().Parent()->SetActive(false);
    EXPECT_FALSE(routine.IsRunning());
    // Starting a routine on an inactive object is no error, but gives a handle that doesn't run.
    EXPECT_FALSE(witness->StartRoutine(Count(count)).IsRunning());
    witness->Object().Parent()->SetActive(true);
    Frame();
    // Still 2: a routine that has ended isn't resumed when its object becomes active again.
    EXPECT_EQ(count, 2);

    routine = witness->StartRoutine(Count(count));
    Scene::DestroyNow(&witness->Object());
    EXPECT_FALSE(routine.IsRunning());
}

TEST_F(Life, SubscriptionsEndWhenTheirObjectBecomesInactive) {
    Event<int> event;
    Witness::onHook = [&](Witness& witness, const std::string& hook) {
        // Subscribing in the enable hook fits the rule under test: the subscription is gone after
        // SetActive(false) and is made anew with the next enable.
        if (hook == "enable") witness.Subscribe(event, [this](int value) { count += value; });
    };
    Ref<SceneObject> object = Scene::Create("a");
    object->Add<Witness>();
    event(1);
    object->SetActive(false);
    event(10);
    object->SetActive(true);
    event(100);
    // 1 + 100 = 101. The 10 is lost while inactive, and a leftover first subscription would have
    // counted the 100 twice.
    EXPECT_EQ(count, 101);
}

TEST_F(Life, PhasesOfAFrameRunInOrder) {
    // Work can't be removed again, so after this test it must do nothing.
    static std::string* heard = nullptr;
    // The added work holds a copy of its name and looks up this pointer when it runs, so setting
    // it to null silences the work for later tests.
    heard = &order;
    auto add = [](Scene::Phase phase, int at, std::string name) {
        Scene::AddWork(phase, at, [name] {
            if (heard) *heard += name + " ";
        });
    };
    using Scene::Phase;
    // Added from last to first, so the result shows that phase and number decide, not the order of
    // adding. The hooks of components stand between -1 and 1 within their phase.
    add(Phase::EndOfFrame, 0, "end");
    add(Phase::Sounds, 0, "sounds");
    add(Phase::Layout, 0, "layout");
    add(Phase::AfterFrame, 5, "followers");
    add(Phase::Frame, 5, "late");
    add(Phase::Frame, 1, "early");
    add(Phase::Frame, -1, "first");
    add(Phase::AfterStep, 0, "contacts");
    add(Phase::Solve, 0, "solve");
    add(Phase::BeforeStep, 0, "before");
    add(Phase::BeforeSteps, 0, "canvas");
    Make("a");
    // Set after Make, so that wake and enable don't get into the order.
    Witness::onHook = [&](Witness&, const std::string& hook) { order += hook + " "; };
    Scene::Frame frame;
    // Exactly one step is due, so each phase around it shows up once.
    frame.realSeconds = Clock::STEP;
    frame.input = [&] { order += "input "; };
    frame.draw = [&] { order += "draw "; };
    Scene::RunFrame(frame);
    heard = nullptr;
    EXPECT_EQ(
        order,
        "input canvas start step before solve contacts first frame early late after followers layout sounds "
        "draw end ");
}

// Moves in each step and asks for its world position in each frame, so that transforms really
// change and are worked out again while allocations are counted.
class Roamer : public Component {
public:
    static void Describe(Class<Roamer>& c) { c.Extends<Component>(); }
    void OnStep() override {
        ++at;
        Object().SetPositionAndAngle({at, 0}, at);
    }
    void OnAfterFrame() override { seen = Position(); }
    float at = 0;
    Vector3 seen{0};
};

TEST_F(Life, AStableSceneAllocatesNothing) {
    for (int i = 0; i < 1000; ++i) {
        Ref<SceneObject> object = Scene::Create("a");
        object->Add<Roamer>();
        Scene::Create("b", object)->Add<Roamer>();
    }
    // Starting the hooks and removing a destroyed object may allocate. These frames get both done
    // before counting begins.
    Frame();
    Scene::Destroy(Scene::Roots()[0]);
    Frame();
    Frame();
    long before = HeapCalls();
    for (int i = 0; i < 10; ++i) Frame();
    EXPECT_EQ(HeapCalls(), before);
}

// ------------------------------------------------------------------- hooks that change the scene at random

// Whatever hooks do to the scene, each component wakes once, is enabled and disabled in turn, and is
// destroyed once if it woke.
class Havoc : public Life, public testing::WithParamInterface<int> {};

TEST_P(Havoc, HooksMayDoAnything) {
    // The last hook of each witness, by address. An address can come back after a destroy, and the
    // pointer is just a key that is not followed.
    std::map<const Witness*, std::string> last;
    // The seed is the parameter of the test, so a failing run can be repeated.
    RandomSource chance{std::uint64_t(GetParam())};
    int woken = 0, destroyed = 0, actions = 0;
    // Picks among roots and their direct children, or gives nothing when the scene is empty.
    auto anyObject = [&]() -> Ref<SceneObject> {
        std::vector<Ref<SceneObject>> all;
        for (SceneObject* root : Scene::Roots()) {
            all.push_back(root);
            for (SceneObject* child : root->Children()) all.push_back(child);
        }
        return all.empty() ? nullptr : chance.Element(all);
    };
    auto doSomething = [&] {
        Ref<SceneObject> object = anyObject(), other = anyObject();
        int action = chance.Integer(0, 9);
        if (!object || action == 0) {
            Make("new", other);
        } else if (action == 1) {
            object->SetActive(!object->IsActive());
        } else if (action == 2) {
            // An object can't move below itself, and SetParent would throw. `other` isn't empty
            // here, as it was picked from the same scene as `object`.
            if (!other->IsBelow(*object)) object->SetParent(other);
        } else if (action == 3) {
            Scene::Destroy(object);
        } else if (action == 4) {
            Scene::DestroyNow(object);
        } else if (action == 5) {
            // A copy takes all children along, so without a limit the scene could grow faster than
            // it is destroyed.
            if (Scene::Roots().size() < 50) Scene::Instantiate(object);
        } else if (action == 6) {
            object->Add<Witness>();
        } else if (Ref<Witness> witness = object->Get<Witness>()) {
            // 7 destroys the component, while 8 and 9 switch it on or off. Objects without a
            // witness are left as they are.
            if (action == 7)
                Scene::Destroy(Ref<Component>(witness));
            else
                witness->SetEnabled(!witness->IsEnabled());
        }
    };
    Witness::onHook = [&](Witness& witness, const std::string& hook) {
        // Nested hooks may add entries while this reference is in use, which a std::map allows:
        // its elements stay where they are.
        std::string& before = last[&witness];
        if (hook == "wake") {
            EXPECT_TRUE(before.empty() || before == "destroy") << before;  // memory may be reused
            ++woken;
        } else if (hook == "enable") {
            EXPECT_TRUE(before == "wake" || before == "disable") << before;
        } else if (hook == "disable") {
            EXPECT_EQ(before, "enable");
        } else if (hook == "destroy") {
            EXPECT_TRUE(before == "wake" || before == "disable") << before;
            ++destroyed;
        } else if (hook != "quit") {
            EXPECT_EQ(before, "enable") << hook;
            EXPECT_TRUE(witness.IsRunning() && witness.Object().IsLive());
        }
        // Must be stored before doSomething, which may call further hooks of this same witness
        // that are checked against it.
        if (hook == "wake" || hook == "enable" || hook == "disable" || hook == "destroy") before = hook;
        // Hooks cause actions, and actions cause hooks. The count of hooks puts an end to such
        // chains.
        if (++actions < 200'000 && chance.Chance(0.1f)) doSomething();
    };
    for (int i = 0; i < 1000; ++i) {
        doSomething();
        Frame();
    }
    // Closed here and not left to the fixture, as the remaining witnesses must be destroyed while
    // `onHook` still counts them.
    Scene::Close();
    EXPECT_GT(woken, 100);
    EXPECT_EQ(woken, destroyed);
}

// The end of the range isn't included: the seeds are 1 to 19.
INSTANTIATE_TEST_SUITE_P(Seeds, Havoc, testing::Range(1, 20));

}  // namespace
