// tools/import-svg: converts an SVG file to the plain format of the drawings in assets/.

#include <filesystem>
#include <iostream>

#include "engine/host/Files.h"
#include "engine/render/Art.h"
#include "engine/scene/Resources.h"
#include "engine/skeleton/Skeleton.h"
#include "engine/skeleton/SkeletonPose.h"

// Moves the origins of a fighter's parts to their joints. Drawing programs set them anywhere.
static void SetJoints(Art& art) {
    const std::string build = art.Data("build");
    const Ref<SkeletonData> data = SkeletonData::Load("animation/skeleton", build);
    if (build.empty() || !data)
        throw ContentError(art.Path() +
                           ": <svg> needs an attribute such as data-build=\"normal\": the build, "
                           "as in the drawing that you copied");
    const SkeletonPose atRest(data, nullptr);
    for (std::size_t i = 0; i < art.Parts().size(); ++i) {
        // This is a copy, so the substitutions below change only which bone is looked up, and the
        // part keeps its own name.
        std::string bone = art.Parts()[i].name;
        if (bone == "back") bone = "body";
        if (bone == "head_front" || bone == "keepsake") bone = "head";
        const int index = data->BoneIndex(bone);
        // A name that matches no bone gives a negative index, and that part keeps its origin. So
        // do parts nested below others, unless they use the head's joint: a "keepsake" is moved
        // whatever its parent is.
        if (index >= 0 && (art.Parts()[i].parent == 0 || bone == "head"))
            art.SetOrigin(int(i), atRest.world[std::size_t(index)].ToMatrix());
    }
}

int main(int count, char** arguments) {
    const bool needsHelp = count == 2 && std::string_view(arguments[1]) == "--help";
    // "--help" gives a count of 2 and so lands here too, but prints to standard output and returns
    // 0 instead of 2.
    if (count != 3) {
        (needsHelp ? std::cout : std::cerr)
            << "tools/import-svg FILE.svg assets/weapons/NAME.svg\n"
               "Converts a drawing to plain SVG, so that the game and the programs in tools/ can use it.\n";
        return needsHelp ? 0 : 2;
    }
    // Starts from the program's resolved path, with symbolic links followed, so assets don't
    // depend on the current directory.
    Resources::SetRoot(std::filesystem::canonical(arguments[0]).parent_path() / "../assets");
    const std::optional<std::string> svg = Files::Read(arguments[1]);
    if (!svg) {
        std::cerr << arguments[1] << " can't be read\n";
        return 1;
    }
    try {
        const std::unique_ptr<Art> art = Art::FromSvg(*svg, arguments[1]);
        // Only a drawing with both parts counts as a fighter. Others keep their origins and need
        // no data-build.
        if (art->Part("head") && art->Part("forearm_l")) SetJoints(*art);
        // The whole text is built before writing starts, so a ContentError leaves an existing
        // output file as it was.
        if (!Files::WriteAtomically(arguments[2], art->ToSvg())) return 1;
        std::cout << "Saved " << arguments[2] << "\n";
        return 0;
    } catch (const ContentError& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
