#pragma once
// The curtain that covers the screen while it changes.

#include "engine/tween/Tween.h"
#include "engine/ui/Widgets.h"

class TransitionPlane : public Component {
public:
    using Action = std::function<void()>;
    static constexpr float SCALE_ANIMATION_DURATION = 0.3f, FILLED_DURATION = 0.1f;  // real seconds
    FIELDS(TransitionPlane, Component, canvasGroup, finalBit, curtains, pelmet)

    // Shuts the curtain, or opens it; with shouldHideAfterDelay it opens again by itself. One move runs at a
    // time: a new one goes on from where the curtain is, and calls back for the one that it replaces too.
    void ChangeTransitionScale(bool isTransitionAppear, Action onTransitionScaleFinish, float duration,
                               bool shouldHideAfterDelay);

private:
    static constexpr float COVERED = 25;  // of the fade amount
    void SetFadeAmount(float amount);
    void Finish(bool isTransitionAppear, bool shouldHideAfterDelay);
    void Swing();

    Ref<CanvasGroup> canvasGroup;
    Ref<SceneObject> finalBit;           // seen only while it is shut
    std::vector<Ref<Element>> curtains;  // the left one and the right one
    Ref<Element> pelmet;
    float fadeAmount = 0;
    std::vector<Action> whenFinished;
    TweenHandle fade, opening;
};
