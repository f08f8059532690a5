#pragma once
// Shows and hides the developer buttons (see engine/ui/DebugGui.h). While they are shown, OnDebugGUI is
// raised in every frame, and its handlers draw them. With --debug they are shown from the start. A right
// click, four fingers, or five quick clicks in the top left corner hide them and show them again. Release
// builds have none.

#include "utils/BuildInfo.h"
#include "utils/SingletonSceneBehaviour.h"

class CustomGUI : public SingletonSceneBehaviour<CustomGUI> {
public:
    FIELDS(CustomGUI, SingletonSceneBehaviour<CustomGUI>, shouldStopTouches, clicksCount, secondsForClicks,
           clicksRectMinRelativePosition, clicksRectMaxRelativePosition)
    static Event<> OnDebugGUI;

    void OnFrame() override;
    void OnDebugGui() override {
        if (BuildInfo::IsDebugBuild() && needShowDebugGui) OnDebugGUI();
    }

private:
    bool IsMultipleClicksSwitchAvailable();

    bool needShowDebugGui = true;
    bool needShowDebugSwitch = false;  // the current gesture has already toggled the buttons
    bool shouldStopTouches = false;    // while the buttons are shown, the game gets no input
    int clicksCount = 5;
    float secondsForClicks = 2;
    // The corner for the quick clicks, in fractions of the screen from the bottom left.
    Vector2 clicksRectMinRelativePosition{0, 0.9f}, clicksRectMaxRelativePosition{0.1f, 1};
    std::vector<double> clickTimes;  // real seconds
};
