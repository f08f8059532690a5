/*
 * Keeps the list of open panels and draws them above the game. Show appends a panel, Step ages the
 * panels, and CaptureInput hands fingers and keys to the top one. Presses, keys, timeouts and
 * Close lead to End, which removes the panel, lets game time run again if no other panel takes
 * input, and calls back with the button or -1. Drawing and hit test both take the button places
 * from PlaceIn, so they agree. The y axis points up.
 */
#include "engine/host/Overlay.h"

#include <algorithm>
#include <cmath>
#include <list>

#include "engine/core/Clock.h"
#include "engine/core/Curve.h"
#include "engine/core/Log.h"
#include "engine/host/Host.h"
#include "engine/host/Window.h"
#include "engine/input/Input.h"
#include "engine/render/DrawList.h"
#include "engine/ui/ImmediateDraw.h"

namespace {

constexpr double TOAST_SECONDS = 2.5, FALL_SECONDS = 0.3;
constexpr Vector2 POPUP_SIZE{900, 620}, POPUP_CENTER{0, -10};  // centre: offset from the screen's centre

// Numbers count up and aren't used twice, so a number kept after its panel has ended finds
// nothing.
struct Panel {
    int number;
    OverlayPanel content;
    double age = 0;
    bool TakesInput() const { return content.kind != PanelKind::Toast && content.kind != PanelKind::Banner; }
};

std::list<Panel> panels;  // the newest last
int lastNumber = 0;
// The pressed button of the top panel and the finger on it; both are -1 if there is none.
int heldButton = -1, holdingFinger = -1;

// The newest panel that takes input, else the newest toast or banner. A toast shown after a popup
// thus doesn't take its place.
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
    // Taken out of the list before the callback runs, so that the callback can show or close
    // panels, and IsOpen no longer counts this one.
    Panel ended = std::move(*panel);
    panels.erase(panel);
    heldButton = holdingFinger = -1;
    Clock::SetGameTimeStopped(Overlay::IsOpen());
    Host::Report("PanelClosed", {{"title", ended.content.title}, {"button", button}});
    if (ended.content.closed) TryRun("the callback of a closed panel", [&] { ended.content.closed(button); });
}

