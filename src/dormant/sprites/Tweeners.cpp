/*
 * Moves a progress value between 0 and 1 frame by frame and turns it into colours, scales,
 * rotations, positions and camera settings. OnFrame advances the value, Sample bends it with
 * easing and an optional curve, and the subclass applies the result in TweenUpdateRuntime. Being
 * enabled is what counts as running: Play enables the component, and the end of a Once tween
 * disables it. The static Set functions take the present state as the beginning, store the end and
 * then start playing.
 */
#include "dormant/sprites/Tweeners.h"

#include "engine/core/Clock.h"
#include "utils/CustomDebug.h"

DEFINE_FIELDS(IgnoreTimeScale)
DEFINE_FIELDS(Tweener)
REGISTER(TweenColor)
REGISTER(TweenScale)
REGISTER(TweenRotation)
REGISTER(TweenTransform)
REGISTER(TweenCameraSize)
REGISTER(TweenFOV)
REGISTER(TweenCameraHeight)
REGISTER(TweenAmbientLight)

bool InvokeData::Call(float afterSeconds) {
    if (script && !method.empty()) {
        Scheduler::Instance()->CallMethodWithDelay(
            script,
            [script = script, method = method] {
                if (!ClassInfo::Of(*script)->Call(*script, method))
                    CustomDebug::LogErrorFormat("{} has no method {}", script->Name(), method);
            },
            afterSeconds);
        return true;
    }
    if (toDo) {
        toDo();
        return true;
    }
    if (isTrigger) Reset();
    return false;
}
// Clears only what would be called; delay and isTrigger keep their values.
void InvokeData::Reset() {
    script = newScript = nullptr;
    toDo = nullptr;
    method.clear();
}

void IgnoreTimeScale::OnEnable() {
    timeStarted = true;
    lastRealTime = Clock::RealTime();
}
float IgnoreTimeScale::UpdateRealDeltaTime() {
    // Without OnEnable there is no earlier time to compare with, so the first call starts
    // measuring now and returns about 0.
    if (!std::exchange(timeStarted, true)) lastRealTime = Clock::RealTime();
    // A stall of 5 seconds returns 1, and the other 4 are dropped because lastRealTime has already
    // moved to now.
    return float(std::clamp(Clock::RealTime() - std::exchange(lastRealTime, Clock::RealTime()), 0.0, 1.0));
}

// ------------------------------------------------------------------------------------------------ all tweens

void Tweener::OnWake() {
    if (shouldSetBeginStateAtStart) SetBeginStateImmediately();
    SetEnabled(false);
}

// Sets the direction but keeps factor, so a tween stopped at 0.4 goes on from there. Call
// ResetTween first to play the whole range.
void Tweener::Play(bool forward) {
    isReversed = !forward;
    SetEnabled(true);
}
void Tweener::SetDelay(float seconds) {
    delay = seconds;
    // Makes the next OnFrame work out startTime again, so the delay counts from that frame and not
    // from this call.
    started = false;
}

void Tweener::Run(bool reversed, float newDelay, const std::optional<TweenCallback>& callback) {
    // An object that is not live gets its final state and the callback at once, before this
    // returns.
    if (!Object().IsLive()) {
        reversed ? SetBeginStateImmediately() : SetEndStateImmediately();
        if (callback) (*callback)(this);
        return;
    }
    SetDelay(newDelay);
    // Callbacks of an earlier run are dropped even when no new one is given, so extra ones have to
    // be added after this call.
    onFinished.clear();
    if (callback) onFinished = {*callback};
    Play(!reversed);
}
void Tweener::SetBeginState(float newDelay, const std::optional<TweenCallback>& callback) {
    Run(true, newDelay, callback);
}
void Tweener::SetEndState(float newDelay, const std::optional<TweenCallback>& callback) {
    Run(false, newDelay, callback);
}
void Tweener::SetBeginStateImmediately() {
    // Stores the progress too, since IsBeginStateSet checks factor. Neither stops a running tween
    // nor calls onFinished.
    Sample(factor = 0, true);
}
void Tweener::SetEndStateImmediately() {
    Sample(factor = 1, true);
}
void Tweener::ResetTween(bool isFinished) {
    // Goes to where the current direction starts.
    Sample(factor = isReversed ? 1 : 0, isFinished);
}

void Tweener::AddOnFinishedDelegate(const TweenCallback& callback) {
    if (callback) onFinished.push_back(callback);
}
void Tweener::RemoveOnFinishedDelegate(const TweenCallback& callback) {
    // Erases the first match only: a callback added twice still runs once.
    const auto found = std::find(onFinished.begin(), onFinished.end(), callback);
    if (found != onFinished.end()) onFinished.erase(found);
}

