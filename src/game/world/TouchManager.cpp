#include "game/world/TouchManager.h"

#include "engine/ui/DebugGui.h"

REGISTER(TouchManager)

Event<const TouchInfo&> TouchManager::TouchBeganEvent, TouchManager::TouchEndedEvent,
    TouchManager::TouchMoveEvent, TouchManager::TouchHoldEvent;

static constexpr float TAP_DISTANCE = 32;

void TouchInfo::UpdatePosition(Vector2 newPosition) {
    previousPosition = position;
    position = newPosition;
    delta = previousPosition - position;
}

bool TouchInfo::IsTap() const {
    return Distance(startPosition, position) < TAP_DISTANCE;
}

void TouchManager::Describe(Class<TouchManager>& c) {
    c.Extends<SingletonSceneBehaviour<TouchManager>>();
}

void TouchManager::BlockInput(bool isNowBlocked) {
    isBlocked = isNowBlocked;
}

void TouchManager::End() {
    TouchInfo ended = *mainTouchInfo;
    mainTouchInfo.reset();
    ended.phase = TouchPhase::Ended;
    TouchEndedEvent(ended);
}

void TouchManager::UpdateTouches() {
    if (isBlocked || DebugGui::HoldsPointer()) return;
    const Touch *own = nullptr, *begun = nullptr;
    for (const Touch& touch : Input::Touches()) {
        if (touch.phase == TouchPhase::Began)
            begun = &touch;
        else if (mainTouchInfo && touch.finger == mainTouchInfo->id)
            own = &touch;
    }
    // The finger may have left while nobody looked.
    if (mainTouchInfo && !own) End();
    if (own) {
        mainTouchInfo->UpdatePosition(own->position);
        mainTouchInfo->phase = own->phase;
        const TouchInfo now = *mainTouchInfo;
        if (own->phase == TouchPhase::Ended)
            End();
        else if (own->phase == TouchPhase::Moved)
            TouchMoveEvent(now);
        else
            TouchHoldEvent(now);
    } else if (begun) {
        TouchInfo info;
        info.id = begun->finger;
        info.position = info.previousPosition = info.startPosition = begun->position;
        mainTouchInfo = info;
        TouchBeganEvent(info);
    }
}