// The rectangle of a button. The first one is the main button: it is on the right, and larger if there are
// two.
Rect PlaceIn(const OverlayPanel& panel, int button) {
    const Vector2 screen = Host::ScreenSize(), middle = screen * 0.5f;
    if (panel.kind == PanelKind::Fullscreen)
        return Rect::Around({screen.x - 198 - 324 * float(button), screen.y - 100}, {300, 124});
    // The row lies 620 / 2 - 118 = 192 below the sheet's centre. Two buttons reach from -401 to
    // 396 around the middle, with a gap of 27; three are 280 apart and reach from -410 to 410. The
    // sheet's edges are at -450 and 450.
    const Vector2 row = middle + POPUP_CENTER - Vector2(0, POPUP_SIZE.y / 2 - 118);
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

// ------------------------------------------------------------------------------------------------ drawing

void DrawButtons(DrawList& list, const Panel& panel, Vector2 shift) {
    if (panel.age < panel.content.buttonDelay) return;
    const bool isPopup = panel.content.kind != PanelKind::Fullscreen;
    for (int i = 0; i < int(panel.content.buttons.size()); ++i) {
        const Rect place = PlaceIn(panel.content, i);
        // PlaceIn makes popup buttons 150 or 124 high, and 130 tells them apart. heldButton is an
        // index into the top panel's buttons, so a panel beneath must not show it.
        const bool isLarge = place.Size().y > 130, isHeld = i == heldButton && &panel == TopPanel();
        std::string piece = isLarge ? "button_large_" : "button_medium_";
        piece += isPopup && i == 0 ? "fire" : "slate";
        ImmediateDraw::Piece(list, isHeld ? piece + "_pressed" : piece, place.Center() + shift, place.Size());
        const float sinks = isHeld ? (isLarge ? 11 : 8) : 0;
        ImmediateDraw::Text(list, panel.content.buttons[std::size_t(i)],
                            place.Center() + shift + Vector2(0, 7 - sinks), place.Size().x - 50,
                            isLarge ? 58 : 42, "paper");
    }
}

// A popup: a sheet of paper that drops in on two threads.
void DrawPopup(DrawList& list, const Panel& panel, Vector2 middle) {
    // As fallen goes from 0 to 1, the shift goes from 1000 above the final place to 0. OutBack
    // overshoots 1 on the way, so the sheet dips below its place and comes back.
    const float fallen = Eased(Ease::OutBack, std::min(1.f, float(panel.age / FALL_SECONDS)));
    const Vector2 shift(0, (1 - fallen) * 1000);
    middle += POPUP_CENTER + shift;
    const Vector2 top = middle + Vector2(0, POPUP_SIZE.y / 2);
    // Each thread reaches from 20 below the sheet's top edge to 580 above it. Drawn first, its
    // lower end is covered by the sheet.
    for (float side : {-380.f, 380.f})
        ImmediateDraw::Piece(list, "thread", top + Vector2(side, 280), {4, 600});
    ImmediateDraw::Piece(list, "popup", middle, POPUP_SIZE);
    if (!panel.content.title.empty()) {
        ImmediateDraw::Piece(list, "ribbon_plum", top + Vector2(0, 4), {700, 112});
        ImmediateDraw::Text(list, panel.content.title, top + Vector2(0, 16), 500, 54, "paper");
    }
    const float rise = panel.content.buttons.empty() ? 0 : 70;
    ImmediateDraw::Text(list, panel.content.message, middle + Vector2(0, rise), 780, 48, "slate", 5);
    DrawButtons(list, panel, shift);
}

void DrawFullScreen(DrawList& list, const Panel& panel, Vector2 middle) {
    // A showman dances while the panel is open: one hop per beat, from one foot to the other.
    constexpr double BEAT = 0.5;                             // seconds
    constexpr float STEP = 30, HEIGHT = 26, STRETCHES = 20;  // pixels
    // hop is 0 on each beat and 1 halfway between. step takes four beats for a full swing: 30 at
    // 0.5 s, 0 at 1 s, -30 at 1.5 s.
    const double beats = panel.age / BEAT * PI;
    const float hop = float(std::abs(std::sin(beats))), step = float(std::sin(beats / 2)) * STEP;
    ImmediateDraw::Piece(list, "back_advert", middle);
    // At the top of a hop the figure is 20 taller. Half of that goes downwards, so its centre must
    // rise by 26 + 10 to lift the feet by 26.
    ImmediateDraw::Piece(list, "advert_barker",
                         middle + Vector2(step - 380, hop * (HEIGHT + STRETCHES / 2) - 60),
                         {560 - hop * STRETCHES / 2, 650 + hop * STRETCHES});
    ImmediateDraw::Text(list, panel.content.title, middle + Vector2(400, 236), 700, 40, "gold");
    ImmediateDraw::Text(list, panel.content.message, middle + Vector2(400, 70), 760, 66, "paper", 3);
    if (panel.content.seconds > 0) {
        // Rounded up: 4.2 s left shows as 5, and the last second as 1, not 0.
        const double left = std::ceil(panel.content.seconds - panel.age);
        ImmediateDraw::Piece(list, "plate_slate", middle + Vector2(400, -130), {250, 100});
        ImmediateDraw::Text(list, Format(panel.content.countdown, int(left)), middle + Vector2(420, -130),
                            180, 52, "paper");
        ImmediateDraw::Piece(list, "advert_clock", middle + Vector2(276, -122));
    }
    DrawButtons(list, panel, Vector2(0));
}

void DrawToast(DrawList& list, const Panel& panel, Vector2 middle) {
    constexpr double FADE_SECONDS = 0.2;
    const double left = panel.content.seconds - panel.age;
    // One formula fades in and out: a toast of 2.5 s has alpha 0.5 at age 0.1 and again at 2.4,
    // when 0.1 s is left.
    const float alpha = std::clamp(float(std::min(panel.age, left) / FADE_SECONDS), 0.f, 1.f);
    const std::string& text = panel.content.message.empty() ? panel.content.title : panel.content.message;
    TextStyle style;
    style.size = 38;
    const float width = std::min(1400.f, Typesetter::Width(text, style));
    const Vector2 place(middle.x, 150);
    ImmediateDraw::Piece(list, "plate_slate", place, {width + 90, 92}, alpha);
    ImmediateDraw::Text(list, text, place + Vector2(0, 4), width, 38, "paper", 1, alpha);
}

void DrawBanner(DrawList& list, const Panel& panel) {
    constexpr Vector2 MARGIN{0, 44};
    // Anchor 0 puts the banner at the lower or left margin, 1 at the opposite one. On a screen
    // 1080 high, a banner of 120 has 1080 - 120 - 88 = 872 of room, so 1 places its centre at 44 +
    // 872 + 60 = 976.
    const Vector2 size = panel.content.size, room = Host::ScreenSize() - size - MARGIN * 2.f;
    const Vector2 place = MARGIN + room * panel.content.anchor + size / 2.f;
    ImmediateDraw::Piece(list, "plate_slate", place, size);
    ImmediateDraw::Text(list, panel.content.message, place + Vector2(0, 4), size.x - 90, 48, "paper");
}

}  // namespace

