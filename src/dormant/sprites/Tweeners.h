#pragma once
// Tweens for sprites: components that change a value of their object from a begin state to an end state, or
// back. They are enabled only while they run. The game uses engine/tween/Tween.h instead.

#include "dormant/sprites/Sprites.h"
#include "engine/core/Curve.h"
#include "utils/Callable.h"
#include "utils/Scheduler.h"

class ITweener {
public:
    using TweenCallback = Callable<ITweener*>;
    virtual ~ITweener() = default;
    virtual void AddOnFinishedDelegate(const TweenCallback& callback) = 0;
    virtual void RemoveOnFinishedDelegate(const TweenCallback& callback) = 0;
    virtual void SetOnFinishedDelegate(const TweenCallback& callback) = 0;
    virtual std::string TargetName() const = 0;
    virtual bool IsRun() const = 0;
};
class ITweenerMini {
public:
    using TweenCallback = ITweener::TweenCallback;
    virtual ~ITweenerMini() = default;
    virtual bool IsBeginStateSet() const = 0;
    virtual bool IsEndStateSet() const = 0;
    virtual void SetBeginState(float delay = 0, const std::optional<TweenCallback>& callback = {}) = 0;
    virtual void SetEndState(float delay = 0, const std::optional<TweenCallback>& callback = {}) = 0;
    virtual void SetBeginStateImmediately() = 0;
    virtual void SetEndStateImmediately() = 0;
};

// A callback for the end of a tween: a method of a component, by its name, or any function.
struct InvokeData {
    Ref<Component> script, newScript;
    std::string method;
    float delay = 0;
    std::function<void()> toDo;
    bool isTrigger = false;  // if true, Call resets this object when there is nothing to call
    RECORD(InvokeData, script, method, delay, isTrigger)
    bool Call(float afterSeconds = 0);
    void Reset();
};

// Measures the real time between calls of UpdateRealDeltaTime.
class IgnoreTimeScale : public Component {
public:
    FIELDS(IgnoreTimeScale, Component)
    void OnEnable() override;
    float UpdateRealDeltaTime();  // seconds since the last call or OnEnable, at most 1

private:
    double lastRealTime = 0;
    bool timeStarted = false;
};

ENUM(TweenMethod, Linear = 0, EaseIn = 1, EaseOut = 2, EaseInOut = 3)
ENUM(TweenStyle, Once = 0, Loop = 1, PingPong = 2)

class Tweener : public IgnoreTimeScale, public ITweener, public ITweenerMini {
public:
    using Method = TweenMethod;
    using Style = TweenStyle;
    FIELDS(Tweener, IgnoreTimeScale, method, style, animationCurve, useCurve, ignoreTimeScale, duration,
           scaleDuration, steeperCurves, invokeWhenFinished, shouldSetBeginStateAtStart,
           notUsedForScreenAnimatingCondition)
    static constexpr float TWEEN_FACTOR_EPSILON = 0.001f;
    Method method = Method::Linear;
    Style style = Style::Once;
    Curve animationCurve;
    bool useCurve = false;
    bool ignoreTimeScale = true;
    float duration = 1, scaleDuration = 1;  // seconds; a factor for them
    bool steeperCurves = true;
    InvokeData invokeWhenFinished;
    bool shouldSetBeginStateAtStart = false;
    bool notUsedForScreenAnimatingCondition = false;  // for other code; tweens ignore it

    void Play(bool forward);
    void Reverse() { isReversed = !isReversed; }
    bool IsReversed() const { return isReversed; }
    void SetIsReversed(bool reversed) { isReversed = reversed; }
    void SetDelay(float seconds);
    void ResetTween(bool isFinished = false);
    void ResetScaleDuration() { scaleDuration = 1; }
    float Factor() const { return factor; }  // progress, 0 to 1
    void SetBeginStateDefault() { SetBeginState(); }
    void SetEndStateDefault() { SetEndState(); }

    // Calls back whenever the tween's progress passes `time` (0 to 1) forwards. Does nothing if the key is
    // already in use.
    void AddTimedCallback(const std::string& key, float time, const TweenCallback& callback);
    void RemoveTimedCallback(const std::string& key);
    void ClearAllTimedCallbacks() { timedCallbacks.clear(); }
    void RunWaitTimer(float seconds, std::function<void()> action);  // game time
    void ResetWaitTimer() { waiting.Stop(); }

    void AddOnFinishedDelegate(const TweenCallback& callback) override;
    void RemoveOnFinishedDelegate(const TweenCallback& callback) override;
    void SetOnFinishedDelegate(const TweenCallback& callback) override { onFinished = {callback}; }
    std::string TargetName() const override { return Object().Name(); }
    bool IsRun() const override { return IsEnabled(); }
    bool IsBeginStateSet() const override { return !IsEnabled() && factor < TWEEN_FACTOR_EPSILON; }
    bool IsEndStateSet() const override { return !IsEnabled() && factor > 1 - TWEEN_FACTOR_EPSILON; }
    void SetBeginState(float delay = 0, const std::optional<TweenCallback>& callback = {}) override;
    void SetEndState(float delay = 0, const std::optional<TweenCallback>& callback = {}) override;
    void SetBeginStateImmediately() override;
    void SetEndStateImmediately() override;

    void OnWake() override;
    void OnFrame() override;

