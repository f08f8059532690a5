#include "engine/host/Host.h"
#include "engine/scene/Resources.h"
#include "ui/screens/ScreenState.h"
#include "ui/toolkit/LayoutViewer.h"

static void Start() {
    if (LayoutViewer::IsAskedFor()) return LayoutViewer::Start();
    Scene::Instantiate(Resources::Blueprint("Game"));
}

int main(int argc, char** argv) {
    Host::Game game;
    game.name = "Kestrev";
    game.version = KESTREV_VERSION;
    game.start = Start;
    game.dump = DumpScreens;
    game.options = {"layout", "language"};
    return Host::Run(argc, argv, game);
}
