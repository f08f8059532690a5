/*
 * Collects input events in queues and turns them into a picture that holds for one frame. The Send
 * functions for touches and keys append to the queues; Sample() drops the touches that ended in
 * the previous frame, applies as many events as one frame can show, and leaves the rest queued in
 * order. The queries read the lists that Sample() has filled, so their answers change within a
 * frame only through CaptureFinger(), ConsumeKeys() or Clear(). The mouse flag is not queued and
 * changes at once.
 */
#include "engine/input/Input.h"

#include <algorithm>
#include <set>
#include <string>

namespace {

struct QueuedKey {
    std::string key;
    bool isDown;
};

std::vector<Touch> touches, captured;  // of this frame; `captured`: hidden from the game by panels above it
std::vector<Touch> queuedTouches;      // not processed yet
std::vector<QueuedKey> queuedKeys;
std::set<std::string, std::less<>> heldKeys, pressedKeys;
Vector2 pointer{0}, sentPointer{0};
bool isMouse = true;

bool IsOver(const Touch& touch) {
    return touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled;
}

Touch* Find(std::vector<Touch>& list, int finger) {
    auto found = std::find_if(list.begin(), list.end(), [&](const Touch& t) { return t.finger == finger; });
    return found == list.end() ? nullptr : &*found;
}

// Prepares a list for a new frame: removes touches that have ended, and sets the others to Stationary.
void PrepareForFrame(std::vector<Touch>& list) {
    std::erase_if(list, IsOver);
    for (Touch& touch : list) touch.phase = TouchPhase::Stationary;
}

// Applies a queued touch event to this frame. Returns false if it has to wait for the next frame.
bool Accept(const Touch& sent) {
    // Events of a captured finger go to its entry in `captured`. The game sees that finger again
    // only when it is lifted and touches anew.
    Touch* touch = Find(captured, sent.finger);
    if (!touch) touch = Find(touches, sent.finger);

    if (!touch) {
        if (sent.phase == TouchPhase::Began) touches.push_back(sent);
        return true;  // any other phase is ignored, as the finger isn't down
    }
    if (sent.phase == TouchPhase::Began && !IsOver(*touch)) return true;
    bool isMove = sent.phase == TouchPhase::Moved || sent.phase == TouchPhase::Stationary;
    // A touch takes one change per frame, except that successive moves merge. Began, Moved, Moved,
    // Ended sent together take three frames: Began, then Moved at the last position, then Ended.
    if (touch->phase != TouchPhase::Stationary && !(touch->phase == TouchPhase::Moved && isMove))
        return false;
    if (isMove && touch->position == sent.position) return true;
    *touch = sent;
    return true;
}

bool HasPointer(TouchPhase phase) {
    const Touch* touch = Find(touches, 0);
    return touch && touch->phase == phase;
}

}  // namespace

const std::vector<Touch>& Input::Touches() {
    return touches;
}
const std::vector<Touch>& Input::CapturedTouches() {
    return captured;
}
Vector2 Input::PointerPosition() {
    return pointer;
}
bool Input::WasPointerPressed() {
    return HasPointer(TouchPhase::Began);
}
bool Input::IsPointerHeld() {
    const Touch* touch = Find(touches, 0);
    return touch && !IsOver(*touch);
}
bool Input::WasPointerReleased() {
    return HasPointer(TouchPhase::Ended);
}
bool Input::WasKeyPressed(std::string_view key) {
    return pressedKeys.find(key) != pressedKeys.end();
}
bool Input::IsKeyHeld(std::string_view key) {
    return heldKeys.find(key) != heldKeys.end();
}
bool Input::IsMouse() {
    return isMouse;
}

void Input::SendTouch(int finger, TouchPhase phase, Vector2 position) {
    queuedTouches.push_back({finger, phase, position});
    if (finger == 0) sentPointer = position;
}
void Input::SendHover(Vector2 position) {
    sentPointer = position;
}
void Input::SendKey(std::string_view key, bool down) {
    queuedKeys.push_back({std::string(key), down});
}
void Input::SetIsMouse(bool mouse) {
    isMouse = mouse;
}
void Input::CancelTouches() {
    // Copied first, because SendTouch() appends to queuedTouches, which must not grow while it is
    // being read. A finger may be listed twice; Accept() drops the surplus cancellation once the
    // touch is gone.
    std::vector<Touch> known;
    for (const auto* list : {&touches, &captured, &queuedTouches})
        known.insert(known.end(), list->begin(), list->end());
    for (const Touch& touch : known) SendTouch(touch.finger, TouchPhase::Cancelled, touch.position);
}
bool Input::HasPending() {
    return !queuedTouches.empty() || !queuedKeys.empty();
}

void Input::Sample() {
    PrepareForFrame(touches);
    PrepareForFrame(captured);
    std::set<int> waitingFingers;  // their later touches must wait, too
    std::erase_if(queuedTouches, [&](const Touch& sent) {
        if (!waitingFingers.contains(sent.finger) && Accept(sent)) return true;
        // Keeps the order per finger. With Began, Ended, Began in the queue, the second Began
        // would otherwise be dropped as a repetition of the first, and the new touch lost.
        waitingFingers.insert(sent.finger);
        return false;
    });

    pressedKeys.clear();
    std::erase_if(queuedKeys, [&](const QueuedKey& sent) {
        // If the key was pressed in this frame, its release waits for the next one.
        if (pressedKeys.contains(sent.key)) return false;
        // A repeated "down" of a held key is not a new press, as the insertion fails.
        if (!sent.isDown)
            heldKeys.erase(sent.key);
        else if (heldKeys.insert(sent.key).second)
            pressedKeys.insert(sent.key);
        return true;
    });

    // The touch comes first, since sentPointer may already hold the position of an event that
    // still waits.
    const Touch* first = Find(touches, 0);
    pointer = first ? first->position : sentPointer;
}

void Input::CaptureFinger(int finger) {
    Touch* touch = Find(touches, finger);
    // A cancelled touch may have been captured in this frame already, and would be listed twice.
    if (!touch || touch->phase == TouchPhase::Cancelled) return;
    captured.push_back(*touch);
    if (touch->phase == TouchPhase::Began)
        std::erase_if(touches, [&](const Touch& one) { return one.finger == finger; });
    else
        touch->phase = TouchPhase::Cancelled;
}
void Input::ConsumeKeys() {
    // Held keys stay, so IsKeyHeld() still reports them.
    pressedKeys.clear();
}

void Input::Clear() {
    touches.clear();
    captured.clear();
    queuedTouches.clear();
    queuedKeys.clear();
    heldKeys.clear();
    pressedKeys.clear();
    pointer = sentPointer = Vector2(0);
    isMouse = true;
}