void Tweener::AddTimedCallback(const std::string& key, float time, const TweenCallback& callback) {
    const bool isKnown = std::any_of(timedCallbacks.begin(), timedCallbacks.end(),
                                     [&](const TimedCallback& one) { return one.key == key; });
    // An empty key or an empty callback is ignored as well.
    if (!key.empty() && callback && !isKnown) timedCallbacks.push_back({key, time, callback});
}
void Tweener::RemoveTimedCallback(const std::string& key) {
    std::erase_if(timedCallbacks, [&](const TimedCallback& one) { return one.key == key; });
}

void Tweener::RunWaitTimer(float seconds, std::function<void()> action) {
    // There is one timer per tween, so a wait still pending is cancelled and its action does not
    // run.
    waiting.Stop();
    waiting = StartRoutine([seconds, action]() -> Routine {
        co_await Seconds(seconds);
        action();
    });
}

// Progress per second; negative when running backwards.
float Tweener::AmountPerDelta() {
    // Recalculated only when a duration changes: OnFrame also stores a changed sign in
    // amountPerDelta for PingPong, and a fresh value would wipe it out.
    if (duration != cachedDuration || scaleDuration != cachedScaleDuration) {
        cachedDuration = duration;
        cachedScaleDuration = scaleDuration;
        const float seconds = duration * scaleDuration;
        // A duration of 2 with a scale of 0.5 gives 1 per second. A length of 0 or less gives
        // 10000, which crosses the whole range in a tenth of a millisecond.
        amountPerDelta = seconds > 0 ? 1 / seconds : 10000;
    }
    return isReversed ? -amountPerDelta : amountPerDelta;
}

void Tweener::OnFrame() {
    const float delta = ignoreTimeScale ? Clock::UnscaledDeltaTime() : Clock::DeltaTime();
    const double now = ignoreTimeScale ? Clock::RealTime() : Clock::GameTime();
    if (!std::exchange(started, true)) startTime = now + delay;
    if (now < startTime) return;

    const float old = factor;
    factor += delta * AmountPerDelta();
    // Loops over a copy because a callback may add or remove timed callbacks. This comes before
    // the wrapping below, so a step from 0.9 to 1.1 still triggers a callback at 0.95.
    for (const TimedCallback& one : std::vector(timedCallbacks))
        if (old < one.time && one.time < factor) one.callback(this);

    if (style == Style::PingPong && (factor > 1 || factor < 0)) {
        // Mirrors the overshoot back into the range: 1.25 becomes 0.75, and -0.25 becomes 0.25.
        const float beyond = factor > 1 ? factor : -factor;
        const float part = beyond - std::floor(beyond);
        factor = factor > 1 ? 1 - part : part;
        amountPerDelta = -AmountPerDelta();
    } else if (style == Style::Loop && factor > 1) {
        // Keeps the overshoot, so 1.25 continues at 0.25 and the loop loses no time.
        factor -= std::floor(factor);
    }
    // Loop and PingPong always leave here and so never reach onFinished. A Once tween that lands
    // exactly on 1 counts as running and ends on its next frame.
    if (style != Style::Once || (factor >= 0 && factor <= 1)) return Sample(factor, false);

    factor = std::clamp(factor, 0.f, 1.f);
    Sample(factor, true);
    // Has to come before the callbacks: one that plays this tween again would otherwise see it
    // switched off afterwards. The list is copied because Run clears onFinished.
    SetEnabled(false);
    for (const TweenCallback& callback : std::vector(onFinished)) callback(this);
    invokeWhenFinished.Call();
}

void Tweener::Sample(float progress, bool isFinished) {
    float v = std::clamp(progress, 0.f, 1.f);
    if (method == Method::EaseIn) {
        // Starts slowly: 0.5 becomes 0.293, and 0.086 with steeper curves.
        v = 1 - std::sin((1 - v) * PI / 2);
        if (steeperCurves) v *= v;
    } else if (method == Method::EaseOut) {
        // Mirror image of EaseIn: 0.5 becomes 0.707, and 0.914 with steeper curves.
        v = std::sin(v * PI / 2);
        if (steeperCurves) v = 1 - (1 - v) * (1 - v);
    } else if (method == Method::EaseInOut) {
        v -= std::sin(v * 2 * PI) / (2 * PI);
        // Uses the v already eased above. Here left is the distance to the nearer end, scaled so
        // that the middle is 1. An input of 0.25 is eased to 0.091, so side is -1 and left is
        // 0.182, and the steeper result is 0.017.
        const float side = v < 0.5f ? -1.f : 1.f, left = 1 - (2 * v - 1) * side;
        if (steeperCurves) v = side * (1 - left * left) * 0.5f + 0.5f;
    }
    // The curve receives the eased value, so both apply unless method is Linear. Its output is not
    // clamped, so a curve may overshoot the end state.
    TweenUpdateRuntime(useCurve ? animationCurve.At(v) : v, isFinished);
}

