/*
 * Checks for the developer gestures in each frame and toggles the buttons once per gesture. If
 * shouldStopTouches is set, it also takes touches and keys away from the game while the buttons
 * are shown.
 */
#include "utils/CustomGUI.h"

#include "engine/core/Clock.h"
#include "engine/host/Host.h"
#include "engine/input/Input.h"
#include "engine/ui/DebugGui.h"

REGISTER(CustomGUI)

Event<> CustomGUI::OnDebugGUI;

bool CustomGUI::IsMultipleClicksSwitchAvailable() {
    const Rect area{clicksRectMinRelativePosition * Host::ScreenSize(),
                    clicksRectMaxRelativePosition * Host::ScreenSize()};
    if (Input::WasPointerPressed() && area.Contains(Input::PointerPosition()))
        clickTimes.push_back(Clock::RealTime());
    // Keeps a sliding window: with the defaults, five clicks within the last two seconds are
    // enough.
    std::erase_if(clickTimes, [&](double time) { return time < Clock::RealTime() - secondsForClicks; });
    return int(clickTimes.size()) >= clicksCount;
}

void CustomGUI::OnFrame() {
    if (!DebugGui::IsOn()) return;
    // The click check comes first because it also records clicks, which || would otherwise skip.
    // Captured touches count too, or four fingers couldn't hide the buttons while touches are
    // stopped.
    const bool isAsked = IsMultipleClicksSwitchAvailable() ||
                         Input::Touches().size() + Input::CapturedTouches().size() == 4 ||
                         Input::WasKeyPressed("MouseRight");
    // Toggles only in the first frame of a gesture, so holding four fingers down doesn't make the
    // buttons flicker.
    if (isAsked && !needShowDebugSwitch) {
        needShowDebugGui = !needShowDebugGui;
        clickTimes.clear();
    }
    needShowDebugSwitch = isAsked;
    if (!needShowDebugGui || !shouldStopTouches) return;
    for (const Touch& touch : std::vector(Input::Touches())) Input::CaptureFinger(touch.finger);
    Input::ConsumeKeys();
}
