#pragma once
// Touches, mouse and keys in the current frame. Positions are virtual pixels (1080 high) from the bottom
// left. The mouse is finger 0. No event gets lost: if a finger touches, moves and is lifted between two
// frames, each of these steps gets a frame of its own.

#include <string_view>
#include <vector>

#include "engine/core/Enum.h"
#include "engine/core/Math.h"

ENUM(TouchPhase, Began = 0, Moved = 1, Stationary = 2, Ended = 3, Cancelled = 4)

struct Touch {
    int finger = 0;
    TouchPhase phase = TouchPhase::Began;
    Vector2 position{0};
};

namespace Input {
inline constexpr float TAP_DISTANCE = 32;  // a finger that moves so many pixels drags: it doesn't tap

const std::vector<Touch>& Touches();
Vector2 PointerPosition();
bool WasPointerPressed();  // in this frame
bool IsPointerHeld();
bool WasPointerReleased();                 // in this frame
bool WasKeyPressed(std::string_view key);  // "Escape", "Space", "A", "Left", "MouseRight", "WheelUp"
bool IsKeyHeld(std::string_view key);
bool IsMouse();  // true for a mouse or controller, false for a touch screen

// Input from the host, a script or a test. The game sees it from the next frame on.
void SendTouch(int finger, TouchPhase phase, Vector2 position);
void SendHover(Vector2 position);  // the mouse moves with no button held
void SendKey(std::string_view key, bool down);
void SetIsMouse(bool mouse);
void CancelTouches();  // when the window is minimised, as releases may not be reported
bool HasPending();     // true if some input waits for the next frame

void Sample();  // begins a frame
// For panels above the game: hides a finger from the game until it is lifted. If the game has already seen
// the touch, the game sees it as cancelled.
void CaptureFinger(int finger);
const std::vector<Touch>& CapturedTouches();
void ConsumeKeys();  // the game sees no key in this frame
void Clear();
}  // namespace Input
