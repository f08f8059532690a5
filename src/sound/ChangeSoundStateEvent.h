#pragma once
// Mutes or unmutes all sound, for parts of the game that don't know the sound service:
// EventDispatcher::Dispatch(ChangeSoundStateEvent(true, "AdvertisingManager"));

#include "framework/events/EventAggregator.h"

class ChangeSoundStateEvent : public IEvent {
public:
    ChangeSoundStateEvent(bool isMuted, std::string reason) : isMuted(isMuted), reason(std::move(reason)) {}
    bool IsMuted() const { return isMuted; }
    const std::string& Reason() const { return reason; }

private:
    bool isMuted;
    std::string reason;
};
