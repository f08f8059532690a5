/*
 * Builds paper shadows out of two flat silhouettes, and packs colours into 32 bits with red in the
 * lowest byte.
 */
#include "engine/render/DrawList.h"

void DrawList::Shadow(const Art& art, int part, const Matrix4& place, float strength, float unit,
                      std::span<const int> without) {
    Shadow(art, part, place, strength, unit, without, IsMirrored(place));
}

void DrawList::Shadow(const Art& art, int part, const Matrix4& place, float strength, float unit,
                      std::span<const int> without, bool isMirrored) {
    Vector2 behind = SHADOW_OFFSET * Vector2(isMirrored ? -unit : unit, unit);
    // Things are drawn from back to front, so the farther, fainter copy must come first.
    Silhouette(art, part, Moved(place, behind * 2.15f), SHADOW_INK.WithAlpha(0.10f * strength), without);
    Silhouette(art, part, Moved(place, behind), SHADOW_INK.WithAlpha(0.17f * strength), without);
}

std::uint32_t PackColor(const Color& color) {
    // Without the clamp, a part above 1 would spill into the next byte. Adding 0.5 rounds: 0.5
    // becomes 128.
    auto byte = [](float part) { return std::uint32_t(std::clamp(part, 0.f, 1.f) * 255 + 0.5f); };
    return byte(color.r) | byte(color.g) << 8 | byte(color.b) << 16 | byte(color.a) << 24;
}
