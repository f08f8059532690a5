/*
 * Draws an interface piece in one of two ways. A piece without four slice margins, or at its own
 * size, is scaled as a whole by its matrix; otherwise its vertices are moved one by one through
 * two NineSliceAxis maps, and the matrix only places the result. Both ways put the shadows down
 * first, so that the piece covers them.
 */
#include "engine/render/UiArt.h"

#include "engine/core/Text.h"

namespace {

// Nine-slice scaling along one axis: the margins at both ends keep their size if there is enough room, and
// what lies between them is stretched.
struct NineSliceAxis {
    float from, length, wanted, low, high;
    float operator()(float at) const {
        // If the margins don't fit, they shrink together: with low and high 20 and 20 wanted,
        // `room` is 0.5, the margins take 10 each and the middle gets 0.
        const float v = at - from, room = std::min(1.f, wanted / std::max(low + high, 1.f));
        if (v <= low) return v * room;
        if (v >= length - high) return wanted - (length - v) * room;
        // The tests above leave only low < v < length - high, so the divisor is above 0. With
        // length 100, margins of 20 and 200 wanted, v = 50 gives 20 + 30 * 160 / 60 = 100.
        return low * room + (v - low) * (wanted - (low + high) * room) / (length - low - high);
    }
};

// The three shadows: their distance below the piece, and their opacity.
constexpr std::pair<float, float> SHADOWS[] = {{12.f, 0.07f}, {7.f, 0.13f}, {3.f, 0.2f}};

// The length of the matrix's y axis is its vertical scale, so the distance grows with the drawing.
Matrix4 Below(const Matrix4& place, float distance) {
    return Moved(place, {0, -distance * Length(Vector2(place[1]))});
}

}  // namespace

void UiArt::Shadow(DrawList& list, const Art& art, int part, const Matrix4& place, float lift, float alpha) {
    // From the farthest and faintest to the nearest and strongest, which ends up on top.
    for (auto [distance, strength] : SHADOWS)
        list.Silhouette(art, part, Below(place, distance * lift), SHADOW_INK.WithAlpha(strength * alpha));
}

void UiArt::Draw(DrawList& list, const Art& piece, const Matrix4& middle, Vector2 size, Color tint,
                 float fill) {
    if (fill <= 0 || size.x <= 0 || size.y <= 0) return;
    const Rect bounds = piece.Bounds();
    // The corner is taken from the full width, before `fill` reduces it. At width 200 and fill
    // 0.25, the piece reaches from -100 to -50.
    const Vector2 own = bounds.Size(), corner = size * -0.5f;
    size.x *= fill;
    const float lift = float(ParseNumber(piece.Data("shadow")));
    const std::vector<std::string> slices = Split(piece.Data("slice"), ' ', false);

    if (slices.size() != 4 || size == own) {
        Vector2 scale = size / own, origin = corner - bounds.min * scale;
        Matrix4 place =
            middle * Matrix4({scale.x, 0, 0, 0}, {0, scale.y, 0, 0}, {0, 0, 1, 0}, {origin, 0, 1});
        // Keeps the shadows at the same distance, however large the piece is drawn.
        if (lift > 0) Shadow(list, piece, 0, place, lift / scale.y, tint.a);
        return list.PartWithChildren(piece, 0, place, tint);
    }

    auto margin = [&](int i) { return float(ParseNumber(slices[std::size_t(i)])); };  // left top right bottom
    const NineSliceAxis across{bounds.min.x, own.x, size.x, margin(0), margin(2)};
    // The list has top before bottom, but y points up, so the bottom margin is the low end.
    const NineSliceAxis up{bounds.min.y, own.y, size.y, margin(3), margin(1)};
    const Matrix4 place = Matrix4(middle) * Matrix4({1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {corner, 0, 1});
    std::vector<ArtVertex> corners;
    if (lift > 0) {
        const Art::Silhouette& shape = piece.SilhouetteOf(0);
        // The outline goes through the same two maps as the piece, so the shadow keeps its shape.
        // The opacity comes later, with the tint, so one set of corners serves all three shadows.
        for (Vector2 p : shape.points) corners.push_back({{across(p.x), up(p.y)}, PackColor(SHADOW_INK)});
        for (auto [distance, strength] : SHADOWS)
            list.Triangles(corners, shape.indices, Below(place, distance * lift),
                           Color{1, 1, 1, strength * tint.a});
        corners.clear();
    }
    for (const ArtVertex& vertex : piece.Vertices())
        corners.push_back({{across(vertex.position.x), up(vertex.position.y)}, vertex.color});
    list.Triangles(corners, piece.Indices(), place, tint);
}
