// Skeletons: how they play animations, and how they are posed and drawn.

#include <fstream>

#include "../HeapCalls.h"
#include "../SceneTest.h"
#include "../TemporaryFolder.h"
#include "../render/DrawRecorder.h"
#include "engine/render/RenderScene.h"
#include "engine/skeleton/Skeleton.h"

namespace {

// An arm of two bones with a lamp in its hand.
constexpr const char* ARM = R"({
 "slots": [
  {"name": "lower", "bone": "lower", "art": "lower"},
  {"name": "upper", "bone": "upper", "art": "upper"},
  {"name": "face", "bone": "lower", "art": "face", "shadow": false},
  {"name": "lamp", "bone": "hand"}],
 "builds": {"prop": {"bones": [
  {"name": "root"},
  {"name": "upper", "parent": "root", "x": 10},
  {"name": "lower", "parent": "upper", "x": 20},
  {"name": "hand", "parent": "lower", "x": 20}]}},
 "animations": {
  "still": {"length": 1, "bones": {"prop": {"upper": {}, "lower": {}}}},
  "lift": {"length": 1, "events": [[0, "begin"], [0.5, "half"], [0.5, "lit"], [1, "end"]],
   "slots": {"lamp": [[0, null], [0.5, "lamp"]], "face": [[0, "face_shut"], [0.5, "rest"]]},
   "bones": {"prop": {"upper": {"angle": [[0, 0, 90], [1, 90, 90]]}, "lower": {}}}},
  "turned": {"length": 1, "bones": {"prop": {"upper": {"angle": [[0, 350, 0]]}, "lower": {}}}},
  "front": {"length": 1, "front": [[0, ["lower"]]], "bones": {"prop": {"upper": {}}}},
  "add": {"length": 2, "slots": {"face": [[0, "rest"], [1, "face_shut"]]},
   "bones": {"prop": {"lower": {"angle": [[0, 0, 10], [2, 20, 10]]}}}}
 }})";
// Each group stands where its bone rests, so the joints match the bones: upper at 10, lower at 10
// + 20 = 30, the lamp at 30 + 20 = 50. Of the two faces only face_open is visible, which makes it
// the resting part of the slot "face".
constexpr const char* ARM_ART = R"svg(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 -10 60 20">
<g id="upper" transform="translate(10 0)"><path d="M0 -2L20 -2L20 2L0 2Z" fill="#FF0000"/></g>
<g id="lower" transform="translate(30 0)"><path d="M0 -2L20 -2L20 2L0 2Z" fill="#00FF00"/>
 <g id="face_shut" opacity="0"><path d="M1 -1L3 -1L3 1L1 1Z" fill="#0000FF"/></g>
 <g id="face_open"><path d="M1 -1L3 -1L3 1L1 1Z" fill="#000000"/></g></g>
<g id="lamp" transform="translate(50 0)"><path d="M-1 -1L1 -1L1 1L-1 1Z" fill="#FFFF00"/></g>
</svg>)svg";

// Gives each test a fresh arm, read from two files in a temporary folder, and a log of what it
// reports. Tests that need the game's own files point the resource root back to them and make
// another puppet.
class Skeletons : public SceneTest {
protected:
    // The files must be written before the root moves and the puppet loads them. The former root
    // is already kept in `assets` by then, because member initializers run before this body.
    Skeletons() {
        std::ofstream(folder / "Arm.json") << ARM;
        std::ofstream(folder / "Arm.svg") << ARM_ART;
        Resources::SetRoot(folder.Path());
        arm = MakePuppet("Arm");
        // The log reads like a sentence: each event is followed by a space, and each completed run
        // by "| ". So "end | begin" also proves that the end of a loop is reported before the
        // start of the next.
        Subscribe(arm->OnEvent, [this](const std::string& event) { recorded += event + " "; });
        Subscribe(arm->OnComplete, [this](TrackEntry*) { recorded += "| "; });
    }
    // The root is shared by the whole program and would otherwise still point to the temporary
    // folder in the next test.
    ~Skeletons() override { Resources::SetRoot(assets); }

