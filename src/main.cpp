/*
 * Creates the game, sets its version and lets the host run it.
 */
#include "flow/Kestrev.h"

int main(int argc, char** argv) {
    Host::Game game = Kestrev();
    game.version = KESTREV_VERSION;
    return Host::Run(argc, argv, game);
}
