#pragma once
// Tells everybody when developer buttons may be drawn (engine/ui/DebugGui.h).

#include "utils/SingletonSceneBehaviour.h"

class CustomGUI : public SingletonSceneBehaviour<CustomGUI> {
public:
    FIELDS(CustomGUI, SingletonSceneBehaviour<CustomGUI>)
    static Event<> OnDebugGUI;
    void OnDebugGui() override { OnDebugGUI(); }
};
