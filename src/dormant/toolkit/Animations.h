/*
 * Declares a group that plays several animations together, three tweeners for alpha, tint and
 * scale, and a skeleton-driven way to show and hide an object. The tweeners add almost no code:
 * each passes TweenerOf a component type, a value type and a struct that reads and writes the
 * value. The group and the skeleton part instead override the hooks of their base classes and
 * report their end through callbacks.
 */
#pragma once
// More animations that layouts can combine (see ui/toolkit/AnimationBehaviour.h).

#include "ui/toolkit/AnimationBehaviour.h"

struct AnimationBehaviourGroupElement {
    RECORD(AnimationBehaviourGroupElement, delay, animationBehaviour)
    float delay = 0;  // real seconds
    // May be null; the group then treats the element as ended after its delay.
    Ref<AnimationBehaviourBase> animationBehaviour;
};

// Plays several animations, each after its delay. Ends when all of them have ended.
class AnimationBehaviourGroup : public AnimationBehaviourBase {
public:
    FIELDS(AnimationBehaviourGroup, AnimationBehaviourBase, elements)
    std::vector<AnimationBehaviourGroupElement> elements;

protected:
    void PlayInternal() override;
    void StopInternal() override;
    void RewindInternal(bool callOnComplete) override;
    void CompleteInternal(bool callOnComplete) override;

private:
    // Passed to each member as its end callback, and completes the group on the last one.
    void OnCompleteHandler();
    void StopDelays();

    // Handles of the delayed starts. Those already done stay in the list until StopDelays clears
    // it.
    std::vector<RoutineHandle> delays;
    // Ends reported since the last PlayInternal; stopping, rewinding and completing set it back to
    // 0.
    std::size_t completedCount = 0;
};

struct AlphaProperty {
    static float Read(const CanvasGroup& group) { return group.Alpha(); }
    static void Write(CanvasGroup& group, float alpha) { group.SetAlpha(alpha); }
};
struct ColorProperty {
    static Color Read(const Graphic& graphic) { return graphic.Tint(); }
    static void Write(Graphic& graphic, const Color& color) { graphic.SetTint(color); }
};
// Uses the local scale, so scaling of parent objects is neither read nor changed.
struct ScaleProperty {
    static Vector3 Read(const Element& element) { return element.Object().LocalScale(); }
    static void Write(Element& element, Vector3 scale) { element.Object().SetLocalScale(scale); }
};

class TweenerFadeAnimationBehaviour : public TweenerOf<CanvasGroup, float, AlphaProperty> {
public:
    FIELDS(TweenerFadeAnimationBehaviour, TweenerOf)
};
// Its constructor sets duration to 0, so a colour change takes no time unless a duration is given.
class TweenerGraphicColorAnimationBehaviour : public TweenerOf<Graphic, Color, ColorProperty> {
public:
    FIELDS(TweenerGraphicColorAnimationBehaviour, TweenerOf)
    TweenerGraphicColorAnimationBehaviour() { duration = 0; }
};
class TweenerScaleAnimationBehaviour : public TweenerOf<Element, Vector3, ScaleProperty> {
public:
    FIELDS(TweenerScaleAnimationBehaviour, TweenerOf)
};

// Plays one animation of the skeleton on its object to show it, and another one to hide it.
class AnimationVisibility : public VisibilityComponentBase {
public:
    FIELDS(AnimationVisibility, VisibilityComponentBase, showAnimationState, hideAnimationState)
    static void DescribeMore(auto& c) {
        // Makes the method reachable by name as well as through the connection made in Play.
        c.Method("OnAnimationCompleted", &AnimationVisibility::OnAnimationCompleted);
    }
    // An empty name plays nothing, and the callback is called at once.
    std::string showAnimationState = "Show", hideAnimationState = "Hide";

    void Show(bool instantly, Action newCallback) override;
    void Hide(bool instantly, Action newCallback) override;
    void OnAnimationCompleted();

private:
    void Play(const std::string& state, bool instantly, Action newCallback);
    // Waits for the running animation to complete; a new Show or Hide replaces it.
    Action callback;
};
