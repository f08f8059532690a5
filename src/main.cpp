#include "engine/host/Host.h"

int main(int argc, char** argv) {
    Host::Game game;
    game.name = "Kestrev";
    game.version = KESTREV_VERSION;
    return Host::Run(argc, argv, game);
}
