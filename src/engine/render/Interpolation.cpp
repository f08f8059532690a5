#include "engine/render/Interpolation.h"

#include <unordered_map>

#include "engine/core/Clock.h"
#include "engine/render/Renderer.h"

namespace {

// An object that moves further than this per physics step was teleported, so it isn't interpolated. Neither
// are rotations by more than 120 degrees.
constexpr float TELEPORT_DISTANCE = 250, TELEPORT_COSINE = 0.5f;  // units; cosine of half that angle
constexpr int MAX_STEPS = 5;  // with more steps per frame, motion isn't interpolated

struct Pose {  // relative to the parent
    Vector3 position{0};
    Quaternion rotation{1, 0, 0, 0};
    Vector3 scale{1};
    float orthographicSize = 0;
    bool operator==(const Pose&) const = default;
};

struct InterpolatedObject {
    SceneObject* object = nullptr;
    Ref<SceneObject> parent;
    Ref<Camera> camera;
    Pose before, after;  // in the last two drawn frames that had physics steps
    Pose seen;           // when last checked in this frame
    bool isMovedByHooks = false;
    bool movesWithoutSteps = false;  // after-frame hooks moved it in a frame without physics steps
    long drawnFrame = -10;           // the last drawn frame that it was in
    Matrix4 place{1};
    float orthographicSize = 0;

    Pose Now() const {
        return {object->LocalPosition(), object->LocalRotation(), object->LocalScale(),
                camera ? camera->OrthographicSize() : 0};
    }
};

std::unordered_map<Referable::ObjectId, InterpolatedObject> all;
long drawnFrame = 0, clockFrame = -10;
int pendingSteps = 0;         // physics steps since the last drawn frame
int newSteps = 0, steps = 1;  // number of physics steps for this frame, and for the last frame that had any

template <class F>
void ForAllShown(F&& look) {
    if (clockFrame < Clock::FrameCount() - 1) return;  // nothing is being drawn
    for (auto& [life, moving] : all)
        if (moving.drawnFrame == drawnFrame && Referable::IsAlive(life)) look(moving);
}

void AddFrameHooks() {
    static bool isWatching = false;
    if (std::exchange(isWatching, true)) return;
    constexpr int FIRST = std::numeric_limits<int>::min();
    Scene::AddWork(Scene::Phase::AfterStep, 0, [] { ++pendingSteps; });
    Scene::AddWork(Scene::Phase::Frame, FIRST,
                   [] { ForAllShown([](InterpolatedObject& moving) { moving.seen = moving.Now(); }); });
    Scene::AddWork(Scene::Phase::AfterFrame, FIRST, [] {
        ForAllShown([](InterpolatedObject& moving) {
            Pose now = moving.Now();
            moving.isMovedByHooks = !(now == moving.seen);
            moving.seen = now;
        });
    });
}

// The pose from which to interpolate to the new one: the old pose, except for values that changed too much.
Pose StartOf(const Pose& old, const Pose& now) {
    if (Distance(old.position, now.position) > TELEPORT_DISTANCE * float(steps)) return now;
    Pose start = old;
    bool isTurnedOver = old.scale.x * now.scale.x < 0 || old.scale.y * now.scale.y < 0;
    if (isTurnedOver) start.scale = now.scale;
    if (isTurnedOver || std::abs(glm::dot(old.rotation, now.rotation)) < TELEPORT_COSINE)
        start.rotation = now.rotation;
    return start;
}

// After-frame hooks make objects follow others: for example, the background follows the camera, and a marker
// follows a fighter. Such followers are therefore interpolated too, unless they also move in frames without
// physics steps.
void UpdatePoses(InterpolatedObject& moving) {
    Pose now = moving.Now();
    bool isLate = !(now == moving.seen);
    bool isNew = moving.drawnFrame != drawnFrame - 1 || newSteps > MAX_STEPS ||
                 moving.parent != moving.object->Parent();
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

InterpolatedObject& Interpolate(SceneObject& object) {
    InterpolatedObject& moving = all[object.GetObjectId()];
    if (moving.drawnFrame == drawnFrame) return moving;
    moving.object = &object;
    UpdatePoses(moving);
    moving.drawnFrame = drawnFrame;

    Pose shown = moving.after;
    if (const Pose& before = moving.before; !(before == shown)) {
        const float t = Interpolation::Factor();
        shown = {glm::mix(before.position, shown.position, t), glm::slerp(before.rotation, shown.rotation, t),
                 glm::mix(before.scale, shown.scale, t),
                 glm::mix(before.orthographicSize, shown.orthographicSize, t)};
    }
    const glm::mat3 turn = glm::mat3_cast(shown.rotation);
    moving.place = Matrix4(Vector4(turn[0] * shown.scale.x, 0), Vector4(turn[1] * shown.scale.y, 0),
                           Vector4(turn[2] * shown.scale.z, 0), Vector4(shown.position, 1));
    moving.orthographicSize = shown.orthographicSize;
    if (Ref<SceneObject> parent = object.Parent()) moving.place = Interpolate(*parent).place * moving.place;
    return moving;
}

}  // namespace

void Interpolation::Begin() {
    AddFrameHooks();
    ++drawnFrame;
    clockFrame = Clock::FrameCount();
    newSteps = std::exchange(pendingSteps, 0);
    if (newSteps) steps = newSteps;
    if (drawnFrame % 1000 == 0)
        std::erase_if(all, [](const auto& one) { return one.second.drawnFrame < drawnFrame - 1; });
}

bool Interpolation::HasStepped() {
    return newSteps > 0;
}

float Interpolation::Factor() {
    return (float(steps - 1) + Scene::StepFraction()) / float(steps);
}

const Matrix4& Interpolation::TransformOf(SceneObject& object) {
    return Interpolate(object).place;
}

float Interpolation::OrthographicSizeOf(Camera& camera) {
    all[camera.Object().GetObjectId()].camera = &camera;
    return Interpolate(camera.Object()).orthographicSize;
}
