/*
 * Moves, shakes and zooms the camera, and dims the view with a dark overlay. The object itself
 * carries the place, clamped to the level's limits, while the camera below it carries the shake
 * and the rise that comes with zooming, so these add up without disturbing each other. Place and
 * zoom are each driven either by a spring in the update or by a timed animation, and starting one
 * kind of movement stops the other. Most zooming works on a scale that RecalculateSize converts to
 * an orthographic size; SetOrthographicSize changes the size directly.
 */
#include "game/world/CameraController.h"

#include "engine/core/Random.h"
#include "engine/host/Host.h"
#include "engine/scene/Resources.h"
#include "utils/CustomDebug.h"

REGISTER(CameraController)

Event<> CameraController::OnShakeEnd;

namespace {

constexpr float CAMERA_DEPTH = -500, BLUR_BEFORE_CAMERA = 10;
// A blend of 0.6 seconds thus gives the spring a time of 0.2 seconds.
constexpr float TIME_CONSTANTS_PER_BLEND = 3;  // after this many, a spring has practically arrived
// The camera's rise per unit of added orthographic size. With 100 more units it rises by 70, so
// the lower edge of the view sinks by only 30 while the upper one rises by 170.
constexpr float GROWTH_UPWARDS = 0.7f;
const Color NIGHT{0.02f, 0.08f, 0.14f, 1};  // pure black would make the paper look dirty

// One step of a critically damped spring.
template <class T>
T Spring(T from, T to, T& velocity, float seconds, float deltaTime) {
    // The time must not be 0; the callers ensure this with a blend of at least 0.001 seconds.
    const float omega = 2 / seconds, x = omega * deltaTime;
    // Approximates exp(-x). It stays between 0 and 1 however long the step is, so a slow frame
    // can't make the spring blow up.
    const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    const T change = from - to, push = (velocity + omega * change) * deltaTime;
    velocity = (velocity - omega * push) * decay;
    return to + (change + push) * decay;
}

}  // namespace

void CameraController::OnWake() {
    Object().SetPosition({0, 0, CAMERA_DEPTH});
    RecalculateSize();
}

Ref<Camera> CameraController::CachedCamera() {
    // Looked up again as long as none has been found.
    if (!camera) camera = Object().GetBelow<Camera>();
    return camera;
}

Vector2 CameraController::NativeResolution() const {
    return Host::ScreenSize();
}

void CameraController::SetLevelSettings(const LevelCameraSettings& settings) {
    levelSettings = settings;
    // Neither a target nor a running change of size is carried over into the new settings.
    StopFollowing();
    sizing.Kill();
}

void CameraController::UpdateCameraController(float deltaTime) {
    // The beam comes last because it depends on the position and view size set by the steps before
    // it.
    Follow(deltaTime);
    Shake(deltaTime);
    Zoom(deltaTime);
    TurnBeam(deltaTime);
}

// --- Place

Vector2 CameraController::Position() const {
    return Flat(Object().Position());
}

void CameraController::SetPosition(Vector2 position) {
    const LevelCameraSettings& s = levelSettings;
    // Following and tweens both come through here, so neither can leave the level's limits.
    position = glm::clamp(position, Vector2(s.minX, s.minY), Vector2(s.maxX, s.maxY));
    Object().SetPosition(Vector3(position, CAMERA_DEPTH));
}

void CameraController::TweenMoveToPosition(Vector2 place, float duration, std::function<void()> callback,
                                           const Curve* curve) {
    StopFollowing();
    const Vector2 from = Position();
    const LevelCameraSettings& s = levelSettings;
    // Clamped in advance, so that the easing ends at the place the camera can reach; otherwise it
    // would stop abruptly at the limit.
    const Vector2 to = glm::clamp(place, Vector2(s.minX, s.minY), Vector2(s.maxX, s.maxY));
    cachedTweenPosition =
        Tween::Run(this, duration, [this, from, to](float t) { SetPosition(from + (to - from) * t); });
    if (curve && !curve->IsEmpty())
        cachedTweenPosition.SetCurve(*curve);
    else
        cachedTweenPosition.SetEase(Ease::InOutSine);
    if (callback) cachedTweenPosition.OnComplete(std::move(callback));
}

// --- Following

