// Stands in for parts of the engine that are still being built. A part's own functions replace these as soon
// as they exist.

#include "engine/ui/Layout.h"
#include "engine/ui/Widgets.h"

#define ABSENT __attribute__((weak))

namespace Ui {
ABSENT void Draw(DrawList&) {}
ABSENT void DispatchTouches() {}
ABSENT bool Press(std::string_view, std::string& why) {
    why = "there is no canvas";
    return false;
}
ABSENT Json Dump() {
    return Json::array();
}
}  // namespace Ui

namespace Layouts {
ABSENT Color Ink(std::string_view) {
    return {};
}
}  // namespace Layouts