// --------------------------------------------------------------------------------------------------- colours

Ref<TweenColor> TweenColor::SetColor(const Ref<SceneObject>& object, const Color& color, float seconds) {
    // A tween already on the object is reused, and its style, mask, target and callbacks stay as
    // they were.
    Ref<TweenColor> tween = InitGO<TweenColor>(object, seconds);
    tween->beginColor = tween->CurrentColor();
    tween->endColor = color;
    tween->Play(true);
    return tween;
}

bool TweenColor::IsReferenceSetUp() const {
    return Target().Get<ITweenColor>() || Target().Get<Renderer>();
}
bool TweenColor::IsOnlyAlphaTween() const {
    return useChanelMask.a && !useChanelMask.r && !useChanelMask.g && !useChanelMask.b;
}
Color TweenColor::CurrentColor() const {
    // Same precedence as in TweenUpdateRuntime, so the colour read here belongs to the component
    // that gets written. With neither component the result is opaque black.
    if (Ref<ITweenColor> own = Target().Get<ITweenColor>()) return own->TweenedColor();
    Ref<Renderer> renderer = Target().Get<Renderer>();
    return renderer ? renderer->Tint() : Color{0, 0, 0, 1};
}

void TweenColor::TweenUpdateRuntime(float progress, bool) {
    // A masked channel is written back with the value it has now, so other code can change it
    // while the tween runs.
    const Color now = CurrentColor(), next = Lerp(beginColor, endColor, progress);
    const Color color{useChanelMask.r ? next.r : now.r, useChanelMask.g ? next.g : now.g,
                      useChanelMask.b ? next.b : now.b, useChanelMask.a ? next.a : now.a};
    if (Ref<ITweenColor> own = Target().Get<ITweenColor>())
        own->SetTweenedColor(color);
    else if (Ref<Renderer> renderer = Target().Get<Renderer>())
        renderer->SetTint(color);
    // Comes after the write, so a listener that reads the colour gets the new one.
    if (OnColorChanged) OnColorChanged();
}

Ref<TweenAmbientLight> TweenAmbientLight::SetGlobalAmbientColor(const Ref<SceneObject>& object,
                                                                const Color& color, float seconds) {
    Ref<TweenAmbientLight> tween = InitGO<TweenAmbientLight>(object, seconds);
    // The light is shared by the whole program; the object only carries the tween.
    tween->beginColor = MeshRenderer::ambientLight;
    tween->endColor = color;
    tween->Play(true);
    return tween;
}
void TweenAmbientLight::TweenUpdateRuntime(float progress, bool) {
    MeshRenderer::ambientLight = Lerp(beginColor, endColor, progress);
}

void Flat2DSprite::PlaySpriteToFaceAnimation(const Ref<Flat2DSprite>& sprite, const Color& color) {
    constexpr float SECONDS = 0.3f;
    Ref<SceneObject> copy = Scene::Instantiate(Ref(&sprite->Object()), sprite->Object().Parent());
    copy->SetLocalPosition({0, 0, -5});
    // Must precede SetScale, which takes the present scale as its beginning: the copy grows from 1
    // to 5.
    copy->SetLocalScale(1);
    copy->Get<Flat2DSprite>()->SetColor(color);
    TweenScale::SetScale(copy, Vector3(5), SECONDS);
    Ref<TweenColor> fade = TweenColor::SetColor(copy, {1, 1, 1, 0}, SECONDS);
    fade->beginColor = {};
    // SetColor has only enabled the tween and the first sample comes with OnFrame, so this mask
    // applies from the start. Only alpha changes, and the tint set above stays.
    fade->useChanelMask = {false, false, false, true};
    // Growing and fading take equally long, so the copy can go when the fade ends.
    fade->SetOnFinishedDelegate([copy](ITweener*) { Scene::Destroy(copy); });
}

// ------------------------------------------------------------------------------------------------ transforms

