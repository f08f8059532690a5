#pragma once
// The screen transition: a curtain that covers the screen while it changes.

#include "engine/tween/Tween.h"
#include "engine/ui/Widgets.h"

class TransitionPlane : public Component {
public:
    using Action = std::function<void()>;
    static constexpr float SCALE_ANIMATION_DURATION = 0.3f, FILLED_DURATION = 0.1f;  // real seconds
    FIELDS(TransitionPlane, Component, canvasGroup, finalBit, curtains, pelmet)

    // Shuts or opens the curtain; with shouldHideAfterDelay, a shut curtain opens again by itself. A new call
    // continues from where the curtain is; callbacks of the interrupted movement are called when the new one
    // ends.
    void ChangeTransitionScale(bool isTransitionAppear, Action onTransitionScaleFinish, float duration,
                               bool shouldHideAfterDelay);

private:
    static constexpr float COVERED = 25;  // fade amount at which the curtain is shut
    void SetFadeAmount(float amount);
    void Finish(bool isTransitionAppear, bool shouldHideAfterDelay);
    void Swing();

    Ref<CanvasGroup> canvasGroup;
    Ref<SceneObject> finalBit;           // shown only while the curtain is shut
    std::vector<Ref<Element>> curtains;  // the left one and the right one
    Ref<Element> pelmet;
    float fadeAmount = 0;
    std::vector<Action> whenFinished;
    TweenHandle fade, opening;
};
