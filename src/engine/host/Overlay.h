#pragma once
// The device's own panels above the game: a message with buttons, a short notice, a placeholder that counts
// down. While a panel stands, it takes all input and the back key, which presses the button of a full-screen
// one, and game time stands still. Notices and banners leave the game alone.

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
    // Up to three; a press closes the panel, then calls back with its index.
    std::vector<std::string> buttons;
    bool canCancel = false;           // the back key closes it with index -1
    std::map<std::string, int> keys;  // others that close it, and with which index
    double seconds = 0;  // closes by itself then, with index -1; shown as a countdown if fullscreen
    std::string countdown = "{0} s";  // how those are written
    double buttonsAfter = 0;          // seconds until the buttons can be pressed
    Vector2 size{0}, anchor{0};       // of a banner; (0.5, 1): at the top in the middle
    std::function<void(int)> closed;  // exactly once, whatever ends it
};

namespace Overlay {
int Show(OverlayPanel panel);  // its number
void Close(int number);        // calls back with -1
void CloseAll();
bool IsOpen();  // a panel that takes all input

// What a player can read and press: the panel that takes the input, else the newest notice, else null.
const OverlayPanel* Top();
double SecondsLeft();    // of its countdown
bool Press(int button);  // false when it isn't there or can't be pressed yet
Rect ButtonPlace(int button);

// --- For the frame.
void Step(double realSeconds);
void TakeInput();           // right after Input::Sample: what a panel catches, the game doesn't see
void Draw(DrawList& list);  // last of all, in virtual pixels from the bottom left
}  // namespace Overlay