    // Returns the object's tween of this type, with its progress reset to 0. Adds one if there is none.
    template <class T>
    static Ref<T> InitGO(const Ref<SceneObject>& object, std::optional<float> seconds = {}) {
        Ref<T> tween = object->Get<T>();
        if (!tween) tween = object->Add<T>();
        tween->factor = 0;
        if (seconds) tween->duration = *seconds;
        return tween;
    }

protected:
    virtual void TweenUpdateRuntime(float progress, bool isFinished) = 0;

private:
    struct TimedCallback {
        std::string key;
        float time;
        TweenCallback callback;
    };
    float AmountPerDelta();
    void Sample(float progress, bool isFinished);
    void Run(bool reversed, float delay, const std::optional<TweenCallback>& callback);

    float cachedDuration = -1, cachedScaleDuration = -1, amountPerDelta = 1;
    float factor = 0, delay = 0;
    bool started = false, isReversed = false;
    double startTime = 0;
    std::vector<TweenCallback> onFinished;
    std::vector<TimedCallback> timedCallbacks;
    RoutineHandle waiting;
};

// ------------------------------------------------------------------------------------------- types of tweens

class TweenColor : public Tweener {
public:
    struct ChanelMask {
        bool r = true, g = true, b = true, a = true;
        RECORD(ChanelMask, r, g, b, a)
    };
    FIELDS(TweenColor, Tweener, useChanelMask, beginColor, endColor, target)
    std::function<void()> OnColorChanged;
    ChanelMask useChanelMask;  // which channels it changes
    Color beginColor{1, 1, 1, 0}, endColor;

    static Ref<TweenColor> SetColor(const Ref<SceneObject>& object, const Color& color, float seconds);
    Color CurrentColor() const;
    void SetTarget(const Ref<SceneObject>& newTarget) { target = newTarget; }  // null: its own object
    bool IsReferenceSetUp() const;
    bool IsOnlyAlphaTween() const;
    std::string TargetName() const override { return Target().Name(); }

protected:
    void TweenUpdateRuntime(float progress, bool isFinished) override;

private:
    SceneObject& Target() const { return target ? *target : Object(); }
    Ref<SceneObject> target;
};

class TweenScale : public Tweener {
public:
    FIELDS(TweenScale, Tweener, targetTransform, endScale, beginScale)
    Ref<SceneObject> targetTransform;
    Vector3 endScale{1}, beginScale{0};
    static Ref<TweenScale> SetScale(const Ref<SceneObject>& object, Vector3 scale, float seconds);

protected:
    void TweenUpdateRuntime(float progress, bool isFinished) override;
};

class TweenRotation : public Tweener {
public:
    FIELDS(TweenRotation, Tweener, targetTransform, endRotation, beginRotation)
    Ref<SceneObject> targetTransform;
    Vector3 endRotation{1}, beginRotation{0};  // degrees
    static Ref<TweenRotation> SetRotation(const Ref<SceneObject>& object, Vector3 degrees, float seconds);

protected:
    void TweenUpdateRuntime(float progress, bool isFinished) override;
};

class TweenTransform : public Tweener {
public:
    FIELDS(TweenTransform, Tweener, ignoreZ, ignoreRotation, beginTransform, endTransform)
    bool ignoreZ = false, ignoreRotation = false;
    Ref<SceneObject> beginTransform, endTransform;
    static Ref<TweenTransform> SetTransform(const Ref<SceneObject>& object, const Ref<SceneObject>& transform,
                                            float seconds);

protected:
    void TweenUpdateRuntime(float progress, bool isFinished) override;
};

class TweenCameraSize : public Tweener {
public:
    FIELDS(TweenCameraSize, Tweener, beginSize, endSize, targetCamera)
    float beginSize = 0, endSize = 0;  // half the height of the view, in world units
    Ref<Camera> targetCamera;          // null: the one on this object

protected:
    void TweenUpdateRuntime(float progress, bool isFinished) override;
};

// Only calculates a field of view, for OnFovUpdate to use: the engine's cameras are orthographic.
class TweenFOV : public Tweener {
public:
    FIELDS(TweenFOV, Tweener, beginFOV, endFOV)
    std::function<void()> OnFovUpdate;  // called every frame while it runs
    float beginFOV = 0, endFOV = 0;
    float FieldOfView() const { return fieldOfView; }
    void OnFrame() override;

protected:
    void TweenUpdateRuntime(float progress, bool isFinished) override;

private:
    float fieldOfView = 0;
};

class TweenCameraHeight : public Tweener {
public:
    FIELDS(TweenCameraHeight, Tweener, beginHeight, endHeight, targetCamera)
    float beginHeight = 1, endHeight = 1;  // height of the view, as a fraction of the screen's height
    Ref<Camera> targetCamera;              // null: the one on this object

protected:
    void TweenUpdateRuntime(float progress, bool isFinished) override;
};

class TweenAmbientLight : public Tweener {  // changes MeshRenderer::ambientLight
public:
    FIELDS(TweenAmbientLight, Tweener, beginColor, endColor)
    Color beginColor, endColor;
    static Ref<TweenAmbientLight> SetGlobalAmbientColor(const Ref<SceneObject>& object, const Color& color,
                                                        float seconds);

protected:
    void TweenUpdateRuntime(float progress, bool isFinished) override;
};

// ---------------------------------------------------------------------------------------------------- curves

struct CurvesData {  // a curve with a name, by which content refers to it
    std::string id = "<enter id>";
    Curve curve;
    RECORD(CurvesData, id, curve)
};

namespace AnimationCurveExtention {
float RoundTo(float value, float step);  // rounds to a multiple of `step`; halves to the even multiple
// Sets the times of a curve's first and last key, and rounds their values to multiples of `valueStep`.
void RoundEdges(std::vector<Curve::Key>& curve, float startTime, float endTime, float valueStep);
}  // namespace AnimationCurveExtention
