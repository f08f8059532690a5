#pragma once
// Fingers, the mouse and keys, as they are in this frame. Positions are virtual pixels (1080 high) from the
// bottom left. The mouse is finger 0. Nothing gets lost between frames: a finger that began, moved and ended
// since the last one does so in frames of its own.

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
const std::vector<Touch>& Touches();
Vector2 PointerPosition();
bool IsPointerDown();  // pressed in this frame
bool IsPointerHeld();
bool IsPointerUp();                    // released in this frame
bool IsKeyDown(std::string_view key);  // "Escape", "Space", "A", "Left", "MouseRight", "WheelUp"
bool IsKeyHeld(std::string_view key);
bool IsMouse();  // hints may speak of clicks, and buttons rise under it

// From the host, a script or a test; seen from the next frame on.
void SendTouch(int finger, TouchPhase phase, Vector2 position);
void SendHover(Vector2 position);  // the mouse moves without a button
void SendKey(std::string_view key, bool down);
void SetIsMouse(bool mouse);
void CancelTouches();  // the window was hidden: nobody will tell of the releases
bool HasPending();     // something was sent that no frame has seen

void Sample();  // begins a frame
// For what lies above the game. The game sees no more of this finger until it is lifted; what it had seen
// begin is cancelled.
void TakeFinger(int finger);
const std::vector<Touch>& TakenTouches();
void TakeKeys();  // the game sees no key in this frame
void Clear();
}  // namespace Input
