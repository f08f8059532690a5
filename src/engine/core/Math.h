#pragma once
// Vectors, rotations and colours. x to the right, y up, z into the screen; angles are degrees,
// counter-clockwise.

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <limits>
#include <string_view>

using Vector2 = glm::vec2;
using Vector3 = glm::vec3;
using Vector4 = glm::vec4;
using Quaternion = glm::quat;
using Matrix4 = glm::mat4;

inline constexpr float PI = 3.14159265358979f;
inline constexpr float INFINITE = std::numeric_limits<float>::infinity();

constexpr float ToRadians(float degrees) {
    return degrees * (PI / 180);
}
constexpr float ToDegrees(float radians) {
    return radians * (180 / PI);
}

inline float Length(Vector2 v) {
    return glm::length(v);
}
inline float Length(Vector3 v) {
    return glm::length(v);
}
inline float Distance(Vector2 a, Vector2 b) {
    return glm::distance(a, b);
}
inline float Distance(Vector3 a, Vector3 b) {
    return glm::distance(a, b);
}
inline float SquaredLength(Vector2 v) {
    return glm::dot(v, v);
}
inline float SquaredLength(Vector3 v) {
    return glm::dot(v, v);
}
// The unit vector, or zero for a vector of (almost) no length.
inline Vector3 Normalized(Vector3 v) {
    float length = Length(v);
    return length > 0.00001f ? v / length : Vector3(0);
}
inline Vector2 Normalized(Vector2 v) {
    float length = Length(v);
    return length > 0.00001f ? v / length : Vector2(0);
}
inline Vector2 Flat(Vector3 v) {
    return {v.x, v.y};
}

inline float Lerp(float a, float b, float t) {
    return a + (b - a) * std::clamp(t, 0.f, 1.f);
}
inline Vector3 Lerp(Vector3 a, Vector3 b, float t) {
    return a + (b - a) * std::clamp(t, 0.f, 1.f);
}

inline Vector2 Direction(float degrees) {
    return {std::cos(ToRadians(degrees)), std::sin(ToRadians(degrees))};
}
inline float AngleOf(Vector2 direction) {
    return ToDegrees(std::atan2(direction.y, direction.x));
}
// In [0, 360).
inline float WrapAngle(float degrees) {
    float wrapped = std::fmod(degrees, 360.f);
    if (wrapped < 0) wrapped += 360;
    return wrapped < 360 ? wrapped : 0;  // a tiny negative angle plus 360 is rounded to 360
}
// Returns the difference `to` - `from`, wrapped to [-180, 180).
inline float AngleBetween(float from, float to) {
    return WrapAngle(to - from + 180) - 180;
}

// Rotates about z, then x, then y: the order that content uses.
Quaternion FromEuler(Vector3 degrees);
Vector3 ToEuler(Quaternion rotation);

struct Rect {
    Vector2 min{0}, max{0};
    Vector2 Size() const { return max - min; }
    Vector2 Center() const { return (min + max) * 0.5f; }
    bool Contains(Vector2 p) const { return p.x >= min.x && p.x <= max.x && p.y >= min.y && p.y <= max.y; }
    bool Overlaps(const Rect& o) const {
        return min.x <= o.max.x && max.x >= o.min.x && min.y <= o.max.y && max.y >= o.min.y;
    }
    Vector2 ClosestPoint(Vector2 p) const { return glm::clamp(p, min, max); }
    // Extends the rectangle to contain the point. Start with Nothing().
    void Add(Vector2 p) {
        min = glm::min(min, p);
        max = glm::max(max, p);
    }
    void Add(const Rect& o) {
        if (o.IsNothing()) return;
        Add(o.min);
        Add(o.max);
    }
    bool IsNothing() const { return min.x > max.x; }
    static Rect Nothing() { return {Vector2(INFINITE), Vector2(-INFINITE)}; }
    static Rect Around(Vector2 center, Vector2 size) { return {center - size * 0.5f, center + size * 0.5f}; }
    bool operator==(const Rect&) const = default;
};

struct Color {
    float r = 1, g = 1, b = 1, a = 1;
    Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    Color operator*(const Color& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    bool operator==(const Color&) const = default;
    // "#FF4A1C" or "#FF4A1C80"; white and a logged error otherwise.
    static Color FromHex(std::string_view text);
    // The named colours of assets/ui/inks.json. Content may use the names wherever it gives a colour.
    static const Color* Named(std::string_view name);  // null when there is none
    static void SetNamed(std::string_view name, const Color& color);
    static inline void (*loadNamed)() = nullptr;  // called once, before the first lookup of a name
};
Color Lerp(const Color& a, const Color& b, float t);