    // All handlers are connected in the name of the fixture's listener. Use the returned
    // connection to disconnect a handler that refers to locals of a loop while the arm lives on.
    template <class... Args, class F>
    Connection Subscribe(Event<Args...>& event, F function) {
        return event.Connect(Ref<const Referable>(&listener), std::move(function));
    }
    // Manual puppets move only when a test calls Step, so the tests decide exactly how much time
    // passes.
    static Ref<Skeleton> MakePuppet(const std::string& path, const std::string& build = "") {
        Ref<Skeleton> puppet = Scene::Create("puppet")->Add<Skeleton>();
        puppet->SetUp(path, build, "");
        puppet->SetManual(true);
        return puppet;
    }
    float Angle(std::string_view bone) const { return arm->BoneAngle(arm->Bone(bone)); }
    Vector2 At(std::string_view bone) const { return arm->BonePosition(arm->Bone(bone)); }
    // Empties the log as it returns it, so the next check sees only what came after this one.
    std::string TakeEvents() { return std::exchange(recorded, ""); }

    // Must be read before the constructor's body changes the root.
    const std::string assets = Resources::Root();
    TemporaryFolder folder;
    Referable listener;
    Ref<Skeleton> arm;
    std::string recorded;
};

// Copies the place first, so an expression with calls in it is evaluated once. The loop makes the
// macro a single statement that needs its semicolon.
#define EXPECT_AT(place, x_, y_)                \
    do {                                        \
        Vector2 at_ = place;                    \
        EXPECT_NEAR(at_.x, x_, 0.02) << #place; \
        EXPECT_NEAR(at_.y, y_, 0.02) << #place; \
    } while (false)

// ---------------------------------------------------------------- events and tracks

TEST_F(Skeletons, ReportsEachEventOnceForAnyStepLength) {
    // The steps range from a fraction of the gap between events to one that jumps over two ends of
    // the loop at once: 2.5 seconds of an animation that lasts 1.
    for (float step : {0.02f, 0.1f, 0.25f, 1 / 3.f, 0.7f, 1.f, 2.5f}) {
        SCOPED_TRACE(step);
        arm->Play(0, "lift", true);
        float time = 0;
        for (; time + step < 2.95f; time += step) arm->Step(step);
        // The rest brings each run to exactly 2.95 seconds: two whole loops and 0.95 of the third,
        // so the last "end" at 3 isn't due yet.
        arm->Step(2.95f - time);
        EXPECT_EQ(TakeEvents(), "begin half lit end | begin half lit end | begin half lit ");
    }
}

TEST_F(Skeletons, EndsOnceWithoutALoop) {
    Ref<TrackEntry> entry = arm->Play(0, "lift", false);
    // A step of no length still reports the events at time 0.
    arm->Step(0);
    EXPECT_EQ(TakeEvents(), "begin ");
    arm->Step(1);
    // Already at the end, so this step must report neither the events nor the completion again.
    arm->Step(1);
    EXPECT_EQ(TakeEvents(), "half lit end | ");
    EXPECT_NEAR(Angle("upper"), 90, 0.01);
    // The time stops at the length of the animation and doesn't run on to 2.
    EXPECT_EQ(entry->time, 1);

    entry->time = 0.4f;  // rewound, the animation plays on from there
    arm->Step(0.1f);
    EXPECT_EQ(TakeEvents(), "half lit ");
}

TEST_F(Skeletons, ReportsEventsThatCodeSkips) {
    // The first step reports what lies between 0 and the new time, although the animation never
    // played there. "end" at 1 is still ahead.
    arm->Play(0, "lift", false)->time = 0.9f;
    arm->Step(0);
    EXPECT_EQ(TakeEvents(), "begin half lit ");
}

