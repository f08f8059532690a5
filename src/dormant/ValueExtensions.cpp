/*
 * Converts, measures and formats colours, numbers, time spans, grid points and version texts. The
 * functions share no state, except that the random colours draw from CosmeticRandom. Colours are
 * measured on float channels from 0 to 1, in HSL terms. Bad text is handled in two ways:
 * Vector2i::FromText falls back to zero, while ToVersion throws.
 */
#include "dormant/ValueExtensions.h"

#include <cstdio>

#include "utils/StringExtension.h"

template <class... Values>
static std::string Printed(const char* format, Values... values) {
    char text[64];
    std::snprintf(text, sizeof(text), format, values...);
    return text;
}

// -------------------------------------------------------------------------------------------------- colours

static bool IsNear(float a, float b) {
    // The margin is about a millionth of the larger value; tiny keeps it above 0, so that equal
    // values count as near despite the strict comparison, even 0 and 0.
    const float tiny = 8 * std::numeric_limits<float>::denorm_min();
    return std::abs(b - a) < std::max(1e-6f * std::max(std::abs(a), std::abs(b)), tiny);
}

Color ColorExtension::ToColor(Color32 color) {
    return {color.r / 255.f, color.g / 255.f, color.b / 255.f, color.a / 255.f};
}

float ColorExtension::BrightnessOf(const Color& c) {
    return (std::max({c.r, c.g, c.b}) + std::min({c.r, c.g, c.b})) / 2;
}

float ColorExtension::SaturationOf(const Color& c) {
    const float max = std::max({c.r, c.g, c.b}), min = std::min({c.r, c.g, c.b});
    // Also avoids dividing by 0 for black and white, where max equals min.
    if (IsNear(max, min)) return 0;
    // The divisor is the widest range possible at this lightness: (1, 0.5, 0.5) gives 0.5 / (2 -
    // 1.5) = 1.
    return (max - min) / (max + min <= 1 ? max + min : 2 - max - min);
}

float ColorExtension::HueOf(const Color& c) {
    if (IsNear(c.r, c.g) && IsNear(c.g, c.b)) return 0;
    const float max = std::max({c.r, c.g, c.b}), range = max - std::min({c.r, c.g, c.b});
    // The largest channel picks a third of the circle, centred on 0, 2 or 4 sixths, and the other
    // two give the offset from there. Greys have returned above, so range isn't 0.
    const float sixth = max == c.r   ? (c.g - c.b) / range
                        : max == c.g ? (c.b - c.r) / range + 2
                                     : (c.r - c.g) / range + 4;
    // Hues between magenta and red come out negative: (1, 0, 0.5) gives -0.5, so -30 + 360 = 330
    // degrees.
    return sixth < 0 ? sixth * 60 + 360 : sixth * 60;
}

Color ColorExtension::Shift(const Color& c, float shift) {
    const auto shifted = [shift](float channel) { return std::clamp(channel + shift, 0.f, 1.f); };
    return {shifted(c.r), shifted(c.g), shifted(c.b), c.a};
}

Color32 ColorExtension::Shift(Color32 c, std::uint8_t shift) {
    // Adds as int, so that 250 + 10 is capped at 255 and doesn't wrap to 4.
    const auto shifted = [shift](int channel) { return std::uint8_t(std::min(channel + shift, 255)); };
    return {shifted(c.r), shifted(c.g), shifted(c.b), c.a};
}

std::string ColorExtension::ToHex(Color32 c) {
    return Printed("#%02X%02X%02X%02X", c.r, c.g, c.b, c.a);
}

std::string ColorExtension::ToHex(const Color& c) {
    // Rounds halves to the even number.
    const auto whole = [](float channel) {
        return std::uint8_t(std::nearbyint(std::clamp(channel, 0.f, 1.f) * 255));
    };
    return ToHex(Color32{whole(c.r), whole(c.g), whole(c.b), whole(c.a)});
}

Color ColorExtension::RandomColor() {
    return {CosmeticRandom().Number(), CosmeticRandom().Number(), CosmeticRandom().Number(), 1};
}

std::uint32_t Color32Extension::ToUInt(Color32 c) {
    // Widened first, since an alpha of 128 or more shifted as an int would reach the sign bit. Red
    // 1, green 2, blue 3 and alpha 255 give 0xFF010203.
    return std::uint32_t(c.a) << 24 | std::uint32_t(c.r) << 16 | std::uint32_t(c.g) << 8 | c.b;
}

