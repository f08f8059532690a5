#pragma once
// A skeleton animation that covers the screen during a transition.

#include "engine/skeleton/Skeleton.h"

ENUM(TransitionEffectType, None = 0, ZombiesSlime = 1)

class TransitionEffect : public Component {
public:
    using Action = std::function<void()>;
    FIELDS(TransitionEffect, Component, effectType, effectAnimation, animationName, overlapEventName)
    TransitionEffectType EffectType() const { return effectType; }
    bool IsPlaying = false;
    void Play(Action newOverlapCallback);  // calls back when the screen is covered; ignored while playing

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