void CameraController::SetTarget(const Ref<SceneObject>& newTarget, Vector2 startVelocity, Vector2 offset,
                                 float blendSeconds, bool) {
    // A repeated call for the same target changes nothing, not even the offset or the blend time.
    if (isFollowingTarget && newTarget == target) return;
    cachedTweenPosition.Kill();
    target = newTarget;
    targetOffset = offset;
    blendDuration = std::max(blendSeconds, 0.001f);
    // Added rather than assigned, so a camera already in motion changes over without a jolt.
    velocity += startVelocity;
    zoomTarget.reset();
    isFollowingTarget = true;
}

void CameraController::GlideTo(Vector2 place, float seconds) {
    cachedTweenPosition.Kill();
    target = nullptr;
    // Without a target, Follow adds the offset to zero, so here it is the destination itself.
    targetOffset = place;
    blendDuration = std::max(seconds, 0.001f);
    isFollowingTarget = true;
}

void CameraController::MoveAndZoomTo(Vector2 place, float size, float seconds) {
    GlideTo(place, seconds);
    // The spring takes over from a timed zoom. It shares blendDuration with the movement, so place
    // and size settle together.
    isScaleAnimated = false;
    zoomTarget = ScaleOf(size);
}

void CameraController::StopFollowing() {
    isFollowingTarget = false;
    velocity = {};
    cachedTweenPosition.Kill();
}

void CameraController::Follow(float deltaTime) {
    const bool isGone =
        !target && target.GetObjectId() != 0;  // destroyed: the camera stays until the next target
    if (!isFollowingTarget || isGone) return;
    const Vector2 aim = (target ? Flat(target->Position()) : Vector2(0)) + targetOffset;
    SetPosition(Spring(Position(), aim, velocity, blendDuration / TIME_CONSTANTS_PER_BLEND, deltaTime));
}

// --- Shake

void CameraController::ApplyShakeWithDuration(float seconds, float amplitude, ShakeAxis axis,
                                              float oneSideDuration) {
    shakeDuration = seconds;
    shakeAmplitude = amplitude;
    shakeTime = 0;
    shakeAxis = axis;
    oneSideShakeTime = currentOneSideShakeTime = oneSideDuration;
    // The first push goes to the negative side: left or down.
    isFirstMovement = false;
}

void CameraController::Shake(float deltaTime) {
    constexpr float PULLED_BACK = 0.8f;  // fraction of the offset that is left after a step
    // After its time is up, the shake goes on until the offset has shrunk to exactly 0.
    if (shakeTime > shakeDuration && shakeOffset == Vector2(0)) return;
    // An offset of 10 shrinks to 8, then 6.4. Below 0.5 it snaps to 0; shrinking alone would take
    // far too long to get there and end the shake.
    shakeOffset = Length(shakeOffset) > 0.5f ? shakeOffset * PULLED_BACK : Vector2(0);
    if (shakeTime <= shakeDuration) {
        const float side = isFirstMovement ? 1.f : -1.f;
        // Pushes add to what is left of the last ones. With an amplitude of 5 and an unchanged
        // side, the offset grows from 5 to 9 to 12.2 and stays below 25. For the random axis, the
        // square root spreads the pushes evenly over a disc instead of crowding them at its
        // centre.
        shakeOffset += shakeAmplitude * (shakeAxis == ShakeAxis::Horizontal ? Vector2(side, 0)
                                         : shakeAxis == ShakeAxis::Vertical
                                             ? Vector2(0, side)
                                             : Direction(CosmeticRandom().Number(0, 360)) *
                                                   std::sqrt(CosmeticRandom().Number()));
        currentOneSideShakeTime -= deltaTime;
        if (currentOneSideShakeTime <= 0) {
            isFirstMovement = !isFirstMovement;
            currentOneSideShakeTime = oneSideShakeTime;
        }
        shakeTime += deltaTime;
        // Raised in the step that passes shakeDuration, while the offset may still be on its way
        // back to 0.
        if (shakeTime > shakeDuration) OnShakeEnd();
    }
    Frame();
}

// --- Zoom

void CameraController::SetScale(float newScale) {
    if (newScale == scale) return;
    scale = newScale;
    RecalculateSize();
}