TEST_F(Skeletons, QueuedAnimationsStartAfterTheEndALoopOrADelay) {
    // `ran` is how long the first animation has played when the next is queued. `startsAt` is
    // counted from the start of the first.
    struct Case {
        const char* first;
        bool loop;
        float ran, delay, startsAt;
    };
    // Without a delay, the next one waits for the end (1) or for the end of the current loop (2.5
    // becomes 3). A delay counts from the start of the first animation, not from the call: queued
    // at 0.2 with 1.7, it starts at 1.7 and not at 1.9. After the end, at 1.5, it starts with the
    // next step.
    for (Case c : {Case{"lift", false, 0, 0, 1},
                   {"lift", true, 2.5f, 0, 3},
                   {"lift", false, 0.2f, 1.7f, 1.7f},
                   {"lift", false, 1.5f, 0, 1.5f}}) {
        SCOPED_TRACE(c.startsAt);
        Ref<TrackEntry> first = arm->Play(0, c.first, c.loop);
        bool ended = false;
        std::string started;
        Subscribe(first->OnEnd, [&] { ended = true; });
        Connection start = Subscribe(arm->OnStart, [&](TrackEntry* entry) { started += entry->Animation(); });
        arm->Step(c.ran);
        Ref<TrackEntry> next = arm->Queue(0, "still", true, c.delay);
        // Stops 0.01 seconds before the change to show that it doesn't come early. In the last
        // case the start is already due, so there is nothing to wait for.
        if (c.startsAt > c.ran) arm->Step(c.startsAt - c.ran - 0.01f);
        EXPECT_EQ(arm->PlayingName(0), "lift");
        EXPECT_FALSE(ended);
        arm->Step(0.03f);
        EXPECT_EQ(arm->Playing(0), next);
        EXPECT_TRUE(ended);
        EXPECT_EQ(started, "still");
        // A Ref doesn't keep its entry alive: it turns empty once the next animation has taken
        // over.
        EXPECT_FALSE(first);
        // The handler writes to `started`, which ends with this round of the loop, while the arm
        // goes on to the next case.
        start.Disconnect();
        // Time left over from the step goes to the new animation: 0.03 - 0.01 = 0.02 seconds. When
        // the start was already due, it gets the whole 0.03.
        EXPECT_NEAR(next->time, c.startsAt > c.ran ? 0.02f : 0.03f, 0.001);
    }
}

TEST_F(Skeletons, HandlersMayReplaceOrDestroy) {
    Ref<TrackEntry> entry = arm->Play(0, "lift", false);
    Subscribe(entry->OnEvent, [&](const std::string& event) {
        // This replaces the entry whose events are being reported, in the middle of a step that
        // reaches "lit", "end" and the completion as well.
        if (event == "half") arm->Play(0, "still", true);
    });
    arm->Step(1);
    EXPECT_EQ(TakeEvents(), "begin half ");  // the events after "half" don't come any more
    EXPECT_EQ(arm->PlayingName(0), "still");

    entry = arm->Play(0, "lift", false);
    // Setting up anew from within a step drops the tracks, including the one that has just
    // completed.
    Subscribe(entry->OnComplete, [&] { arm->SetUp("Arm", "", ""); });
    arm->Step(2);
    EXPECT_FALSE(arm->Playing(0));

    // The puppet is destroyed while its own Step is running, so Step must not touch its members
    // after such a call. The Ref shows that it is gone.
    Subscribe(arm->OnEvent, [&](const std::string&) { Scene::DestroyNow(&arm->Object()); });
    arm->Play(0, "lift", false);
    arm->Step(1);
    EXPECT_FALSE(arm);
}

TEST_F(Skeletons, StepsAllocateNothing) {
    arm->Play(0, "lift", true);
    arm->Play(1, "add", true);
    // 2.2 seconds take both animations through a whole loop (1 and 2 seconds) and past the
    // blending, so that whatever is allocated once exists before the count begins.
    for (int i = 0; i < 110; ++i) arm->Step(0.02f);
    // Otherwise the test's own log could grow during the count and be mistaken for an allocation
    // by the skeleton.
    recorded.reserve(1000);
    long before = HeapCalls();
    for (int i = 0; i < 110; ++i) arm->Step(0.02f);
    EXPECT_EQ(HeapCalls(), before);
}

TEST_F(Skeletons, MissingAnimationsChangeNothing) {
    arm->Play(0, "still", true);
    // A failed Play returns an empty Ref and leaves the current animation running, so callers must
    // check the result before they use the entry.
    EXPECT_FALSE(arm->Play(0, "dance", true));
    EXPECT_FALSE(arm->Queue(0, "dance", true));
    EXPECT_EQ(TakeErrors().size(), 1u);  // logged only once
    EXPECT_FALSE(arm->Has("dance"));
    EXPECT_EQ(arm->DurationOf("dance"), 0);
    EXPECT_EQ(arm->PlayingName(0), "still");
    // A name that isn't found gives -1. The calls below pass such results on unchecked, and they
    // must do nothing.
    EXPECT_EQ(arm->Bone("tail"), -1);
    arm->ShowInSlot(arm->Slot("tail"), "lamp");
    arm->SetBoneScale(arm->Bone("tail"), Vector2(0));
}

// ---------------------------------------------------------------- poses

