#pragma once
// Follows one finger from touch to release, whatever other fingers do, and reports its movements. Also
// reports arrow keys, and touches with four fingers.

#include "engine/input/Input.h"
#include "utils/SingletonSceneBehaviour.h"

struct TouchInfo {
    enum TouchMoveDirection { UP, RIGHT, DOWN, LEFT, OTHER };
    static inline float StationaryDelta = 0;            // a shorter move has no direction
    static constexpr float MaxSnapDelta = 0.70710677f;  // the sine of 45 degrees

    int id = 0;
    TouchPhase phase = TouchPhase::Began;
    Vector2 delta{0};  // from the new place to the old one
    Vector2 position{0}, previousPosition{0}, startPosition{0};

    void UpdatePosition(Vector2 newPosition);
    bool IsTap() const;  // the finger has hardly moved since it touched the screen
    bool IsStationary() const { return IsTap(); }
    TouchMoveDirection GetTouchMoveDirection() const;  // of the movement since the last frame
};

class TouchManager : public SingletonSceneBehaviour<TouchManager> {
public:
    FIELDS(TouchManager, SingletonSceneBehaviour<TouchManager>, touchStationaryDelta)

    static Event<const TouchInfo&> TouchBeganEvent, TouchEndedEvent, TouchMoveEvent, TouchHoldEvent;
    static Event<> MoveRightEvent, MoveLeftEvent, MoveUpEvent, MoveDownEvent;  // the arrow keys
    static Event<> QuadraTouchEvent;                                           // four fingers at once

    void UpdateTouches();  // once a frame, unless the game is paused
    static void BlockInput(bool isBlocked);
    void OnStart() override { TouchInfo::StationaryDelta = touchStationaryDelta; }

private:
    void End();
    void UpdateFourFingers();
    void UpdateKeys();

    float touchStationaryDelta = 0;  // pixels
    bool quadraTouchFired = false;

    std::optional<TouchInfo> mainTouchInfo;
    static inline bool isBlocked = false;
};
