/*
 * Play activates the animation's object and starts the track, the named event runs the stored
 * callback on the way, and the end of the track hides the object and allows the next Play.
 */
#include "dormant/TransitionEffect.h"

REGISTER(TransitionEffect)

void TransitionEffect::OnWake() {
    if (effectAnimation) effectAnimation->Object().SetActive(false);
}

void TransitionEffect::OnEnable() {
    if (!effectAnimation) return;
    Subscribe(effectAnimation->OnEvent, &TransitionEffect::OnNamedEvent);
    Subscribe(effectAnimation->OnComplete, &TransitionEffect::OnTrackEnd);
}

void TransitionEffect::Play(Action newOverlapCallback) {
    if (IsPlaying) return;
    overlapCallback = std::move(newOverlapCallback);
    if (!effectAnimation) return;
    effectAnimation->Object().SetActive(true);
    IsPlaying = bool(effectAnimation->Play(0, animationName, false));
}

void TransitionEffect::OnNamedEvent(const std::string& name) {
    if (name != overlapEventName) return;
    // The callback is taken out before it runs, so a repeated event can't run it again.
    if (Action taken = std::exchange(overlapCallback, {})) taken();
}

void TransitionEffect::OnTrackEnd(TrackEntry*) {
    effectAnimation->Object().SetActive(false);
    IsPlaying = false;
}
