#include "engine/render/DrawList.h"

std::uint32_t PackColor(const Color& color) {
    auto byte = [](float part) { return std::uint32_t(std::lround(std::clamp(part, 0.f, 1.f) * 255)); };
    return byte(color.r) | byte(color.g) << 8 | byte(color.b) << 16 | byte(color.a) << 24;
}
