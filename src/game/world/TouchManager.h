#pragma once
// The one finger that plays: followed from where it comes down until it leaves, whatever other fingers do.

#include "engine/input/Input.h"
#include "utils/SingletonSceneBehaviour.h"

struct TouchInfo {
    int id = 0;
    TouchPhase phase = TouchPhase::Began;
    Vector2 delta{0};  // from the new place to the old one
    Vector2 position{0}, previousPosition{0}, startPosition{0};

    void UpdatePosition(Vector2 newPosition);
    bool IsTap() const;  // has hardly moved since it came down
    bool IsStationary() const { return IsTap(); }
};

class TouchManager : public SingletonSceneBehaviour<TouchManager> {
public:
    static void Describe(Class<TouchManager>& c);

    static Event<const TouchInfo&> TouchBeganEvent, TouchEndedEvent, TouchMoveEvent, TouchHoldEvent;

    void UpdateTouches();  // once a frame, unless the game is paused
    static void BlockInput(bool isBlocked);

private:
    void End();

    std::optional<TouchInfo> mainTouchInfo;
    static inline bool isBlocked = false;
};