TEST_F(Skeletons, BlendsFromThePreviousPoseTheShorterWay) {
    arm->Play(0, "turned", true);
    arm->Step(0.1f);
    // 350 and -10 are the same direction.
    EXPECT_NEAR(Angle("upper"), -10, 0.01);  // the first animation has no pose to blend from
    arm->Play(0, "still", true);
    arm->Step(0.05f);
    // The blend takes 0.1 seconds, so this is half-way from -10 to 0. The long way round from 350
    // would give 175.
    EXPECT_NEAR(Angle("upper"), -5, 0.01);
    arm->Step(0.05f);
    EXPECT_NEAR(Angle("upper"), 0, 0.01);

    arm->Object().SetActive(false);  // while inactive, as in a pool, it forgets its old pose
    arm->Object().SetActive(true);
    arm->Play(0, "turned", true);
    arm->Step(0.01f);
    // A blend from the old pose would be only a tenth of the way after 0.01 seconds, at -1.
    EXPECT_NEAR(Angle("upper"), -10, 0.01);
}

TEST_F(Skeletons, FightersBlendAsTheirSkeletonSays) {
    Resources::SetRoot(assets);
    arm = MakePuppet("animation/skeleton", "plumpy");
    // Stepped once, so that the first change below starts from an animation that has already posed
    // the puppet.
    arm->Play(0, "taunt", false);
    arm->Step(0.1f);
    // The rows are played one after another on the same track, so each expected time belongs to
    // the change from the row above. Keep their order.
    for (const auto& [animation, seconds] :
         std::vector<std::pair<const char*, float>>{{"bow_draw_shaking", 0.1f},
                                                    {"bow_shot", 0},
                                                    {"idle", 0.2f},
                                                    {"grenade_draw", 0.1f},
                                                    {"grenade_shot", 0},
                                                    {"death_by_fire", 0.2f},
                                                    {"stand_up", 0.2f}})
        EXPECT_EQ(arm->Play(0, animation, false)->blendTime, seconds) << animation;
}

TEST_F(Skeletons, SettingTheSameAimAgainRestartsNothing) {
    // A player who drags sets the aim in each frame. It must still be reached within 0.1 seconds.
    arm->Play(0, "still", true);
    // Each step adds 0.02 / 0.1 = 0.2 of the weight: the angle goes 2, 4, 6, 8, 10 and then stays.
    // If each Play began a new blend, it would hang at 2.
    for (int i = 0; i < 6; ++i) {
        Ref<TrackEntry> aim = arm->Play(1, "add", false);
        // Holds the animation at its middle, where the angle has gone from 0 to 10 of its 20
        // degrees. With time and end equal, steps don't move it on.
        aim->time = aim->endTime = 1;
        arm->Step(0.02f);
        EXPECT_NEAR(Angle("lower"), 10 * std::min(1.f, 0.2f * float(i + 1)), 0.01) << i;
    }
    arm->FadeOut(1, 0.5f);
    // Half of the fade has passed, so half of the 10 degrees is left. The next step goes just
    // beyond 0.5 seconds, and the track is then empty.
    arm->Step(0.25f);
    EXPECT_NEAR(Angle("lower"), 5, 0.01);
    arm->Step(0.26f);
    EXPECT_NEAR(Angle("lower"), 0, 0.01);
    EXPECT_FALSE(arm->Playing(1));
}

TEST_F(Skeletons, HigherTracksAreAddedToRagdolls) {
    arm->Play(0, "still", true);
    Ref<TrackEntry> added = arm->Play(1, "add", false);
    added->time = added->endTime = 1;
    // Without a blend the 10 degrees of the upper track count in full from the first step.
    added->blendTime = 0;
    for (bool flipped : {false, true}) {
        SCOPED_TRACE(flipped);
        arm->SetFlipped(flipped);
        float side = flipped ? -1.f : 1.f;
        // The handler runs after the lower track has posed the bones and before the upper track is
        // added. What it places replaces the animation, and the addition comes on top of it.
        Connection ragdoll = Subscribe(arm->OnPosed, [&] {
            // The child first: the order doesn't matter.
            arm->PlaceBone(arm->Bone("lower"), {side * 5, 40}, flipped ? 180 - 30.f : 30.f);
            arm->PlaceBone(arm->Bone("upper"), {side * 5, 20}, 90);
        });
        // Several steps show that the addition doesn't pile up: 30 + 10 stays 40, because the
        // handler places the bone afresh each time.
        for (int i = 0; i < 5; ++i) arm->Step(0.02f);
        EXPECT_AT(At("upper"), side * 5, 20);
        EXPECT_AT(At("lower"), side * 5, 40);
        // Mirrored, the added turn goes the other way: the bone is placed at 180 - 30 = 150 and
        // ends at 150 - 10 = 140. The angle is wrapped because it may come out a full turn away.
        EXPECT_NEAR(WrapAngle(Angle("lower")), flipped ? 140 : 40, 0.01);
        EXPECT_EQ(arm->IsBoneMirrored(arm->Bone("lower")), flipped);
        // The handler refers to `flipped` and `side` of this round, so it must not be called in
        // the next.
        ragdoll.Disconnect();
    }
}

