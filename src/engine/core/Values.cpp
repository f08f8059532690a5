/*
 * Turns JSON into values and back for simple types, and handles runs of values of one type through
 * Items. Unsuitable JSON is reported to the Reader. ReadNumber() accepts numbers and numeric
 * strings, and the readers for whole numbers, numeric enumeration values, vectors, rectangles and
 * colours build on it. Floats are written by WriteFloat(), whose strings for infinity ReadNumber()
 * accepts again.
 */
#include "engine/core/Class.h"
#include "engine/core/JsonFormatScope.h"

void Value<bool>::Read(bool& value, const Json& json, Reader& reader) {
    if (json.is_boolean())
        value = json.get<bool>();
    else if (json.is_number_integer() && (json == 0 || json == 1))
        value = json == 1;
    else
        reader.Complain("expected true or false");
}

Json Value<bool>::Write(bool value) {
    return value;
}

// Null gives an empty string; any other JSON that isn't a string leaves the value as it was.
void Value<std::string>::Read(std::string& value, const Json& json, Reader& reader) {
    if (json.is_string())
        value = json.get<std::string>();
    else if (json.is_null())
        value.clear();
    else
        reader.Complain("expected a string");
}

Json Value<std::string>::Write(const std::string& value) {
    return value;
}

bool ReadNumber(double& value, const Json& json, Reader& reader) {
    if (json.is_number()) {
        value = json.get<double>();
        return true;
    }
    if (json.is_string()) {
        constexpr double NONE = std::numeric_limits<double>::quiet_NaN();
        // ParseNumber() returns NaN only as this fallback, since it refuses the text "nan" itself.
        // NaN therefore means that the string held no number.
        double number = ParseNumber(json.get_ref<const std::string&>(), NONE);
        if (!std::isnan(number)) {
            value = number;
            return true;
        }
    }
    reader.Complain("expected a number");
    return false;
}

// `value` may already be overwritten when the range check fails, so callers pass a local variable
// and use it only if this returns true.
bool ReadWholeNumber(long long& value, long long min, long long max, const Json& json, Reader& reader) {
    double number;
    if (!ReadNumber(number, json, reader)) return false;
    if (number != std::floor(number)) return reader.Complain("expected a whole number"), false;
    // This is 2^63. Converting a double of that size or more to long long is undefined, so the
    // size is tested first. Infinity passes the whole-number test above and is caught here.
    constexpr double TOO_LARGE = 9223372036854775808.0;
    bool fits = std::abs(number) < TOO_LARGE;
    // A double holds every whole number only up to 2^53: 9007199254740993 would become
    // 9007199254740992. JSON integers are therefore fetched directly, while numeric strings go
    // through the double.
    if (fits) value = json.is_number_integer() ? json.get<long long>() : (long long)(number);
    if (!fits || value < min || value > max)
        return reader.Complain(Format("the number must be from {} to {}", min, max)), false;
    return true;
}

Json WriteNumber(long long value) {
    return value;
}
Json WriteNumber(unsigned long long value) {
    return value;
}
Json WriteNumber(double value) {
    return value;
}
Json WriteFloat(float value) {
    // JSON has no notation for NaN or infinity.
    if (std::isnan(value)) return nullptr;
    if (std::isinf(value)) return value > 0 ? "infinity" : "-infinity";
    double shortest = ParseNumber(ToText(value));  // 0.1, where widening gives 0.10000000149011612
    // Writes the short double only if it narrows to exactly the same float; otherwise the widened
    // value, which is always exact, is written.
    return float(shortest) == value ? shortest : double(value);
}

// A list shorter than `count` leaves the remaining values untouched, and so does an entry that
// can't be read. Callers rely on this by setting defaults first, as the colour reader does for
// alpha.
void ReadNumbers(float* values, int count, const Json& json, Reader& reader) {
    double number;
    if (!json.is_array()) {
        if (ReadNumber(number, json, reader)) std::fill_n(values, count, float(number));
        return;
    }
    if (json.size() > std::size_t(count))
        return reader.Complain(Format("expected at most {} numbers, not {}", count, json.size()));
    for (std::size_t i = 0; i < json.size(); ++i)
        if (ReadNumber(number, json[i], reader)) values[i] = float(number);
}

Json WriteNumbers(const float* values, int count) {
    Json list = Json::array();
    for (int i = 0; i < count; ++i) list.push_back(WriteFloat(values[i]));
    return list;
}

