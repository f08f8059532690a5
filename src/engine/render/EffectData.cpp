/*
 * Reads the effects of two JSON files into one table on first use, and hands out the parts of an
 * effect by name. The Value specialisations convert the compact forms of ranges, size curves and
 * texts, while ReadPart expands short forms before the class reader fills in a part. Drawings are
 * not loaded with the table but in Find, so a change of language shows at the next lookup of an
 * effect.
 */
#include "engine/render/EffectData.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/scene/Resources.h"

float Range::Choose() const {
    // Equal ends return at once, so a fixed value takes no random number.
    return low == high ? low : CosmeticRandom().Number(low, high);
}

void Value<Range>::Read(Range& value, const Json& json, Reader& reader) {
    Vector2 ends(0);
    Value<Vector2>::Read(ends, json, reader);  // a single number fills both
    value = {ends.x, ends.y};
}
Json Value<Range>::Write(const Range& value) {
    return Value<Vector2>::Write({value.low, value.high});
}

Vector2 SizeCurve::At(float time) const {
    if (keys.empty()) return Vector2(1);
    // Finds the first key later than `time` and blends towards it from the key before. With the
    // keys (0, 1, 1) and (2, 3, 5), time 0.5 gives t = 0.25 and the size (1.5, 2). Before the
    // first key, t stays at 0.
    for (std::size_t i = 1; i < keys.size(); ++i)
        if (time < keys[i].x) {
            const Vector3 &a = keys[i - 1], &b = keys[i];
            float t = std::max(time - a.x, 0.f) / (b.x - a.x);
            return {a.y + (b.y - a.y) * t, a.z + (b.z - a.z) * t};
        }
    // From the last key onwards the size stays constant, as it does throughout if there is a
    // single key.
    return {keys.back().y, keys.back().z};
}

void Value<SizeCurve>::Read(SizeCurve& value, const Json& json, Reader& reader) {
    std::vector<std::vector<float>> keys;
    Value<std::vector<std::vector<float>>>::Read(keys, json, reader);
    value.keys.clear();
    for (const std::vector<float>& key : keys) {
        if (key.size() < 2 || key.size() > 3)
            return reader.Complain("each key must be [time, size] or [time, width, height]");
        // Equal times are refused too, since At divides by the distance between neighbouring keys.
        if (!value.keys.empty() && key[0] <= value.keys.back().x)
            return reader.Complain("the keys must be sorted by time");
        // key.back() is the height, or the size again in a key of two: [0.5, 2] becomes (0.5, 2,
        // 2).
        value.keys.emplace_back(key[0], key[1], key.back());
    }
}
Json Value<SizeCurve>::Write(const SizeCurve& value) {
    return Value<std::vector<Vector3>>::Write(value.keys);
}

void Value<EffectText>::Read(EffectText& value, const Json& json, Reader& reader) {
    if (!json.is_array() || json.size() != 2) return reader.Complain("expected [size, colour]");
    Value<float>::Read(value.size, json[0], reader);
    Value<Color>::Read(value.color, json[1], reader);
}
Json Value<EffectText>::Write(const EffectText& value) {
    return Json::array({Value<float>::Write(value.size), Value<Color>::Write(value.color)});
}

namespace {

using EffectMap = std::map<std::string, std::vector<EffectPart>, std::less<>>;

std::string language;

// Finds the drawing of a piece among those of effects and weapons. Prefers one in the player's language, as
// some pieces are cut-out words.
Ref<Art> FindPiece(const std::string& piece) {
    // The language counts more than the folder: the translated name is tried in all three folders
    // before the plain one.
    for (const std::string& name : {piece + "_" + language, piece})
        for (const char* folder : {"effects/pieces/", "weapons/pieces/", "weapons/"})
            if (Resources::Exists(folder + name + ".svg")) return Art::Load(folder + name);
    Log::WriteOnce(Log::Level::Error, Format("effects/effects.json: there is no piece \"{}\"", piece));
    return {};
}

// Takes its own copy of the JSON, because it rewrites the short forms in place.
EffectPart ReadPart(Json json, Reader& reader) {
    EffectPart part;
    // Expands the short forms that effects.json may use.
    if (json.contains("piece") && json["piece"].is_string()) json["piece"] = Json::array({json["piece"]});
    if (json.contains("layer")) {
        part.isBehind = json["layer"] == "back";
        json.erase("layer");
    }
    ClassOf<EffectPart>().Read(&part, json, reader);
    // True if both are missing or both are given.
    if (part.piece.empty() == part.effect.empty())
        reader.Complain("each part needs either a piece or an effect");
    return part;
}

EffectMap& AllEffects() {
    // Built once and never freed. No effects or parts are added later, so the pointers that Find
    // returns stay valid.
    static EffectMap* book = [] {
        auto* read = new EffectMap;
        // The effects in ui/effects.json are for the UI only.
        Reader reader("effects/effects.json"), canvasReader("ui/effects.json");
        for (Reader* file : {&reader, &canvasReader}) {
            Json json = Resources::ReadJson(file->File());
            if (!json.is_object()) continue;
            // If both files have an effect of the same name, its parts are joined.
            for (const auto& [name, parts] : json.items())
                for (const Json& part : parts) {
                    Reader::PathScope inside(*file, name);
                    (*read)[name].push_back(ReadPart(part, *file));
                }
        }
        // Has to wait until both files are read, as a part may name an effect that comes later.
        for (const auto& [name, parts] : *read)
            for (const EffectPart& part : parts)
                for (const std::string& other : {part.effect, part.then})
                    if (!other.empty() && !read->contains(other)) {
                        Reader::PathScope inside(reader, name);
                        reader.Complain("there is no effect \"" + other + "\"");
                    }
        return read;
    }();
    return *book;
}

}  // namespace

const std::vector<EffectPart>* Effects::Find(std::string_view name) {
    auto found = AllEffects().find(name);
    if (found == AllEffects().end()) {
        Log::WriteOnce(Log::Level::Error, Format("there is no effect \"{}\"", name));
        return nullptr;
    }
    for (EffectPart& part : found->second) {
        if (!part.art.empty() && part.language == language) continue;
        part.language = language;
        part.art.resize(part.piece.size());  // never cleared: flying pieces still use it
        // Each drawing has the same index as its piece. A piece that isn't found leaves an empty
        // reference there, and isn't searched for again until the language changes.
        std::transform(part.piece.begin(), part.piece.end(), part.art.begin(), FindPiece);
    }
    return &found->second;
}

void Effects::SetLanguage(std::string name) {
    language = std::move(name);
}

// The names are sorted, as they come from a std::map.
std::vector<std::string> Effects::Names() {
    std::vector<std::string> names;
    for (const auto& [name, parts] : AllEffects()) names.push_back(name);
    return names;
}