TEST_F(Skeletons, AnimationsKeepBoneScalesSetByCode) {
    int lower = arm->Bone("lower");
    arm->SetBoneScale(lower, {0, 0});
    arm->Play(0, "lift", true);
    arm->Step(1);
    // Neither the return to the resting pose nor the step that applies the animation again may
    // bring the scale back to 1.
    arm->SetToRest();
    arm->Step(0);
    EXPECT_AT(At("hand"), 10, 20);         // the lower arm has shrunk to a point at its joint
    // A matrix scaled to zero has no direction to read an angle from, so the angle has to be known
    // apart from it.
    EXPECT_NEAR(Angle("hand"), 90, 0.01);  // but it keeps its angle
}

// The expected values come from tools/art/animation/play.py, which plays the same files without the engine.
TEST_F(Skeletons, AllBuildsMoveAsTheyWereMade) {
    // These are the real files of the game, so a change to an animation or a build can change the
    // numbers below.
    Resources::SetRoot(assets);
    struct Case {
        const char *build, *animation;
        float time;
        const char* bone;
        Vector2 at;
        float angle;
    };
    const Case CASES[] = {
        {"normal", "idle", 0.62f, "head", {-12.33f, 130.75f}, 3.91f},
        {"normal", "idle", 0.62f, "foot_r", {-23.43f, 9.95f}, 0.05f},
        {"normal", "idle", 0.62f, "bow", {64.61f, 130.75f}, 21.52f},
        {"beefy", "bow_draw", 0.31f, "head", {-15.62f, 125.71f}, -3.65f},
        {"beefy", "bow_draw", 0.31f, "bow", {81.88f, 139.72f}, 25.56f},
        {"plumpy", "bow_shot", 0.2f, "hand_l", {33.86f, 151.64f}, 59.71f},
        {"plumpy", "bow_shot", 0.2f, "bow", {38.09f, 158.9f}, 19.59f},
        {"bigplumpy", "stand_up", 0.7f, "head", {-6.03f, 142.14f}, -3.99f},
        {"bigplumpy", "stand_up", 0.7f, "hand_l", {68.9f, 69.05f}, -57.71f},
        {"normal", "finish_him", 1.3f, "head", {31.22f, 118.43f}, -27.04f},
        {"normal", "finish_him", 1.3f, "foot_r", {-31.77f, 12.67f}, -6.27f},
    };
    for (const Case& c : CASES) {
        SCOPED_TRACE(std::string(c.build) + " " + c.animation + " " + c.bone);
        // A new puppet has no earlier pose to blend from, so a single step gives the pure pose at
        // that time.
        arm = MakePuppet("animation/skeleton", c.build);
        arm->Play(0, c.animation, false);
        arm->Step(c.time);
        EXPECT_AT(At(c.bone), c.at.x, c.at.y);
        EXPECT_NEAR(Angle(c.bone), c.angle, 0.05);
    }
    // A drawn bow, raised by the aim.
    arm = MakePuppet("animation/skeleton", "normal");
    arm->Play(0, "bow_draw", false);
    // The early end holds the aim at 1.02 seconds, although the step below is longer. It lies on a
    // higher track and is added to the drawn bow.
    arm->Play(1, "aim", false)->endTime = 1.02f;
    arm->Step(2);
    EXPECT_AT(At("bow"), 43.08f, 152.43f);
    EXPECT_NEAR(Angle("bow"), 44.97f, 0.05);
}

// ---------------------------------------------------------------- slots

std::string Drawn(const Skeleton& puppet) {
    DrawRecorder list;
    puppet.Draw(list);
    return list.Parts();
}