Color32 Color32Extension::ToColor32(std::uint32_t packed) {
    return {std::uint8_t(packed >> 16), std::uint8_t(packed >> 8), std::uint8_t(packed),
            std::uint8_t(packed >> 24)};
}

Color32 Color32Extension::RandomColor() {
    const auto channel = [] { return std::uint8_t(CosmeticRandom().Integer(0, 256)); };
    return {channel(), channel(), channel(), 255};
}

// -------------------------------------------------------------------------------------------------- numbers

float NumericExtension::Cut(float value, int tail) {
    const float scale = std::pow(10.f, float(tail));
    // Cuts towards zero: with tail 1, 1.29 gives 1.2 and -1.29 gives -1.2.
    return std::trunc(value * scale) / scale;
}

int IntExtension::RoundInt(int value) {
    // Values up to 10 stay as they are, negative ones too.
    return value <= 10 ? value : int((long(value) + 5) / 10 * 10);
}

std::string FloatExtension::GetShortNumberValue(float value) {
    int thousands = 0;
    // Infinity doesn't shrink by division, so without isfinite the loop wouldn't end. Exactly 1000
    // isn't divided and stays "1000".
    for (; value > 1000 && std::isfinite(value); ++thousands) value /= 1000;
    if (thousands == 0) return Printed("%.0f", std::floor(value));
    // One M stands for two divisions, but an odd count is written in K alone: 1 gives K, 2 gives
    // M, 3 gives KKK, 4 gives MM.
    const std::string suffix = thousands % 2 == 0 ? std::string(std::size_t(thousands / 2), 'M')
                                                  : std::string(std::size_t(thousands), 'K');
    // One decimal place up to 99, none above: 1500 gives "1.5K" and 150000 gives "150K".
    return Printed(value > 99 ? "%.0f" : "%.1f", value) + suffix;
}

// ---------------------------------------------------------------------------------------------------- times

std::string TimeSpanExtension::ToHHMMSS(TimeSpan span) {
    if (span <= TimeSpan()) return "00:00:00";
    return Printed("%02d:%02d:%02d", span.Hours(), span.Minutes(), span.Seconds());
}
std::string TimeSpanExtension::ToHHMM(TimeSpan span) {
    return span <= TimeSpan() ? "00:00" : Printed("%02d:%02d", span.Hours(), span.Minutes());
}
std::string TimeSpanExtension::ToMMSS(TimeSpan span) {
    return span <= TimeSpan() ? "00:00" : Printed("%02d:%02d", span.Minutes(), span.Seconds());
}
std::string TimeSpanExtension::ToTimerString(TimeSpan span) {
    return Printed("%02d:%02d", span.Hours() * 60 + span.Minutes(), span.Seconds());
}
std::string TimeSpanExtension::ToShortTimeString(TimeSpan span) {
    return Printed("%d:%02d:%02d", span.Days() * 24 + span.Hours(), span.Minutes(), span.Seconds());
}

// ----------------------------------------------------------------------------------------------------- grid

const Vector2i Vector2i::zero{0, 0}, Vector2i::one{1, 1}, Vector2i::left{-1, 0}, Vector2i::right{1, 0},
    Vector2i::up{0, 1}, Vector2i::down{0, -1};

Vector2i Vector2i::FromText(std::string_view text) {
    const std::vector<std::string> parts = Split(text, ' ', false);
    if (parts.size() != 2) return {};
    return {StringExtension::ParseInt(parts[0]), StringExtension::ParseInt(parts[1])};
}

// ------------------------------------------------------------------------------------------------- versions

BaseExtension::Version BaseExtension::ToVersion(std::string_view text) {
    const std::vector<std::string> parts = Split(text, '.');
    Version version;
    // Numbers that the text leaves out stay -1: "1.2.3" gives 1, 2, 3, -1.
    version.fill(-1);
    if (parts.size() < 2 || parts.size() > version.size())
        throw std::invalid_argument("a version needs two to four numbers, not \"" + std::string(text) + "\"");
    for (std::size_t i = 0; i < parts.size(); ++i) {
        // The fallback of -1 makes unreadable parts fail the same check as negative ones.
        version[i] = StringExtension::ParseInt(parts[i], -1);
        if (version[i] < 0)
            throw std::invalid_argument("a version must be like 1.2.3, not \"" + std::string(text) + "\"");
    }
    return version;
}
