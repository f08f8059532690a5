// Stands in for parts of the engine that are still being built. A part's own functions replace these as soon
// as they exist.

#include "engine/render/Device.h"
#include "engine/render/Piece.h"
#include "engine/render/Renderer.h"
#include "engine/render/Text.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Widgets.h"

#define ABSENT __attribute__((weak))

namespace Device {
ABSENT bool Start(int, int, bool, void*) {
    return false;
}
ABSENT void Resize(int, int) {}
ABSENT void DrawFrame() {}
ABSENT bool SavePicture(const std::string&) {
    return false;
}
ABSENT void Stop() {}
}  // namespace Device

ABSENT Ref<Camera> Camera::Main() {
    return {};
}

namespace Ui {
ABSENT void DispatchTouches() {}
ABSENT bool Press(std::string_view, std::string& why) {
    why = "there is no canvas";
    return false;
}
ABSENT Json Dump() {
    return Json::array();
}
}  // namespace Ui

namespace Pieces {
ABSENT void Draw(DrawList&, const Art&, const Matrix4&, Vector2, Color, float) {}
}  // namespace Pieces

namespace Writing {
ABSENT float Width(std::string_view, const TextStyle&) {
    return 0;
}
ABSENT TextLayout Set(std::string_view, const TextStyle&, float) {
    return {};
}
ABSENT void Draw(DrawList&, const TextLayout&, const TextStyle&, const Matrix4&, float) {}
}  // namespace Writing

namespace Layouts {
ABSENT Color Ink(std::string_view) {
    return {};
}
}  // namespace Layouts