TEST_F(Skeletons, SlotsShowWhatAnimationsAndCodePutThere) {
    // The lamp's slot names no art, so it is empty at rest.
    EXPECT_EQ(Drawn(*arm), "lower upper face_open ");
    arm->Play(0, "lift", false);
    arm->Step(0.1f);
    EXPECT_EQ(Drawn(*arm), "lower upper face_shut ");
    // At 0.5 "rest" gives the face back its resting part, and the lamp's slot gets its first art.
    arm->Step(0.4f);
    EXPECT_EQ(Drawn(*arm), "lower upper face_open lamp ");
    arm->Play(0, "front", false);  // changes only the order of the slots
    arm->Play(2, "add", false)->time = 1;
    arm->Step(0);
    // The lamp stays although "lift" is gone, since neither of the new animations has keys for its
    // slot. "front" moves the slot "lower" to the end, and "add" at time 1 shuts the face.
    EXPECT_EQ(Drawn(*arm), "upper face_shut lamp lower ");

    arm->ClearTracks();
    // Art set by code lasts only until an animation has a key for the slot: "lift" puts the lamp
    // back at 0.5. Hiding and freezing are stronger, so the upper arm stays away and the face
    // stays shut in spite of the key "rest".
    arm->ShowInSlot(arm->Slot("lamp"), "");
    arm->HideSlot(arm->Slot("upper"));
    arm->ShowInSlot(arm->Slot("face"), "face_shut");
    arm->FreezeSlot(arm->Slot("face"));
    arm->Play(0, "lift", false);
    arm->Step(0.5f);
    EXPECT_EQ(Drawn(*arm), "lower face_shut lamp ");
    EXPECT_EQ(arm->ShownInSlot(arm->Slot("face")), "face_shut");
    arm->SetSlotsToRest();
    EXPECT_EQ(arm->ShownInSlot(arm->Slot("lamp")), "");
}

TEST_F(Skeletons, ArtOfAnotherDrawingIsPlacedOnItsBone) {
    // Static, so that the drawing outlives the arm, whose slot refers to it.
    static std::unique_ptr<Art> other = Art::FromSvg(
        R"svg(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 9 9"><g id="lamp" transform="translate(5 5)"><path d="M0 0L1 0L1 1Z" fill="#FFFFFF"/></g></svg>)svg",
        "other");
    arm->ShowInSlot(arm->Slot("lamp"), Ref<Art>(other.get()), "lamp");
    arm->TintSlot(arm->Slot("lamp"), {1, 0.5f, 1, 0.5f});
    arm->SetFlipped(true);
    // The mirrored hand is at -50 from the object, hence at 100 - 50 = 50 in the world.
    arm->Object().SetPosition({100, 0, 0});
    DrawRecorder list;
    arm->Draw(list);
    ASSERT_TRUE(list.Find("lamp"));
    // The lamp's own 0,0 is at (5, -5) in its drawing. It must lie on the hand, which is at (50, 0) now that
    // the arm is mirrored.
    EXPECT_AT(Flat(list.Find("lamp")->place * Vector4(5, -5, 0, 1)), 50, 0);
    EXPECT_EQ(list.Find("lamp")->color.g, 0.5f);
    // Shadows are recorded under the part's name with a "~" in front.
    EXPECT_FALSE(list.Find("~face_open"));  // its slot says "shadow": false
    EXPECT_TRUE(list.Find("~upper"));
    // Mirrored, the shoulder at 10 is the rightmost point: 100 - 10 = 90. The arm is 2 high on
    // either side of its axis.
    EXPECT_AT(arm->Bounds().max, 90, 2);
    DrawRecorder canvas;
    // The given matrix replaces the object's place in the world, but the arm stays mirrored. So
    // the hand is at -50 and not at 50.
    arm->DrawAt(canvas, Matrix4(1), {});
    EXPECT_AT(Flat(canvas.Find("lamp")->place * Vector4(5, -5, 0, 1)), -50, 0);
}

// A renderer of another object, to be drawn between the slots.
class Stain : public Renderer {
public:
    static void Describe(Class<Stain>& c) { c.Extends<Renderer>(); }
    Rect Bounds() const override { return Rect::Nothing(); }
    void Draw(DrawList& list) const override { list.Part(*drawing, 0, Matrix4(1)); }
    Ref<Art> drawing;
};

TEST_F(Skeletons, DrawsAttachedRenderersBetweenItsSlots) {
    Ref<Stain> stain = Scene::Create("stain")->Add<Stain>();
    stain->drawing = arm->Drawing();
    // By default an attached renderer comes right after its slot; with false it comes right before
    // it.
    arm->AttachRenderer(arm->Slot("upper"), stain);
    EXPECT_TRUE(stain->IsDrawnByOther());
    EXPECT_EQ(Drawn(*arm), "lower upper Arm face_open ");
    // Attaching it again moves it: it is still drawn once.
    arm->AttachRenderer(arm->Slot("upper"), stain, false);
    EXPECT_EQ(Drawn(*arm), "lower Arm upper face_open ");
    // Letting go on the renderer's side is enough; the arm then skips it.
    stain->SetDrawnBy(nullptr);
    EXPECT_EQ(Drawn(*arm), "lower upper face_open ");
}

