/*
 * Registers a scene singleton and defines its static event for debug drawing.
 */
#include "game/flow/debug/CustomGUI.h"

REGISTER(CustomGUI)

Event<> CustomGUI::OnDebugGUI;

void CustomGUI::Describe(Class<CustomGUI>& c) {
    c.Extends<SingletonSceneBehaviour<CustomGUI>>();
}
