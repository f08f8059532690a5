// tools/import-svg: converts an SVG file to the plain format of the drawings in assets/.

#include <iostream>

#include "engine/host/Files.h"
#include "engine/render/Art.h"

int main(int count, char** arguments) {
    if (count != 3) {
        std::cerr
            << "tools/import-svg FILE.svg assets/weapons/NAME.svg\n"
               "Converts a drawing to plain SVG, so that the game and the programs in tools/ can use it.\n";
        return 2;
    }
    const std::optional<std::string> svg = Files::Read(arguments[1]);
    if (!svg) {
        std::cerr << arguments[1] << " can't be read\n";
        return 1;
    }
    try {
        return Files::WriteAtomically(arguments[2], Art::FromSvg(*svg, arguments[1])->ToSvg()) ? 0 : 1;
    } catch (const ContentError& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
