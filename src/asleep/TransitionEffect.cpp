// A skeleton that covers the screen while it changes, in its own way.

#include "engine/skeleton/Skeleton.h"

ENUM(TransitionEffectType, None = 0, ZombiesSlime = 1)

class TransitionEffect : public Component {
public:
    using Action = std::function<void()>;
    FIELDS(TransitionEffect, Component, effectType, effectAnimation, animationName, overlapEventName)
    TransitionEffectType EffectType() const { return effectType; }
    bool IsPlaying = false;
    void Play(Action newOverlapCallback);  // called when it covers the screen; ignored while it plays

    void OnWake() override;
    void OnEnable() override;

private:
    void OnNamedEvent(const std::string& name);
    void OnTrackEnd(TrackEntry* entry);

    TransitionEffectType effectType = TransitionEffectType::None;
    Ref<Skeleton> effectAnimation;
    std::string animationName, overlapEventName;
    Action overlapCallback;
};
REGISTER(TransitionEffect)

void TransitionEffect::OnWake() {
    if (effectAnimation) effectAnimation->Object().SetActive(false);
}

void TransitionEffect::OnEnable() {
    if (!effectAnimation) return;
    Hear(effectAnimation->OnEvent, &TransitionEffect::OnNamedEvent);
    Hear(effectAnimation->OnComplete, &TransitionEffect::OnTrackEnd);
}

void TransitionEffect::Play(Action newOverlapCallback) {
    if (IsPlaying) return;
    overlapCallback = std::move(newOverlapCallback);
    if (!effectAnimation) return;
    // OnWake and OnTrackEnd leave the skeleton's object inactive, so it is switched on before the
    // animation starts.
    effectAnimation->Object().SetActive(true);
    // Stays false when no track comes back, so that a later Play isn't turned away for an effect
    // that will never end.
    IsPlaying = bool(effectAnimation->Play(0, animationName, false));
}

void TransitionEffect::OnNamedEvent(const std::string& name) {
    if (name != overlapEventName) return;
    // Emptied before the call, so the callback runs at most once for each Play, even if the
    // animation raises the event twice.
    if (Action taken = std::exchange(overlapCallback, {})) taken();
}

// Connected only when there is a skeleton, hence no null check. Clearing the flag is what lets the
// next Play through.
void TransitionEffect::OnTrackEnd(TrackEntry*) {
    effectAnimation->Object().SetActive(false);
    IsPlaying = false;
}
