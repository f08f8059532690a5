#include "utils/CustomGUI.h"

REGISTER(CustomGUI)

Event<> CustomGUI::OnDebugGUI;
