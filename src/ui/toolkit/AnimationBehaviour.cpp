/*
 * Runs single animations and pairs them up for showing and hiding. The base class keeps the
 * callback and hands the movement to its Internal methods, which the tween class carries out with
 * one tween at a time in tweener. AnimationBehaviourVisibility plays one of its two animations and
 * stops the one before.
 */
#include "ui/toolkit/AnimationBehaviour.h"

#include "engine/scene/Resources.h"

DEFINE_FIELDS(VisibilityComponentBase)
DEFINE_FIELDS(AnimationBehaviourBase)
REGISTER(TweenerMoveAnimationBehaviour)
REGISTER(AnimationBehaviourVisibility)

void AnimationBehaviourBase::Play(Action newOnComplete) {
    // Stored before the start, because PlayInternal may finish at once and call it.
    onComplete = std::move(newOnComplete);
    PlayInternal();
}
void AnimationBehaviourBase::Stop() {
    StopInternal();
    onComplete = {};
}
void AnimationBehaviourBase::Rewind(bool callOnComplete) {
    RewindInternal(callOnComplete);
    if (callOnComplete) CallOnComplete();
}
void AnimationBehaviourBase::Complete(bool callOnComplete) {
    CompleteInternal(callOnComplete);
    if (callOnComplete) CallOnComplete();
}
void AnimationBehaviourBase::CallOnComplete() {
    // Emptied before the call, so it runs at most once and may itself call Play with a new
    // callback.
    if (Action taken = std::exchange(onComplete, {})) taken();
}

// -------------------------------------------------------------------------------------------------- tweens

DEFINE_FIELDS(TweenerAnimationBehaviourBase)

void TweenerAnimationBehaviourBase::PlayInternal() {
    // With nothing to animate, the animation counts as ended, so a caller waiting for the callback
    // isn't left hanging.
    if (!CheckPlayParametrs()) return CallOnComplete();
    TweenHandle tween = StartTweener();
    if (easeType == ::EaseType::Ease)
        tween.SetEase(ease);
    else
        tween.SetCurve(curve);
    Ref<TweenerAnimationBehaviourBase> self = this;
    tween.RealTime(unscaledTime).OnComplete([self] {
        if (!self) return;
        // Forgotten before the callback, which may start a new tween that must not be cleared
        // afterwards.
        self->tweener.reset();
        self->CallOnComplete();
    });
    tweener = tween;
}

void TweenerAnimationBehaviourBase::StopInternal() {
    if (auto running = std::exchange(tweener, {})) running->Kill();
}

void TweenerAnimationBehaviourBase::RewindInternal(bool) {
    if (auto running = std::exchange(tweener, {}))
        running->Rewind();
    else
        SetValueToRewind();
}

void TweenerAnimationBehaviourBase::CompleteInternal(bool) {
    if (auto running = std::exchange(tweener, {}))
        running->Kill(true);
    else
        SetValueToComplete();
}

// ---------------------------------------------------------------------------------------------- visibility

void AnimationBehaviourVisibility::OnWake() {
    if (playOnAwake) Show(false, {});
}

void AnimationBehaviourVisibility::Show(bool instantly, Action callback) {
    // Puts the element where hiding ends, so that showing starts from there: if hiding moves it to
    // -300, it comes in from -300 even if it never was hidden.
    if (animationHide) animationHide->Complete();
    Play(animationShow, instantly, std::move(callback));
}

void AnimationBehaviourVisibility::Hide(bool instantly, Action callback) {
    Play(animationHide, instantly, std::move(callback));
}

void AnimationBehaviourVisibility::Play(const Ref<AnimationBehaviourBase>& animation, bool instantly,
                                        Action callback) {
    // Stop drops the callback of the interrupted animation, so the caller of that Show or Hide
    // isn't called back.
    if (currentAnimation) currentAnimation->Stop();
    currentAnimation = nullptr;
    if (animation && !instantly) {
        // Set before Play, which may end at once and clear it again.
        currentAnimation = animation;
        Ref<AnimationBehaviourVisibility> self = this;
        return animation->Play([self, callback = std::move(callback)] {
            if (self) self->currentAnimation = nullptr;
            if (callback) callback();
        });
    }
    if (animation) animation->Complete();
    if (callback) callback();
}
