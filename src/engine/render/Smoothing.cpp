#include "engine/render/Smoothing.h"

#include <unordered_map>

#include "engine/core/Clock.h"
#include "engine/render/Renderer.h"

namespace {

// An object that moves or turns further than this in a single physics step was put there, so it isn't
// interpolated.
constexpr float JUMP = 250, JUMP_COSINE = 0.5f;  // units; cosine of half the angle: 120 degrees
constexpr int MOST_STEPS = 5;                    // with more steps per frame, motion isn't interpolated

struct Pose {  // relative to the parent
    Vector3 position{0};
    Quaternion rotation{1, 0, 0, 0};
    Vector3 scale{1};
    float zoom = 0;
    bool operator==(const Pose&) const = default;
};

struct Moving {
    SceneObject* object = nullptr;
    Ref<SceneObject> parent;
    Ref<Camera> camera;
    Pose before, after;  // in the last two drawn frames that had physics steps
    Pose seen;           // when last checked in this frame
    bool isMovedByHooks = false;
    bool movesWithoutSteps = false;  // after-frame hooks moved it in a frame without physics steps
    long picture = -10;              // the last drawn frame that it was in
    Matrix4 place{1};
    float zoom = 0;

    Pose Now() const {
        return {object->LocalPosition(), object->LocalRotation(), object->LocalScale(),
                camera ? camera->OrthographicSize() : 0};
    }
};

std::unordered_map<Referable::Life, Moving> all;
long picture = 0, pictureFrame = -10;
int pendingSteps = 0;         // since the last drawn frame
int newSteps = 0, steps = 1;  // physics steps for this frame; for the last frame that had any

template <class F>
void ForAllShown(F&& look) {
    if (pictureFrame < Clock::FrameCount() - 1) return;  // nothing is being drawn
    for (auto& [life, moving] : all)
        if (moving.picture == picture && Referable::IsAlive(life)) look(moving);
}

void WatchTheFrame() {
    static bool isWatching = false;
    if (std::exchange(isWatching, true)) return;
    constexpr int FIRST = std::numeric_limits<int>::min();
    Scene::AddWork(Scene::Phase::AfterStep, 0, [] { ++pendingSteps; });
    Scene::AddWork(Scene::Phase::Frame, FIRST,
                   [] { ForAllShown([](Moving& moving) { moving.seen = moving.Now(); }); });
    Scene::AddWork(Scene::Phase::AfterFrame, FIRST, [] {
        ForAllShown([](Moving& moving) {
            Pose now = moving.Now();
            moving.isMovedByHooks = !(now == moving.seen);
            moving.seen = now;
        });
    });
}

// The pose from which an object moves to its new one: the old pose, except for what changed too much for a
// motion.
Pose StartOf(const Pose& old, const Pose& now) {
    if (Distance(old.position, now.position) > JUMP * float(steps)) return now;
    Pose start = old;
    bool isTurnedOver = old.scale.x * now.scale.x < 0 || old.scale.y * now.scale.y < 0;
    if (isTurnedOver) start.scale = now.scale;
    if (isTurnedOver || std::abs(glm::dot(old.rotation, now.rotation)) < JUMP_COSINE)
        start.rotation = now.rotation;
    return start;
}

// After-frame hooks make objects follow others: the background follows the camera, a marker a fighter. What
// they move is therefore interpolated too, unless it also moves in frames without physics steps.
void TakeNote(Moving& moving) {
    Pose now = moving.Now();
    bool isLate = !(now == moving.seen);
    bool isNew =
        moving.picture != picture - 1 || newSteps > MOST_STEPS || moving.parent != moving.object->Parent();
    if (isNew) {
        moving.parent = moving.object->Parent();
        moving.before = moving.after = now;
        moving.movesWithoutSteps = false;
    } else if (newSteps) {
        bool isFree = moving.isMovedByHooks || (isLate && moving.movesWithoutSteps);
        moving.before = isFree ? now : StartOf(moving.after, now);
        moving.after = now;
    } else {
        if (!(now == moving.after)) moving.before = moving.after = now;
        moving.movesWithoutSteps = isLate;
    }
    moving.seen = now;
    moving.isMovedByHooks = false;
}

Moving& Look(SceneObject& object) {
    Moving& moving = all[object.LifeId()];
    if (moving.picture == picture) return moving;
    moving.object = &object;
    TakeNote(moving);
    moving.picture = picture;

    Pose shown = moving.after;
    if (const Pose& before = moving.before; !(before == shown)) {
        const float t = Smoothing::Blend();
        shown = {glm::mix(before.position, shown.position, t), glm::slerp(before.rotation, shown.rotation, t),
                 glm::mix(before.scale, shown.scale, t), glm::mix(before.zoom, shown.zoom, t)};
    }
    const glm::mat3 turn = glm::mat3_cast(shown.rotation);
    moving.place = Matrix4(Vector4(turn[0] * shown.scale.x, 0), Vector4(turn[1] * shown.scale.y, 0),
                           Vector4(turn[2] * shown.scale.z, 0), Vector4(shown.position, 1));
    moving.zoom = shown.zoom;
    if (Ref<SceneObject> parent = object.Parent()) moving.place = Look(*parent).place * moving.place;
    return moving;
}

}  // namespace

void Smoothing::Begin() {
    WatchTheFrame();
    ++picture;
    pictureFrame = Clock::FrameCount();
    newSteps = std::exchange(pendingSteps, 0);
    if (newSteps) steps = newSteps;
    if (picture % 1000 == 0)
        std::erase_if(all, [](const auto& one) { return one.second.picture < picture - 1; });
}

bool Smoothing::HasStepped() {
    return newSteps > 0;
}

float Smoothing::Blend() {
    return (float(steps - 1) + Scene::StepFraction()) / float(steps);
}

const Matrix4& Smoothing::PlaceOf(SceneObject& object) {
    return Look(object).place;
}

float Smoothing::ZoomOf(Camera& camera) {
    all[camera.Object().LifeId()].camera = &camera;
    return Look(camera.Object()).zoom;
}
