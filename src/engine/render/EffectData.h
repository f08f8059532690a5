#pragma once
// assets/effects/effects.json, read once: what an effect throws out and how it flies. The format is told in
// tools/art/effects/format.md.

#include <optional>
#include <string>
#include <vector>

#include "engine/core/Class.h"
#include "engine/render/Art.h"

// Drawn between the two anew for each piece.
struct Range {
    float low = 0, high = 0;
    float Draw() const;  // from the random numbers of looks
};
template <>
struct Value<Range> : PlainValue<Range> {  // one number or two
    static void Read(Range& value, const Json& json, Reader& reader);
    static Json Write(const Range& value);
};

// Width and height over time, straight from key to key.
class SizeCurve {
public:
    Vector2 At(float time) const;

private:
    friend struct Value<SizeCurve>;
    std::vector<Vector3> keys;  // time, width, height
};
template <>
struct Value<SizeCurve> : PlainValue<SizeCurve> {  // [[time, both] or [time, width, height], ...]
    static void Read(SizeCurve& value, const Json& json, Reader& reader);
    static Json Write(const SizeCurve& value);
};

struct EffectText {
    float size = 0;  // 0: there is none
    Color color;
};
template <>
struct Value<EffectText> : PlainValue<EffectText> {  // [size, colour]
    static void Read(EffectText& value, const Json& json, Reader& reader);
    static Json Write(const EffectText& value);
};

struct EffectPart {
    RECORD(EffectPart, name, effect, then, piece, frames, at, rate, time, count, place, area, ring, angle,
           speed, gravity, drag, orbit, flutter, sway, land, turn, spin, scale, aim, stick, shadow, life,
           size, opacity, text)

    std::string name;
    std::string effect, then;        // other effects: played there, and where a piece ends
    std::vector<std::string> piece;  // a bare name is a list of one
    std::vector<Ref<Art>> art;       // of the pieces, loaded when the effect is first asked for
    std::string language;            // of the words on them
    float frames = 0;                // pictures a second; 0: each piece takes one of them at random

    float at = 0, rate = 0, time = INFINITE;
    Range count{1, 1};
    Vector2 place{0}, area{0};
    Range ring, angle{0, 360}, speed;
    float gravity = 0, drag = 0;
    std::optional<Vector3> orbit;  // width, height, turns a second
    std::optional<float> flutter, sway, land;
    Range turn, spin, scale{1, 1};
    bool aim = false, stick = false, shadow = true, isBehind = false;
    std::optional<Range> life;
    SizeCurve size, opacity;
    EffectText text;

    // Thrown forwards, and not up, down or all around.
    bool IsDirected() const { return std::abs(angle.low + angle.high) < 1; }
};

namespace Effects {
// The parts of an effect, back to front. Null, and logged once, when there is none of that name.
const std::vector<EffectPart>* Find(std::string_view name);
std::vector<std::string> Names();
// With "chinese", the piece NAME_chinese is shown where it exists.
void SetLanguage(std::string name);
}  // namespace Effects