// Converts an orthographic size to a scale. The result may lie outside minScale and maxScale: a finishing
// throw is shown from closer than anything else.
float CameraController::ScaleOf(float size) const {
    const float range = maxOrthographicSize - minOrthographicSize;
    // With limits of 200 and 400, a size of 300 gives 0.5, the middle of the scales. If the limits
    // are equal, the result is minScale.
    const float t = range > 0 ? (size - minOrthographicSize) / range : 0;
    return std::lerp(levelSettings.minScale, levelSettings.maxScale, t);
}

void CameraController::SetMinOrthographicSize(float size) {
    minOrthographicSize = size;
    // The visible size stays as it is, but under the new limit another scale stands for it. With
    // the old scale, the next recalculation would make the view jump.
    scale = ScaleOf(orthographicSize);
}

void CameraController::RecalculateSize() {
    const float range = levelSettings.maxScale - levelSettings.minScale;
    // The inverse of ScaleOf. Equal scales would mean a division by zero, so they give the minimum
    // size.
    const float t = range == 0 ? 0 : (scale - levelSettings.minScale) / range;
    // Frame uses the camera without a check, so it has to be found here first.
    if (CachedCamera()) ApplyOrthographicSize(std::lerp(minOrthographicSize, maxOrthographicSize, t));
}

// The ground keeps its place on the screen: zooming out shows more of the sky, not of the earth below.
void CameraController::ApplyOrthographicSize(float size) {
    orthographicSize = size;
    Frame();
}

void CameraController::Frame() {
    // Measured from the level's minimum size, not from minOrthographicSize, which can be changed
    // on its own.
    const float raised = (orthographicSize - levelSettings.minOrthographicSize) * GROWTH_UPWARDS;
    camera->SetOrthographicSize(orthographicSize);
    camera->Object().SetLocalPosition({shakeOffset.x, raised + shakeOffset.y, 0});
}

float CameraController::SizeToShow(float height) const {
    constexpr float BELOW_HEADER = 0.78f;  // fraction of the view below the HUD's header
    // The height at which a view of size 0 would be centred, given the rise that Frame adds.
    const float lowest = Position().y - levelSettings.minOrthographicSize * GROWTH_UPWARDS;
    // Solves for the size at which the header's lower edge lies at the height: lowest + 0.7 * size
    // + 0.56 * size. With the camera at y 0 and a minimum size of 200, lowest is -140, and a
    // height of 490 needs 630 / 1.26 = 500.
    return (height - lowest) / (GROWTH_UPWARDS + 2 * BELOW_HEADER - 1);
}

void CameraController::SetScaleImmediately(float newScale) {
    scale = targetScale = std::clamp(newScale, levelSettings.minScale, levelSettings.maxScale);
    RecalculateSize();  // even if the scale is the same: the last match may have zoomed in
    isScaleAnimated = false;
    // Otherwise the spring would pull the scale away again at the next update.
    zoomTarget.reset();
}

void CameraController::SetScaleWithDuration(float newScale, float seconds) {
    // Starts from the current scale, so a new zoom can interrupt a running one without a jump.
    prevScale = scale;
    targetScale = std::clamp(newScale, levelSettings.minScale, levelSettings.maxScale);
    currentScaleTime = 0;
    targetScaleTime = seconds;
    isScaleAnimated = true;
    zoomTarget.reset();
    scaleVelocity = 0;
}

void CameraController::Zoom(float deltaTime) {
    // Takes precedence over a timed zoom and stays in force after arriving, until a call such as
    // SetTarget resets it.
    if (zoomTarget)
        return SetScale(
            Spring(scale, *zoomTarget, scaleVelocity, blendDuration / TIME_CONSTANTS_PER_BLEND, deltaTime));
    if (!isScaleAnimated) return;
    currentScaleTime += deltaTime;
    // A duration of 0 arrives at the first update.
    const float t = targetScaleTime > 0 ? std::min(currentScaleTime / targetScaleTime, 1.f) : 1;
    SetScale(Lerp(prevScale, targetScale, Eased(Ease::InOutSine, t)));
    isScaleAnimated = t < 1;
}