int Overlay::Show(OverlayPanel panel) {
    if (panel.kind == PanelKind::Toast && panel.seconds <= 0) panel.seconds = TOAST_SECONDS;
    // Reported first, because the panel's texts are moved into the list below.
    Host::Report("PanelOpened",
                 {{"kind", ToLower(ToText(panel.kind))}, {"title", panel.title}, {"message", panel.message}});
    panels.push_back({++lastNumber, std::move(panel)});
    Clock::SetGameTimeStopped(IsOpen());
    return lastNumber;
}

void Overlay::Close(int number) {
    End(number, -1);
}

void Overlay::CloseAll() {
    // Callbacks may open further panels, which are closed as well. The limit prevents an endless loop.
    for (int i = 0; i < 100 && !panels.empty(); ++i) End(panels.back().number, -1);
    // Panels that remain after the limit go without a callback.
    panels.clear();
    Clock::SetGameTimeStopped(false);
}

bool Overlay::IsOpen() {
    return std::any_of(panels.begin(), panels.end(), [](const Panel& panel) { return panel.TakesInput(); });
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

// Also refuses a button whose delay isn't over, matching DrawButtons. True means that the panel
// has ended and its callback has been run.
bool Overlay::Press(int button) {
    const Panel* panel = TopPanel();
    if (!panel || button < 0 || button >= int(panel->content.buttons.size())) return false;
    if (panel->age < panel->content.buttonDelay) return false;
    End(panel->number, button);
    return true;
}

void Overlay::Step(double realSeconds) {
    // End changes the list, and a callback may too, so the loop only collects numbers. If an
    // earlier callback has closed one of these panels, End skips it. A panel with seconds 0 stays
    // until it is closed.
    std::vector<int> over;
    for (Panel& panel : panels) {
        panel.age += realSeconds;
        if (panel.content.seconds > 0 && panel.age >= panel.content.seconds) over.push_back(panel.number);
    }
    for (int number : over) End(number, -1);
}

void Overlay::CaptureInput() {
    if (!IsOpen()) return;
    for (const Touch& touch : std::vector(Input::Touches())) Input::CaptureFinger(touch.finger);
    // The panel's own keys come first, so it can give Escape a meaning of its own. Otherwise
    // Escape cancels where that is allowed; on other full-screen panels it presses the main
    // button, which Press refuses during the delay.
    const auto key =
        std::ranges::find_if(Top()->keys, [](const auto& one) { return Input::WasKeyPressed(one.first); });
    if (key != Top()->keys.end()) {
        End(TopPanel()->number, key->second);
    } else if (Input::WasKeyPressed("Escape")) {
        if (Top()->canCancel)
            End(TopPanel()->number, -1);
        else if (Top()->kind == PanelKind::Fullscreen)
            Press(0);
    }
    Input::ConsumeKeys();

    for (const Touch& touch : std::vector(Input::CapturedTouches())) {
        if (touch.phase == TouchPhase::Began && holdingFinger < 0) {
            heldButton = ButtonAt(touch.position);
            holdingFinger = heldButton < 0 ? -1 : touch.finger;
        } else if (touch.finger == holdingFinger &&
                   (touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled)) {
            // A press counts on release, and only over the button where it began. Sliding off or a
            // cancelled touch gives -1, which Press refuses.
            int button =
                touch.phase == TouchPhase::Ended && ButtonAt(touch.position) == heldButton ? heldButton : -1;
            // Cleared here as well, because Press reaches End only if it accepts the button.
            heldButton = holdingFinger = -1;
            Press(button);
        }
    }
}

void Overlay::Draw(DrawList& list) {
    list.View(Matrix4(1));
    list.Clip(Rect::Nothing());
    const Vector2 middle = Host::ScreenSize() * 0.5f;
    // From back to front: banners, then the panels that take input in order of opening, each popup
    // dimming what was drawn before it, then toasts, which stay readable over a popup.
    for (const Panel& panel : panels)
        if (panel.content.kind == PanelKind::Banner) DrawBanner(list, panel);
    for (const Panel& panel : panels) {
        if (panel.content.kind == PanelKind::Fullscreen) {
            DrawFullScreen(list, panel, middle);
        } else if (panel.TakesInput()) {
            ImmediateDraw::Piece(list, "dim", middle, Host::ScreenSize());
            DrawPopup(list, panel, middle);
        }
    }
    for (const Panel& panel : panels)
        if (panel.content.kind == PanelKind::Toast) DrawToast(list, panel, middle);
    if (Window::IsPointerDrawn()) ImmediateDraw::Piece(list, "pointer", Input::PointerPosition());
}
