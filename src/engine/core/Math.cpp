/*
 * Converts between Euler angles and quaternions, reads hex colours and keeps a table of named
 * ones. FromEuler and ToEuler rely on the same rotation order, so change them together. The first
 * lookup of a name runs the loader, if one is set, before it searches the table that SetNamed
 * fills.
 */
#include "engine/core/Math.h"

#include <map>
#include <string>
#include <utility>

#include "engine/core/Log.h"

Quaternion FromEuler(Vector3 degrees) {
    Quaternion z = glm::angleAxis(ToRadians(degrees.z), Vector3(0, 0, 1));
    if (degrees.x == 0 && degrees.y == 0) return z;  // nearly always
    Quaternion x = glm::angleAxis(ToRadians(degrees.x), Vector3(1, 0, 0));
    Quaternion y = glm::angleAxis(ToRadians(degrees.y), Vector3(0, 1, 0));
    // The rightmost factor is applied first, so the product reads in reverse.
    return y * x * z;
}

Vector3 ToEuler(Quaternion rotation) {
    // A pure z rotation stores the sine and cosine of half the angle: z = w = 0.707 gives 2 * 45 =
    // 90 degrees.
    if (rotation.x == 0 && rotation.y == 0)  // nearly always
        return {0, 0, WrapAngle(ToDegrees(2 * std::atan2(rotation.z, rotation.w)))};
    glm::mat3 m = glm::mat3_cast(rotation);  // m[column][row]
    // Never negative, so x comes out between -90 and 90 before wrapping: (120, 0, 0) returns as
    // (60, 180, 180), the same rotation.
    float cosX = std::hypot(m[2][0], m[2][2]);
    Vector3 radians(std::atan2(-m[2][1], cosX), 0, 0);
    if (cosX > 0.00001f) {
        radians.y = std::atan2(m[2][0], m[2][2]);
        radians.z = std::atan2(m[0][1], m[1][1]);
    } else {  // gimbal lock: y and z rotate about the same axis, so z stays 0
        radians.y = std::atan2(-m[0][2], m[0][0]);
    }
    return {WrapAngle(ToDegrees(radians.x)), WrapAngle(ToDegrees(radians.y)),
            WrapAngle(ToDegrees(radians.z))};
}

Color Color::FromHex(std::string_view text) {
    std::uint32_t bytes = 0;
    bool isHex = (text.size() == 7 || text.size() == 9) && text[0] == '#';
    for (std::size_t i = 1; isHex && i < text.size(); ++i) {
        char c = text[i];
        int digit = c >= '0' && c <= '9'   ? c - '0'
                    : c >= 'a' && c <= 'f' ? c - 'a' + 10
                    : c >= 'A' && c <= 'F' ? c - 'A' + 10
                                           : -1;
        isHex = digit >= 0;
        bytes = bytes << 4 | std::uint32_t(digit);
    }
    if (!isHex) {
        Log::Error("\"{}\" isn't a colour: use #RRGGBB or #RRGGBBAA", text);
        return {};
    }
    // Six digits have no alpha, so an opaque one is appended: FF4A1C becomes FF4A1CFF.
    if (text.size() == 7) bytes = bytes << 8 | 0xFF;
    auto part = [&](int shift) { return float(bytes >> shift & 0xFF) / 255; };
    return {part(24), part(16), part(8), part(0)};
}

Color Lerp(const Color& a, const Color& b, float t) {
    return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}

namespace {
std::map<std::string, Color, std::less<>>& NamedColors() {
    static std::map<std::string, Color, std::less<>> colors;
    return colors;
}
}  // namespace

void Color::SetNamed(std::string_view name, const Color& color) {
    // Overwrites an existing colour in place, so pointers from Named stay valid and show the new
    // value.
    NamedColors().insert_or_assign(std::string(name), color);
}

const Color* Color::Named(std::string_view name) {
    // Cleared before the call, so a loader that looks up names doesn't start itself again.
    if (auto load = std::exchange(loadNamed, nullptr)) load();
    auto found = NamedColors().find(name);
    return found == NamedColors().end() ? nullptr : &found->second;
}
