#pragma once
// Particle effects: which pieces they emit, and how these fly. Read once from effects/effects.json and
// ui/effects.json in assets/; for the format, see tools/art/effects/format.md.

#include <optional>
#include <string>
#include <vector>

#include "engine/core/Class.h"
#include "engine/render/Art.h"

// A range from which a random value is chosen for each piece.
struct Range {
    float low = 0, high = 0;
    float Choose() const;  // with the cosmetic random generator
};
template <>
struct Value<Range> : PlainValue<Range> {  // in JSON: one number or [low, high]
    static void Read(Range& value, const Json& json, Reader& reader);
    static Json Write(const Range& value);
};

// Scale of width and height over time, interpolated linearly between keys.
class SizeCurve {
public:
    Vector2 At(float time) const;

private:
    friend struct Value<SizeCurve>;
    std::vector<Vector3> keys;  // time, width, height
};
template <>
struct Value<SizeCurve> : PlainValue<SizeCurve> {  // in JSON: [[time, both] or [time, width, height], ...]
    static void Read(SizeCurve& value, const Json& json, Reader& reader);
    static Json Write(const SizeCurve& value);
};

struct EffectText {
    float size = 0;  // 0: no text
    Color color;
};
template <>
struct Value<EffectText> : PlainValue<EffectText> {  // in JSON: [size, colour]
    static void Read(EffectText& value, const Json& json, Reader& reader);
    static Json Write(const EffectText& value);
};

struct EffectPart {
    RECORD(EffectPart, name, effect, then, piece, frames, at, rate, time, count, place, area, ring, angle,
           speed, gravity, drag, orbit, flutter, sway, land, turn, spin, scale, aim, stick, shadow, life,
           size, opacity, text)

    std::string name;
    std::string effect, then;        // `effect` is played instead of pieces; `then` wherever a piece ends
    std::vector<std::string> piece;  // names of its drawings; in JSON, a single one needs no list
    std::vector<Ref<Art>> art;       // these drawings, loaded when the effect is first used
    std::string language;            // in which `art` was loaded, as some pieces have words on them
    float frames = 0;                // drawings per second that a piece shows in turn; 0: one at random

    float at = 0, rate = 0, time = INFINITE;
    Range count{1, 1};
    Vector2 place{0}, area{0};
    Range ring, angle{0, 360}, speed;
    float gravity = 0, drag = 0;
    std::optional<Vector3> orbit;  // horizontal and vertical radius, turns per second
    std::optional<float> flutter, sway, land;
    Range turn, spin, scale{1, 1};
    bool aim = false, stick = false, shadow = true, isBehind = false;
    std::optional<Range> life;
    SizeCurve size, opacity;
    EffectText text;

    // True if its pieces fly forwards, and not up, down or in all directions.
    bool IsDirected() const { return std::abs(angle.low + angle.high) < 1; }
};

namespace Effects {
// Returns the parts of an effect, back to front. If no effect has this name, returns null and logs it once.
const std::vector<EffectPart>* Find(std::string_view name);
std::vector<std::string> Names();
// After SetLanguage("chinese"), the drawing NAME_chinese replaces NAME if it exists.
void SetLanguage(std::string name);
}  // namespace Effects
