// Small developer tools. Each has its own object in assets/blueprints/managers/CustomGUI.json.

#include <unistd.h>

#include <fstream>

#include "engine/core/Clock.h"
#include "engine/host/Files.h"
#include "engine/host/Host.h"
#include "engine/host/Preferences.h"
#include "engine/input/Input.h"
#include "engine/render/Device.h"
#include "engine/ui/DebugGui.h"
#include "flow/backstage/GameSettings.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "game/world/Location.h"
#include "utils/CustomDebug.h"
#include "utils/CustomGUI.h"
#include "utils/SingletonSceneBehaviour.h"
#include "utils/TargetSettings.h"

namespace {

// ZQDebugManager and DebugMenu share this row, so their x ranges mustn't overlap; FloorTestHeight
// puts its button one row higher, at 996 - 84 - 16 = 896.
constexpr float BOTTOM_ROW = 996, BUTTON_SIZE = 84;  // pixels

// Shows frames per second, memory use and the game's version.
class ZQDebugManager : public SingletonSceneBehaviour<ZQDebugManager> {
public:
    FIELDS(ZQDebugManager, SingletonSceneBehaviour<ZQDebugManager>)
    void OnEnable() override { Subscribe(CustomGUI::OnDebugGUI, &ZQDebugManager::CustomGUI_OnDebugGUI); }

    void OnFrame() override {
        constexpr double MEASURED = 0.5;  // seconds
        ++frames;
        const double now = Clock::RealTime();
        // Counts frames over at least half a second, then divides by the real time passed: 31
        // frames in 0.516 s show as 60.
        if (now < measureFrom + MEASURED) return;
        framesPerSecond = int(std::lround(frames / (now - measureFrom)));
        frames = 0;
        measureFrom = now;
    }

private:
    void CustomGUI_OnDebugGUI() {
        if (DebugGui::Button(0, BOTTOM_ROW, BUTTON_SIZE, BUTTON_SIZE, "ON/OFF")) isNeedToShow = !isNeedToShow;
        if (!isNeedToShow) return;
        constexpr long MB = 1 << 20;
        long pages = 0, resident = 0;
        // The first two numbers in statm are the total and the resident size, both in pages, hence
        // the page size below. If the file can't be read, both stay 0.
        std::ifstream("/proc/self/statm") >> pages >> resident;
        const long page = sysconf(_SC_PAGESIZE);
        // Multiplies before dividing, so that whole numbers lose less: 25700 pages of 4096 bytes
        // give 100 MB, whereas 4096 / MB alone would be 0.
        DebugGui::Label(BUTTON_SIZE + 16, BOTTOM_ROW + 34,
                        Format("{} FPS   {} MB USED / {} MB FREE   {}", framesPerSecond, resident * page / MB,
                               sysconf(_SC_AVPHYS_PAGES) * page / MB, TargetSettings::VersionName()));
    }

    // The ON/OFF button is drawn even when this is false, or the text couldn't be brought back.
    bool isNeedToShow = true;
    int frames = 0, framesPerSecond = 0;
    double measureFrom = 0;
};
REGISTER(ZQDebugManager)

// Debug buttons, shown if "needshowdebug" is set in assets/GameSettings.csv.
class DebugMenu : public SingletonSceneBehaviour<DebugMenu> {
public:
    FIELDS(DebugMenu, SingletonSceneBehaviour<DebugMenu>)
    void OnEnable() override { Subscribe(CustomGUI::OnDebugGUI, &DebugMenu::CustomGUI_OnDebugGUI); }

private:
    void CustomGUI_OnDebugGUI() {
        if (!GameSettings::NeedShowDebug()) return;
        constexpr float LEFT = 860, WIDTH = 170;
        if (DebugGui::Button(LEFT, BOTTOM_ROW, WIDTH, BUTTON_SIZE, isVisible ? "Hide" : "Show"))
            isVisible = !isVisible;
        if (!isVisible) return;
        if (DebugGui::Button(LEFT + WIDTH + 10, BOTTOM_ROW, WIDTH, BUTTON_SIZE, "RESET PREFS"))
            Preferences::DeleteAll();
        // Destroys the object that holds this menu, Show button included, while Hide just folds
        // the buttons away.
        if (DebugGui::Button(LEFT + 2 * (WIDTH + 10), BOTTOM_ROW, WIDTH, BUTTON_SIZE, "destroy debug"))
            Scene::Destroy(&Object());
    }

    bool isVisible = false;
};
REGISTER(DebugMenu)

// While debug buttons are on, the K key saves a screenshot in the user folder.
class ScreenshotUtility : public Component {
public:
    FIELDS(ScreenshotUtility, Component, prefix)
    void OnFrame() override {
        if (DebugGui::IsOn() && Input::WasKeyPressed("K")) Take();
    }

private:
    void Take() {
        // Draws a frame first, so that ReadFrame has a current picture to read; if that fails,
        // nothing is saved.
        if (!Host::DrawNow()) return;
        const Device::Pixels picture = Device::ReadFrame();
        std::string file;
        do {  // doesn't overwrite earlier screenshots
            // With the prefix menu, a 1920 x 1080 picture becomes menu_1920x1080_0.png. The
            // counter goes up at each try, so later screenshots don't test the same names again.
            file = Format("{}/{}{}x{}_{}.png", Files::UserFolder(), prefix.empty() ? "" : prefix + "_",
                          picture.width, picture.height, counter++);
        } while (Files::Exists(file));
        if (Device::SavePng(picture, file)) CustomDebug::Log("Picture taken: " + file);
    }

    std::string prefix;
    int counter = 0;
};
REGISTER(ScreenshotUtility)

// Draws a vertical line from the pointer to the ground, with its length: for placing objects.
class FloorTestHeight : public Component {
public:
    FIELDS(FloorTestHeight, Component, rend)
    void OnEnable() override { Subscribe(CustomGUI::OnDebugGUI, &FloorTestHeight::CustomGUI_OnDebugGUI); }
    // Removes the line in each frame; the GUI handler sets it again only while the tool is on and
    // a level is there.
    void OnFrame() override { rend->points.clear(); }

private:
    void CustomGUI_OnDebugGUI() {
        const Ref<LevelsManager> levels = LevelsManager::InstanceIfExist();
        const Ref<Level> level = levels ? levels->CurrentLevel() : nullptr;
        if (!level || !level->Location() || !Camera::Main()) return;
        if (DebugGui::Button(0, BOTTOM_ROW - BUTTON_SIZE - 16, 200, BUTTON_SIZE, "Plumb line")) isOn = !isOn;
        if (!isOn) return;
        const Vector2 pointer = Input::PointerPosition();
        const Vector3 place = Camera::Main()->ScreenToWorld(Vector3(pointer, 0));
        const Vector3 floor = level->Location()->GetPositionOnFloor(place.x);
        // Must come before the points are set, as Position() then gives the upper end of the line.
        Object().SetPosition({place.x, place.y, 0});
        rend->points = {Position(), floor};
        // The pointer's y counts from the bottom, the label's from the top: on a screen 1080 high,
        // y 300 gives 1080 - 300 - 60 = 720, which is 60 above the pointer. The height is negative
        // below the floor.
        DebugGui::Label(pointer.x + 20, Host::ScreenSize().y - pointer.y - 60,
                        Format("x {}   height {}", std::lround(place.x), std::lround(place.y - floor.y)));
    }

    Ref<LineRenderer> rend;
    bool isOn = false;
};
REGISTER(FloorTestHeight)

}  // namespace
