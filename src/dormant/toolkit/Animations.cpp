/*
 * Runs groups of animations with a delay for each member, and shows or hides an object by playing
 * skeleton animations. A group starts its members, counts the ones that have ended and completes
 * when the count reaches the number of elements. Stopping, rewinding or completing it first
 * cancels the delays still pending, so no member starts afterwards. The skeleton part keeps one
 * callback, which it calls when the chosen animation completes or cannot be played.
 */
#include "dormant/toolkit/Animations.h"

#include "engine/scene/Resources.h"
#include "engine/skeleton/Skeleton.h"

REGISTER(AnimationBehaviourGroup)
REGISTER(TweenerFadeAnimationBehaviour)
REGISTER(TweenerGraphicColorAnimationBehaviour)
REGISTER(TweenerScaleAnimationBehaviour)
REGISTER(AnimationVisibility)

void AnimationBehaviourGroup::PlayInternal() {
    StopDelays();
    completedCount = 0;
    // No member would ever report an end, so an empty group has to complete here.
    if (elements.empty()) return CallOnComplete();
    Ref<AnimationBehaviourGroup> self = this;
    // Loops over a copy, as a member that ends at once may run code that changes the list.
    for (const AnimationBehaviourGroupElement& element : std::vector(elements)) {
        Ref<AnimationBehaviourBase> member = element.animationBehaviour;
        auto play = [self, member] {
            auto ended = [self] {
                if (self) self->OnCompleteHandler();
            };
            // A missing member counts as ended once its delay is over; otherwise the group would
            // never complete.
            if (member)
                member->Play(ended);
            else
                ended();
        };
        // Starts within this call, so a group of instant members can complete before PlayInternal
        // returns.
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
    // With three elements only the third end completes the group.
    if (++completedCount == elements.size()) CallOnComplete();
}

void AnimationBehaviourGroup::StopDelays() {
    // Empties the member first, so the loop works on a list nobody else can change.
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
    // Includes members whose delay had not passed yet. The count is cleared last because members
    // may report their end during the loop.
    for (const AnimationBehaviourGroupElement& element : std::vector(elements))
        if (element.animationBehaviour) element.animationBehaviour->Complete(callOnComplete);
    completedCount = 0;
}

void AnimationVisibility::Show(bool instantly, Action newCallback) {
    Play(showAnimationState, instantly, std::move(newCallback));
}
void AnimationVisibility::Hide(bool instantly, Action newCallback) {
    Play(hideAnimationState, instantly, std::move(newCallback));
}

void AnimationVisibility::Play(const std::string& state, bool instantly, Action newCallback) {
    // Replaces a callback still waiting for an earlier animation, which is then not called.
    callback = std::move(newCallback);
    if (state.empty()) {  // keeps the callback: OnAnimationCompleted calls it again
        if (Action now = callback) now();
        return;
    }
    Ref<Skeleton> animator = Get<Skeleton>();
    Ref<TrackEntry> playing = animator ? animator->Play(0, state, false) : nullptr;
    // Without a skeleton or a track entry nothing would signal the end, so the callback runs now.
    if (!playing) return OnAnimationCompleted();
    playing->OnComplete.Connect(this, &AnimationVisibility::OnAnimationCompleted);
    // Jumps to the end of the animation but leaves the callback to OnComplete.
    if (instantly) playing->time = playing->Duration();
}

void AnimationVisibility::OnAnimationCompleted() {
    // Taken out before the call, so it runs once and may itself call Show or Hide, whose new
    // callback is then not overwritten.
    if (Action taken = std::exchange(callback, {})) taken();
}
