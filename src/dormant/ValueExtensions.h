#pragma once
// Helpers for colours, vectors, numbers and time spans. They return new values and don't change their
// arguments.

#include <cmath>
#include <cstdint>
#include <string>

#include "dormant/CollectionExtensions.h"
#include "engine/core/DateTime.h"
#include "engine/core/Math.h"

struct Color32 {  // channels from 0 to 255
    std::uint8_t r = 0, g = 0, b = 0, a = 255;
    bool operator==(const Color32&) const = default;
};

// For Color and Color32.
namespace ColorExtension {

template <class C, class Channel>
C SetR(C color, Channel value) {
    color.r = value;
    return color;
}
template <class C, class Channel>
C SetG(C color, Channel value) {
    color.g = value;
    return color;
}
template <class C, class Channel>
C SetB(C color, Channel value) {
    color.b = value;
    return color;
}
template <class C, class Channel>
C SetA(C color, Channel value) {
    color.a = value;
    return color;
}

Color ToColor(Color32 color);
inline Color ToColor(const Color& color) {
    return color;
}
float BrightnessOf(const Color& color);  // lightness, 0 to 1
float HueOf(const Color& color);         // degrees in [0, 360); 0 for greys
float SaturationOf(const Color& color);
template <class C>
float GetBrightness(const C& color) {
    return BrightnessOf(ToColor(color));
}
template <class C>
float GetHue(const C& color) {
    return HueOf(ToColor(color));
}
template <class C>
float GetSaturation(const C& color) {
    return SaturationOf(ToColor(color));
}

// Adds `shift` to red, green and blue, within the channels' range.
Color Shift(const Color& color, float shift);
Color32 Shift(Color32 color, std::uint8_t shift);
std::string ToHex(Color32 color);  // "#RRGGBBAA"
std::string ToHex(const Color& color);
Color RandomColor();

}  // namespace ColorExtension

namespace Color32Extension {

using namespace ColorExtension;
std::uint32_t ToUInt(Color32 color);  // 0xAARRGGBB
inline std::int32_t ToInt(Color32 color) {
    return std::int32_t(ToUInt(color));
}
Color32 ToColor32(std::uint32_t packed);
Color32 RandomColor();

}  // namespace Color32Extension

// For 2D and 3D vectors. If two are combined, the result has as many dimensions as the first.
namespace VectorExtension {

inline Vector2 ToVector2(Vector3 v) {
    return {v.x, v.y};
}
inline Vector3 ToVector3(Vector2 v) {
    return {v.x, v.y, 0};
}
template <int N, int M>
glm::vec<N, float> Add(glm::vec<N, float> a, const glm::vec<M, float>& b) {
    for (int i = 0; i < std::min(N, M); ++i) a[i] += b[i];
    return a;
}
template <int N, int M>
glm::vec<N, float> Sub(const glm::vec<N, float>& a, const glm::vec<M, float>& b) {
    return Add(a, -b);
}
template <int N, int M>
glm::vec<N, float> Translate(const glm::vec<N, float>& v, const glm::vec<M, float>& offset) {
    return Add(v, offset);
}
inline Vector2 Translate(Vector2 v, float dx, float dy) {
    return v + Vector2(dx, dy);
}
template <int N>
Vector3 Translate(const glm::vec<N, float>& v, float dx, float dy, float dz) {
    return Add(Vector3(dx, dy, dz), v);
}
template <class V>
V SetX(V v, float value) {
    v.x = value;
    return v;
}
template <class V>
V SetY(V v, float value) {
    v.y = value;
    return v;
}
inline Vector3 SetZ(Vector3 v, float value) {
    v.z = value;
    return v;
}
template <class V>
V FlipX(V v) {
    return SetX(v, -v.x);
}
template <class V>
V FlipY(V v) {
    return SetY(v, -v.y);
}
inline Vector3 FlipZ(Vector3 v) {
    return SetZ(v, -v.z);
}
template <int N>  // true if all components differ by less than epsilon
bool CompareTo(const glm::vec<N, float>& a, const glm::vec<N, float>& b, float epsilon) {
    return glm::all(glm::lessThan(glm::abs(a - b), glm::vec<N, float>(epsilon)));
}
template <int N>
glm::vec<N, float> Clamp(glm::vec<N, float> v, float low, float high) {
    for (int i = 0; i < N; ++i) v[i] = NumericExtension::Clamp(v[i], low, high);
    return v;
}

}  // namespace VectorExtension

namespace NumericExtension {
float Cut(float value, int tail);  // cuts off all but `tail` decimal places
inline bool IsOdd(int value) {
    return value & 1;
}
inline bool IsEven(int value) {
    return !IsOdd(value);
}
}  // namespace NumericExtension

namespace IntExtension {
int RoundInt(int value);  // rounds numbers above 10 to the nearest 10: 14 to 10, 15 to 20
}

namespace FloatExtension {
std::string GetShortNumberValue(float value);  // 1500: "1.5K", 2500000: "2.5M", 2500000000: "2.5KKK"
}

// Hours, minutes and seconds with two digits. The first three leave out larger units, and show negative spans
// as 0.
namespace TimeSpanExtension {
std::string ToHHMMSS(TimeSpan span);
std::string ToHHMM(TimeSpan span);
std::string ToMMSS(TimeSpan span);
std::string ToTimerString(TimeSpan span);      // minutes and seconds, "90:00"; leaves out whole days
std::string ToShortTimeString(TimeSpan span);  // hours, minutes and seconds, "26:00:00"
}  // namespace TimeSpanExtension

// A point of a grid.
struct Vector2i {
    std::int32_t x = 0, y = 0;

    static const Vector2i zero, one, left, right, up, down;
    static Vector2i FromText(std::string_view text);  // "3  -4"; 0 for what can't be read
    static int Distance(Vector2i a, Vector2i b) { return std::abs(a.x - b.x) + std::abs(a.y - b.y); }

    Vector3 ConvertToV3() const { return {x, y, 0}; }
    std::string ToString() const { return ToText(x) + "  " + ToText(y); }
    bool operator==(const Vector2i&) const = default;
    Vector2i operator+(Vector2i other) const { return {x + other.x, y + other.y}; }
};
template <>
struct std::hash<Vector2i> {
    std::size_t operator()(Vector2i v) const { return std::size_t(v.x ^ v.y); }
};
