#pragma once
// Panels that are drawn above the game: popups with buttons, full-screen panels such as ads, short notices
// (toasts) and banners. Popups and full-screen panels take all input and pause the game. The back key presses
// the first button of a full-screen panel.

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/core/Enum.h"
#include "engine/core/Math.h"

class DrawList;

ENUM(PanelKind, Popup = 0, Toast, Fullscreen, Banner)

struct OverlayPanel {
    PanelKind kind = PanelKind::Popup;
    std::string title, message;
    // Up to three. Pressing one closes the panel, then calls `closed` with the button's index.
    std::vector<std::string> buttons;
    bool canCancel = false;           // the back key closes it with index -1
    std::map<std::string, int> keys;  // keys that close it, and the index that each passes to `closed`
    double seconds = 0;  // closes itself after this time, with index -1; full-screen panels show a countdown
    std::string countdown = "{0} s";  // text of the countdown; {0}: seconds left
    double buttonDelay = 0;           // seconds until the buttons can be pressed
    Vector2 size{0}, anchor{0};       // of a banner; (0.5, 1): top centre
    std::function<void(int)> closed;  // called exactly once, however the panel is closed
};

namespace Overlay {
int Show(OverlayPanel panel);  // returns its number, for Close
void Close(int number);        // calls `closed` with -1
void CloseAll();
bool IsOpen();  // true if a panel takes all input

// The panel that takes the input, or else the newest notice or banner, or null.
const OverlayPanel* Top();
double SecondsLeft();    // until the top panel closes by itself
bool Press(int button);  // false when it isn't there or can't be pressed yet
Rect ButtonPlace(int button);

// --- Called every frame.
void Step(double realSeconds);
void CaptureInput();        // right after Input::Sample: the game doesn't see input that a panel takes
void Draw(DrawList& list);  // above all else, in virtual pixels from the bottom left
}  // namespace Overlay
