#pragma once
// The cast in the images of the interface.

#include "engine/ui/Graphic.h"

class Skeleton;

namespace Portraits {
// A head ("figures/RobinHood", "head") looks out of the round image, its hat above the rim; of a whole figure
// (no part) the feet stand on the lower edge. Anything else is shown as large as it fits.
void Show(Image& image, const std::string& art, const std::string& part);
// A living fighter in an element that a layout keeps free for one.
void Show(Skeleton& puppet, const std::string& figure, const std::string& animation, bool loop = true);
}  // namespace Portraits