TEST_F(Skeletons, DecalsAreClippedToTheirPartAndMoveWithIt) {
    // A square of 10 by 10 around the joint of the bone, in the bone's own coordinates.
    const ArtMesh square{{{{-5, -5}, 0}, {{5, -5}, 0}, {{5, 5}, 0}, {{-5, 5}, 0}}, {0, 1, 2, 0, 2, 3}};
    const int upper = arm->Slot("upper");
    auto expectDecal = [this](Rect wanted) {
        DrawRecorder list;
        arm->Draw(list);
        EXPECT_LT(Distance(list.loose.min, wanted.min) + Distance(list.loose.max, wanted.max), 0.01f)
            << list.loose.min.x << " " << list.loose.min.y << " " << list.loose.max.x << " "
            << list.loose.max.y;
    };
    Referable wound;
    // Returns the share of the mesh that lies on the part. The upper arm covers x from 0 to 20 and
    // y from -2 to 2, which leaves 5 * 4 = 20 of the 100.
    EXPECT_NEAR(arm->SetDecal(upper, square, &wound), 0.2f, 0.001f);
    expectDecal({{10, -2}, {15, 2}});
    arm->SetFlipped(true);
    expectDecal({{-15, -2}, {-10, 2}});
    arm->SetFlipped(false);
    arm->Play(0, "lift", false)->time = 1;
    arm->Step(0);
    // The arm points up now. The clipped piece was 5 long and 4 wide from the joint at (10, 0), so
    // it reaches from 10 - 2 to 10 + 2 across and from 0 to 5 upwards.
    expectDecal({{8, 0}, {12, 5}});

    auto isSeen = [this] {
        DrawRecorder list;
        arm->Draw(list);
        return !list.loose.IsNothing();
    };
    // Hiding the slot or showing another part only hides the decal. It is still there when its own
    // part returns.
    arm->HideSlot(upper);
    EXPECT_FALSE(isSeen());
    arm->HideSlot(upper, false);
    arm->ShowInSlot(upper, "lamp");
    EXPECT_FALSE(isSeen()) << "the decal must show on its own part only";
    arm->ShowInSlot(upper, "upper");
    EXPECT_TRUE(isSeen());
    // The decal lives only as long as the object it was set for: once Refs to that are empty, it
    // is no longer drawn.
    wound.InvalidateRefs();
    EXPECT_FALSE(isSeen());
}

// Poses its puppet in the physics steps, as the match does.
class Stepper : public Component {
public:
    static void Describe(Class<Stepper>& c) { c.Extends<Component>(); }
    void OnStep() override { puppet->Step(Clock::STEP); }
    Ref<Skeleton> puppet;
};

TEST_F(Skeletons, AreDrawnBetweenTheLastTwoSteps) {
    Resources::SetRoot(assets);  // for the list of sorting layers
    Scene::Create("camera")->Add<Camera>();
    Scene::Create("stepper")->Add<Stepper>()->puppet = arm;
    arm->Play(0, "lift", false);
    // Runs a frame of the given length and returns the direction in which the upper arm was drawn,
    // or -1 if it wasn't. This can differ from Angle, which gives the pose of the last step.
    auto angle = [&](double seconds) {
        DrawRecorder list;
        Scene::Frame frame;
        frame.realSeconds = seconds;
        frame.draw = [&] { RenderScene::Draw(list, {1920, 1080}); };
        Scene::RunFrame(frame);
        const DrawRecorder::Call* upper = list.Find("upper");
        return upper ? AngleOf(Flat(upper->place[0])) : -1;
    };
    // 25 steps of 0.02 seconds make half of "lift", which turns by 90 degrees a second: 45
    // degrees, and 1.8 more with each further step.
    for (int i = 0; i < 25; ++i) angle(0.02);
    EXPECT_NEAR(Angle("upper"), 45, 0.1);
    EXPECT_NEAR(angle(0.03), 45.9f, 0.1);  // one step and a half: half-way between 45 and 46.8
    EXPECT_NEAR(Angle("upper"), 46.8f, 0.1);
    // No new step yet: 0.015 of the 0.02 seconds have passed, so the arm is drawn three quarters
    // of the way, at 45 + 1.35.
    EXPECT_NEAR(angle(0.005), 46.35f, 0.1);
    arm->SetManual(false);  // now it steps once a frame, and is drawn in exactly that pose
    // Kept in a variable because the frame must run before Angle is read, and the order in which
    // arguments are evaluated isn't fixed.
    float drawn = angle(0.005);
    EXPECT_NEAR(drawn, Angle("upper"), 0.01);
}

