/*
 * Keeps an immediate-mode list of buttons and labels, which components fill anew through Button
 * and Label whenever Scene::CallDebugGui runs. CaptureInput tests touches against the list of the
 * last fill and arms a label when its button is released. The next Run moves that label to
 * pressed, and the Button call with the same label returns true. Draw then paints the list.
 */
#include "engine/ui/DebugGui.h"

#include <algorithm>
#include <string>
#include <vector>

#include "engine/host/Host.h"
#include "engine/input/Input.h"
#include "engine/render/DrawList.h"
#include "engine/scene/Scene.h"
#include "engine/ui/ImmediateDraw.h"

namespace {

constexpr float TEXT_SIZE = 28, MARGIN = 10;

struct Shown {
    std::string text;
    Rect place;  // from the bottom left
    bool isButton;
};

std::vector<Shown> shown;    // buttons and labels of the last Run
std::string armed, pressed;  // label of the button to press: in the next Run; in the current one
// A label and not a pointer, because shown is rebuilt while the finger is down.
std::string held;            // label of the button under the finger
int holdingFinger = -1;
bool isSwitchedOn = false;

const Shown* ButtonAt(Vector2 position) {
    for (const Shown& one : shown)
        if (one.isButton && one.place.Contains(position)) return &one;
    return nullptr;
}

}  // namespace

bool DebugGui::IsOn() {
    return isSwitchedOn || Host::HasOption("debug");
}
void DebugGui::SwitchOn() {
    isSwitchedOn = true;
}

bool DebugGui::Button(float x, float y, float width, float height, std::string_view label) {
    // Turns the distance from the top into a height from the bottom: on a screen 1080 high, y 20
    // and height 60 give 1000 to 1060.
    float top = Host::ScreenSize().y - y;
    shown.push_back({std::string(label), {{x, top - height}, {x + width, top}}, true});
    if (pressed.empty() || pressed != label) return false;
    // Used up by the first match, so a second button with this label isn't pressed in the same
    // Run.
    pressed.clear();
    return true;
}

void DebugGui::Label(float x, float y, std::string_view text) {
    TextStyle style;
    style.size = TEXT_SIZE;
    const Vector2 corner(x, Host::ScreenSize().y - y), size(Typesetter::Width(text, style) + 4 * MARGIN, 48);
    shown.push_back({std::string(text), {corner - Vector2(0, size.y), corner + Vector2(size.x, 0)}, false});
}

bool DebugGui::HoldsPointer() {
    return holdingFinger >= 0;
}

bool DebugGui::Press(std::string_view label) {
    shown.clear();
    // Fills the list even while the buttons are off. Outside Run, pressed is empty, so each Button
    // returns false and this call presses nothing.
    Scene::CallDebugGui();
    bool isThere = std::any_of(shown.begin(), shown.end(),
                               [&](const Shown& one) { return one.isButton && one.text == label; });
    if (isThere) armed = label;
    return isThere;
}

void DebugGui::CaptureInput() {
    if (!IsOn()) return;
    // Loops over a copy, so that capturing a finger can't disturb the iteration.
    for (const Touch& touch : std::vector(Input::Touches())) {
        const Shown* button = touch.phase == TouchPhase::Began ? ButtonAt(touch.position) : nullptr;
        if (!button) continue;
        Input::CaptureFinger(touch.finger);
        held = button->text;
        holdingFinger = touch.finger;
    }
    for (const Touch& touch : Input::CapturedTouches()) {
        if (touch.finger != holdingFinger) continue;
        if (touch.phase != TouchPhase::Ended && touch.phase != TouchPhase::Cancelled) continue;
        const Shown* button = ButtonAt(touch.position);
        // Sliding off the button before release, or a cancelled touch, presses nothing.
        if (touch.phase == TouchPhase::Ended && button && button->text == held) armed = held;
        holdingFinger = -1;
    }
}

void DebugGui::Run() {
    if (!IsOn() && armed.empty()) {
        shown.clear();
        return;
    }
    // Taken before the call, so that a label armed during it waits for the next Run.
    pressed = std::exchange(armed, "");
    shown.clear();
    Scene::CallDebugGui();
    pressed.clear();
}

void DebugGui::Draw(DrawList& list) {
    if (!IsOn() || shown.empty()) return;
    list.View(Matrix4(1));
    list.Clip(Rect::Nothing());
    for (const Shown& one : shown) {
        ImmediateDraw::Piece(list, "plate_slate", one.place.Center(), one.place.Size());
        const float width = one.isButton ? one.place.Size().x - 2 * MARGIN : 0;
        ImmediateDraw::Text(list, one.text, one.place.Center(), width, TEXT_SIZE,
                            one.isButton ? "paper" : "gold", 2);
    }
}