Ref<TweenScale> TweenScale::SetScale(const Ref<SceneObject>& object, Vector3 scale, float seconds) {
    Ref<TweenScale> tween = InitGO<TweenScale>(object, seconds);
    tween->beginScale = object->LocalScale();
    tween->endScale = scale;
    tween->Play(true);
    return tween;
}
// Progress above 1 from a curve goes past the end: from 1 to 5, a progress of 1.1 gives 5.4.
void TweenScale::TweenUpdateRuntime(float progress, bool) {
    (targetTransform ? *targetTransform : Object())
        .SetLocalScale(beginScale + (endScale - beginScale) * progress);
}

static Vector3 Wrapped(Vector3 degrees) {
    return {WrapAngle(degrees.x), WrapAngle(degrees.y), WrapAngle(degrees.z)};
}
Ref<TweenRotation> TweenRotation::SetRotation(const Ref<SceneObject>& object, Vector3 degrees,
                                              float seconds) {
    Ref<TweenRotation> tween = InitGO<TweenRotation>(object, seconds);
    tween->beginRotation = Wrapped(object->LocalEuler());
    tween->endRotation = degrees;
    tween->Play(true);
    return tween;
}
// Interpolates each axis as a plain number and does not look for the shorter way: from 10 to 350
// degrees it turns through 340, not back through 20.
void TweenRotation::TweenUpdateRuntime(float progress, bool) {
    (targetTransform ? *targetTransform : Object())
        .SetLocalEuler(beginRotation + (endRotation - beginRotation) * progress);
}

// Begins at the object itself, so each frame moves it by the fraction `progress` of the remaining distance.
Ref<TweenTransform> TweenTransform::SetTransform(const Ref<SceneObject>& object,
                                                 const Ref<SceneObject>& transform, float seconds) {
    Ref<TweenTransform> tween = InitGO<TweenTransform>(object, seconds);
    tween->beginTransform = object;
    tween->endTransform = transform;
    tween->Play(true);
    return tween;
}
void TweenTransform::TweenUpdateRuntime(float progress, bool) {
    // Both ends are read again on each sample, so the tween follows them if they move. When the
    // object is its own beginning and 10 units away, a progress of 0.5 leaves 5 units, and 0.6 on
    // the next frame leaves 2.
    if (!beginTransform || !endTransform) return;
    const float depth = Object().Position().z;
    Vector3 place = beginTransform->Position() * (1 - progress) + endTransform->Position() * progress;
    if (ignoreZ) place.z = depth;
    // Read before the object is written, because beginTransform may be the object itself.
    const Vector3 from = Wrapped(beginTransform->Euler()), to = Wrapped(endTransform->Euler());
    Object().SetPosition(place);
    // With ignoreRotation the object takes the rotation of beginTransform rather than keeping its
    // own.
    Object().SetEuler(ignoreRotation ? from : from * (1 - progress) + to * progress);
}

// --------------------------------------------------------------------------------------------------- cameras

void TweenCameraSize::TweenUpdateRuntime(float progress, bool) {
    // Looked up on each sample; without any camera the tween still runs and finishes but changes
    // nothing.
    Ref<Camera> camera = targetCamera ? targetCamera : Get<Camera>();
    if (camera) camera->SetOrthographicSize(beginSize * (1 - progress) + endSize * progress);
}
void TweenFOV::OnFrame() {
    if (OnFovUpdate) OnFovUpdate();
    Tweener::OnFrame();
}
void TweenFOV::TweenUpdateRuntime(float progress, bool) {
    fieldOfView = beginFOV * (1 - progress) + endFOV * progress;
}
void TweenCameraHeight::TweenUpdateRuntime(float progress, bool) {
    Ref<Camera> camera = targetCamera ? targetCamera : Get<Camera>();
    if (camera) camera->SetViewportHeight(beginHeight * (1 - progress) + endHeight * progress);
}

// ---------------------------------------------------------------------------------------------------- curves

float AnimationCurveExtention::RoundTo(float value, float step) {
    // With a step of 0.25, 0.3 gives 0.25 and 0.375 gives 0.5. The step must not be 0, which would
    // give NaN.
    return std::nearbyint(value / step) * step;
}
void AnimationCurveExtention::RoundEdges(std::vector<Curve::Key>& curve, float startTime, float endTime,
                                         float valueStep) {
    // A single key would be both first and last, and its time would be set twice.
    if (curve.size() < 2) return;
    curve.front().time = startTime;
    // The keys between are not moved, so the caller must pick times that keep them in order.
    curve.back().time = endTime;
    for (Curve::Key* key : {&curve.front(), &curve.back()}) key->value = RoundTo(key->value, valueStep);
}
