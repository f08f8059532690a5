#include "ui/toolkit/AnimationBehaviour.h"

#include "engine/scene/Resources.h"
#include "engine/skeleton/Skeleton.h"

UNNAMED(VisibilityComponentBase)
UNNAMED(AnimationBehaviourBase)
REGISTER(AnimationBehaviourGroup)
REGISTER(TweenerFadeAnimationBehaviour)
REGISTER(TweenerGraphicColorAnimationBehaviour)
REGISTER(TweenerMoveAnimationBehaviour)
REGISTER(TweenerScaleAnimationBehaviour)
REGISTER(AnimationBehaviourVisibility)
REGISTER(AnimationVisibility)

void AnimationBehaviourBase::Play(Action newOnComplete) {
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
    if (Action taken = std::exchange(onComplete, {})) taken();
}

// ------------------------------------------------------------------------------------------------- several

void AnimationBehaviourGroup::PlayInternal() {
    StopDelays();
    completedCount = 0;
    if (elements.empty()) return CallOnComplete();
    Ref<AnimationBehaviourGroup> self = this;
    for (const AnimationBehaviourGroupElement& element : std::vector(elements)) {
        Ref<AnimationBehaviourBase> member = element.animationBehaviour;
        auto play = [self, member] {
            auto ended = [self] {
                if (self) self->OnCompleteHandler();
            };
            if (member)
                member->Play(ended);
            else
                ended();
        };
        if (element.delay <= 0) {
            play();
            continue;
        }
        delays.push_back(StartRoutine([seconds = element.delay, then = play]() -> Routine {
            co_await RealSeconds(seconds);
            then();
        }));
    }
}

void AnimationBehaviourGroup::OnCompleteHandler() {
    if (++completedCount == elements.size()) CallOnComplete();
}

void AnimationBehaviourGroup::StopDelays() {
    for (RoutineHandle& delay : std::exchange(delays, {})) delay.Stop();
}

void AnimationBehaviourGroup::StopInternal() {
    StopDelays();
    for (const AnimationBehaviourGroupElement& element : elements)
        if (element.animationBehaviour) element.animationBehaviour->Stop();
    completedCount = 0;
}

void AnimationBehaviourGroup::RewindInternal(bool callOnComplete) {
    StopDelays();
    for (const AnimationBehaviourGroupElement& element : std::vector(elements))
        if (element.animationBehaviour) element.animationBehaviour->Rewind(callOnComplete);
    completedCount = 0;
}

void AnimationBehaviourGroup::CompleteInternal(bool callOnComplete) {
    StopDelays();
    for (const AnimationBehaviourGroupElement& element : std::vector(elements))
        if (element.animationBehaviour) element.animationBehaviour->Complete(callOnComplete);
    completedCount = 0;
}

// ----------------------------------------------------------------------------------------------------- one

UNNAMED(TweenerAnimationBehaviourBase)

void TweenerAnimationBehaviourBase::PlayInternal() {
    if (!CheckPlayParametrs()) return CallOnComplete();
    TweenHandle tween = StartTweener();
    if (easeType == ::EaseType::Ease)
        tween.SetEase(ease);
    else
        tween.SetCurve(curve);
    Ref<TweenerAnimationBehaviourBase> self = this;
    tween.RealTime(unscaledTime).OnComplete([self] {
        if (!self) return;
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
    if (animationHide) animationHide->Complete();
    Play(animationShow, instantly, std::move(callback));
}

void AnimationBehaviourVisibility::Hide(bool instantly, Action callback) {
    Play(animationHide, instantly, std::move(callback));
}

void AnimationBehaviourVisibility::Play(const Ref<AnimationBehaviourBase>& animation, bool instantly,
                                        Action callback) {
    if (currentAnimation) currentAnimation->Stop();
    currentAnimation = nullptr;
    if (animation && !instantly) {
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

void AnimationVisibility::Show(bool instantly, Action newCallback) {
    Play(showAnimationState, instantly, std::move(newCallback));
}
void AnimationVisibility::Hide(bool instantly, Action newCallback) {
    Play(hideAnimationState, instantly, std::move(newCallback));
}

void AnimationVisibility::Play(const std::string& state, bool instantly, Action newCallback) {
    callback = std::move(newCallback);
    if (state.empty()) {  // it stays for whoever reports the end
        if (Action now = callback) now();
        return;
    }
    Ref<Skeleton> animator = Get<Skeleton>();
    Ref<TrackEntry> playing = animator ? animator->Play(0, state, false) : nullptr;
    if (!playing) return OnAnimationCompleted();
    playing->OnComplete.Connect(this, &AnimationVisibility::OnAnimationCompleted);
    if (instantly) playing->time = playing->Duration();
}

void AnimationVisibility::OnAnimationCompleted() {
    if (Action taken = std::exchange(callback, {})) taken();
}
