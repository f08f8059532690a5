/*
 * Builds animations out of smaller ones and ties them to what they change. A group gives each
 * member a delay of its own and counts the members as they end. The tweeners get their work from
 * TweenerOf and add little more than a Read and Write pair for one property. AnimationVisibility
 * leaves the motion to a skeleton and learns through OnAnimationCompleted that it is over.
 */
#pragma once
// More of the small animations that layouts can combine.

#include "ui/toolkit/AnimationBehaviour.h"

struct AnimationBehaviourGroupElement {
    RECORD(AnimationBehaviourGroupElement, delay, animationBehaviour)
    float delay = 0;  // real seconds
    Ref<AnimationBehaviourBase> animationBehaviour;
};

// Ends when all of its members have ended.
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
    void OnCompleteHandler();
    void StopDelays();

    std::vector<RoutineHandle> delays;
    // Members may end in any order, as their delays and lengths differ, so the end is found by
    // counting.
    std::size_t completedCount = 0;
};

// Tells TweenerOf how to get and set one property. The value type must match its second template
// argument, here float for a CanvasGroup.
struct FadeLook {
    static float Read(const CanvasGroup& group) { return group.Alpha(); }
    static void Write(CanvasGroup& group, float alpha) { group.SetAlpha(alpha); }
};
struct ColorLook {
    static Color Read(const Graphic& graphic) { return graphic.Tint(); }
    static void Write(Graphic& graphic, const Color& color) { graphic.SetTint(color); }
};
// This is the local scale, so the scale of the parents still multiplies it.
struct ScaleLook {
    static Vector3 Read(const Element& element) { return element.Object().LocalScale(); }
    static void Write(Element& element, Vector3 scale) { element.Object().SetLocalScale(scale); }
};

class TweenerFadeAnimationBehaviour : public TweenerOf<CanvasGroup, float, FadeLook> {
public:
    FIELDS(TweenerFadeAnimationBehaviour, TweenerOf)
};
// The duration is set in the constructor's body because an inherited member can't stand in the
// initializer list.
class TweenerGraphicColorAnimationBehaviour : public TweenerOf<Graphic, Color, ColorLook> {
public:
    FIELDS(TweenerGraphicColorAnimationBehaviour, TweenerOf)
    TweenerGraphicColorAnimationBehaviour() { duration = 0; }
};
class TweenerScaleAnimationBehaviour : public TweenerOf<Element, Vector3, ScaleLook> {
public:
    FIELDS(TweenerScaleAnimationBehaviour, TweenerOf)
};

// Shows and hides with two animations of the skeleton on its object.
class AnimationVisibility : public VisibilityComponentBase {
public:
    FIELDS(AnimationVisibility, VisibilityComponentBase, showAnimationState, hideAnimationState)
    static void DescribeMore(auto& c) {
        c.Method("OnAnimationCompleted", &AnimationVisibility::OnAnimationCompleted);
    }
    std::string showAnimationState = "Show", hideAnimationState = "Hide";

    void Show(bool instantly, Action newCallback) override;
    void Hide(bool instantly, Action newCallback) override;
    void OnAnimationCompleted();

private:
    void Play(const std::string& state, bool instantly, Action newCallback);
    // One slot serves both Show and Hide, so only a single callback can wait at a time.
    Action callback;
};
