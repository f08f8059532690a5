/*
 * Appends points to rings, with just enough segments to keep within the tolerance at the drawing's
 * scale. AddBezier and AddArc start at the ring's last point, so the ring must not be empty. They
 * add the end point as given, not as calculated, so that rounding leaves no gap before the next
 * curve.
 */
#include "engine/render/SvgCurves.h"

constexpr float FLATNESS_TOLERANCE = 0.15f;  // how far a line segment may lie off its curve, in the drawing

static int SegmentCount(float radius, float angle, float scale) {
    constexpr float LARGEST = 10'000;  // larger curves get no more segments; acos() would return 0
    float r = std::clamp(radius * scale, FLATNESS_TOLERANCE * 2, LARGEST);
    // The angle whose chord lies exactly the tolerance away from the arc. A radius of 15 gives 2 *
    // acos(0.99) = 0.283, so a full circle gets 23 segments.
    float step = 2 * std::acos(1 - FLATNESS_TOLERANCE / r);
    return std::max(1, int(std::ceil(std::abs(angle) / step)));
}

Ring MakeEllipse(Vector2 center, Vector2 r, float scale) {
    if (r.x <= 0 || r.y <= 0) return {};
    int count = std::max(6, SegmentCount(std::max(r.x, r.y), 2 * PI, scale));
    Ring ring;
    ring.reserve(std::size_t(count));
    for (int i = 0; i < count; ++i) ring.push_back(center + r * Direction(360.f * float(i) / float(count)));
    return ring;
}

void AddBezier(Ring& ring, Vector2 b, Vector2 c, Vector2 to, float scale) {
    Vector2 a = ring.back();
    // Measures how unevenly the control points are spaced, which limits the distance between curve
    // and chords. A bend of 19 gives sqrt(0.75 * 19 / 0.15) = 9.7, so 10 segments; a bend of 0
    // gives one.
    float bend = std::max(Length(a - 2.f * b + c), Length(b - 2.f * c + to)) * scale;
    int count = std::max(1, int(std::ceil(std::sqrt(0.75f * bend / FLATNESS_TOLERANCE))));
    for (int i = 1; i < count; ++i) {
        float t = float(i) / float(count), s = 1 - t;
        ring.push_back(s * s * s * a + 3 * s * s * t * b + 3 * s * t * t * c + t * t * t * to);
    }
    ring.push_back(to);
}

void AddArc(Ring& ring, Vector2 r, float rotation, bool isLarge, bool isClockwise, Vector2 to, float scale) {
    Vector2 from = ring.back();
    r = glm::abs(r);
    if (r.x == 0 || r.y == 0 || from == to) return ring.push_back(to);
    r = glm::max(r, 1e-6f);  // otherwise, the numbers below could be infinite
    Vector2 x = Direction(rotation), y(-x.y, x.x);
    // Half the chord, in a space where the ellipse is a unit circle.
    Vector2 half((from - to) * 0.5f), flat(glm::dot(half, x) / r.x, glm::dot(half, y) / r.y);
    float far = glm::dot(flat, flat);
    if (far > 1) r *= std::sqrt(far), flat /= std::sqrt(far), far = 1;  // too small: enlarge the radii
    // Two circles pass through both ends; the flags choose between their centres. The max()
    // absorbs rounding errors.
    float k = std::sqrt(std::max(0.f, 1 / far - 1)) * (isLarge == isClockwise ? -1.f : 1.f);
    Vector2 middle(k * flat.y, -k * flat.x);  // centre of the unit circle, from the middle of the chord
    Vector2 a = flat - middle, b = -flat - middle;
    float start = std::atan2(a.y, a.x), sweep = std::atan2(b.y, b.x) - start;
    // The difference can have the wrong direction: from 170 to -170 degrees it is -340, which
    // clockwise becomes 20.
    if (isClockwise && sweep < 0) sweep += 2 * PI;
    if (!isClockwise && sweep > 0) sweep -= 2 * PI;
    Vector2 center = (from + to) * 0.5f + x * (middle.x * r.x) + y * (middle.y * r.y);
    int count = SegmentCount(std::max(r.x, r.y), sweep, scale);
    for (int i = 1; i < count; ++i) {
        float angle = start + sweep * float(i) / float(count);
        ring.push_back(center + x * (std::cos(angle) * r.x) + y * (std::sin(angle) * r.y));
    }
    ring.push_back(to);
}
