/*
 * Fills in the Host::Game record through which the host starts the game, dumps its state and
 * reports trouble with stored data. Start takes one of two paths: a layout request sets up only a
 * few managers and the viewer, while a normal start instantiates the Game blueprint and leaves the
 * rest to its GameManager. ResetGlobalState clears the clock, input, services and singletons
 * between two games in one process.
 */
#include "flow/Kestrev.h"

#include "engine/core/Clock.h"
#include "engine/host/Overlay.h"
#include "engine/input/Input.h"
#include "engine/render/ArtPreloader.h"
#include "engine/render/Device.h"
#include "engine/scene/Resources.h"
#include "engine/ui/DebugGui.h"
#include "engine/ui/Layout.h"
#include "flow/GameManager.h"
#include "flow/backstage/FatalityCommands.h"
#include "flow/backstage/KestrevDebugMenuScreen.h"
#include "flow/backstage/MatchState.h"
#include "framework/ioc/Services.h"
#include "framework/startup/InitializationQueue.h"
#include "meta/StatisticsManager.h"
#include "ui/ScreenManager.h"
#include "ui/ScreenState.h"
#include "ui/toolkit/LayoutViewer.h"
#include "ui/toolkit/LocalisationManager.h"
#include "utils/CustomGUI.h"
#include "utils/Scheduler.h"
#include "utils/ThreadDispatcher.h"

// For --layout: creates the managers that layouts need, but doesn't start the game.
static void StartForLayout() {
    // Both components have to exist, but stay disabled: GameManager's OnStart would initialise the
    // services and then start the application.
    Scene::Create("GameManager")->Add<GameManager>()->SetEnabled(false);
    Scene::Create("ScreenManager")->Add<ScreenManager>()->SetEnabled(false);
    StatisticsManager::Instance();
    for (const char* manager : {"AudioManager", "LevelsManager", "StagesManager", "AbilitiesManager",
                                "GiftsManager", "TutorialManager"})
        Scene::Instantiate(Resources::Blueprint(std::string("managers/") + manager));
    LayoutViewer::Start();
}

void PreloadArt() {  // in the order in which a new player sees the drawings
    ArtPreloader::Begin({"places/Village", "figures", "weapons", "ui/pieces", "places", "props"});
}

static void Start() {
    ThreadDispatcher::Initialize();
    Scheduler::Instance();  // creates it before another thread can call Instance()
    Device::SetLetterboxColors(Layouts::Ink("plum"), Layouts::Ink("plum_dark"), Layouts::Ink("mustard"));
    // The steps above serve both paths. From here on, a layout run gets no preloaded art, no Game
    // blueprint and no Backstage button.
    if (LayoutViewer::IsRequested()) return StartForLayout();
    if (!Host::IsHeadless()) PreloadArt();
    ReportMatchEvents();
    // The blueprint's GameManager starts everything else: see its OnWake, OnStart and StartApplication.
    Ref<SceneObject> game = Scene::Instantiate(Resources::Blueprint("Game"));
    if (!game->Get<GameManager>()) throw std::runtime_error("blueprints/Game.json has no GameManager");
    CustomGUI::OnDebugGUI.Connect(game, [] {
        if (DebugGui::Button(0, 750, 200, 100, "Backstage")) KestrevDebugMenuScreen::OpenWhenReady();
        // The mode is tested first, so in other modes Button isn't called and ExitToMenu doesn't
        // appear.
        if (GameManager::Instance()->CurrentGameType == GameType::FatalityTest &&
            DebugGui::Button(300, 475, 200, 100, "ExitToMenu"))
            GameManager::Instance()->LeaveMatch();
    });
}

static void Dump(Json& state) {
    DumpScreens(state);
    DumpMatch(state);
}

// `text` is a localisation key, such as "ui.popup.unsaved.text", not the message itself.
static void ShowToast(const std::string& text) {
    OverlayPanel notice;
    notice.kind = PanelKind::Toast;
    notice.message = LocalisationManager::Instance()->GetTextByKey(text);
    notice.seconds = 10;
    Overlay::Show(notice);
}

void ResetGlobalState() {
    Clock::Reset();
    Input::Clear();
    InitializationQueue::Reset();
    Services::Reset();
    ResetSingletons();
}

Host::Game Kestrev() {
    Host::Game game;
    game.name = "Kestrev";
    game.start = Start;
    game.dump = Dump;
    game.onSaveFailed = [] { ShowToast("ui.popup.unsaved.text"); };
    game.onDataDamaged = [] {
        // The count tells how much survived: with 12 matches still recorded, the player reads the
        // "damaged" text; with 0, the "afresh" text.
        const bool isSomethingLeft = StatisticsManager::Instance()->MatchesCount() > 0;
        ShowToast(isSomethingLeft ? "ui.popup.damaged.text" : "ui.popup.afresh.text");
    };
    game.options = {"layout", "language"};
    game.commands = FatalityCommands();
    return game;
}
