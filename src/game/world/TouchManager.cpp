/*
 * Turns the touches of a frame into events about one main finger. UpdateTouches drives it all: it
 * reports four fingers and arrow keys, looks for the main finger, then updates, ends or replaces
 * it. mainTouchInfo carries the finger from frame to frame and is empty while none is followed.
 */
#include "game/world/TouchManager.h"

#include "engine/ui/DebugGui.h"

REGISTER(TouchManager)

Event<const TouchInfo&> TouchManager::TouchBeganEvent, TouchManager::TouchEndedEvent,
    TouchManager::TouchMoveEvent, TouchManager::TouchHoldEvent;
Event<> TouchManager::MoveRightEvent, TouchManager::MoveLeftEvent, TouchManager::MoveUpEvent,
    TouchManager::MoveDownEvent, TouchManager::QuadraTouchEvent;

void TouchInfo::UpdatePosition(Vector2 newPosition) {
    previousPosition = position;
    position = newPosition;
    delta = previousPosition - position;
}

// Measures from the starting point, not along the path, so a finger that went far and came back
// still counts as a tap.
bool TouchInfo::IsTap() const {
    return Distance(startPosition, position) < Input::TAP_DISTANCE;
}

// For a direction of length 1, one part below the sine of 45 degrees means that the other is above
// it, so the larger part decides. A delta of (-3, 0.5) gives a way of about (0.99, -0.16), which
// is RIGHT.
TouchInfo::TouchMoveDirection TouchInfo::GetTouchMoveDirection() const {
    if (Length(delta) < StationaryDelta) return OTHER;
    const Vector2 way = -Normalized(delta), size = glm::abs(way);
    if (size.y + MaxSnapDelta > 1 && size.x < MaxSnapDelta) return way.y < 0 ? DOWN : UP;
    if (size.x + MaxSnapDelta > 1 && size.y < MaxSnapDelta) return way.x < 0 ? LEFT : RIGHT;
    return OTHER;
}

void TouchManager::BlockInput(bool isNowBlocked) {
    isBlocked = isNowBlocked;
}

// Needs a main finger. Clears it before the event, so that the state is settled when handlers run,
// and sends a copy whose phase is Ended even if the finger just vanished from the list.
void TouchManager::End() {
    TouchInfo ended = *mainTouchInfo;
    mainTouchInfo.reset();
    ended.phase = TouchPhase::Ended;
    TouchEndedEvent(ended);
}

// Reports four fingers once. Reports them again only after a touch with another number of fingers.
void TouchManager::UpdateFourFingers() {
    const std::size_t fingers = Input::Touches().size();
    if (fingers != 4) {
        // Finger counts of 4, 0, 4 report once, but 4, 3, 4 report twice.
        quadraTouchFired = quadraTouchFired && fingers == 0;
    } else if (!quadraTouchFired && QuadraTouchEvent.HasSubscribers()) {
        quadraTouchFired = true;
        QuadraTouchEvent();
    }
}

// Reports at most one arrow key per frame.
void TouchManager::UpdateKeys() {
    if (Input::WasKeyPressed("Up"))
        MoveUpEvent();
    else if (Input::WasKeyPressed("Down"))
        MoveDownEvent();
    else if (Input::WasKeyPressed("Left"))
        MoveLeftEvent();
    else if (Input::WasKeyPressed("Right"))
        MoveRightEvent();
}

void TouchManager::UpdateTouches() {
    if (isBlocked || DebugGui::HoldsPointer()) return;
    UpdateFourFingers();
    UpdateKeys();
    // A touch that has just begun is not taken for the main finger even if its id is the same. The
    // old touch is then ended first and the new one begins in the same call.
    const Touch *own = nullptr, *begun = nullptr;
    for (const Touch& touch : Input::Touches()) {
        if (touch.phase == TouchPhase::Began)
            begun = &touch;
        else if (mainTouchInfo && touch.finger == mainTouchInfo->id)
            own = &touch;
    }
    // The finger may have been lifted while touches weren't updated.
    if (mainTouchInfo && !own) End();
    if (own) {
        mainTouchInfo->UpdatePosition(own->position);
        // A cancelled touch is reported as held. It ends in a later call, once its finger is
        // missing from the list.
        mainTouchInfo->phase = own->phase == TouchPhase::Cancelled ? TouchPhase::Stationary : own->phase;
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
