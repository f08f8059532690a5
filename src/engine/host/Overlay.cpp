#include "engine/host/Overlay.h"

#include <algorithm>
#include <list>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/host/Host.h"
#include "engine/input/Input.h"

namespace {

constexpr double NOTICE_SECONDS = 2.5;
constexpr Vector2 SHEET_SIZE{900, 620}, SHEET_MIDDLE{0, -10};  // from the middle of the screen

struct Panel {
    int number;
    OverlayPanel content;
    double age = 0;
    bool TakesInput() const { return content.kind != "toast"; }
};

std::list<Panel> panels;  // the newest last
int lastNumber = 0;
int heldButton = -1, holdingFinger = -1;

Panel* TopPanel() {
    for (bool takesInput : {true, false})
        for (auto panel = panels.rbegin(); panel != panels.rend(); ++panel)
            if (panel->TakesInput() == takesInput) return &*panel;
    return nullptr;
}

void End(int number, int button) {
    auto panel =
        std::find_if(panels.begin(), panels.end(), [&](const Panel& p) { return p.number == number; });
    if (panel == panels.end()) return;
    Panel ended = std::move(*panel);
    panels.erase(panel);
    heldButton = holdingFinger = -1;
    Clock::Hold(Overlay::StopsGame());
    Host::Report("PanelClosed", {{"title", ended.content.title}, {"button", button}});
    if (ended.content.closed) Guarded("a panel's answer", [&] { ended.content.closed(button); });
}

// The first button is the main one: it stands on the right, and the larger one of two.
Rect PlaceIn(const OverlayPanel& panel, int button) {
    const Vector2 screen = Host::ScreenSize(), middle = screen * 0.5f;
    if (panel.kind == "fullscreen")
        return Rect::Around({screen.x - 198 - 324 * float(button), screen.y - 100}, {300, 124});
    const Vector2 row = middle + SHEET_MIDDLE - Vector2(0, SHEET_SIZE.y / 2 - 118);
    switch (panel.buttons.size()) {
        case 1:
            return Rect::Around(row, {520, 150});
        case 2:
            return button == 0 ? Rect::Around(row + Vector2(136, 0), {520, 150})
                               : Rect::Around(row + Vector2(-276, -4), {250, 124});
        default:
            return Rect::Around(row + Vector2(280 - 280 * float(button), 0), {260, 124});
    }
}

int ButtonAt(Vector2 position) {
    const OverlayPanel* top = Overlay::Top();
    for (int i = 0; top && i < int(top->buttons.size()); ++i)
        if (Overlay::ButtonPlace(i).Contains(position)) return i;
    return -1;
}

}  // namespace

int Overlay::Show(OverlayPanel panel) {
    if (panel.kind == "toast" && panel.seconds <= 0) panel.seconds = NOTICE_SECONDS;
    Host::Report("PanelOpened", {{"kind", panel.kind}, {"title", panel.title}, {"message", panel.message}});
    panels.push_back({++lastNumber, std::move(panel)});
    Clock::Hold(StopsGame());
    return lastNumber;
}

void Overlay::Close(int number) {
    End(number, -1);
}

void Overlay::CloseAll() {
    // Answers may show further panels: those go as well, but not for ever.
    for (int i = 0; i < 100 && !panels.empty(); ++i) End(panels.back().number, -1);
    panels.clear();
    Clock::Hold(false);
}

bool Overlay::IsOpen() {
    return std::any_of(panels.begin(), panels.end(), [](const Panel& panel) { return panel.TakesInput(); });
}

bool Overlay::StopsGame() {
    return std::any_of(panels.begin(), panels.end(),
                       [](const Panel& panel) { return panel.content.kind == "fullscreen"; });
}

const OverlayPanel* Overlay::Top() {
    const Panel* panel = TopPanel();
    return panel ? &panel->content : nullptr;
}

double Overlay::SecondsLeft() {
    const Panel* panel = TopPanel();
    return panel ? std::max(0.0, panel->content.seconds - panel->age) : 0;
}

Rect Overlay::ButtonPlace(int button) {
    const Panel* panel = TopPanel();
    return panel ? PlaceIn(panel->content, button) : Rect::Nothing();
}

bool Overlay::Press(int button) {
    const Panel* panel = TopPanel();
    if (!panel || button < 0 || button >= int(panel->content.buttons.size())) return false;
    if (panel->age < panel->content.buttonsAfter) return false;
    End(panel->number, button);
    return true;
}

void Overlay::Step(double realSeconds) {
    std::vector<int> over;
    for (Panel& panel : panels) {
        panel.age += realSeconds;
        if (panel.content.seconds > 0 && panel.age >= panel.content.seconds) over.push_back(panel.number);
    }
    for (int number : over) End(number, -1);
}

void Overlay::TakeInput() {
    if (!IsOpen()) return;
    for (const Touch& touch : std::vector(Input::Touches())) Input::TakeFinger(touch.finger);
    if (Input::IsKeyDown("Escape") && Top()->canCancel) End(TopPanel()->number, -1);
    Input::TakeKeys();

    for (const Touch& touch : std::vector(Input::TakenTouches())) {
        if (touch.phase == TouchPhase::Began && holdingFinger < 0) {
            heldButton = ButtonAt(touch.position);
            holdingFinger = heldButton < 0 ? -1 : touch.finger;
        } else if (touch.finger == holdingFinger &&
                   (touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled)) {
            int button =
                touch.phase == TouchPhase::Ended && ButtonAt(touch.position) == heldButton ? heldButton : -1;
            heldButton = holdingFinger = -1;
            Press(button);
        }
    }
}