// `json` must be a list of at least `count` entries, and `first` must point to that many
// constructed values. The list and array readers take `count` from json.size() to ensure this.
void Items::Read(void* first, const Json& json, Reader& reader) const {
    for (std::size_t i = 0; i < count; ++i) {
        Reader::PathScope inside(reader, ToText(i));
        type.read(static_cast<char*>(first) + i * size, json[i], reader);
    }
}

Json Items::Write(const void* first) const {
    Json list = Json::array();
    for (std::size_t i = 0; i < count; ++i)
        list.push_back(type.write(static_cast<const char*>(first) + i * size));
    return list;
}

// Assigns to values that already exist at `to`; the copy for std::vector resizes its target first.
void Items::Copy(void* to, const void* from, const CopyMap& copies) const {
    for (std::size_t i = 0; i < count; ++i)
        type.copy(static_cast<char*>(to) + i * size, static_cast<const char*>(from) + i * size, copies);
}

bool ReadEnumValue(int& value, const EnumNames& names, const Json& json, Reader& reader) {
    if (!json.is_string()) {
        using Limits = std::numeric_limits<int>;
        // The number only has to fit an int; it isn't compared with the names, so a value without
        // a name is accepted.
        long long number;
        if (!ReadWholeNumber(number, Limits::min(), Limits::max(), json, reader)) return false;
        value = int(number);
        return true;
    }
    const std::string& name = json.get_ref<const std::string&>();
    if (names.Parse(name, value)) return true;
    reader.Complain("unknown name \"" + name + "\"");
    return false;
}

Json Value<DateTime>::Write(DateTime value) {
    // While a JsonFormatScope is current, its date function decides the form; otherwise dates are
    // written as ISO text.
    const JsonFormatScope* form = JsonFormatScope::Current();
    return form ? form->date(value) : Json(value.ToIso());
}
void Value<DateTime>::Read(DateTime& value, const Json& json, Reader& reader) {
    auto date = json.is_string() ? DateTime::ParseIso(json.get_ref<const std::string&>()) : std::nullopt;
    if (!date) return reader.Complain("expected a date such as 2026-05-01T12:00:00Z");
    value = *date;
}

void Value<Rect>::Read(Rect& value, const Json& json, Reader& reader) {
    // The check is needed because ReadNumbers() would also take a single number or a shorter list.
    if (!json.is_array() || json.size() != 4)
        return reader.Complain("expected four numbers: left, bottom, right, top");
    Vector4 sides(0);
    Value<Vector4>::Read(sides, json, reader);
    value = {{sides.x, sides.y}, {sides.z, sides.w}};
}
Json Value<Rect>::Write(const Rect& value) {
    return Value<Vector4>::Write({value.min.x, value.min.y, value.max.x, value.max.y});
}

void Value<Color>::Read(Color& value, const Json& json, Reader& reader) {
    if (json.is_string()) {
        const std::string& text = json.get_ref<const std::string&>();
        if (const Color* named = Color::Named(text))
            value = *named;
        else if (text.starts_with('#') && (text.size() == 7 || text.size() == 9) &&
                 text.find_first_not_of("0123456789abcdefABCDEF", 1) == std::string::npos)
            value = Color::FromHex(text);
        else
            reader.Complain("unknown colour \"" + text + "\": use a colour's name, #RRGGBB or #RRGGBBAA");
        return;
    }
    if (json.is_null()) {
        value = {0, 0, 0, 0};
        return;
    }
    if (json.is_object()) {  // {"r": 1, "g": 1, "b": 1, "a": 1}
        // Puts the members into r, g, b, a order, whatever their order in the object. The nested
        // Read() gets a list, so it doesn't come back to this branch.
        Json named = Json::array();
        for (const char* part : {"r", "g", "b", "a"})
            if (json.contains(part)) named.push_back(json[part]);
        if (named.size() != 4) return reader.Complain("a colour needs r, g, b and a");
        return Read(value, named, reader);
    }
    if (!json.is_array() || json.size() < 3)
        return reader.Complain("expected a colour, such as \"#FF4A1C\" or [1, 0.3, 0.1]");
    // Starting from 1 makes alpha optional: [1, 0.3, 0.1] gives an opaque colour with alpha 1.
    Vector4 parts(1);
    Value<Vector4>::Read(parts, json, reader);
    value = {parts.r, parts.g, parts.b, parts.a};
}
Json Value<Color>::Write(const Color& value) {
    // The JSON library makes an object of a list of pairs that each begin with a string. Read()
    // accepts that form.
    return {{"a", WriteFloat(value.a)},
            {"r", WriteFloat(value.r)},
            {"g", WriteFloat(value.g)},
            {"b", WriteFloat(value.b)}};
}