// ---------------------------------------------------------------- followers

TEST_F(Skeletons, FollowersStandOnTheirBonesInTheWorld) {
    Ref<BoneFollower> loose = Scene::Create("loose")->Add<BoneFollower>();
    loose->Follow(arm, "lower");
    // Nested like the bones. By default, a follower follows the bone that has its object's name.
    Ref<SceneObject> upper = Scene::Create("upper", &arm->Object());
    upper->Add<BoneFollower>();
    // Its parent object moves with the upper arm, and that movement must not be counted twice in
    // the follower's own place.
    Ref<BoneFollower> nested = Scene::Create("lower", upper)->Add<BoneFollower>();

    arm->Object().SetPosition({100, 10, 0});
    arm->Play(0, "lift", false)->time = 1;
    // Plain, then flipped by the skeleton, then turned around by its object. Both ways of
    // mirroring must give the same result.
    for (int mirror = 0; mirror < 3; ++mirror) {
        SCOPED_TRACE(mirror);
        arm->SetFlipped(mirror == 1);
        if (mirror == 2) arm->Object().SetLocalEuler({0, 180, 0});
        // In the mirrored rounds the bone has no size, yet the follower must keep its place and
        // angle.
        arm->SetBoneScale(arm->Bone("lower"), Vector2(mirror == 0 ? 1 : 0));
        arm->Step(0);
        for (const Ref<BoneFollower>& follower : {loose, nested}) {
            // At the end of "lift" the joint is at (10, 20), so in the world at 100 + 10 or 100 -
            // 10, and 10 + 20 high. An upright angle of 90 looks the same mirrored.
            EXPECT_AT(Flat(follower->Position()), (mirror == 0 ? 110 : 90), 30);
            EXPECT_NEAR(follower->Object().Angle(), 90, 0.01);
            EXPECT_EQ(follower->Object().IsMirrored(), mirror != 0);
        }
    }
    // They also follow when the skeleton's object moves without a step.
    arm->Object().SetPosition({0, 10, 0});
    // A frame of no length is enough to bring the followers along.
    Scene::RunFrame({0, {}, {}});
    EXPECT_AT(Flat(loose->Position()), -10, 30);
}

// ---------------------------------------------------- the game's own animations

TEST_F(Skeletons, EveryAnimationCanBePlayed) {
    Resources::SetRoot(assets);
    auto play = [](const std::string& file, const std::string& build, const std::vector<std::string>& names) {
        // Cuts off ".json", since Load takes the path without it. If the data can't be loaded, the
        // assertion leaves only this lambda and the other files are still tried.
        Ref<SkeletonData> data = SkeletonData::Load(file.substr(0, file.size() - 5), build);
        ASSERT_TRUE(data) << file;
        for (const std::string& name : names) EXPECT_TRUE(data->Find(name)) << file << " can't play " << name;
    };
    std::vector<std::string> ordinary;
    for (const std::string& file : Resources::List("animation/animations", ".json"))
        ordinary.push_back(std::filesystem::path(file).stem());
    for (const char* folderName : {"props", "weapons", "ui/skeletons"})
        for (const std::string& file : Resources::List(folderName, ".json")) {
            Json json = Resources::ReadJson(file);
            std::vector<std::string> names;
            if (json.contains("animations"))
                for (const auto& [name, animation] : json["animations"].items()) names.push_back(name);
            // A file with a length of its own is a single animation for the fighters' skeleton and
            // is checked with the rest below. Other files bring their own skeleton and are loaded
            // even if they name no animations.
            if (json.contains("length"))
                ordinary.push_back(std::filesystem::path(file).stem());
            else
                play(file, "", names);
        }
    // Without this, a wrong folder would give an empty list and the test would pass without
    // checking anything.
    EXPECT_GT(ordinary.size(), 80u);
    play("animation/skeleton.json", "beefy", ordinary);
}

}  // namespace