void CameraController::SetOrthographicSize(float size, float seconds, std::function<void()> callback) {
    // Only the size changes, not the scale, so a later RecalculateSize returns to the size that
    // the scale stands for.
    sizing.Kill();
    const float from = orthographicSize;
    sizing = Tween::Run(this, seconds,
                        [this, from, size](float t) { ApplyOrthographicSize(Lerp(from, size, t)); });
    if (callback) sizing.OnComplete(std::move(callback));
}

void CameraController::Show(Vector2 floor, float height, float seconds) {
    constexpr float EARTH = 0.16f;  // fraction of the view below the floor
    // The height fills the 84 percent of the view above the floor, and the view is twice the size
    // high: 420 units need a size of 250, with 80 of the 500 units below the floor.
    const float size = height / (1 - EARTH) / 2,
                raised = (size - levelSettings.minOrthographicSize) * GROWTH_UPWARDS;
    // The view's centre belongs 0.68 * size above the floor, 170 units for a size of 250. The rise
    // is subtracted because Frame adds it again.
    TweenMoveToPosition(floor + Vector2(0, (1 - 2 * EARTH) * size - raised), seconds);
    SetOrthographicSize(size, seconds);
}

// --- Dark overlay

void CameraController::StartBlur() {
    // Created at the first use, fully transparent, and then kept for later fades.
    if (!blur) {
        if (!blurBlueprint) return;
        blur = Scene::Instantiate(blurBlueprint, &Object());
        blur->SetLocalPosition({0, 0, BLUR_BEFORE_CAMERA});
        blur->GetBelow<Renderer>()->SetTint(NIGHT.WithAlpha(0));
    }
    const float now = blur->GetBelow<Renderer>()->Tint().a;
    // The time is proportional to the way left, so reversing a fade halfway takes half as long.
    // This needs a blurMaxAlpha above 0.
    FadeBlur(blurMaxAlpha, blurAppearDuration * std::abs(blurMaxAlpha - now) / blurMaxAlpha, blurAppearCurve);
}

void CameraController::RemoveBlur() {
    if (!blur) return CustomDebug::LogWarning("No blur mesh exist to remove!");
    // The overlay only becomes transparent and remains in the scene, ready for the next StartBlur.
    FadeBlur(0, blurDisappearDuration * blur->GetBelow<Renderer>()->Tint().a / blurMaxAlpha,
             blurDisappearCurve);
}

void CameraController::FadeBlur(float toAlpha, float seconds, const Curve& curve) {
    // Two fades at once would both set the tint.
    blurFade.Kill();
    Ref<Renderer> renderer = blur->GetBelow<Renderer>();
    const float from = renderer->Tint().a;
    blurFade = Tween::Run(this, seconds, [renderer, from, toAlpha](float t) {
        // The renderer can be destroyed while the fade is running.
        if (renderer) renderer->SetTint(NIGHT.WithAlpha(from + (toAlpha - from) * t));
    });
    if (!curve.IsEmpty()) blurFade.SetCurve(curve);
}

// Moves the beam of light towards the lit object; without one, to the middle of the view.
void CameraController::TurnBeam(float deltaTime) {
    constexpr float QUICKNESS = 7, MARGIN = 0.8f;  // rate per second; fraction of half the view's width
    constexpr float NEAR = 300;                    // orthographic size above which the beam gets wider
    if (!blur) return;
    const float edge = CachedCamera()->VisibleArea().Size().x / 2 * MARGIN;
    // In a view 800 units wide, the beam moves at most 320 to either side, even if the lit object
    // is further out.
    const float wanted = lit ? std::clamp(lit->Position().x - Object().Position().x, -edge, edge) : 0;
    // A size of 450 widens it 1.5 times; up to 300 it keeps its own width.
    blur->SetLocalScale(std::max(CachedCamera()->OrthographicSize() / NEAR, 1.f));
    const Vector3 now = blur->LocalPosition();
    // Covers a share of the remaining way, 0.14 for a step of 0.02 seconds. The limit of 1 keeps a
    // long step from overshooting.
    blur->SetLocalPosition({Lerp(now.x, wanted, std::min(QUICKNESS * deltaTime, 1.f)), now.y, now.z});
}

void CameraController::RemoveBlurImmediately() {
    lit = nullptr;
    blurFade.Kill();
    // Clears the reference as well, so that the next StartBlur creates a new overlay.
    Scene::Destroy(std::exchange(blur, nullptr));
}
