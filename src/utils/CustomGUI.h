#pragma once
// The developers' layer: tells everybody when developer buttons may be drawn (engine/ui/DebugGui.h). With
// --debug it is there from the start; the right mouse button, four fingers or a few quick clicks into the
// corner put it away and bring it back. A release build has none.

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
    bool needShowDebugSwitch = false;  // a gesture that has switched is still being held
    bool shouldStopTouches = false;    // what it lies over gets no input
    int clicksCount = 5;
    float secondsForClicks = 2;
    // Where they count, as shares of the screen from the bottom left.
    Vector2 clicksRectMinRelativePosition{0, 0.9f}, clicksRectMaxRelativePosition{0.1f, 1};
    std::vector<double> clickTimes;  // real seconds
};
