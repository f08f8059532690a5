/*
 * Shows toasts and popups as overlay panels. A popup's buttons are put in a fixed order, and the
 * panel reports the position of the pressed one, which selects the callback. The manager at the
 * end keeps the number of one buttonless popup, so that a later call can close it.
 */
#include "dormant/device/Activity.h"

#include <map>
#include <stdexcept>

#include "engine/host/Overlay.h"

void ZQActivity::ShowToast(const std::string& text) {
    OverlayPanel notice;
    notice.kind = PanelKind::Toast;
    notice.message = text;
    Overlay::Show(std::move(notice));
}

int ZQActivity::ShowPopup(const std::string& title, const std::string& message, bool isCancelable,
                          const std::vector<ZQAndroidButtonOnPopup>& buttons) {
    // The map sorts by ButtonIndex. Given Neutral and Positive, the panel shows Positive at 0 and
    // Neutral at 1, so a press on Neutral arrives as 1, not as 2.
    std::map<ButtonIndex, ZQAndroidButtonOnPopup> places;
    for (const ZQAndroidButtonOnPopup& button : buttons) places[button.index] = button;
    OverlayPanel panel;
    panel.title = title;
    panel.message = message;
    panel.canCancel = isCancelable;
    std::vector<std::function<void()>> callbacks;
    for (const auto& [index, button] : places) {
        panel.buttons.push_back(button.label);
        callbacks.push_back(button.clickCallback);
    }
    // Holds copies of the callbacks, as the panel outlives this call. A negative number means that
    // no button was pressed.
    panel.closed = [callbacks](int button) {
        if (button >= 0 && callbacks[std::size_t(button)]) callbacks[std::size_t(button)]();
    };
    return Overlay::Show(std::move(panel));
}

static bool isInitialized = false;
static int shown = 0;

static void Check() {
    if (!isInitialized) throw std::logic_error("ZQSystemPopupManager: You need to Initialize() it first!");
}

void ZQSystemPopupManager::Initialize() {
    isInitialized = true;
}
void ZQSystemPopupManager::ShowPopupWithoutButtons(const std::string& title, const std::string& message) {
    // Closes the previous popup, whose number would otherwise be lost, and also checks for
    // Initialize().
    HidePopupWithoutButtons();
    shown = ZQActivity::ShowPopup(title, message, false);
}
void ZQSystemPopupManager::HidePopupWithoutButtons() {
    Check();
    Overlay::Close(std::exchange(shown, 0));
}
