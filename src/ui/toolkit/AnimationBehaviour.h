/*
 * Splits an animation into layers. AnimationBehaviourBase offers the public calls and owns the
 * callback, TweenerAnimationBehaviourBase runs the tween with its easing and clock, and TweenerOf
 * supplies the start and end values of one property. A new kind of tween therefore needs only a
 * property with Read and Write and a short class like TweenerMoveAnimationBehaviour. Visibility
 * components sit on top and know animations only through the base class.
 */
#pragma once
// Small animations that layouts combine to make elements appear and disappear. All of them can be played,
// stopped where they are, rewound and completed.

#include "engine/core/Curve.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Element.h"
#include "engine/ui/Graphic.h"

class AnimationBehaviourBase : public Component {
public:
    using Action = std::function<void()>;
    FIELDS(AnimationBehaviourBase, Component)

    void Play(Action newOnComplete = {});  // calls newOnComplete once, when the animation has ended
    void Stop();                           // doesn't call newOnComplete
    void Rewind(bool callOnComplete = false);
    void Complete(bool callOnComplete = false);

protected:
    // These four do the movement only. The public methods around them store, drop or call the
    // callback.
    virtual void PlayInternal() = 0;
    virtual void StopInternal() = 0;
    virtual void RewindInternal(bool callOnComplete) = 0;
    virtual void CompleteInternal(bool callOnComplete) = 0;
    void CallOnComplete();

private:
    // Empty when nobody waits; CallOnComplete empties it before calling.
    Action onComplete;
};

// -------------------------------------------------------------------------------------------------- tweens

ENUM(EaseType, AnimationCurve = 0, Ease = 1)

class TweenerAnimationBehaviourBase : public AnimationBehaviourBase {
public:
    FIELDS(TweenerAnimationBehaviourBase, AnimationBehaviourBase, easeType, ease, curve, unscaledTime,
           duration)
    ::EaseType easeType = ::EaseType::Ease;
    ::Ease ease = ::Ease::Linear;
    // Used only if easeType is AnimationCurve; otherwise ease counts. The default is a straight
    // line from 0 to 1.
    Curve curve = Curve({{0, 0}, {1, 1}});
    bool unscaledTime = false;  // runs on while the game is paused
    float duration = 1;

    // The value to rewind to is read once, at the start. If the target is moved later by other
    // code, Rewind still returns to that first value.
    void OnStart() override { CacheValueToRewind(); }

protected:
    void PlayInternal() override;
    void StopInternal() override;
    void RewindInternal(bool callOnComplete) override;
    void CompleteInternal(bool callOnComplete) override;

    // If this returns false, PlayInternal starts no tween and reports the end immediately.
    virtual bool CheckPlayParametrs() const = 0;
    virtual void CacheValueToRewind() = 0;
    virtual void SetValueToRewind() = 0;
    virtual void SetValueToComplete() = 0;
    virtual TweenHandle StartTweener() = 0;

private:
    // Holds a value only while a tween runs. Without one, Rewind and Complete write the start or
    // end value directly.
    std::optional<TweenHandle> tweener;
};

// Tweens one value of its target. Property reads and writes that value.
template <class Target, class T, class Property>
class TweenerOf : public TweenerAnimationBehaviourBase {
public:
    static void Describe(Class<TweenerOf>& c) {
        c.template Extends<TweenerAnimationBehaviourBase>();
        c.Field("target", &TweenerOf::target);
        c.Field("to", &TweenerOf::to);
    }
    Ref<Target> target;
    T to{};

protected:
    // The target is the only thing required; without one, the methods below that read or write its
    // value do nothing.
    bool CheckPlayParametrs() const override { return bool(target); }
    void CacheValueToRewind() override {
        if (target) start = Property::Read(*target);
    }
    void SetValueToRewind() override {
        if (target) Property::Write(*target, start);
    }
    void SetValueToComplete() override {
        if (target) Property::Write(*target, to);
    }
    TweenHandle StartTweener() override {
        // Begins at the target's present value, not at start. Stopped at 40 on the way from 0 to
        // 100, it goes from 40 to 100 when played again, and takes the full duration for it.
        return Tween::To(
            target, duration, [target = target](T value) { Property::Write(*target, value); },
            [target = target] { return Property::Read(*target); }, to);
    }

private:
    T start{};
};

// Positions are relative to the anchor, so the target value of a move is too.
struct PositionProperty {
    static Vector2 Read(const Element& element) { return element.AnchoredPosition(); }
    static void Write(Element& element, Vector2 position) { element.SetAnchoredPosition(position); }
};

class TweenerMoveAnimationBehaviour : public TweenerOf<Element, Vector2, PositionProperty> {
public:
    FIELDS(TweenerMoveAnimationBehaviour, TweenerOf)
};

// ---------------------------------------------------------------------------------------------- visibility

class IVisibilityComponent {
public:
    using Action = std::function<void()>;
    virtual ~IVisibilityComponent() = default;
    // In AnimationBehaviourVisibility, instantly skips the movement, but the callback is still
    // called, before the method returns.
    virtual void Show(bool instantly, Action callback) = 0;
    virtual void Hide(bool instantly, Action callback) = 0;
};

class VisibilityComponentBase : public Component, public IVisibilityComponent {
public:
    FIELDS(VisibilityComponentBase, Component)
};

// Shows and hides its element with two animations.
class AnimationBehaviourVisibility : public VisibilityComponentBase {
public:
    FIELDS(AnimationBehaviourVisibility, VisibilityComponentBase, playOnAwake, animationShow, animationHide)
    bool playOnAwake = true;
    // Either may be missing: the callback is then called at once and nothing moves.
    Ref<AnimationBehaviourBase> animationShow, animationHide;

    void Show(bool instantly, Action callback) override;
    void Hide(bool instantly, Action callback) override;
    void OnWake() override;

private:
    void Play(const Ref<AnimationBehaviourBase>& animation, bool instantly, Action callback);
    // The animation in progress, or null. It is kept so that the next Show or Hide can stop it.
    Ref<AnimationBehaviourBase> currentAnimation;
};
