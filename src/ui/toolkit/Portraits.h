#pragma once
// Shows fighters and their heads in UI elements.

#include "engine/ui/Graphic.h"

class Skeleton;

namespace Portraits {
// Fits art into an image. A head ("figures/RobinHood", "head") fills a round frame, with its hat above the
// rim. A whole figure (no part) stands on the lower edge. Anything else is as large as fits.
void Show(Image& image, const std::string& art, const std::string& part);
// Shows an animated fighter in a skeleton element of a layout.
void Show(Skeleton& puppet, const std::string& figure, const std::string& animation, bool loop = true);
}  // namespace Portraits
