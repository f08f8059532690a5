/*
 * Offers the Backstage button while the debug GUI is on, and raises OnDebugGUI either way.
 */
#include "flow/backstage/CustomGUI.h"

#include "engine/ui/DebugGui.h"
#include "flow/backstage/KestrevDebugMenuScreen.h"

REGISTER(CustomGUI)

Event<> CustomGUI::OnDebugGUI;

void CustomGUI::OnDebugGui() {
    if (DebugGui::IsOn() && DebugGui::Button(0, 475, 200, 100, "Backstage")) KestrevDebugMenuScreen::Open();
    OnDebugGUI();
}
